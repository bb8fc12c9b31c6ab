/*
 * Loads a scene on top of the running one in which a bar fills for some seconds, and tells the
 * current Advertisements how it went. OnStart starts the music and the routine, and the routine
 * raises the reward once the time is up. Closing is a path of its own with its own event.
 */
#include "ui/account/house_video.h"

#include "app/audio/audio_pool.h"
#include "app/audio/ui_sounds.h"
#include "app/screens/base_scene.h"
#include "app/screens/scene_manager.h"
#include "platform/canvas/image.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

namespace {

constexpr std::string_view videoScene = "HouseVideo";

class HouseVideo final : public BaseScene {
public:
    static const ObjectType<HouseVideo> Type;

    // Raises OnClosed whether or not the time was up, so a listener must take the reward from
    // OnRewarded alone.
    void Close() {
        SceneManager::Unload(videoScene);
        Current<Advertisements>().OnClosed.Raise();
    }

    int DrawOrderPriority() const override { return DrawPriority::FocusOverlay + 1; }

private:
    void OnStart() override {
        _tune = QelmAudioPooler::PlayUiSound("VideoMusic");
        StartRoutine(Play());
    }
    void OnDestroy() override { _tune.Stop(/*allowFadeOut=*/true); }

    Routine Play() {
        // Unscaled steps keep the length the same while game time is slowed or stopped. With 5
        // seconds the bar stands at 0.4 after 2; a length of 0 skips the loop, and with it the
        // division.
        for (float played = 0; played < _seconds; played += FrameTime::Now().UnscaledStep) {
            _progress->SetFillAmount(played / _seconds);
            co_await NextFrame();
        }
        Current<Advertisements>().OnRewarded.Raise();
        PlayUiSound("ButtonClaimReady");
        _onWatched.Raise();
    }

    float _seconds = 5;
    Ref<FillableGraphic> _progress;
    AuthoredEvent<> _onWatched;
    PlayingSound _tune;
};
const ObjectType<HouseVideo> HouseVideo::Type{
    "HouseVideo",
    BaseScene::Type,
    Field<&HouseVideo::_seconds>(),
    Required<&HouseVideo::_progress>(),
    Field<&HouseVideo::_onWatched>(),
    Operation<&HouseVideo::Close>(),
};

}  // namespace

void HouseVideos::ShowVideo(std::string_view) { SceneManager::Load(videoScene, LoadMode::Additive, false); }

}  // namespace Vantrell::Game
