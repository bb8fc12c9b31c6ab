// Everything that runs: the open scenes with their objects, the data they share, and the frame that moves them on.
// There is one at a time, Current<World>(). The program calls RunFrame in its loop; a test calls it as often as it
// likes.
#pragma once

#include <array>
#include <functional>
#include <memory>
#include <span>
#include <vector>

#include "foundation/services/service.h"
#include "foundation/task.h"
#include "foundation/time/date_time.h"
#include "platform/frame/frame_system.h"
#include "platform/frame/frame_time.h"
#include "platform/scenes/scene_list.h"
#include "platform/window/input_event.h"

namespace Vantrell {

class AssetList;
class Component;
class ObjectLife;
class RoutineList;

// What there is to draw on, in pixels.
struct ScreenArea {
    enum class Turn : uint8_t { LandscapeLeft, LandscapeRight, Portrait, PortraitUpsideDown };
    struct Margins {
        float Left = 0, Top = 0, Right = 0, Bottom = 0;
    };

    int Width = 960;
    int Height = 540;
    bool HasPicture = false;  // else nobody looks, and nothing may be drawn; tests run whole screens like this
    bool IsLive = false;      // the next frame follows at once, so that what isn't ready may come later
    Turn Orientation = Turn::LandscapeLeft;
    Margins Covered{};  // by notches and round corners

    Vector2 GetSize() const { return {static_cast<float>(Width), static_cast<float>(Height)}; }
    Rect GetSafeArea() const {
        return {{Covered.Left, Covered.Bottom},
                GetSize() - Vector2(Covered.Left + Covered.Right, Covered.Bottom + Covered.Top)};
    }
};

class World {
public:
    World();
    ~World();
    World(const World&) = delete;
    World& operator=(const World&) = delete;

    // One frame, in the order of FrameStage. The time that passed is what Current<Clock>() says, or what is given.
    void RunFrame();
    void RunFrame(TimeSpan passed);

    FrameTime Time;
    SceneList Scenes;
    ScreenArea Screen;

    // What the screens ask for; the program's loop keeps to it.
    int FramesPerSecond = 60;
    bool HasVerticalSync = true;

    template <class System>
    System& Get() {
        return static_cast<System&>(Get(System::Type));
    }

    // Runs work at the start of the next frame. The only thing here that other threads may call.
    void Post(std::function<void()> work) { _post(std::move(work)); }

    // What the window tells. The systems of the next frame's Input stage find it in GetInput.
    void AddInput(const InputEvent& event) { _waitingInput.push_back(event); }
    std::span<const InputEvent> GetInput() const { return _input; }

    // The application goes to the background and comes back. The time between doesn't exist for the world.
    void Pause();
    void Resume();
    // Asks the program's loop to end. Components hear of it when the world ends.
    void Quit() { _isQuitting = true; }
    bool IsQuitting() const { return _isQuitting; }

    static World& Default();  // throws: a program makes its world first

    ObjectLife& GetObjectLife() { return *_objects; }
    AssetList& GetAssets() { return *_assets; }
    RoutineList& GetRoutines() { return *_routines; }

private:
    struct System {
        const AnyFrameSystemType* type;
        std::unique_ptr<FrameSystem> system;
    };
    FrameSystem& Get(const AnyFrameSystemType& type);
    void RunStage(FrameStage stage);
    void RunPostedWork();
    void Advance(TimeSpan passed);
    void RunFixedSteps();

    TaskContext _tasks;
    std::function<void(TaskContext::Work)> _post = TaskContext::OfThisThread();
    std::unique_ptr<AssetList> _assets;
    std::unique_ptr<ObjectLife> _objects;
    std::unique_ptr<RoutineList> _routines;
    std::vector<System> _systems;  // by order
    std::vector<InputEvent> _waitingInput, _input;
    TimeSpan _lastFrame;
    double _fixedTime = 0;  // that the fixed steps still have to catch up with
    bool _isPaused = false;
    bool _isQuitting = false;
    Use<World> _use{*this};
};

}  // namespace Vantrell
