/*
 * Keeps the one race connection in the world's state and updates its module in each displayed
 * frame, through scene changes too. Open replaces whatever was there. When the module reports the
 * end, the news goes to OnRefused before a race exists, and otherwise leads to the main menu.
 */
#include "race/driver/race_connection.h"

#include "app/diagnostics/debug_display.h"
#include "app/diagnostics/testers_mode.h"
#include "app/screens/modal_dialogue.h"
#include "app/services/analytic_call.h"
#include "model/config/network_config.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"
#include "race/driver/game_controller.h"

namespace Vantrell::Game {

const ObjectType<RaceConnection> RaceConnection::Type{"RaceConnection"};

RaceConnection& RaceConnection::Open() {
    Close();
    SceneObject* object = SceneObject::Create("Race connection");
    object->SurviveSceneLoads();
    return *(InWorld<Ref<RaceConnection>>() = object->AddComponent<RaceConnection>());
}

void RaceConnection::Close() {
    // The slot is emptied first, so whatever Disconnect sets off no longer finds this connection.
    if (const auto connection = std::exchange(InWorld<Ref<RaceConnection>>(), nullptr)) {
        connection->Module.Disconnect();
        connection->Module.Destroy();
        connection->GetObject()->Destroy();
    }
}

RaceConnection* RaceConnection::Find() {
    // A destroyed module can linger until the next OnFrame, hence the second check.
    RaceConnection* connection = InWorld<Ref<RaceConnection>>();
    return connection && !connection->Module.IsDestroyed() ? connection : nullptr;
}

Qelm::Network::GameServerModule* RaceConnection::FindModule() {
    RaceConnection* connection = Find();
    return connection ? &connection->Module : nullptr;
}

void RaceConnection::OnFrame() {
    if (!Module.IsDestroyed()) Module.Update(FrameTime::Now().UnscaledStep);
    // Asked again because Update itself may have ended the module.
    if (Module.IsDestroyed()) GetObject()->Destroy();
}

// The module does this when the server closes the connection; a race that runs has then been told of its end.
void RaceConnection::GotoMainMenu(std::string_view headerTerm, std::string_view bodyTerm) {
    // It may be called after this connection is gone.
    const auto tellOfEnd = [header = std::string(headerTerm), body = std::string(bodyTerm)] {
        // Owns copies of both terms, as the views passed in may not last until it is called.
        ModalDialogue::Show(header, body);
    };
    GameController* race = GameController::Instance();
    if (!race && OnRefused) return OnRefused(tellOfEnd);
    // If the race was already broken off, its end has been dealt with and a second dialogue would
    // be wrong.
    if (race && !race->TryBreakOff()) return;
    GameController::GotoMainMenu(tellOfEnd);
}

void RaceConnection::LogBreadcrumb(std::string_view text) { BaseAnalyticCall::LogBreadcrumb(text); }

const LagAmount* RaceConnection::SimulatedLag() {
    return TestersMode::IsOn() ? &NetworkConfig::Instance().GameServerLag : GameServerHost::SimulatedLag();
}

void RaceConnection::DisplayData(std::string_view id, int64_t value) { DebugDisplay::DisplayData(id, value); }

}  // namespace Vantrell::Game
