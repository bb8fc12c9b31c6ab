// The race's camera. It follows the local runner once in each simulated frame, zooms by the states of the race's
// configuration in each displayed one, shakes, keeps the sky before itself, and carries the listener with the runner.
#pragma once

#include "foundation/event.h"
#include "platform/drawing/camera.h"
#include "platform/renderers/sprite_renderer.h"
#include "race/camera/high_view.h"
#include "race/camera/shake_offset.h"
#include "simulation/config/race_config.h"

namespace Vantrell::Qelm {
class PlayerEntity;
class QelmSession;
}  // namespace Vantrell::Qelm

namespace Vantrell::Game {

class GameplayCamera final : public Component {
public:
    static const ObjectType<GameplayCamera> Type;
    using EZoomState = Qelm::RaceConfig::EZoomState;

    static GameplayCamera* Get();  // null outside a race
    static Camera* GetCamera() { return Camera::GetMain(); }
    static bool IsZooming();
    static ShakeOffset2D* GetCameraShakeOffsetter();
    static bool SetSkyColors(Color top, Color middle, Color bottom, float middleHeight);  // false without a camera

    void SetupCamera(Qelm::PlayerEntity& runner);
    void SetZoomState(EZoomState state);
    EZoomState GetZoomState() const { return _currentCameraState; }
    void OnLocalPlayerShrink(int percent) { _shrinking |= percent <= 99; }  // in each frame for as long as it lasts

    void SpectateTeammate();

    Vector2 Offset;                // from the runner
    Vector2 CameraFirmness{1, 1};  // the share of the remaining way that it goes in a simulated frame
    float CamPanSpeed = 0.2f;      // the same while spectating

private:
    void OnCreate() override;
    void OnFrame() override;
    void OnLateFrame() override { FitSky(); }

    void EngineUpdate(int frame, int offset, bool inRewind);
    Vector2 GetTargetPosition() const;
    Qelm::PlayerEntity* FindTeammate() const;
    void ChooseZoomState();
    void AdvanceZoom();
    void FitSky();

    Ref<Camera> _camera;
    Ref<SpriteRenderer> _sky;
    Ref<Transform> _listener;
    Ref<ShakeOffset2D> _shake;

    Qelm::QelmSession* _session = nullptr;
    Qelm::PlayerEntity* _targetPlayer = nullptr;
    Subscription _simulatedFrames;

    Qelm::RaceConfig::CameraStateData _default, _from, _to;
    EZoomState _currentCameraState = EZoomState::DEFAULT;
    int _framesLeft = 0;  // of the way between the two
    bool _shrinking = false;
    int _finishedFrames = 0;
    bool _isSpectating = false;
    HighView _highView;
    float _usualHeight = 0;  // of the track that it shows without that view
};

}  // namespace Vantrell::Game
