/*
 * Brings work back to a thread that has a TaskContext, and runs timers on a thread of their own.
 * OfThisThread gives a function that any thread may call to queue work, which RunWaiting later
 * takes out and runs. That function shares the queue and may outlive the context, whose destructor
 * closes it; work that comes later is dropped. In Delay, the timer and the cancellation both act
 * on one TaskSource.
 */
#include "foundation/task.h"

#include <condition_variable>
#include <map>
#include <thread>

namespace Vantrell {

struct TaskContext::Queue {
    std::mutex mutex;
    std::deque<Work> waiting;
    bool isOpen = true;
};

thread_local std::shared_ptr<TaskContext::Queue> TaskContext::queueOfThisThread;

TaskContext::TaskContext() : _queue(std::make_shared<Queue>()) {
    assert(!queueOfThisThread);
    queueOfThisThread = _queue;
}

TaskContext::~TaskContext() {
    queueOfThisThread.reset();
    // Declared before the lock and so destroyed after it: destructors of dropped work may post
    // again without a deadlock.
    std::deque<Work> dropped;
    std::lock_guard lock(_queue->mutex);
    _queue->isOpen = false;
    dropped.swap(_queue->waiting);
}

void TaskContext::RunWaiting() {
    std::unique_lock lock(_queue->mutex);
    // Only what waits at the start is run, so work that queues more can't keep this loop going.
    // The second test is for work that calls RunWaiting itself and empties the queue.
    for (size_t count = _queue->waiting.size(); count > 0 && !_queue->waiting.empty(); --count) {
        Work work = std::move(_queue->waiting.front());
        _queue->waiting.pop_front();
        lock.unlock();
        work();
        // Cleared while unlocked, because destroying what the work captured may queue something
        // too.
        work = nullptr;
        lock.lock();
    }
}

std::function<void(TaskContext::Work)> TaskContext::OfThisThread() {
    if (!queueOfThisThread) return [](Work work) { work(); };
    return [queue = queueOfThisThread](Work work) {
        std::lock_guard lock(queue->mutex);
        if (queue->isOpen) queue->waiting.push_back(std::move(work));
    };
}

namespace {

class TimerThread : public Timer {
public:
    void Start(std::chrono::milliseconds duration, std::function<void()> work) override {
        {
            std::lock_guard lock(_mutex);
            // A multimap, so timers that end at the same moment are all kept.
            _waiting.emplace(Time::clock::now() + duration, std::move(work));
        }
        _changed.notify_one();
    }

private:
    using Time = std::chrono::steady_clock::time_point;

    void Run(std::stop_token stop) {
        std::unique_lock lock(_mutex);
        while (!stop.stop_requested()) {
            if (_waiting.empty()) {
                _changed.wait(lock, stop, [&] { return !_waiting.empty(); });
            } else if (const Time next = _waiting.begin()->first; next > Time::clock::now()) {
                // Wakes early only for a timer that ends before this one. Reading begin() is fine,
                // as only this thread removes entries.
                _changed.wait_until(lock, stop, next, [&] { return _waiting.begin()->first < next; });
            } else {
                // Taken out before unlocking, so that the work may start timers itself.
                auto due = _waiting.extract(_waiting.begin());
                lock.unlock();
                due.mapped()();
                due = {};
                lock.lock();
            }
        }
    }

    std::mutex _mutex;
    std::condition_variable_any _changed;
    std::multimap<Time, std::function<void()>> _waiting;
    std::jthread _thread{[this](std::stop_token stop) { Run(stop); }};  // last: it uses all of the above
};

}  // namespace

Timer& Timer::Default() {
    static TimerThread timer;
    return timer;
}

Task<> Delay(std::chrono::milliseconds duration, std::stop_token cancellation) {
    const TaskSource<> source;
    // If cancellation was already requested, the stop_callback calls this at once, while it is
    // being constructed.
    const auto cancel = [source] { source.Fail(std::make_exception_ptr(TaskCancelled())); };
    // The timer keeps this until the time is over, also when the delay was cancelled before.
    auto onCancellation = std::make_shared<std::stop_callback<decltype(cancel)>>(std::move(cancellation), cancel);
    Current<Timer>().Start(duration, [source, onCancellation] { source.Complete(); });
    return source.GetTask();
}

}  // namespace Vantrell
