/*
 * Builds a complete offline session from the asset's mode and bots. The player takes place 0 and
 * the enabled bots the places after it, and the session is told that it is ready once all of them
 * exist. The caller owns the result.
 */
#include "race/driver/game_setup.h"

#include "model/account/player_account.h"
#include "model/config/config.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "race/tutorial/onboarding.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Game {

const ObjectType<GameSetup> GameSetup::Type{
    "GameSetup",
    Field<&GameSetup::Player>(),
    Field<&GameSetup::Mode>(),
    Field<&GameSetup::Bots>(),
};

std::string GameSetup::GetName() { return Onboarding::Instance() ? "Race/OnboardingSetup" : "Race/GameSetup"; }

std::unique_ptr<Qelm::QelmSession> GameSetup::CreateSession(int mapId, int64_t seed,
                                                            const Qelm::AnimalState& ownAnimal) const {
    using namespace Qelm;
    auto session = std::make_unique<QelmSession>(
        QelmSession::Setup{.randomSeed = seed, .mapId = mapId, .gameMode = Mode, .isServer = true},
        Config::QelmConfig());
    session->LocalGameOffline = true;

    PlayerEntity& own = session->CreatePlayer(session->GetPlayerSpawnPos(0), ownAnimal, true);
    own.Name = Storage::Account->Username();
    session->LocalPlayerId = own.GetId();

    // Bots[0] belongs to place 1. If it is disabled and Bots[1] is enabled, the latter still
    // starts at place 2 as "Bot 2". Entries beyond the player limit are ignored.
    for (int place = 1; place <= std::ssize(Bots) && place < QelmSession::MaxNumberOfPlayers; ++place) {
        const BotPlayerSetup& entry = Bots[place - 1];
        if (!entry.Enabled) continue;
        const BotSetup bot{.Difficulty = entry.Difficulty};
        session->CreatePlayer(session->GetPlayerSpawnPos(place), entry.Outfit, false, &bot).Name =
            Format("Bot {0}", place);
    }
    // Must follow the last CreatePlayer, so that the session is complete when it hears this.
    session->TriggerOnSessionReady();
    return session;
}

}  // namespace Vantrell::Game
