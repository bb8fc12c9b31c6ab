// Level objects that runners pass through: levers that set other objects off, teleporters, and hints for bots.
#pragma once

#include "race/track/objects/gameplay_actor.h"

namespace Vantrell::Qelm {

constexpr auto DeclaredNames(ETriggerType) {
    using enum ETriggerType;
    return std::array{std::pair{SINGLE_TOUCH, "SINGLE_TOUCH"},
                      std::pair{SINGLE_USE, "SINGLE_USE"},
                      std::pair{ALWAYS, "ALWAYS"},
                      std::pair{REUSE_AFTER_DURATION, "REUSE_AFTER_DURATION"},
                      std::pair{TOGGLE, "TOGGLE"},
                      std::pair{ON_START, "ON_START"}};
}

}  // namespace Vantrell::Qelm

namespace Vantrell::Game {

class GameplayTrigger final : public GameplayActor {
public:
    static const ObjectType<GameplayTrigger> Type;

    std::vector<Ref<GameplayActor>> ToTrigger;
    Qelm::ETriggerType TriggerType{};
    bool SlamTrigger = false;  // only a slam sets it off

    void Describe(Qelm::TerrainChunk& record, Export& track) const override;

private:
    void React() override;

    bool _isSilent = false;
};

class GameplayTeleporter final : public GameplayActor {
public:
    static const ObjectType<GameplayTeleporter> Type;

    Ref<Transform> Teleport;
    bool Looping = false;  // it takes the whole race along

    void Describe(Qelm::TerrainChunk& record, Export& track) const override;

private:
    void React() override;

    size_t _heardTravellers = 0;
};

class GameplayAI final : public GameplayActor {
public:
    static const ObjectType<GameplayAI> Type;

    bool AllowJump = true, AllowPowerup = true;
    std::array<float, 4> JumpPercentages{}, SlamPercentages{};  // from 0 to 1, from the easiest bot to the best

    void Describe(Qelm::TerrainChunk& record, Export& track) const override;
};

}  // namespace Vantrell::Game
