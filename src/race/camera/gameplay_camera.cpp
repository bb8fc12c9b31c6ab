/*
 * Moves and zooms the race's camera on two clocks. EngineUpdate, called by the session for each
 * simulated frame, moves it toward its target and adds the shake; OnFrame, once per displayed
 * frame, advances the current zoom and then chooses the next state. They meet in Offset, the usual
 * height and the high view: AdvanceZoom supplies the first two, and EngineUpdate feeds them to the
 * high view, whose widening goes back into the zoom. The first frame with a race does nothing but
 * the setup.
 */
#include "race/camera/gameplay_camera.h"

#include <algorithm>

#include "app/audio/audio_pool.h"
#include "avatars/render/mesh_to_texture.h"
#include "foundation/log.h"
#include "model/display/race_geometry.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"
#include "platform/tweens/ease.h"
#include "race/actors/actor.h"
#include "race/camera/field_of_view_fixer.h"
#include "race/driver/game_controller.h"
#include "race/hud/duos.h"
#include "race/runner/player.h"
#include "race/tutorial/onboarding.h"
#include "simulation/config/qelm_config.h"

namespace Vantrell::Game {

const ObjectType<GameplayCamera> GameplayCamera::Type{
    "GameplayCamera",
    Required<&GameplayCamera::_camera>(),
    Required<&GameplayCamera::_sky>(),
    Required<&GameplayCamera::_listener>(),
    Field<&GameplayCamera::_shake>(),
    Field<&GameplayCamera::Offset>(),
    Field<&GameplayCamera::CameraFirmness>(),
    Field<&GameplayCamera::CamPanSpeed>(),
    Operation<&GameplayCamera::SpectateTeammate>(),
};

GameplayCamera* GameplayCamera::Get() { return InWorld<Ref<GameplayCamera>>(); }
bool GameplayCamera::IsZooming() { return Get() && Get()->_framesLeft > 0; }
ShakeOffset2D* GameplayCamera::GetCameraShakeOffsetter() { return Get() ? Get()->_shake.Get() : nullptr; }

bool GameplayCamera::SetSkyColors(Color top, Color middle, Color bottom, float middleHeight) {
    if (!Get()) return false;
    MaterialValues& sky = Get()->_sky->Overrides;
    sky.Colors = {{"_ColorTop", top}, {"_ColorMid", middle}, {"_ColorBot", bottom}};
    sky.Floats = {{"_Middle", middleHeight}};
    return true;
}

void GameplayCamera::OnCreate() {
    InWorld<Ref<GameplayCamera>>() = this;
    // The camera as placed in the scene is what SetZoomState falls back on when a state has no
    // data.
    _to = _default = {.Zoom = _camera->FieldOfView, .OffsetX = Offset.X, .OffsetY = Offset.Y};
}

void GameplayCamera::OnFrame() {
    const GameController* race = GameController::Instance();
    if (!race) return;
    if (!_targetPlayer) return SetupCamera(*race->LocalPlayerEntity);
    AdvanceZoom();
    ChooseZoomState();
    MeshToTexture::IsCameraZooming() = IsZooming();
    if (race->LocalPlayerActor) {
        Transform& view = race->LocalPlayerActor->GetTransform();
        // The listener stays with the local runner even while the camera watches the team mate.
        _listener->SetPosition(view.GetPosition());
        QelmAudioPooler::SetLocalPlayerView(&view);
    }
}

void GameplayCamera::SetupCamera(Qelm::PlayerEntity& runner) {
    _session = GameController::GetSession();
    _targetPlayer = &runner;
    _simulatedFrames = _session->OnFrameSimulatedEvent.Subscribe<&GameplayCamera::EngineUpdate>(this);
    // Needs the session set above, without which SetZoomState does nothing. AdvanceZoom then fills
    // in Offset and the usual height, on which the target position and the high view depend.
    SetZoomState(EZoomState::COUNTDOWN);
    AdvanceZoom();
    // Straight to the target, without the gradual approach of EngineUpdate; the distance to the
    // track is kept.
    GetTransform().SetPosition({GetTargetPosition(), GetTransform().GetPosition().Z});
    FitSky();
}

Vector2 GameplayCamera::GetTargetPosition() const {
    const Player* view = Player::GetPlayer(_targetPlayer->GetId());
    const Vector2 place =
        view ? view->GetPlaceToShow().XY() : Utils::MathUtil::ToVector2(_targetPlayer->GetPosition(0));
    return place + Offset - Vector2(0, _highView.Sinking);
}

void GameplayCamera::EngineUpdate(int, int, bool inRewind) {
    // Frames that are simulated again must not move the camera, or it would take several steps for
    // a single one.
    if (inRewind) return;
    if (Onboarding::Instance()) CameraFirmness = {1, 1};
    // Comes before the target is worked out, because GetTargetPosition subtracts the sinking found
    // here.
    _highView.Follow(*_targetPlayer, Offset.Y, _usualHeight);
    const float pan = std::clamp(CamPanSpeed, 0.0f, 1.0f);
    Vector3 place = GetTransform().GetPosition();
    // Covers a share of the remaining way: at 0.2 and a distance of 10 it goes 2, then 1.6, and so
    // on. A share of 1 keeps the camera fixed to its target.
    place += (GetTargetPosition() - place.XY()) * (_isSpectating ? Vector2(pan, pan) : CameraFirmness);
    if (_shake) {
        const double time = FrameTime::Now().SinceLaunch;
        // The shake becomes part of the position. The pull toward the target in the next frame
        // takes it out again, wholly at a firmness of 1.
        place += {_shake->GetHorizontalOffset(time), _shake->GetVerticalOffset(time)};
        GetTransform().SetRotation(Quaternion::FromEuler({0, 0, _shake->GetAngleOffset(time)}));
    }
    GetTransform().SetPosition(place);
}

Qelm::PlayerEntity* GameplayCamera::FindTeammate() const {
    const Qelm::PlayerEntity* local = _session ? _session->GetPlayer(_session->LocalPlayerId) : nullptr;
    return local ? _session->GetTeamMate(*local) : nullptr;
}

void GameplayCamera::SpectateTeammate() {
    if (Qelm::PlayerEntity* teammate = FindTeammate()) {
        _targetPlayer = teammate;
        _isSpectating = true;
        SetZoomState(EZoomState::DEFAULT_MIDRACE);
    }
}

void GameplayCamera::ChooseZoomState() {
    const Qelm::RaceConfig& config = _session->GetConfig().RaceConfig;
    // Negative during the countdown, 0 at its end.
    const int sinceStart = _session->GetFrameCounter() - _session->GetCountdownFrames();
    if (GameController::Instance()->HasLocalPlayerFinished(true)) {
        // Whoever watches the team mate sees the end of the race there.
        if (_isSpectating && GameController::Instance()->GetWinningTeam()) return SetZoomState(EZoomState::RACEEND);
        // Counts displayed frames after the finish and compares for equality, so the choice below
        // is made just once. A delay of 0 counts as 1, since the counter is already 1 at the first
        // comparison.
        if (++_finishedFrames != std::max(config.RaceEndAutoSpectateDelay, 1) || _isSpectating) return;
        const Qelm::PlayerEntity* teammate = FindTeammate();
        if (SpectateButton::SpectateButtonPressed() && teammate && !teammate->ServerConfirmedDone)
            return SpectateTeammate();
        SetZoomState(EZoomState::RACEEND);
    } else if (std::exchange(_shrinking, false)) {
        // The flag is cleared each time it is read. Once OnLocalPlayerShrink stops setting it, the
        // next frame falls through to the states below.
        SetZoomState(EZoomState::SHRINK);
    } else if (sinceStart > 0) {
        SetZoomState(EZoomState::DEFAULT_MIDRACE);
    } else if (sinceStart > config.RaceStartZoomDelay) {
        // Positive values are taken above, so this is for 0 and less. With a delay of -30 it holds
        // from -29 to 0, and the countdown state before that.
        SetZoomState(EZoomState::DEFAULT);
    } else if (sinceStart < 0) {
        SetZoomState(EZoomState::COUNTDOWN);
    }
}

void GameplayCamera::SetZoomState(EZoomState state) {
    // Asking for the current state changes nothing, so ChooseZoomState may do so in each frame
    // without restarting the zoom.
    if (state == EZoomState::INVALID || state == _currentCameraState || !_session) return;
    _framesLeft = 0;
    if (Onboarding::Instance()) {
        _currentCameraState = EZoomState::DEFAULT_MIDRACE;
    } else if (const auto* data = _session->GetConfig().RaceConfig.GetData(state)) {
        _currentCameraState = state;
        // Starts from what is shown now, so a zoom that is cut short goes on without a jump. The
        // widening is divided out because AdvanceZoom multiplies it in again: 30 shown at 1.5
        // starts from 20.
        _from = {.Zoom = _camera->FieldOfView / _highView.Widening, .OffsetX = Offset.X, .OffsetY = Offset.Y};
        _to = *data;
        _framesLeft = data->Duration;
    } else {
        _to = _default;
        Core::Log::Loggers::Game.Error("Unhandled Zoom State");
    }
}

void GameplayCamera::AdvanceZoom() {
    // While the race runs everybody sees equally far ahead, whatever the shape of the screen.
    if (_to.State == EZoomState::DEFAULT || _to.State == EZoomState::DEFAULT_MIDRACE)
        _to.Zoom = FieldOfViewFixer::FixedFieldOfView();
    float progress = 1;
    // With a duration of 4 the easing gets 0, 0.25, 0.5 and 0.75; after that progress stays 1 and
    // the target is held.
    if (_framesLeft > 0) progress = Eased(Ease(_to.EasingFunction), 1 - float(_framesLeft--) / float(_to.Duration));
    // An easing may overshoot. The offset is kept within its ends, while the zoom below may swing
    // past its target.
    const float share = std::clamp(progress, 0.0f, 1.0f);
    Offset = {std::lerp(_from.OffsetX, _to.OffsetX, share), std::lerp(_from.OffsetY, _to.OffsetY, share)};
    _camera->FieldOfView = std::lerp(_from.Zoom, _to.Zoom, progress);
    // Measured before the widening is applied. Otherwise the high view would work from a height
    // that it has itself enlarged.
    _usualHeight = _camera->GetHeightAt(-GetTransform().GetPosition().Z);
    _camera->FieldOfView *= _highView.Widening;
}

void GameplayCamera::FitSky() {
    Transform& sky = _sky->GetTransform();
    // One percent more than the picture needs, so that no edge shows. It is fitted anew in each
    // late frame, after the zoom has changed the field of view.
    const float height = _camera->GetHeightAt(sky.GetLocalPosition().Z) * 1.01f;
    sky.SetLocalScale({Vector2(height * _camera->GetAspect(), height) / _sky->GetRect().Size, 1});
}

}  // namespace Vantrell::Game
