// Results that come later. Who works on one ends its TaskSource, with a value or a failure; who waits for it attaches a
// continuation to the Task. A thread that works in frames, such as the main thread, has a TaskContext, which keeps its
// continuations until the next frame; those of other threads run where the task is ended.
// Any thread may use all of this, and nothing blocks. Continuations don't throw.
#pragma once

#include <cassert>
#include <chrono>
#include <deque>
#include <exception>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <stdexcept>
#include <stop_token>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

#include "foundation/services/service.h"

namespace Vantrell {

class TaskContext {
public:
    // Belongs to the thread that makes it and ends there. What then still waits in it never runs.
    TaskContext();
    ~TaskContext();
    TaskContext(const TaskContext&) = delete;
    TaskContext& operator=(const TaskContext&) = delete;

    // Runs, once a frame, what waits. What is added meanwhile waits for the next frame.
    void RunWaiting();

    // Hands work over to the calling thread: to its context or, when it has none, to whoever hands it over.
    using Work = std::function<void()>;
    static std::function<void(Work)> OfThisThread();

private:
    struct Queue;
    static thread_local std::shared_ptr<Queue> queueOfThisThread;
    std::shared_ptr<Queue> _queue;  // shared with the tasks that this thread waits for: they may end later than it
};

template <class T>
class TaskSource;

template <class T = void>
class Task {
public:
    using Value = std::conditional_t<std::is_void_v<T>, std::monostate, T>;
    using Continuation = std::function<void(const Task&)>;

    bool HasEnded() const {
        std::lock_guard lock(_state->mutex);
        return _state->HasEnded();
    }

    // Throws the failure of a task that failed. Only for a task that has ended.
    const Value& Result() const {
        assert(HasEnded());
        if (_state->failure) std::rethrow_exception(_state->failure);
        return *_state->value;
    }

    // Runs the continuation in the context of the calling thread once the task has ended.
    void Then(Continuation continuation) const {
        ThenInline(
            [handOver = TaskContext::OfThisThread(), continuation = std::move(continuation)](const Task& task) mutable {
                // Moved, so that what the continuation holds is also let go in that context.
                handOver([continuation = std::move(continuation), task] { continuation(task); });
            });
    }

    // Runs it on the thread that ends the task, or at once when the task has ended already.
    void ThenInline(Continuation continuation) const {
        {
            std::lock_guard lock(_state->mutex);
            if (!_state->HasEnded()) {
                _state->continuations.push_back(std::move(continuation));
                return;
            }
        }
        continuation(*this);
    }

private:
    friend class TaskSource<T>;

    struct State {
        bool HasEnded() const { return value || failure; }

        std::mutex mutex;
        std::optional<Value> value;
        std::exception_ptr failure;
        std::vector<Continuation> continuations;
    };

    Task() = default;

    std::shared_ptr<State> _state = std::make_shared<State>();
};

// The first outcome ends the task; all later ones are dropped. Copies are sources of the same task.
template <class T = void>
class TaskSource {
public:
    using Value = typename Task<T>::Value;

    Task<T> GetTask() const { return _task; }

    void Complete(Value value) const { End(std::move(value), nullptr); }
    void Complete() const requires std::is_void_v<T> { End(Value(), nullptr); }
    void Fail(std::exception_ptr failure) const { End(std::nullopt, std::move(failure)); }
    void EndLike(const Task<T>& ended) const { End(ended._state->value, ended._state->failure); }

private:
    void End(std::optional<Value> value, std::exception_ptr failure) const {
        assert(value || failure);
        const Task<T> task = _task;  // a continuation may destroy this source
        std::vector<typename Task<T>::Continuation> continuations;
        {
            std::lock_guard lock(task._state->mutex);
            if (task._state->HasEnded()) return;
            task._state->value = std::move(value);
            task._state->failure = std::move(failure);
            continuations.swap(task._state->continuations);
        }
        for (const auto& continuation : continuations) continuation(task);
    }

    Task<T> _task;
};

// Runs work after a while, on a thread of its own. Tests put one in its place whose time they move on.
class Timer {
public:
    virtual ~Timer() = default;
    virtual void Start(std::chrono::milliseconds duration, std::function<void()> work) = 0;

    static Timer& Default();
};

class TaskCancelled : public std::runtime_error {
public:
    TaskCancelled() : runtime_error("The task was cancelled.") {}
};

class TimeoutError : public std::runtime_error {
public:
    TimeoutError() : runtime_error("The operation has timed out.") {}
};

// Ends after this time, or fails with TaskCancelled as soon as it is cancelled.
Task<> Delay(std::chrono::milliseconds duration, std::stop_token cancellation = {});

namespace Utils::Extensions {

// Ends like the task, or fails with TimeoutError when the task takes longer. The task itself runs on in any case.
template <class T>
Task<T> TimeoutAfter(const Task<T>& task, std::chrono::milliseconds timeout) {
    const TaskSource<T> first;
    std::stop_source delay;
    task.ThenInline([first, delay](const Task<T>& ended) mutable {
        first.EndLike(ended);
        delay.request_stop();
    });
    Delay(timeout, delay.get_token()).ThenInline([first](const Task<>&) {
        first.Fail(std::make_exception_ptr(TimeoutError()));
    });
    return first.GetTask();
}

}  // namespace Utils::Extensions

}  // namespace Vantrell
