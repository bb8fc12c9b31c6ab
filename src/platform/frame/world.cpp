/*
 * Builds the world, moves its clock and runs a frame as a fixed row of stages. The clock moves
 * once, before the first stage, so that all stages of a frame see the same time. In a stage the
 * world's own work, if it has any, comes before that of the frame systems that asked for the
 * stage.
 */
#include "platform/frame/world.h"

#include <algorithm>
#include <cassert>
#include <stdexcept>

#include "foundation/log.h"
#include "foundation/time/clock.h"
#include "platform/frame/routine_list.h"
#include "platform/objects/object_life.h"
#include "platform/scenes/asset_list.h"

namespace Vantrell {

const FrameTime& FrameTime::Now() { return Current<World>().Time; }

World& World::Default() { throw std::logic_error("There is no world yet."); }

World::World()
    : _assets(std::make_unique<AssetList>()),
      _objects(std::make_unique<ObjectLife>()),
      _routines(std::make_unique<RoutineList>()),
      _lastFrame(Current<Clock>().Steady()) {
    auto types = AnyFrameSystemType::GetAll();
    // Systems of equal Order keep the order of GetAll. Place is then the index by which Get finds
    // a system without a search.
    std::ranges::stable_sort(types, {}, &AnyFrameSystemType::Order);
    for (const AnyFrameSystemType* type : types) {
        type->Place = _systems.size();
        _systems.push_back({type, type->Make()});
    }
}

World::~World() {
    // Components hear OnQuit before any scene is closed. The systems go last, in reverse order, so
    // they are still there while objects are being destroyed.
    _objects->RunOnAll(&Component::OnQuit);
    Scenes.CloseAll();
    _objects->RunDestroys();
    _assets.reset();
    while (!_systems.empty()) _systems.pop_back();
}

FrameSystem& World::Get(const AnyFrameSystemType& type) {
    assert(type.Place < _systems.size() && _systems[type.Place].type == &type);
    return *_systems[type.Place].system;
}

void World::Pause() {
    // The main loop calls this again and again in the background; only the first call tells the
    // components.
    if (std::exchange(_isPaused, true)) return;
    _objects->RunOnAll(&Component::OnPause);
}

void World::Resume() {
    if (!std::exchange(_isPaused, false)) return;
    // Without this, the first frame after a minute in the background would count a third of a
    // second.
    _lastFrame = Current<Clock>().Steady();
    _objects->RunOnAll(&Component::OnResume);
}

void World::Advance(TimeSpan passed) {
    // A hitch of 2 seconds counts as a third of one, and a negative time as 0.
    const double seconds = std::clamp(passed.TotalSeconds(), 0.0, double{FrameTime::LongestStep});
    Time.UnscaledStep = static_cast<float>(seconds);
    Time.Step = Time.UnscaledStep * Time.Scale;
    Time.SinceLaunch += Time.Step;
    Time.UnscaledSinceLaunch += Time.UnscaledStep;
    ++Time.FrameCount;
}

void World::RunFrame() {
    const TimeSpan now = Current<Clock>().Steady();
    if (!_isPaused) RunFrame(now - std::exchange(_lastFrame, now));
}

void World::RunFrame(TimeSpan passed) {
    if (_isPaused) return;
    Advance(passed);
    for (int stage = 0; stage < FrameStageCount; ++stage) {
        if (static_cast<FrameStage>(stage) == FrameStage::FixedStep) {
            RunFixedSteps();
        } else {
            RunStage(static_cast<FrameStage>(stage));
        }
    }
}

void World::RunFixedSteps() {
    // With a FixedStep of 0.02, a Step of 0.05 gives two runs and leaves 0.01 for the next frame.
    // A FixedStep of 0 gives none instead of looping forever.
    _fixedTime += Time.Step;
    for (; Time.FixedStep > 0 && _fixedTime >= Time.FixedStep; _fixedTime -= Time.FixedStep) {
        RunStage(FrameStage::FixedStep);
    }
}

// It includes what the answers of servers do. If one fails, the others run all the same, in the next frame.
void World::RunPostedWork() try { _tasks.RunWaiting(); } catch (const std::exception& exception) {
    Core::Log::Loggers::Engine.Error("What was posted to the main thread failed", exception);
}

void World::RunStage(FrameStage stage) {
    switch (stage) {
        case FrameStage::Input:
            RunPostedWork();
            // Posted work has just run, so input that it added still counts for this frame; what
            // comes later waits for the next.
            _input = std::exchange(_waitingInput, {});
            break;
        case FrameStage::Scenes:
            Scenes.ApplyRequests();
            _objects->FreeBuried();  // or the events of this frame would still reach what has just been closed
            break;
        case FrameStage::Start:
            _objects->RunStarts();
            break;
        case FrameStage::FixedStep:
            _objects->RunHook(AnyObjectType::FixedStep);
            _routines->RunDue(RoutineWait::Kind::FixedStep);
            break;
        case FrameStage::Frame:
            _objects->RunHook(AnyObjectType::Frame);
            break;
        case FrameStage::Routines:
            _routines->RunDue(RoutineWait::Kind::Frame);
            break;
        case FrameStage::LateFrame:
            _objects->RunHook(AnyObjectType::LateFrame);
            break;
        case FrameStage::EndOfFrame:
            _routines->RunDue(RoutineWait::Kind::EndOfFrame);
            break;
        case FrameStage::Destroy:
            _objects->RunDestroys();
            break;
        case FrameStage::Animate:
        case FrameStage::Layout:
        case FrameStage::Draw:
            break;
    }
    for (const System& system : _systems) {
        // Bit n of Stages stands for stage n, so stage 3 tests the value 8.
        if (system.type->Stages & 1u << static_cast<int>(stage)) system.system->Run(stage);
    }
}

}  // namespace Vantrell
