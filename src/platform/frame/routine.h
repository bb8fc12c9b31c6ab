// A sequence that goes on over many frames, written as one function. A component starts it:
//   Routine Shop::ShowOffers() {
//       co_await NextFrame();
//       for (const auto& offer : _offers) {
//           offer->FadeIn();
//           co_await Seconds(0.2f);
//       }
//       co_await Until([this] { return _isClosing; });
//       co_await FadeOut();  // another routine, to its end
//   }
//   StartRoutine(ShowOffers());
// It runs at once up to its first wait, and ends early when it is stopped or when the component's object is deactivated
// or destroyed. An exception ends only this routine; it is logged.
// Arguments that are references, and what a lambda has captured, must outlive the routine: give values instead.
#pragma once

#include <concepts>
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <utility>

namespace Vantrell {

class RoutineRun;

class Routine {
public:
    struct promise_type {
        Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { exception = std::current_exception(); }

        RoutineRun* run = nullptr;
        std::exception_ptr exception;
        std::exception_ptr* outerException = nullptr;  // where a routine that awaits this one looks for it
    };
    using Handle = std::coroutine_handle<promise_type>;

    Routine(Routine&& other) noexcept : _handle(std::exchange(other._handle, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(_handle, other._handle);
        return *this;
    }
    ~Routine() {
        if (_handle) _handle.destroy();
    }

    // A routine that awaits another one goes on when that has ended, and receives its exception.
    auto operator co_await() && { return Inner{std::exchange(_handle, nullptr)}; }

private:
    friend class RoutineList;
    explicit Routine(Handle handle) : _handle(handle) {}

    struct Inner {
        explicit Inner(Handle inner) : inner(inner) {}
        bool await_ready() const { return false; }
        void await_suspend(Handle outer);
        void await_resume() const {
            if (exception) std::rethrow_exception(exception);
        }
        Handle inner;
        std::exception_ptr exception;
    };

    Handle _handle;
};

// What a routine can wait for.
struct RoutineWait {
    enum class Kind : uint8_t { Frame, ScaledTime, UnscaledTime, Condition, FixedStep, EndOfFrame };

    bool await_ready() const { return false; }
    void await_suspend(Routine::Handle routine);
    void await_resume() const {}

    Kind kind;
    double seconds = 0;
    std::function<bool()> condition;
};
inline RoutineWait NextFrame() { return {RoutineWait::Kind::Frame, 0, {}}; }
inline RoutineWait Seconds(float scaled) { return {RoutineWait::Kind::ScaledTime, scaled, {}}; }
inline RoutineWait RealSeconds(float unscaled) { return {RoutineWait::Kind::UnscaledTime, unscaled, {}}; }
inline RoutineWait NextFixedStep() { return {RoutineWait::Kind::FixedStep, 0, {}}; }
inline RoutineWait EndOfFrame() { return {RoutineWait::Kind::EndOfFrame, 0, {}}; }  // after all is drawn
// Asked once a frame, from the next one on.
inline RoutineWait Until(std::function<bool()> condition) {
    return {RoutineWait::Kind::Condition, 0, std::move(condition)};
}

// To stop a routine or to ask whether it still runs. Dropping the handle changes nothing.
class RoutineHandle {
public:
    RoutineHandle() = default;
    explicit RoutineHandle(std::weak_ptr<RoutineRun> run) : _run(std::move(run)) {}
    bool IsRunning() const;
    void Stop();

private:
    std::weak_ptr<RoutineRun> _run;
};

// The result of a task (foundation/task.h): const auto& answer = co_await Result(task);
// A task that failed throws its failure here.
template <class Task>
auto Result(Task task) {
    struct Wait : RoutineWait {
        decltype(auto) await_resume() const { return ended.Result(); }
        Task ended;
    };
    return Wait{{RoutineWait::Kind::Condition, 0, [task] { return task.HasEnded(); }}, task};
}

}  // namespace Vantrell
