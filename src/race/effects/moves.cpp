// What a runner's own moves stir up: for as long as something holds, or once when something happens.
#include "app/audio/audio_pool.h"
#include "app/audio/ui_sounds.h"
#include "model/display/race_geometry.h"
#include "platform/objects/object_fields.h"
#include "platform/particles/particle_system.h"
#include "race/camera/gameplay_camera.h"
#include "race/effects/frame_stamp.h"
#include "race/effects/player_vfx.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Game {

namespace {

// While its conditions hold, the particles beside it play and its targets are active.
class EffectWhile final : public PlayerVfx {
public:
    static const ObjectType<EffectWhile> Type;

private:
    // Acts only on a change, so that particles aren't started afresh in each frame. Since _held is
    // empty at first and so equals neither true nor false, the first update applies its result in
    // either case, and also turns off targets that the template left active.
    void UpdateEffect(const Qelm::PlayerState&, int) override {
        const bool holds = ShouldEffect();
        if (std::exchange(_held, holds) == holds) return;
        for (SceneObject* target : _targets) {
            if (target) target->SetActive(holds);
        }
        if (auto* particles = GetComponent<ParticleSystem>()) holds ? particles->Play() : particles->Stop();
    }

    std::vector<Ref<SceneObject>> _targets;
    std::optional<bool> _held;
};

const ObjectType<EffectWhile> EffectWhile::Type{"EffectWhile", PlayerVfx::Type, Field<&EffectWhile::_targets>()};

// A new moment needs a name in the table below and a case in EffectOnce::FindFrame.
enum class RunnerMoment { Jump, DoubleJump, SlideJump, Land, Latch, ClimbLeap, Vault, Slam, Respawn, Finish };
constexpr auto DeclaredNames(RunnerMoment) {
    using enum RunnerMoment;
    return std::to_array<std::pair<RunnerMoment, const char*>>({
        {Jump, "Jump"},
        {DoubleJump, "DoubleJump"},
        {SlideJump, "SlideJump"},
        {Land, "Land"},
        {Latch, "Latch"},
        {ClimbLeap, "ClimbLeap"},
        {Vault, "Vault"},
        {Slam, "Slam"},
        {Respawn, "Respawn"},
        {Finish, "Finish"},
    });
}

// Plays the particles beside it and a sound where the runner was at a moment, if its conditions hold when that becomes
// known. What became known too late passes unshown.
class EffectOnce final : public PlayerVfx {
public:
    static const ObjectType<EffectOnce> Type;

private:
    // Has to be read before the first showing, since UpdateEffect then moves the object to a place
    // in the world.
    void Begin() override { _offset = GetTransform().GetLocalPosition(); }

    void UpdateEffect(const Qelm::PlayerState& state, int frame) override {
        const int happened = FindFrame(state);
        // The stamp advances before the other tests, so a moment that is too old or fails its
        // conditions is used up and doesn't show later. With 10 frames worth showing, a moment of
        // frame 100 can still show at 110 but not at 111.
        if (!_handled.Advance(happened) || frame - happened > _framesWorthShowing || !ShouldEffect()) return;

        const int oldestSnapshot = Runner().GetSession().UseRingBuffer() ? 20 : 0;
        // The frame given is the next to be simulated, so the newest position belongs to the one
        // before. At frame 105, a moment of frame 100 lies 4 frames back. The clamp keeps a moment
        // of this very frame from giving -1, and an old one from reaching past the oldest
        // snapshot.
        const int framesAgo = std::clamp(frame - 1 - happened, 0, oldestSnapshot);
        GetTransform().SetPosition(Utils::MathUtil::ToVector3(Runner().GetPosition(framesAgo)) + _offset);
        if (auto* particles = GetComponent<ParticleSystem>()) particles->Play();
        if (!_sound.empty()) QelmAudioPooler::PlaySound(&GetTransform(), _sound, AudioSpatialMode::StayStereo);
    }

    // In which the moment last came; 0 when the state tells of none.
    int FindFrame(const Qelm::PlayerState& state) {
        // Keeps small steps from counting as landings: with the air entered at frame 200, touching
        // ground at 205 gives nothing and at 206 gives 206.
        constexpr int framesOfARealFall = 6;
        const Qelm::PlayerJumpState& jump = state.JumpState;
        // The two frames may differ by one: for a window last known at 300, jumps at 299 to 301
        // count. Before any jump both may be 0, which does no harm as the stamp returned is then 0
        // as well.
        const bool wasSlideJump = std::abs(jump.NormalJumpFrame - state._lastKnownSlideJumpWindowFrame) <= 1;
        const int start = Runner().GetSession().GetCountdownFrames();
        // A stamp of 0 never gets past _handled, which starts there.
        const auto when = [](bool holds, int stamp) { return holds ? stamp : 0; };

        using enum RunnerMoment;
        switch (_moment) {
            case Jump:
                return jump.NormalJumpFrame;
            case DoubleJump:
                return jump.DoubleJumpFrame;
            case SlideJump:
                return when(wasSlideJump, jump.NormalJumpFrame);
            case Land:
                return when(jump.LastEnteredGround - jump.LastEnteredAir >= framesOfARealFall, jump.LastEnteredGround);
            case Latch:
                return when(state.ClimbState.IsLatched, state.ClimbState.LatchedFrame);
            case ClimbLeap:
                return state.ClimbState.LeapFrame;
            case Vault: {  // its frame moves on while it lasts
                // Only the update in which the vault begins returns its frame: for 50, 51, 52 the
                // results are 50, 0, 0. This changes _wasVaulting, so FindFrame must run just once
                // an update.
                const bool isVaulting = state.ClimbState.VaultFrame > 0;
                return when(!std::exchange(_wasVaulting, isVaulting), state.ClimbState.VaultFrame);
            }
            case Slam:
                return state.SlamState.EndFrame;
            case Respawn:
                // A life that begins no later than the end of the countdown is no respawn.
                return when(!state.LifeState.Died && state.LifeState.LifeBegin > start, state.LifeState.LifeBegin);
            case Finish:
                // FinishFrame counts from the start of the race, so the countdown is added: 180
                // and 1200 give 1380. If the confirmation comes more than _framesWorthShowing
                // after that, the finish passes unshown.
                return when(Runner().ServerConfirmedDone, start + state.FinishFrame);
        }
        return 0;
    }

    RunnerMoment _moment = RunnerMoment::Jump;
    int _framesWorthShowing = 10;
    SoundTag _sound;

    FrameStamp _handled;
    Vector3 _offset;
    bool _wasVaulting = false;
};

const ObjectType<EffectOnce> EffectOnce::Type{
    "EffectOnce",
    PlayerVfx::Type,
    Field<&EffectOnce::_moment>(),
    Field<&EffectOnce::_framesWorthShowing>(),
    Field<&EffectOnce::_sound>(),
};

class CameraShakeVfx final : public PlayerVfx {
public:
    static const ObjectType<CameraShakeVfx> Type;

private:
    void UpdateEffect(const Qelm::PlayerState& state, int) override {
        ShakeOffset2D* shaker = _player->IsMainPlayer() ? GameplayCamera::GetCameraShakeOffsetter() : nullptr;
        const float trauma = NOX::FixedMath::ToFloat(state.CameraTrauma.Trauma);
        // Squared, so that small shocks are felt little: 0.5 shakes with 0.25.
        if (shaker) shaker->SetShake(trauma * trauma);
    }
};

const ObjectType<CameraShakeVfx> CameraShakeVfx::Type{"CameraShakeVfx", PlayerVfx::Type};

}  // namespace

}  // namespace Vantrell::Game
