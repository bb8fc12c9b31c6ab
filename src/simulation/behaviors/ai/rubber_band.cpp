/*
 * Compares a bot's X with that of the human runners and changes its SpeedMod when a limit is
 * crossed. The constructor picks the two pulls from a table by difficulty. After a starting pause,
 * FixedUpdate gathers over all humans whether either pull applies, then hands its factor to
 * ChangeSpeed.
 */
#include "simulation/behaviors/ai/rubber_band.h"

#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

namespace {

constexpr int InitialPauseFrames = 150;
constexpr Fixed ExtremeFactor = NOX::FixedMath::Create(20, 100);
constexpr Fixed HardFactor = NOX::FixedMath::Create(15, 100);
constexpr Fixed MediumFactor = NOX::FixedMath::Create(5, 100);
constexpr Fixed SoftFactor = NOX::FixedMath::Create(1, 100);
constexpr Fixed HalfScreen = NOX::FixedMath::Create(13);

// Offsets are the bot's X minus the human's, so negative means behind. Medium brakes from a lead
// of 13 on and speeds up below -13.
constexpr struct {
    BotDifficultySetting difficulty;
    RubberBandEntityBehavior::Pull brake, accelerate;
} bands[] = {
    {BotDifficultySetting::Easy, {-HardFactor, 0}, {SoftFactor, -HalfScreen}},
    {BotDifficultySetting::Medium, {-MediumFactor, HalfScreen}, {MediumFactor, -HalfScreen}},
    {BotDifficultySetting::Hard, {-SoftFactor, HalfScreen * 2}, {HardFactor, -HalfScreen}},
    {BotDifficultySetting::Expert, {0, 0}, {ExtremeFactor, -HalfScreen}},
};

}  // namespace

RubberBandEntityBehavior::RubberBandEntityBehavior(PlayerEntity& player, QelmSession& session,
                                                   BotDifficultySetting difficulty)
    : RunnerBehavior(player, session) {
    for (const auto& band : bands) {
        if (band.difficulty != difficulty) continue;
        _brake = band.brake;
        _accelerate = band.accelerate;
    }
}

void RubberBandEntityBehavior::FixedUpdate(int offset, bool) {
    if (_session.GetFrameCounter() < _session.GetCountdownFrames() + InitialPauseFrames) return;
    bool isAhead = false;
    bool isBehind = false;
    // One human is enough to set a flag, and both can be set: a Medium bot 20 ahead of one and 20
    // behind another gets both changes.
    for (const PlayerEntity* other : _session.GetAllPlayers()) {
        if (other->IsBot) continue;
        const Fixed lead = _player.GetPosition(offset).X - other->GetPosition(offset).X;
        isAhead = isAhead || lead >= _brake.xPositionOffset;
        isBehind = isBehind || lead < _accelerate.xPositionOffset;
    }
    // A factor of 0 switches a pull off: Expert meets its brake offset at any lead from 0 up, yet
    // doesn't brake.
    if (isAhead && _brake.factor < 0) ChangeSpeed(_brake.factor);
    if (isBehind && _accelerate.factor > 0) ChangeSpeed(_accelerate.factor);
}

void RubberBandEntityBehavior::ChangeSpeed(Fixed factor) {
    SpeedMod& mod = _player.GetMod<SpeedMod>();
    mod.MultiplyGearThresholds(nullptr, factor);
    mod.MultiplyTopSpeed(nullptr, factor);
}

}  // namespace Vantrell::Qelm
