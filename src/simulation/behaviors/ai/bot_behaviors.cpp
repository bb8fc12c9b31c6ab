/*
 * Turns a runner into a bot by adding a chain of behaviours chosen by difficulty. In each frame
 * that isn't a rewind, every one of them gets the same deferred input by reference, so their
 * choices build up or replace each other in the order of adding. The last one hands the finished
 * input to the player and clears the track's hints. The base class also holds what they share: the
 * activity check, the start delay, the distance to the finish and the session's random stream.
 */
#include "simulation/behaviors/ai/bot_behaviors.h"

#include "simulation/behaviors/ai/bot_actions.h"
#include "simulation/behaviors/ai/bot_moves.h"
#include "simulation/entities/bot_entity.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

namespace {

constexpr int NoJumpTime = 60;

struct Skill {
    int framesBetweenLooks;  // for obstacles
    bool evades;
    bool aims;
};

// Fewer frames between looks mean a quicker reaction: at 15 an obstacle may go unnoticed for 14
// frames, at 1 for none. A difficulty outside the four looks in every frame but neither evades nor
// aims.
constexpr Skill SkillOf(BotDifficultySetting difficulty) {
    switch (difficulty) {
        case BotDifficultySetting::Easy:
            return {15, false, false};
        case BotDifficultySetting::Medium:
            return {10, true, false};
        case BotDifficultySetting::Hard:
            return {5, true, true};
        case BotDifficultySetting::Expert:
            return {1, true, true};
    }
    return {1, false, false};
}

// The tutorial places its bots between two frames, and the next frame reads their old place from the body. So the place
// is set once more.
class BotEntityOnboardingBehavior final : public BotEntityBehavior {
public:
    using BotEntityBehavior::BotEntityBehavior;

    void OnForceSetPosition(int, Vector2D position) override {
        if (!_position) _position = position;
    }

private:
    void Think(QelmInput&, int offset) override {
        if (!_session.Onboarding || !_position) return;
        // The reset must come after this call. If the call reports back to OnForceSetPosition, the
        // place still held keeps it from being stored again, which would otherwise repeat the
        // placement frame after frame.
        _player.ForceSetPosition(offset, *_position);
        _position.reset();
    }

    std::optional<Vector2D> _position;
};

class BotEntityDeferredInputBehavior final : public BotEntityBehavior {
public:
    using BotEntityBehavior::BotEntityBehavior;

private:
    void Think(QelmInput& input, int) override {
        _player.AddInput(input, false, _session.GetFrameCounter());
        // The track's hints hold for one input.
        BotFauxState& bot = _player.BotState;
        bot.NoJump = bot.NoPowerup = false;
        bot.SlamPerc = bot.JumpPerc = 0;
    }
};

}  // namespace

// The order of adding is the order of precedence. Aiming follows use, to replace its Action; the
// volume behaviour comes after all other choices, so that the track's hints win; and the deferred
// input goes last, because it submits the result and clears the hints that the volume behaviour
// has to read first.
void GrantBotBehaviors(PlayerEntity& player, QelmSession& session, BotDifficultySetting difficulty) {
    player.IsBot = true;
    ++session.NumActiveBots;
    const Skill skill = SkillOf(difficulty);
    player.AddBehavior(std::make_unique<BotEntityJumpBehavior>(player, session, skill.framesBetweenLooks));
    if (skill.evades) player.AddBehavior(std::make_unique<BotEntityEvasiveManoeuvres>(player, session));
    player.AddBehavior(std::make_unique<BotEntityPowerupUseBehavior>(player, session, skill.aims));
    if (skill.aims) player.AddBehavior(std::make_unique<BotEntityPowerupAimBehavior>(player, session));
    player.AddBehavior(std::make_unique<BotEntityBreadcrumbBehavior>(player, session));
    if (session.LocalGameOffline) player.AddBehavior(std::make_unique<BotEntityOnboardingBehavior>(player, session));
    player.AddBehavior(std::make_unique<BotEntityAIVolumeBehavior>(player, session));
    player.AddBehavior(std::make_unique<BotEntityDeferredInputBehavior>(player, session));
}

void BotEntityBehavior::FixedUpdate(int offset, bool inRewind) {
    if (!inRewind) Think(_player.DeferredInput, offset);
}

bool BotEntityBehavior::IsActive() const { return BotEntity::BotBehaviourActive(_session, _player, false); }

bool BotEntityBehavior::HasLeftTheStart() const {
    // With a countdown of 180 frames, this becomes true at frame 240.
    return _session.GetFrameCounter() >= _session.GetCountdownFrames() + NoJumpTime;
}

Fixed BotEntityBehavior::DistanceToFinish(int offset) const {
    // Only X is measured, and the result turns negative once the runner is past the line.
    return _session.FinishLinePos.X - _player.GetPosition(offset).X;
}

int BotEntityBehavior::Draw(int max) const { return _session.GetBotRandom().NextInt(max); }

}  // namespace Vantrell::Qelm
