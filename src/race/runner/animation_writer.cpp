/*
 * Translates a runner's simulated state into the floats, toggles and triggers of its animation
 * data. Each write builds one AnimationMoment and hands it through a chain of steps that share
 * those parameters. Their order matters, as later steps read or overrule what earlier ones wrote:
 * landing needs the ground and wall toggles, and vaulting clears those of climbing. Until the
 * countdown is over, just entry, finish, running, falling, slope and velocity are written. The
 * last steps act on the animator itself, where toggles alone can't correct what it shows.
 */
#include "race/runner/animation_writer.h"

#include "foundation/services/chance.h"
#include "model/display/race_geometry.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/hierarchy.h"
#include "platform/objects/object_fields.h"
#include "race/driver/game_controller.h"
#include "race/runner/animator_triggers.h"
#include "race/runner/player.h"
#include "race/runner/player_animator.h"
#include "race/tutorial/onboarding.h"
#include "simulation/behaviors/player/jump.h"
#include "simulation/config/avatar_config.h"
#include "simulation/config/powerups/powerup_config.h"
#include "simulation/config/qelm_config.h"
#include "simulation/entities/powerup_entity.h"
#include "simulation/entities/team.h"

namespace Vantrell::Game {

using namespace Qelm;

const ObjectType<PlayerAnimationWriter> PlayerAnimationWriter::Type{
    "PlayerAnimationWriter",
    Field<&PlayerAnimationWriter::EnterRaceStartFrameRange>(),
    Field<&PlayerAnimationWriter::EnterRaceEndFrameRange>(),
};

namespace {

// A stamp of 0 means never.
bool IsShownAt(int frame, int stamp, int duration = PlayerAnimationWriter::TriggerBoolFrameDuration) {
    // With a stamp of 100 and a duration of 10, this holds up to and including frame 110. A stamp
    // ahead of the frame gives a negative difference and counts as shown too.
    return stamp >= 1 && frame - stamp <= duration;
}

bool DetermineWin(const AnimationMoment& now) {
    // Outside of two against two, just the first place wins. There, the runner and its mate must
    // both be in the first three and the mate must have finished: places 2 and 3 win, 1 and 4
    // don't.
    if (now.Session.GetGameMode() != GameMode::TwoVsTwo) return now.Current.RacePosition == 1;
    if (!now.Runner.Team) return false;
    for (const PlayerEntity* mate : now.Runner.Team->Players) {
        if (mate->GetId() == now.Runner.GetId()) continue;
        return mate->HasFinishedRace(0) && mate->GetRacePosition(0) < 4 && now.Current.RacePosition < 4;
    }
    return false;
}

void DoFinish(const AnimationMoment& now) {
    const BodyState& body = now.Current.BodyState;
    const bool isOver = now.Session.GameOver();
    // Once the session is over, the distance is -1 wherever the runner stands, so Finish is also
    // set for those who never reached the line. Idle needs a distance below 0 and no forward
    // speed, so a runner exactly on the line isn't idle yet.
    const float distance = isOver ? -1 : NOX::FixedMath::ToFloat(now.Session.FinishLinePos.X - body.Position.X);
    now.Floats.DistanceToFinish = distance;
    now.Triggers.Finish = distance <= 0;
    now.Toggles.Idle = body.Velocity.X.raw <= 0 && distance < 0;
    now.Runner.GetAnimation()->Integer.RacePosition = now.Current.RacePosition;
    // Worked out anew in each write after the finish, because in a team the answer can change when
    // the mate comes in.
    if (now.Current.FinishedRace) now.Toggles.Win = DetermineWin(now);
}

void DoRun(const AnimationMoment& now) {
    const Fixed speed = now.Delayed.BodyState.Velocity.X;
    const Fixed topSpeed = now.Runner.AvatarConfig->RunBehavior.MaxSpeed;
    now.Toggles.Running =
        now.Delayed.GroundUnder && now.Delayed.FramesInAir(now.Frame) <= 1 && speed > NOX::FixedMath::Create(15, 10);
    // The share of top speed, such as 0.8 for 8 of 10. It isn't clamped, so a boosted runner can
    // exceed 1; a top speed of 0 would otherwise be a divisor.
    now.Floats.RunningBlend = topSpeed.raw == 0 ? 0 : NOX::FixedMath::ToFloat(speed / topSpeed);
}

void DoFall(const AnimationMoment& now) {
    const PlayerState& state = now.Current;
    now.Toggles.OnWall = state.WallInFront || state.FramesOnWall(now.Frame) > 0;
    // The ground counts for one frame longer than contact lasts, so OnGround doesn't drop at the
    // very moment of leaving.
    now.Toggles.OnGround = state.GroundUnder || IsShownAt(now.Frame, state.JumpState.LastLeftGround, 1);
    now.Toggles.InAir = state.FramesInAir(now.Frame) > 1;
    // JumpDouble still has its value from the write before, as DoJump comes later in the chain.
    if (state.JumpState.LastLeftGround == now.Frame || now.Toggles.JumpDouble) now.Floats.FallDistance = 0;
    const float rise = NOX::FixedMath::ToFloat(state.BodyState.Velocity.Y);
    // Adds the drop of one simulated frame: falling at 12 a second with 60 frames a second adds
    // 0.2. The distance thus grows as a positive number, and rising leaves it as it is.
    if (now.Toggles.InAir && rise < 0) now.Floats.FallDistance -= rise / GameController::FramesPerSecond;
}

void DoVelocity(const AnimationMoment& now) {
    const Vector2 velocity = Utils::MathUtil::ToVector2(now.Current.BodyState.Velocity);
    const float speed = velocity.Length();
    // Direction without size. A runner that hardly moves gets 0 for both parts, as dividing by
    // such a speed would give noise or fail.
    now.Floats.NormalizedVelocityX = speed > 0.00001f ? velocity.X / speed : 0;
    now.Floats.NormalizedVelocityY = speed > 0.00001f ? velocity.Y / speed : 0;
}

// A press waits up to two frames in the queue; the player's own runner needn't wait with it.
bool ShouldPredictJump(const AnimationMoment& now) {
    const PlayerEntity& runner = now.Runner;
    if (!runner.IsLocalPlayer || now.Delayed.FinishedRace) return false;
    const QelmInput* before = runner.GetInput(0);
    for (const int frame : {now.Frame + 1, now.Frame + 2}) {
        const QelmInput* queued = runner.GetInputInQueueWithFrame(frame);
        // A press is a change from released to held between neighbouring frames. Held in 100 and
        // 101, the button is no press in 101; released in 100 and held in 101, it is. Where an
        // input is missing, the following frame can't be judged and doesn't count.
        const bool isPress = queued && queued->Jump && before && !before->Jump;
        if (isPress && PlayerJumpBehavior::CanJump(now.Current, runner.AvatarConfig->JumpConfig, frame)) return true;
        before = queued;
    }
    return false;
}

void DoJump(const AnimationMoment& now) {
    const PlayerJumpState& stamps = now.Delayed.JumpState;
    bool jump = IsShownAt(now.DelayedFrame, stamps.NormalJumpFrame);
    bool again = IsShownAt(now.DelayedFrame, stamps.DoubleJumpFrame);
    if (now.Delayed.WallInFront) {
        jump = again = false;
    } else if (jump && again) {
        // Both stamps can be fresh at once, and the later one decides: a JumpFrame of 105 beats a
        // DoubleJumpFrame of 102. A tie goes to the double jump.
        jump = stamps.JumpFrame > stamps.DoubleJumpFrame;
        again = !jump;
    } else if (!jump) {
        jump = ShouldPredictJump(now);
    }
    const bool afterSlide = IsShownAt(now.DelayedFrame, now.Delayed._lastKnownSlideJumpWindowFrame);
    // The toggle holds itself on while the jump is shown, even when the slide's stamp has grown
    // too old. Otherwise the motion would switch to a plain jump midway.
    now.Toggles.JumpSlide = jump && !again && (afterSlide || now.Toggles.JumpSlide);
    now.Toggles.JumpDouble = again;
    now.Toggles.Jump = jump && !now.Toggles.JumpSlide;
}

void DoClimb(const AnimationMoment& now) {
    const PlayerClimbState& climb = now.Delayed.ClimbState;
    const Fixed rise = now.Delayed.BodyState.Velocity.Y;
    now.Toggles.ClimbLatch = climb.IsLatched;
    // Running up a wall has to be no faster than the climb's own force. With a force of 10, a rise
    // of 6 counts, while 12 or 0 doesn't.
    now.Toggles.ClimbRun = now.Delayed.WallInFront && !climb.IsLatched && rise.raw > 0 &&
                           rise <= now.Runner.AvatarConfig->ClimbConfig.Climb.Force;
    now.Toggles.ClimbLeap =
        IsShownAt(now.DelayedFrame, climb.LeapFrame, PlayerAnimationWriter::TriggerBoolLongFrameDuration);
}

void DoVaulting(const AnimationMoment& now) {
    const PlayerClimbState& climb = now.Current.ClimbState;
    auto& toggles = now.Toggles;
    toggles.Vault = (climb.Vaulting && !now.Current.InSlam()) || IsShownAt(now.Frame, climb.VaultFrame);
    // A vault overrules what DoFall and DoClimb wrote, so it must come after both. Clearing OnWall
    // also keeps DoLand from taking the wall for a landing.
    if (toggles.Vault) toggles.ClimbLatch = toggles.ClimbLeap = toggles.ClimbRun = toggles.OnWall = false;
    now.Floats.LedgeHeight = NOX::FixedMath::ToFloat(now.Current._ledgeHeight);
}

void DoLand(const AnimationMoment& now) {
    const PlayerJumpState& stamps = now.Delayed.JumpState;
    // One past the frame that the moment looks at, except at the very start, where both are 0. A
    // landing stamped 200 is shown until the counter passes 210.
    const int nextFrame = now.Session.GetFrameCounter();
    now.Toggles.Land = (now.Delayed.GroundUnder && IsShownAt(nextFrame, stamps.LastEnteredGround)) ||
                       (now.Toggles.OnWall && IsShownAt(nextFrame, stamps.LastEnteredWall));
    // The fall's height outlasts the landing motion and is cleared in the first grounded write
    // after it. DoFall must have set OnGround by then.
    if (!now.Toggles.Land && now.Toggles.OnGround) now.Floats.FallDistance = 0;
}

// The newest of the runner's powerups of that type; null also when it is dead.
PowerupEntity* FindLivingPowerup(const AnimationMoment& now, int type) {
    PowerupEntity* powerup = FindActivePowerup(now.Runner, type, now.Offset);
    return powerup && powerup->IsAlive(now.Offset) ? powerup : nullptr;
}

}  // namespace

void PlayerAnimationWriter::Initialize(Player& player, PlayerAnimator& animator) {
    _player = &player;
    _animator = animator.GetBaseAnimator();
    _animatorTriggers = Utils::Extensions::GetComponentInImmediateChildren<AnimatorTriggers>(player);
    _heldPowerup.emplace(player, *_animator);
    if (const Motion* respawn = _animator->FindClip("Respawn")) {
        // Half a second at 60 frames a second makes 30 frames, with fractions cut off. Without
        // such a clip the default stays.
        _respawnFrames = static_cast<int>(respawn->Length * GameController::FramesPerSecond);
    }
    // The 1 is added so that the end of a range can be drawn as well, such as 40 from {30, 40}.
    const auto draw = [](std::array<int, 2> range) { return Current<Chance>().Between(range[0], range[1] + 1); };
    _enterRaceFrameRange = {draw(EnterRaceStartFrameRange), draw(EnterRaceEndFrameRange)};
    ShiftStartFrames();
}

void PlayerAnimationWriter::ShiftStartFrames() { _startFrameVariance = Current<Chance>().Between(0, 30); }

PlayerAnimationData& PlayerAnimationWriter::GetAnimationData() const {
    // Goes through _player, so it may be called after Initialize but not before.
    return *_player->GetPlayerEntity()->GetAnimation();
}

void PlayerAnimationWriter::OnFrame() {
    if (!_player) return;
    // Without a game controller there is no round trip to go by, so nothing is written, yet the
    // held powerup's delay runs on.
    if (const GameController* race = GameController::Instance()) WriteAnimationData(race->GetRTTInFrames());
    _heldPowerup->UpdateHideDelay(FrameTime::Now().Step);
}

void PlayerAnimationWriter::WriteAnimationData(int roundTripFrames) {
    const AnimationMoment now(*_player->GetPlayerEntity(), roundTripFrames);
    DoEntry(now);
    DoFinish(now);
    DoCountdown(now);
    DoRun(now);
    DoFall(now);
    DetermineSlope(now);
    now.Toggles.IsAlive = !now.Current.LifeState.Died;
    DoVelocity(now);
    if (now.Frame <= now.Session.GetCountdownFrames()) return;

    // While frozen, the toggles of these steps keep their last values, so the runner holds its
    // pose. The steps after the block still run.
    if (!DoFreeze()) {
        DoRespawn(now);
        DoJump(now);
        DoClimb(now);
        DoVaulting(now);
        _heldPowerup->DoPowerup(now);
        DoAbilityAnimations(now);
        DoLand(now);
        DoPassive(now);
        now.Toggles.Hit = IsShownAt(now.Frame, now.Current._triggerHit, 1);
        if (_animatorTriggers) _animatorTriggers->UpdateTriggers(now.Runner, *_animator);
    }
    CatchAlls(now);
    ForceFixRewindArtifacts();
    // Comes last, because DoPassive compares with the value of the write before.
    _lastPassiveId = now.Delayed.AbilityState.ActivePassivePowerupId;
}

void PlayerAnimationWriter::DoEntry(const AnimationMoment& now) {
    if (_firstActingFrame < 0) _firstActingFrame = now.Frame;
    const int passed = now.Frame - _firstActingFrame;
    // Counted from the first write, not from the session's start. With 34 and 66 drawn, the
    // greeting is on from 34 to 66 frames after it.
    now.Toggles.RaceEnter = _enterRaceFrameRange[0] <= passed && passed <= _enterRaceFrameRange[1];
}

void PlayerAnimationWriter::DoCountdown(const AnimationMoment& now) const {
    constexpr int framesOnTheMarks = 90;
    const int start = now.Session.GetCountdownFrames();
    if (Onboarding::Instance() || now.Frame > start) return;
    // With a start at 300 and a variance of 12, the runner gets on its marks from frame 222 on,
    // and StartRun follows at 300. Later writes leave both alone.
    now.Triggers.Start = now.Frame >= start + _startFrameVariance - framesOnTheMarks;
    now.Triggers.StartRun = now.Frame >= start;
}

void PlayerAnimationWriter::DetermineSlope(const AnimationMoment& now) {
    const PlayerState::ContactPoint& ground = now.Current.Ground;
    if (now.Toggles.OnGround && !ground.Contacts.empty()) {
        // Without contacts the normal means nothing, so the last good one serves on, as in the
        // frame after leaving the ground.
        _lastKnownSlopeNormal = Utils::MathUtil::ToVector2(ground.Normal);
    }
    const bool isSloping = now.Toggles.OnGround && _lastKnownSlopeNormal.Y < std::cos(5 * DegreesToRadians);
    // The race runs towards greater X, so ground that leans back against the runner goes uphill. A
    // normal of (-0.17, 0.98) is a slope of about 10 degrees and passes the limit of 5.
    now.Toggles.SlopeUphill = isSloping && _lastKnownSlopeNormal.X < 0;
    now.Toggles.SlopeDownhill = isSloping && _lastKnownSlopeNormal.X > 0;
}

bool PlayerAnimationWriter::DoFreeze() const {
    const bool isFrozen = _animator->GetBool(PlayerAnimatorController::Hashes::Parameters::Toggle::Freeze);
    // Written every time, so a speed set elsewhere lasts no longer than until the next write.
    _animator->Speed = isFrozen ? 0 : 1;
    return isFrozen;
}

void PlayerAnimationWriter::DoRespawn(const AnimationMoment& now) const {
    const LifeState& life = now.Current.LifeState;
    // With a life beginning at 500 and a clip of 30 frames, this is on from 470 to 520. Its start
    // falls before the new life, which is why Death must yield to it below.
    now.Toggles.Respawn =
        life.LifeBegin - _respawnFrames <= now.Frame && now.Frame <= life.LifeBegin + TriggerBoolExtraLongFrameDuration;
    now.Toggles.Death = life.Died && !now.Toggles.Respawn;
}

// The hippo's rush is the one ability with parameters of its own: it bites whoever comes within reach.
void PlayerAnimationWriter::DoAbilityAnimations(const AnimationMoment& now) const {
    constexpr int hippoCharge = 7605;
    const PowerupConfig* ability = now.Session.GetConfig().TryGetPowerup(now.Runner.GetAbilityId());
    if (!ability || !ability->TriggersAbilityAnimation || ability->Id != hippoCharge) return;
    PowerupEntity* charge = FindLivingPowerup(now, hippoCharge);
    if (charge) now.Triggers.AbilityHippoTrigger = charge->GetAnimation()->WithinChompRange.Value > 0;
    const AnimatorStateInfo jaws = _animator->GetCurrentState(PlayerAnimatorController::Layers::UpperBody);
    const bool hasBitten = jaws.IsTag("HippoChomp") && jaws.NormalizedTime >= 0.95f;
    // Once someone came within reach, the loop keeps itself on even if they get away. It ends when
    // the bite is 95 percent through or the charge is gone.
    now.Toggles.AbilityHippoBiteLoop =
        charge && !hasBitten && (now.Toggles.AbilityHippoBiteLoop || now.Triggers.AbilityHippoTrigger);
}

void PlayerAnimationWriter::DoPassive(const AnimationMoment& now) const {
    if (now.Delayed.AbilityState.ActivePassivePowerupId == 0) return;
    // A passive's use shows as a step from 0 to an id between two neighbouring snapshots. Looking
    // one further back than Offset is why LongestOffset stops short of the oldest snapshot.
    const int before = now.Session.LocalGameOffline
                           ? _lastPassiveId
                           : now.Runner.GetPlayerState(now.Offset + 1).AbilityState.ActivePassivePowerupId;
    const PowerupConfig* passive = now.Session.GetConfig().TryGetPowerup(now.Runner.GetPassive());
    if (before == 0 && passive && passive->TriggerHitAnimationOnUse) now.ShowHit(0.5f, 0.5f);
}

void PlayerAnimationWriter::CatchAlls(const AnimationMoment& now) const {
    // DoFall calls a runner airborne after more than one frame, and a vault clears OnWall. This
    // fills the gap, so that the animator always has one of the three to go by.
    if (!now.Toggles.OnGround && !now.Toggles.OnWall) now.Toggles.InAir = true;

    // A leap that follows another keeps the toggle on, so no transition would begin it anew.
    if (!now.Toggles.ClimbLeap || now.Delayed.ClimbState.LeapFrame != now.DelayedFrame) return;
    const AnimatorStateInfo state = _animator->GetCurrentState();
    const bool isLeaping = state.IsTag("Climb Leap") || state.IsName("Climb Leap");
    // A leap that is less than three quarters through plays on. After the restart the time is low
    // again, so further writes in the same frame don't restart it.
    if (isLeaping && state.NormalizedTime >= 0.75f) _animator->Play(state.NameHash, 0);
}

// A death that was only predicted has no respawn to end it.
void PlayerAnimationWriter::ForceFixRewindArtifacts() const {
    if (_player->IsAlive() && _animator->GetCurrentState().IsName("Death")) {
        _animator->Play(Player::SkipCountdownAnimatorStartState, 0);
    }
}

}  // namespace Vantrell::Game
