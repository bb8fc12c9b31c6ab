/*
 * Checks tasks from their end in a TaskSource to the continuations that hear of it, then the
 * delays and timeouts that end by a timer. On a thread with a TaskContext, what was passed to Then
 * waits until that thread calls RunWaiting; without one, as in the first test, it runs at once.
 * Tests with a ManualTimer decide themselves when time passes, the others wait for real time.
 */
#include "foundation/task.h"

#include <gmock/gmock.h>
#include <map>
#include <string>
#include <thread>

namespace Vantrell {

namespace {

using namespace std::chrono_literals;
using testing::AnyOf;
using testing::ElementsAre;
namespace Extensions = Utils::Extensions;

// A timer for one thread, whose time passes only when told.
struct ManualTimer : Timer {
    void Start(std::chrono::milliseconds duration, std::function<void()> work) override {
        // The key is the moment when the work is due, not the duration, so work started at
        // different times sorts correctly.
        waiting.emplace(now + duration, std::move(work));
    }
    // Moves the time first, then runs what is due, earliest first. Each entry leaves the map
    // before its work is called, so that work may start a timer itself. Work started at 0 for 10ms
    // stays after Pass(9ms) and runs after Pass(1ms), as 10 <= 10.
    void Pass(std::chrono::milliseconds duration) {
        now += duration;
        while (!waiting.empty() && waiting.begin()->first <= now) waiting.extract(waiting.begin()).mapped()();
    }

    std::chrono::milliseconds now{0};
    std::multimap<std::chrono::milliseconds, std::function<void()>> waiting;
    // Makes this the timer that Delay and TimeoutAfter find, as no test hands it to them. Being
    // the last member, it is destroyed before the map.
    Use<Timer> use{*this};
};

std::exception_ptr Failure(const char* message) { return std::make_exception_ptr(std::runtime_error(message)); }

// Puts the states of a task into one text that a test can compare: still running, its value, or
// the message of the failure that Result throws.
template <class T>
std::string Outcome(const Task<T>& task) {
    if (!task.HasEnded()) return "running";
    try {
        if constexpr (std::is_void_v<T>) {
            task.Result();
            return "done";
        } else {
            return std::to_string(task.Result());
        }
    } catch (const std::exception& failure) {
        return failure.what();
    }
}

TEST(Task, EndsOnceAndTellsEveryoneWhoWaits) {
    TaskSource<int> source;
    std::vector<std::string> heard;
    const auto hear = [&](const Task<int>& task) { heard.push_back(Outcome(task)); };
    source.GetTask().Then(hear);
    source.GetTask().Then(hear);
    EXPECT_THAT(heard, ElementsAre());
    source.Complete(5);
    // The first end counts: neither another value nor a failure changes the 5, and a continuation
    // added afterwards still hears it.
    source.Complete(6);
    source.Fail(Failure("late"));
    source.GetTask().Then(hear);
    EXPECT_THAT(heard, ElementsAre("5", "5", "5"));
}

TEST(Task, ContinuesInTheNextFrameOfTheThreadThatWaits) {
    TaskContext context;
    TaskSource<> source;
    std::vector<std::string> order;
    source.GetTask().Then([&](const Task<>& task) {
        order.push_back("frame");
        // The task has already ended here, yet this must wait for another RunWaiting and not join
        // the round that is under way.
        task.Then([&](const Task<>&) { order.push_back("next frame"); });
    });
    // ThenInline passes the context by and runs on the thread that completes the source, so it has
    // run once join returns.
    source.GetTask().ThenInline([&](const Task<>&) { order.push_back("inline"); });
    std::thread([&] { source.Complete(); }).join();
    EXPECT_THAT(order, ElementsAre("inline"));
    context.RunWaiting();
    EXPECT_THAT(order, ElementsAre("inline", "frame"));
    context.RunWaiting();
    EXPECT_THAT(order, ElementsAre("inline", "frame", "next frame"));
}

TEST(Task, MayOutliveTheThreadThatWaits) {
    TaskSource<> before, after;
    bool hasRun = false;
    auto held = std::make_shared<int>();
    {
        TaskContext context;
        // The list holds copies of the sources, but a copy shares its task with the original, so
        // completing before and after reaches these continuations.
        for (const auto& source : {before, after}) {
            source.GetTask().Then([&hasRun, held](const Task<>&) { hasRun = true; });
        }
        // This continuation is queued but never run, and goes with the context. The one of after
        // finds its context gone. Both must let go of held, which leaves one owner.
        before.Complete();
    }
    after.Complete();
    EXPECT_FALSE(hasRun);
    EXPECT_EQ(held.use_count(), 1);
}

TEST(Delay, EndsInTimeUnlessCancelled) {
    ManualTimer timer;
    std::stop_source stop;
    const Task<> kept = Delay(10ms), cancelled = Delay(10ms, stop.get_token());
    timer.Pass(9ms);
    // Cancelling ends the task at once, 1ms before it is due, and the passing of that moment must
    // not change its outcome.
    stop.request_stop();
    EXPECT_EQ(Outcome(kept), "running");
    EXPECT_EQ(Outcome(cancelled), "The task was cancelled.");
    timer.Pass(1ms);
    EXPECT_EQ(Outcome(kept), "done");
    EXPECT_EQ(Outcome(cancelled), "The task was cancelled.");
}

TEST(Delay, DoesNotWaitForALongerOne) {
    Delay(1h);
    // Without a ManualTimer this runs in real time: if the timer took its work in order of
    // arrival, the loop would spin for an hour.
    const Task<> task = Delay(1ms);
    while (!task.HasEnded()) std::this_thread::yield();
}

TEST(TimeoutAfter, TakesWhatComesFirst) {
    ManualTimer timer;
    const auto complete = [](const TaskSource<int>& source) { source.Complete(5); };
    const auto fail = [](const TaskSource<int>& source) { source.Fail(Failure("no route")); };
    const struct {
        std::chrono::milliseconds after;
        std::function<void(const TaskSource<int>&)> end;
        const char* outcome;
    } cases[] = {
        {0ms, complete, "5"},
        {999ms, complete, "5"},
        {999ms, fail, "no route"},
        {1000ms, complete, "The operation has timed out."},
        {1000ms, fail, "The operation has timed out."},
    };
    for (const auto& [after, end, outcome] : cases) {
        TaskSource<int> source;
        const Task<int> task = Extensions::TimeoutAfter(source.GetTask(), 1s);
        EXPECT_EQ(Outcome(task), "running");
        timer.Pass(after);
        end(source);
        // Brings the timeout due after the source has ended too. At 999ms the source came first
        // and its outcome must stay; at 1000ms the timeout has already won before end is called.
        timer.Pass(1s);
        EXPECT_EQ(Outcome(task), outcome);
    }
}

TEST(TimeoutAfter, HoldsWhenThreadsRace) {
    TaskContext context;
    std::vector<std::jthread> threads;
    constexpr int count = 200;
    int ended = 0;
    for (int i = 0; i < count; ++i) {
        TaskSource<int> source;
        // The context runs this on the test's own thread, so ended needs no lock although the
        // sources end on others.
        Extensions::TimeoutAfter(source.GetTask(), 2ms).Then([&](const Task<int>& task) {
            EXPECT_THAT(Outcome(task), AnyOf("5", "The operation has timed out."));
            ++ended;
        });
        threads.emplace_back([source, i] {
            // Waits of 0 to 4ms lie on both sides of the 2ms timeout, so either may win, but each
            // task must end exactly once for the count to come out.
            std::this_thread::sleep_for(i % 5 * 1ms);
            source.Complete(5);
        });
    }
    while (ended < count) context.RunWaiting();
}

}  // namespace

}  // namespace Vantrell
