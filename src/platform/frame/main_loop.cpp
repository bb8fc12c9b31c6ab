#include "platform/frame/main_loop.h"

#include <algorithm>
#include <chrono>
#include <csignal>
#include <thread>

#include "foundation/plain_log.h"
#include "foundation/services/preferences.h"
#include "platform/drawing/drawing.h"

namespace Vantrell {

namespace {

void HandOver(World& world, Window& window) {
    for (const InputEvent& event : window.TakeEvents()) world.AddInput(event);
    if (window.HasLostPicture()) world.Get<Drawing>().PaintAnew();
    world.Screen.Width = window.GetWidth();
    world.Screen.Height = window.GetHeight();
    world.Screen.HasPicture = world.Screen.IsLive = true;
    using enum ScreenArea::Turn;
    world.Screen.Orientation = world.Screen.Width >= world.Screen.Height
                                   ? (window.IsUpsideDown() ? LandscapeRight : LandscapeLeft)
                                   : (window.IsUpsideDown() ? PortraitUpsideDown : Portrait);
}

// For whoever measures how long players wait for it.
void NoteNewest(World& world, std::string& newest) {
    const auto scenes = world.Scenes.GetAll();
    if (scenes.empty() || scenes.back()->GetName() == newest) return;
    newest = scenes.back()->GetName();
    Core::Log::Loggers::Scene.Debug("On the screen: {0}", newest);
}

// SIGTERM and its like, as when the system shuts down, end the loop like a closed window.
volatile std::sig_atomic_t askedToEndBy = 0;

void EndOnSignals() {
    for (const int signal : {SIGTERM, SIGINT, SIGHUP}) std::signal(signal, [](int number) { askedToEndBy = number; });
}

void LogEnd(const World& world) {
    std::string open;
    for (const LoadedScene* scene : world.Scenes.GetAll()) open += ' ' + scene->GetName();
    const std::string reason = askedToEndBy != 0    ? Format("the system sent signal {0}", int{askedToEndBy})
                               : world.IsQuitting() ? "the player chose to leave"
                                                    : "the window was closed";
    Core::Log::WriteLine(Core::Log::Severity::Information,
                         Format("The game ends, since {0}. Open are{1}", reason, open));
}

}  // namespace

void RunInWindow(World& world, Window& window) {
    EndOnSignals();
    using SteadyClock = std::chrono::steady_clock;
    auto nextFrame = SteadyClock::now();
    std::optional<bool> hasVerticalSync;
    std::string newest;
    auto& drawing = world.Get<Drawing>();
    drawing.IsPaintedByProcessor = window.IsPaintedByProcessor();
    while (!window.IsClosed() && !world.IsQuitting() && askedToEndBy == 0) {
        HandOver(world, window);
        if (window.IsInBackground()) {
            world.Pause();
            Current<Preferences>().Save();
            std::this_thread::sleep_for(std::chrono::milliseconds(50));
            continue;
        }
        world.Resume();
        const auto begin = SteadyClock::now();
        world.RunFrame();
        // With every frame, so that next to nothing of what the player has seen is lost if the program is killed.
        Current<Preferences>().Save();
        if (hasVerticalSync != world.HasVerticalSync) {
            hasVerticalSync = world.HasVerticalSync;
            window.SetVerticalSync(*hasVerticalSync);
        }
        if (drawing.GetPaintedPixels() > 0) {
            window.Present();
            NoteNewest(world, newest);
        }
        if (drawing.IsPaintedByProcessor && drawing.KeepsPace) {
            const std::chrono::duration<float> taken = SteadyClock::now() - begin;
            drawing.Pace.Note(taken.count() * world.FramesPerSecond, window.GetHeight());
        }
        // The display's pace comes first: a timer that is the least bit slower would make it miss a picture now and
        // then.
        const int share = world.HasVerticalSync ? 980'000 : 1'000'000;
        // A late frame doesn't make the next ones hurry.
        nextFrame += std::chrono::microseconds(share / std::max(world.FramesPerSecond, 1));
        nextFrame = std::max(nextFrame, SteadyClock::now());
        std::this_thread::sleep_until(nextFrame);
    }
    LogEnd(world);
}

}  // namespace Vantrell
