/*
 * Exercises an event whose handlers run in the order they were added. Handlers can be removed by
 * value, by object and method, or by ending a subscription. The tests then change the list in the
 * middle of a raise, destroy listeners and the event itself, let handlers throw, and add from
 * several threads. A random run at the end combines joining, leaving and nested raises.
 */
#include "foundation/event.h"

#include <array>
#include <gmock/gmock.h>
#include <memory>
#include <random>
#include <stdexcept>
#include <thread>

namespace Vantrell {

namespace {

using testing::ElementsAre;

struct Listener {
    std::vector<int> heard;
    void Hear(int value) { heard.push_back(value); }
};

TEST(Event, RunsHandlersInTheOrderAddedAndRemovesTheLastEqualOne) {
    Event<int> event;
    std::vector<int> order;
    const Handler<int> first = [&](int) { order.push_back(1); };
    const Handler<int> second = [&](int) { order.push_back(2); };
    event.Add(first);
    event.Add(second);
    event.Add(first);
    // The list is first, second, first. Removing the last equal one leaves first, second; removing
    // the earlier one would give 2, 1.
    event.Remove(first);
    event.Raise(0);
    EXPECT_THAT(order, ElementsAre(1, 2));
}

TEST(Event, KnowsAMethodOfAnObjectAgain) {
    Event<int> event;
    Listener one, other;
    event.Add<&Listener::Hear>(&one);
    event.Add<&Listener::Hear>(&other);
    // Object and method together identify the handler, so no copy of it has to be kept for the
    // removal.
    event.Remove<&Listener::Hear>(&one);
    event.Raise(7);
    EXPECT_THAT(one.heard, ElementsAre());
    EXPECT_THAT(other.heard, ElementsAre(7));
}

TEST(Event, CountsChangesDuringARaiseFromTheNextOneOn) {
    Event<> event;
    std::vector<int> order;
    const Handler<> last = [&] { order.push_back(3); };
    Handler<> first = [&] {
        order.push_back(1);
        // The running raise still calls `last`, though it is removed here, and doesn't reach the
        // handler added below. Hence 1, 3 and not 1, 4.
        event.Remove(last);
        event.Add([&] { order.push_back(4); });
    };
    event.Add(first);
    event.Add(last);
    event.Raise();
    EXPECT_THAT(order, ElementsAre(1, 3));
    // Without this the second raise would run `first` again and add one more handler.
    event.Remove(first);
    event.Raise();
    EXPECT_THAT(order, ElementsAre(1, 3, 4));
}

TEST(Event, NeverCallsAHandlerWhoseOwnerIsGone) {
    auto event = std::make_unique<Event<int>>();
    auto listener = std::make_unique<Listener>();
    Subscription subscription;
    // Unlike `Remove`, ending a subscription counts at once: the listener is destroyed before the
    // same raise gets to it, so a call would use freed memory. The second raise ends the
    // subscription and resets the listener once more, which must do no harm.
    event->Add([&](int) {
        subscription.End();
        listener.reset();
    });
    subscription = event->Subscribe<&Listener::Hear>(listener.get());
    event->Raise(1);
    event->Raise(2);

    subscription = event->Subscribe([](int) {});
    // The subscription outlives its event, so `End` must not touch the event any more.
    event.reset();
    subscription.End();
}

TEST(Event, ReachesThoseBehindAHandlerThatFailsAndThenTellsWhoRaisesIt) {
    Event<int> event;
    Listener last;
    for (const char* reason : {"no room", "no time"}) {
        event.Add([=](int) { throw std::runtime_error(reason); });
    }
    event.Add<&Listener::Hear>(&last);
    // Both failing handlers throw, but the raiser gets the first exception, and only after the
    // last handler has run.
    EXPECT_THAT([&] { event.Raise(1); }, testing::ThrowsMessage<std::runtime_error>("no room"));
    EXPECT_THAT(last.heard, ElementsAre(1));
}

// Handlers come, go and raise the event themselves, at random and in the middle of a raise.
TEST(Event, ReachesAllWhoStayAndNobodyWhoHasLeftWhateverHandlersDo) {
    struct Member {
        Subscription subscription;
        int joined = 0, calls = 0;  // it isn't there while `joined` is 0
    };
    std::minstd_rand random(5);
    std::array<Member, 8> members;
    Event<> event;
    int joins = 0, depth = 0, deeds = 100'000;
    // One deed for a random member: join if it is out, otherwise leave or raise the event.
    // Handlers call this again, so deeds happen within raises. The fixed seed makes a run
    // repeatable.
    std::function<void()> act = [&] {
        Member& member = members[random() % members.size()];
        if (--deeds < 0) return;
        if (member.joined == 0) {
            member.joined = ++joins;
            // The handler holds its own join number by value. Were it called after its member left
            // or joined anew, the numbers would differ.
            member.subscription = event.Subscribe([&, joined = joins] {
                EXPECT_EQ(member.joined, joined);
                ++member.calls;
                if (random() % 2 == 0) act();
            });
        } else if (random() % 2 == 0) {
            member.joined = 0;
            member.subscription.End();
        } else if (depth < 4) {
            std::array<std::pair<int, int>, 8> before;
            for (size_t i = 0; i < members.size(); ++i) before[i] = {members[i].joined, members[i].calls};
            ++depth;
            event.Raise();
            --depth;
            for (size_t i = 0; i < members.size(); ++i) {
                // Skips members who were out before the raise or have left since; one who left and
                // joined again has a new number. Those who stayed need at least one more call, and
                // nested raises may add further ones.
                if (before[i].first == 0 || before[i].first != members[i].joined) continue;
                EXPECT_GT(members[i].calls, before[i].second);
            }
        }
    };
    while (deeds > 0) act();
}

TEST(Event, KeepsEveryHandlerThatSeveralThreadsAddAtOnce) {
    constexpr int threads = 4, handlersEach = 300;
    Event<> event;
    int calls = 0;
    {
        std::vector<std::jthread> adding;
        for (int i = 0; i < threads; ++i) {
            adding.emplace_back([&] {
                for (int added = 0; added < handlersEach; ++added) event.Add([&] { ++calls; });
            });
        }
    }
    event.Raise();
    EXPECT_EQ(calls, threads * handlersEach);
}

}  // namespace

}  // namespace Vantrell
