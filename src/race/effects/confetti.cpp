// Confetti from the top of the screen, once the server has confirmed the player's finish. Of teams only the winners
// get it.
#include "app/audio/audio_pool.h"
#include "platform/drawing/camera.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"
#include "platform/particles/particle_system.h"
#include "race/driver/game_controller.h"
#include "race/effects/player_vfx.h"
#include "simulation/config/qelm_config.h"

namespace Vantrell::Game {

namespace {

// Plays one burst of confetti for the local player. Begin turns the configured delay into seconds,
// and UpdateEffect counts it down from the server's confirmation, then waits for a position and
// picks the colours that belong to it. _done makes this happen once, and it also tells OnLateFrame
// to start keeping the effect in view.
struct ConfettiParams {
    int FinishingPosition = 0;
    Gradient ColourRange;

    static constexpr auto Fields() {
        return FieldList(Field<&ConfettiParams::FinishingPosition>(), Field<&ConfettiParams::ColourRange>());
    }
};

class Confetti final : public PlayerVfx {
public:
    static const ObjectType<Confetti> Type;

private:
    void Begin() override {
        const int frames = Runner().GetSession().GetConfig().RaceConfig.RaceEndConfettiDelay;
        _delay = static_cast<float>(frames) / GameController::FramesPerSecond;
    }

    void UpdateEffect(const Qelm::PlayerState&, int) override {
        if (_done || !_player->IsLocalPlayer() || !Runner().ServerConfirmedDone) return;
        // Goes on below zero while the position is still unknown, so the confetti starts as soon
        // as that arrives.
        _delay -= FrameTime::Now().Step;
        const std::optional<int> position = FindPosition();
        if (_delay > 0 || !position) return;
        // Set before the test for teams, so a team that didn't win is settled too and isn't looked
        // at again.
        _done = true;
        if (Runner().Team && *position != 1) return;

        const auto params = std::ranges::find(_params, *position, &ConfettiParams::FinishingPosition);
        // Without an entry for this position the effect plays in the colours it already has.
        if (params != _params.end()) _effect->StartColor = params->ColourRange;
        _effect->Play();
        QelmAudioPooler::PlayUiSound("Confetti", /*forcePlay=*/true);
    }

    std::optional<int> FindPosition() const {
        if (!Runner().Team) return Runner().GetRacePosition(0);
        const Qelm::QelmTeam* winners = GameController::Instance()->GetWinningTeam();
        // No winner is known yet. UpdateEffect takes the empty result as a reason to ask again
        // next time.
        if (!winners) return {};
        return winners == Runner().Team ? 1 : 2;
    }

    void OnLateFrame() override {
        const Camera* camera = Camera::GetMain();
        if (!_done || !camera) return;
        // The distance from the camera to the plane where Z is 0: a camera at -10 gives 10. The
        // point at that depth is then placed by X and Y, in the middle of the screen's width.
        const float distance = std::abs(camera->GetTransform().GetPosition().Z);
        _effect->GetTransform().SetPosition(camera->ViewportToWorld({0.5f, _height, distance}).XY());
    }

    Ref<ParticleSystem> _effect;
    std::vector<ConfettiParams> _params;
    float _height = 0.9f;  // a share of the screen's

    float _delay = 0;
    bool _done = false;
};

const ObjectType<Confetti> Confetti::Type{
    "Confetti",
    PlayerVfx::Type,
    Required<&Confetti::_effect>(),
    Field<&Confetti::_params>(),
    Field<&Confetti::_height>(),
};

}  // namespace

}  // namespace Vantrell::Game
