// The game's connection to a race server. Matchmaking opens it, it outlives the change of scenes, and the race closes
// it. There is at most one.
#pragma once

#include "net/gameserver/game_server_module.h"
#include "platform/objects/component.h"

namespace Vantrell::Game {

class RaceConnection final : public Component, public Qelm::Network::GameServerHost {
public:
    static const ObjectType<RaceConnection> Type;

    static RaceConnection& Open();  // a new one, yet to be connected
    static void Close();
    // Both are null when there is none, or when it has given up.
    static RaceConnection* Find();
    static Qelm::Network::GameServerModule* FindModule();

    Qelm::Network::GameServerModule Module{*this};
    // Until there is a race, it hears that the server closes the connection, and what the player would be told then.
    std::function<void(std::function<void()>)> OnRefused;

    void GotoMainMenu(std::string_view headerTerm, std::string_view bodyTerm) override;
    void LogBreadcrumb(std::string_view text) override;
    const LagAmount* SimulatedLag() override;  // a tester can always add some
    void DisplayData(std::string_view id, int64_t value) override;

private:
    void OnFrame() override;
    void OnQuit() override { Module.Disconnect(); }
};

}  // namespace Vantrell::Game
