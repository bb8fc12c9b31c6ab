/*
 * Runs coroutines as stacks, one for each started routine. Start takes a routine to its first wait
 * at once. The wait is kept in its run, and RunDue resumes the runs whose wait is over at a stage,
 * then drops those that have ended. An awaited routine goes on top of the same stack, so the
 * innermost one is resumed, and its exception passes to the one below.
 */
#include "platform/frame/routine.h"

#include "foundation/log.h"
#include "platform/frame/frame_time.h"
#include "platform/frame/routine_list.h"

namespace Vantrell {

// The pointer leads into the outer routine's frame, where this Inner lives until the await is
// over. Begin only puts the inner routine on the stack; the loop in Resume then runs it.
void Routine::Inner::await_suspend(Handle outer) {
    inner.promise().outerException = &exception;
    outer.promise().run->Begin(inner);
}

void RoutineWait::await_suspend(Routine::Handle routine) { routine.promise().run->Wait(*this); }

bool RoutineHandle::IsRunning() const {
    const auto run = _run.lock();
    return run && !run->IsOver();
}

void RoutineHandle::Stop() {
    if (const auto run = _run.lock()) run->Stop();
}

// One run

void RoutineRun::Begin(Routine::Handle routine) {
    routine.promise().run = this;
    _stack.push_back(routine);
}

void RoutineRun::Wait(RoutineWait wait) {
    const FrameTime& time = FrameTime::Now();
    _wait = std::move(wait);
    // Frame, time and condition waits can't end in the frame they began in: a NextFrame awaited in
    // frame 10 ends in frame 11.
    _frameOfWait = time.FrameCount;
    const bool isScaled = _wait.kind == RoutineWait::Kind::ScaledTime;
    _due = (isScaled ? time.SinceLaunch : time.UnscaledSinceLaunch) + _wait.seconds;
}

bool RoutineRun::IsDue(RoutineWait::Kind stage) {
    using Kind = RoutineWait::Kind;
    // These waits skip the frame check below, so several fixed steps in one frame can each resume
    // the routine.
    if (stage != Kind::Frame) return _wait.kind == stage;
    // The steps of the frames are rounded, so a wait of six frames must not take seven.
    constexpr double rounding = 1e-5;
    const FrameTime& time = FrameTime::Now();
    if (_frameOfWait == time.FrameCount) return false;
    switch (_wait.kind) {
        case Kind::Frame:
            return true;
        case Kind::ScaledTime:
            return time.SinceLaunch + rounding >= _due;
        case Kind::UnscaledTime:
            return time.UnscaledSinceLaunch + rounding >= _due;
        case Kind::Condition:
            return _wait.condition();
        case Kind::FixedStep:
        case Kind::EndOfFrame:
            break;
    }
    return false;
}

void RoutineRun::Resume() {
    _isRunning = true;
    std::exception_ptr failure;
    while (!IsOver()) {
        const size_t depth = _stack.size();
        const Routine::Handle current = _stack.back();
        current.resume();
        if (current.done()) {
            _stack.pop_back();
            // The exception is read before destroy, since it lies in the frame. A routine that
            // awaits this one gets it and is resumed next; without one it stays in failure for the
            // caller.
            failure = current.promise().exception;
            if (auto* outer = current.promise().outerException) *outer = std::exchange(failure, nullptr);
            current.destroy();
        } else if (_stack.size() == depth) {
            break;  // it waits
        }
    }
    _isRunning = false;
    // A routine that stops itself is still executing during Stop, and destroying it there would be
    // undefined, so its stack is cleared here.
    if (_isStopped) Clear();
    if (failure) std::rethrow_exception(failure);
}

void RoutineRun::Stop() {
    _isStopped = true;
    if (!_isRunning) Clear();
}

void RoutineRun::Clear() {
    // What a routine lets go may stop it once more.
    while (!_stack.empty()) {
        const Routine::Handle last = _stack.back();
        _stack.pop_back();
        last.destroy();
    }
}

// All runs

namespace {

// An exception ends only the routine that throws it.
void RunSafely(RoutineRun& run, auto step) {
    try {
        step();
    } catch (const std::exception& exception) {
        Core::Log::Loggers::Engine.Error("A routine failed", exception);
        // Needed when a condition throws: the routine itself is then still suspended and on the
        // stack.
        run.Stop();
    }
}

}  // namespace

RoutineHandle RoutineList::Start(Component& owner, Routine routine) {
    const auto run = std::make_shared<RoutineRun>(owner);
    if (!run->HasActiveOwner()) {
        Core::Log::Loggers::Engine.Error("{0} can't start a routine: it is gone, or {1} is inactive",
                                         owner.GetType().GetName(), owner.GetObject()->GetPath());
        return {};
    }
    _runs.push_back(run);
    run->Begin(std::exchange(routine._handle, nullptr));
    RunSafely(*run, [&] { run->Resume(); });
    return RoutineHandle(run);
}

void RoutineList::StopAllOf(const Component& owner) {
    for (size_t i = 0; i < _runs.size(); ++i) {
        if (_runs[i]->BelongsTo(owner)) _runs[i]->Stop();
    }
}

void RoutineList::EndInactive() {
    for (size_t i = 0; i < _runs.size(); ++i) {
        if (!_runs[i]->HasActiveOwner()) _runs[i]->Stop();
    }
}

void RoutineList::RunDue(RoutineWait::Kind stage) {
    // Those that are started meanwhile have run up to their first wait already.
    for (size_t i = 0, count = _runs.size(); i < count; ++i) {
        // The copy keeps the run alive and in reach when a routine starts another one and _runs
        // has to grow.
        const auto run = _runs[i];
        RunSafely(*run, [&] {
            if (!run->IsOver() && run->IsDue(stage)) run->Resume();
        });
    }
    std::erase_if(_runs, [](const auto& run) { return run->IsOver(); });
}

}  // namespace Vantrell
