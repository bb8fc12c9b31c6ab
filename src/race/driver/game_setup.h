// Who takes part in a race without a server: the assets "Race/GameSetup" and, for the tutorial, "Race/OnboardingSetup".
#pragma once

#include <memory>
#include <vector>

#include "platform/objects/asset.h"
#include "simulation/config/game_mode.h"
#include "simulation/entities/player_entity.h"

namespace Vantrell::Game {

class GameSetup final : public Asset {
public:
    static const ObjectType<GameSetup> Type;

    struct PlayerSetup {
        bool Enabled = true;
        Qelm::AnimalState Outfit;
        static constexpr auto Fields() {
            return FieldList(Field<&PlayerSetup::Enabled>(), Field<&PlayerSetup::Outfit>());
        }
    };
    struct BotPlayerSetup : PlayerSetup {
        Qelm::BotDifficultySetting Difficulty = Qelm::BotDifficultySetting::Hard;
        static constexpr auto Fields() {
            return FieldList(PlayerSetup::Fields(), Field<&BotPlayerSetup::Difficulty>());
        }
    };

    static std::string GetName();  // of the one that holds now

    // A session that is its own authority, with all runners in it. The map must exist.
    std::unique_ptr<Qelm::QelmSession> CreateSession(int mapId, int64_t seed, const Qelm::AnimalState& ownAnimal) const;

    PlayerSetup Player;
    Qelm::GameMode Mode = Qelm::GameMode::QuickPlay;
    std::vector<BotPlayerSetup> Bots;  // by their places at the start; one that isn't enabled leaves its own empty
};

// A tool leaves one InWorld, and the next race without a server is this one.
struct StagedRace {
    std::unique_ptr<Qelm::QelmSession> Session;
    int64_t HalfRTT = 0;  // ms; what the views are told
};

}  // namespace Vantrell::Game
