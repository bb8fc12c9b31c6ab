// The base of the effects in a runner's template. Each hears of its runner in every displayed frame, and may be bound
// to conditions that are written as data:
//   {"component": "EffectWhile", "_conditions": ["Running", "NotInStealth", "HighQuality"]}
// Below an animal that doesn't race, such as the tutorial's mascot, they hear nothing.
#pragma once

#include <array>
#include <vector>

#include "race/runner/player.h"

namespace Vantrell::Game {

enum class RunnerCondition {
    Alive,
    KnockedOut,  // from when that is shown until just before the new life
    InStealth,
    NotInStealth,
    Seen,  // stealth hides a runner from its rivals only
    LocalPlayer,
    TeamMate,  // the player's own runner too, in a race of teams
    Enemy,
    Running,  // on the ground
    Fast,     // above the effect's _speedThreshold; never in the tutorial
    Climbing,
    WallSliding,
    PassiveReady,  // neither of the two holds without a passive
    PassiveOnCooldown,
    HighQuality,
};
constexpr auto DeclaredNames(RunnerCondition) {
    using enum RunnerCondition;
    return std::to_array<std::pair<RunnerCondition, const char*>>({
        {Alive, "Alive"},
        {KnockedOut, "KnockedOut"},
        {InStealth, "InStealth"},
        {NotInStealth, "NotInStealth"},
        {Seen, "Seen"},
        {LocalPlayer, "LocalPlayer"},
        {TeamMate, "TeamMate"},
        {Enemy, "Enemy"},
        {Running, "Running"},
        {Fast, "Fast"},
        {Climbing, "Climbing"},
        {WallSliding, "WallSliding"},
        {PassiveReady, "PassiveReady"},
        {PassiveOnCooldown, "PassiveOnCooldown"},
        {HighQuality, "HighQuality"},
    });
}

class PlayerVfx : public Component {
public:
    static const ObjectType<PlayerVfx> Type;

protected:
    void OnStart() override;
    virtual void Begin() {}  // at the start, when there is a runner
    // The frame is the next one to be simulated.
    virtual void UpdateEffect(const Qelm::PlayerState& /*state*/, int /*frame*/) {}

    bool Holds(RunnerCondition condition) const;
    bool ShouldEffect() const;  // all of its conditions hold

    Qelm::PlayerEntity& Runner() const { return *_player->GetPlayerEntity(); }

    Ref<Player> _player;

private:
    std::vector<RunnerCondition> _conditions;
    float _speedThreshold = 0;  // units a second, in the direction of the race

    Subscription _updates;
};

}  // namespace Vantrell::Game
