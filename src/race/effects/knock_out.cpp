// A runner goes up in a puff when it is knocked out. A powerup shows its own hit; for a wall or a hazard this does.
#include "app/audio/audio_pool.h"
#include "platform/drawing/camera.h"
#include "platform/objects/object_fields.h"
#include "race/driver/game_controller.h"
#include "race/effects/frame_stamp.h"
#include "race/effects/player_vfx.h"
#include "race/effects/splat.h"
#include "simulation/entities/level_objects.h"

namespace Vantrell::Game {

namespace {

class KnockOutEffect final : public PlayerVfx {
public:
    static const ObjectType<KnockOutEffect> Type;

private:
    void Begin() override { _deaths = _player->OnDied.Subscribe<&KnockOutEffect::Show>(this); }

    void Show(const Qelm::LifeState& life) {
        // Reports of the same knock-out are dropped here. After one shown for frame 500, a report
        // of 500 or 490 does nothing, while 503 shows the puff again.
        if (!_shown.Advance(life.LifeEnd)) return;
        _puff->Play();
        _player->PlaySound("death", _player->IsLocalPlayer());
        if (IsOnScreen()) GameController::Instance()->OnPlayerDiedOnScreen();

        // What killed the runner is asked first, so an entity of the game wins even if Splat is
        // set too. An id that finds no such entity leaves the choice to Splat: wall marks with it,
        // a scorch without it.
        if (dynamic_cast<Qelm::GameplayEntity*>(Runner().GetSession().GetEntity(life.KilledBy))) {
            _crash->Play();
            QelmAudioPooler::PlaySound(&GetTransform(), "MovingIslandKill", AudioSpatialMode::FollowStereo);
        } else if (life.Splat) {
            _crash->Play();
            _splat->Activate(_wallSplatDelayRange);
        } else {
            // Has to go without a delay, because ScorchEffect works through its hits once inside
            // Activate and not in later frames.
            _scorch->Activate(0);
        }
        _splat->ActivateBones(5);
    }

    // Without a main camera the runner counts as off screen.
    bool IsOnScreen() const {
        const Camera* camera = Camera::GetMain();
        return camera && Rect{{0, 0}, {1, 1}}.Contains(camera->WorldToViewport(GetTransform().GetPosition()).XY());
    }

    Ref<ParticleSystem> _puff, _crash;
    Ref<SplatEffect> _splat;
    Ref<ScorchEffect> _scorch;
    // Seconds. A wall halfway along its ray, with a nearness of 0.5, is marked after 0.05 at the
    // latest.
    FloatRange _wallSplatDelayRange{0, 0.1f};

    FrameStamp _shown;
    Subscription _deaths;
};

const ObjectType<KnockOutEffect> KnockOutEffect::Type{
    "KnockOutEffect",
    PlayerVfx::Type,
    Required<&KnockOutEffect::_puff>(),
    Required<&KnockOutEffect::_crash>(),
    Required<&KnockOutEffect::_splat>(),
    Required<&KnockOutEffect::_scorch>(),
    Field<&KnockOutEffect::_wallSplatDelayRange>(),
};

}  // namespace

}  // namespace Vantrell::Game
