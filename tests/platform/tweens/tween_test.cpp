// Curves, tweens and sequences, frame by frame.
#include <gmock/gmock.h>
#include <random>

#include "platform/tweens/place_tweens.h"
#include "support/log_capture.h"
#include "support/screens/test_stage.h"

namespace Vantrell {

namespace {

using testing::ElementsAre;
using testing::FloatNear;
using testing::Pointwise;

// Each curve is walked in thousandths, and a step that changes the value by more than 0.05 fails.
// Zero and one must be hit exactly, without tolerance.
TEST(Ease, EveryCurveLeadsFromZeroToOneWithoutJumps) {
    for (const auto& [ease, name] : DeclaredNames(Ease())) {
        float last = Eased(ease, 0);
        EXPECT_EQ(last, 0) << name;
        for (int i = 1; i <= 1000; ++i) {
            const float value = Eased(ease, static_cast<float>(i) / 1000);
            // std::exchange hands back the value of the step before and stores this one for the
            // next comparison.
            ASSERT_NEAR(value, std::exchange(last, value), 0.05f) << name << " at " << i;
        }
        EXPECT_EQ(last, 1) << name;
    }
}

// The table pins number, name and formula together, so a reordered enum fails here. OutCubic at
// 0.5, for instance, is 1 - 0.5³ = 0.875.
TEST(Ease, NumbersNamesAndValuesAreTheKnownOnes) {
    const struct {
        int number;
        std::string_view name;
        float time, value;
    } cases[] = {
        {0, "Unset", 0.5f, 0.75f},          {1, "Linear", 0.3f, 0.3f},
        {4, "InOutSine", 0.25f, 0.146447f}, {9, "OutCubic", 0.5f, 0.875f},
        {14, "InQuint", 0.5f, 0.03125f},    {18, "OutExpo", 0.5f, 0.96875f},
        {21, "OutCirc", 0.5f, 0.866025f},   {24, "OutElastic", 0.15f, 1.353553f},
        {26, "InBack", 0.5f, -0.087698f},   {28, "InOutBack", 0.25f, -0.099682f},
        {30, "OutBounce", 0.5f, 0.765625f}, {35, "InOutFlash", 0.5f, 0.5f},
    };
    for (const auto& [number, name, time, value] : cases) {
        // The number serves as an index, so the declared names must stand in the order of their
        // numbers, from 0 and without gaps.
        EXPECT_EQ(DeclaredNames(Ease())[number].second, name);
        EXPECT_NEAR(Eased(static_cast<Ease>(number), time), value, 1e-5f) << name;
    }
}

// Members are made from top to bottom and destroyed in reverse. So the Stage exists before the
// Object is created, Place can refer to that Object, and the Notes outlive the Stage whose
// callbacks write into them.
struct Tweens : testing::Test {
    // Linear easing keeps the expected numbers simple: halfway from 0 to 10 is 5.
    Tween MoveTo(float x, float seconds) { return TweenLocalPosition(Place, {x, 0}, seconds).SetEase(Ease::Linear); }
    float X() const { return Place.GetLocalPosition().X; }
    void Run(double seconds) { Stage.RunFor(seconds); }
    // X after each half second.
    std::vector<float> Watch(size_t count) {
        std::vector<float> seen;
        while (seen.size() < count) {
            // Time runs before the first reading, so the first entry is X at 0.5 s, and a count of
            // 3 takes 1.5 s.
            Run(0.5);
            seen.push_back(X());
        }
        return seen;
    }
    std::function<void()> Note(const char* what) {
        // Only the pointer is kept, so the text must outlive the tween, as a string literal does.
        return [this, what] { Notes.push_back(what); };
    }

    std::vector<std::string> Notes;
    TestStage Stage;
    SceneObject* Object = SceneObject::Create("Object");
    Transform& Place = Object->GetTransform();
};

// Pointwise also demands equal lengths, so a watched list must have as many entries as the
// expected one.
auto Are(const std::vector<float>& values) { return Pointwise(FloatNear(0.01f), values); }

TEST_F(Tweens, ReadTheirStartAfterTheDelayAndEndExactly) {
    const Tween tween = MoveTo(10, 1).SetDelay(0.5f).OnStart(Note("start")).OnComplete(Note("end"));
    Run(0.4);
    // Moved while the delay still runs. At 1.0 s the tween is half done, and 6 is the middle
    // between 2 and 10; a start read at creation would give 5.
    Place.SetLocalPosition({2, 0});
    EXPECT_THAT(Notes, ElementsAre());
    Run(0.6);
    EXPECT_NEAR(X(), 6, 0.01f);
    EXPECT_TRUE(tween.IsAlive());
    Run(0.5);
    EXPECT_EQ(X(), 10);
    EXPECT_FALSE(tween.IsAlive());
    EXPECT_THAT(Notes, ElementsAre("start", "end"));
}

// The target shows even during the delay, so the first half second still reads 10; then the way
// leads back to 0, where the object was.
TEST_F(Tweens, FromShowsItsValueAtOnceAndLeadsBack) {
    MoveTo(10, 1).SetDelay(0.5f).From();
    EXPECT_EQ(X(), 10);
    EXPECT_THAT(Watch(3), Are({10, 5, 0}));
}

// Restart begins each pass at 0, Yoyo turns round, and Incremental goes on from where the last
// pass ended, up to 30. The three passes last 3 s, so the seventh reading shows that the end value
// stays.
TEST_F(Tweens, LoopAloneAndAsSequences) {
    const std::pair<LoopType, std::vector<float>> cases[] = {
        {LoopType::Restart, {5, 10, 5, 10, 5, 10, 10}},
        {LoopType::Yoyo, {5, 10, 5, 0, 5, 10, 10}},
        {LoopType::Incremental, {5, 10, 15, 20, 25, 30, 30}},
    };
    for (const auto& [type, expected] : cases) {
        // The run before ended at 10 or 30, and a tween starts from where it finds its target.
        Place.SetLocalPosition({});
        MoveTo(10, 1).SetLoops(3, type);
        EXPECT_THAT(Watch(7), Are(expected));
        Place.SetLocalPosition({});
        // Looping the outer of two nested sequences must give the same path as looping the tween
        // itself.
        Sequence(*Object).Append(Sequence(*Object).Append(MoveTo(10, 1))).SetLoops(3, type);
        EXPECT_THAT(Watch(7), Are(expected));
    }
}

TEST_F(Tweens, PartsOnOneValueFollowEachOtherThereAndBack) {
    // The second part starts at 10, where the first one ended. One pass takes 2.5 s, and the way
    // back plays the parts in reverse, the pause included: 7, 10, 10, 5, 0.
    Sequence(*Object).Append(MoveTo(10, 1)).AppendPause(0.5f).Append(MoveTo(4, 1)).SetLoops(2, LoopType::Yoyo);
    EXPECT_THAT(Watch(10), Are({5, 10, 10, 7, 4, 7, 10, 10, 5, 0}));
}

// Each name carries the second at which its call is due. Join starts b together with a, so its
// delay of 0.5 and length of 1.5 end at 2; the empty tween adds no time, and c follows from 2 to
// 3. The inserted d ends at 0.2 + 0.3 = 0.5.
TEST_F(Tweens, SequencesPlaceTheirPartsInTime) {
    const auto part = [&](const char* name, float seconds) { return CallAfter(*Object, seconds, Note(name)); };
    const Sequence sequence = Sequence(*Object)
                                  .Append(part("a 1", 1))
                                  .Join(part("b 2", 1.5f).SetDelay(0.5f))
                                  .Append(Tween())
                                  .Append(part("c 3", 1))
                                  .Insert(0.2f, part("d 0.5", 0.3f))
                                  .AppendCall(Note("e 3"));
    EXPECT_EQ(sequence.GetPassDuration(), 3);
    Run(2);
    EXPECT_THAT(Notes, ElementsAre("d 0.5", "a 1", "b 2"));
    Run(1);
    EXPECT_THAT(Notes, ElementsAre("d 0.5", "a 1", "b 2", "c 3", "e 3"));
}

// A sequence of sequences, whose parts follow each other; the same for the same numbers.
Tween MakeAnyTween(Transform& place, std::minstd_rand& numbers, std::string& calls, int depth) {
    // The generator stays below 2^31, so the shifted number fits an int and the result lies
    // between 0 and count - 1.
    const auto pick = [&](int count) { return static_cast<int>(numbers() >> 5) % count; };
    // May be 0, so parts without any length occur too.
    const float seconds = static_cast<float>(pick(6)) / 10;
    Tween made;
    if (depth > 0 && pick(4) > 0) {
        const Sequence sequence(place);
        // Makes one to four parts. Each level lowers the depth, and at depth 0 only a call or a
        // move can be made, which ends the recursion.
        for (int i = pick(4); i >= 0; --i) sequence.Append(MakeAnyTween(place, numbers, calls, depth - 1));
        made = sequence;
    } else if (pick(2) == 0) {
        // The letter is picked now, not when the call happens, so the frames have no influence on
        // the numbers drawn. The string is held by reference and must outlive the tween.
        made = CallAfter(place, seconds, [&calls, letter = char('a' + pick(26))] { calls += letter; });
    } else {
        made = TweenLocalPosition(place, {static_cast<float>(pick(20)), 0}, seconds);
    }
    if (pick(3) == 0) made.SetLoops(2 + pick(2), LoopType(pick(3)));
    if (pick(5) == 0) made.SetDelay(0.2f);
    return made;
}

// The same random tween plays for the same time in 200, 90 and 9 frames. At up to 2.45 s, nine
// frames are long enough to swallow several short parts at once, yet calls, their order and the
// final place must agree.
TEST_F(Tweens, ShowAndCallTheSameHoweverLongFramesAre) {
    for (uint32_t seed = 1; seed < 300; ++seed) {
        std::vector<std::pair<std::string, float>> ends;
        for (const int frames : {200, 90, 9}) {
            std::string calls;
            std::minstd_rand numbers(seed);
            // Small neighbouring seeds give first numbers that lie close together; a few steps
            // spread them out.
            numbers.discard(9);
            Place.SetLocalPosition({});
            MakeAnyTween(Place, numbers, calls, 2);
            // Lengths and delays are multiples of 0.1, and the extra 0.05 stops the run between
            // them. So rounding can't decide whether a call at the very end was still made.
            const double seconds = 0.05 + seed % 25 * 0.1;
            for (int i = 0; i < frames; ++i) Stage.World.RunFrame(TimeSpan::FromSeconds(seconds / frames));
            // A tween left over would move Place in the next round and write into a string that is
            // gone by then.
            KillTweens(Place);
            ends.emplace_back(calls, X());
            // The first round compares with itself; the later ones compare with the 200 frames.
            EXPECT_EQ(calls, ends[0].first) << seed;
            EXPECT_NEAR(X(), ends[0].second, 0.05f) << seed;
        }
    }
}

TEST_F(Tweens, PauseJumpCompleteAndKill) {
    const Tween tween = Sequence(*Object).Append(MoveTo(10, 1)).AppendCall(Note("between")).Append(MoveTo(30, 1));
    tween.Pause();
    Run(1);
    EXPECT_EQ(X(), 0);
    // Half of the second part, from 10 to 30, is 20. The jump applies at once, even while paused.
    tween.JumpTo(1.5f);
    EXPECT_EQ(X(), 20);
    tween.JumpTo(0);
    tween.Resume();
    EXPECT_THAT(Watch(1), Are({5}));
    // The jump to 1.5 passed the call at 1 s without making it.
    EXPECT_THAT(Notes, ElementsAre());
    // Completing, unlike jumping, makes the calls that still lie ahead.
    tween.Complete();
    EXPECT_EQ(X(), 30);
    EXPECT_THAT(Notes, ElementsAre("between"));

    MoveTo(0, 1).SetId("move").OnComplete(Note("killed"));
    TweenScale(Place, {2, 2, 2}, 1);
    Run(0.5);
    // The move has come from 30 to 15 and stays there. Killing it first keeps CompleteTweens from
    // taking it to 0, and its OnComplete is not called.
    KillTweens("move");
    CompleteTweens(Place);
    EXPECT_EQ(Place.GetLocalScale(), Vector3(2, 2, 2));
    EXPECT_THAT(Watch(1), Are({15}));
    EXPECT_THAT(Notes, ElementsAre("between"));
}

// An endless loop has no last pass, so completing takes the end of the first one. After 3.3 s the
// place would be near 3, 7 or 33, depending on the type, but all must finish at 10.
TEST_F(Tweens, WhatLoopsForeverCompletesAsAfterItsFirstPass) {
    for (const LoopType type : {LoopType::Restart, LoopType::Yoyo, LoopType::Incremental}) {
        for (const bool isLoopInside : {false, true}) {
            Place.SetLocalPosition({});
            const Sequence inner = Sequence(*Object).Append(MoveTo(10, 1));
            inner.SetLoops(Tween::Forever, type);
            const Tween tween = isLoopInside ? Sequence(*Object).Append(inner) : inner;
            Run(3.3);
            EXPECT_TRUE(tween.IsAlive());
            tween.Complete();
            EXPECT_EQ(X(), 10);
            EXPECT_FALSE(tween.IsAlive());
        }
    }
}

TEST_F(Tweens, CallbacksMayCompleteOrKillTheirOwnSequence) {
    // Declared ahead of the callbacks, which hold it by reference and need the handle that is
    // assigned only once the sequence is built.
    Tween tween;
    const auto complete = [&] {
        Notes.push_back(tween.IsAlive() ? "alive" : "over");
        tween.Complete();
        Notes.push_back(Format("{0}", X()));
    };
    tween = Sequence(*Object).AppendPause(0.5f).AppendCall(complete).Append(MoveTo(10, 1)).OnComplete(complete);
    EXPECT_THAT(Watch(2), Are({10, 10}));
    // The call at 0.5 s notes "alive" and completes the sequence, which calls the same function
    // again from within as OnComplete. That inner call finds the tween over and notes 10, then the
    // outer one goes on and notes 10 as well.
    EXPECT_THAT(Notes, ElementsAre("alive", "over", "10", "10"));

    // Had the sequence gone on after the kill, X would have come down from 10 to 5.
    tween = Sequence(*Object).AppendCall([&] { tween.Kill(); }).Append(MoveTo(0, 1));
    EXPECT_THAT(Watch(1), Are({10}));
}

TEST_F(Tweens, EndSilentlyWithTheirTargetAndSurviveExceptions) {
    SceneObject* other = SceneObject::Create("Other");
    const Tween lost = TweenScale(other->GetTransform(), {}, 1).OnComplete(Note("lost"));
    Sequence(*Object)
        .Append(TweenScale(other->GetTransform(), {}, 0.5f))
        .AppendCall([] { throw std::runtime_error("no"); })
        .Append(MoveTo(10, 0.5f));
    const LogCapture log;
    other->Destroy();
    // The part whose target is gone still takes its 0.5 s, so the move starts after it. The
    // exception is logged and doesn't stop the sequence.
    EXPECT_THAT(Watch(3), Are({0, 10, 10}));
    EXPECT_FALSE(lost.IsAlive());
    EXPECT_THAT(Notes, ElementsAre());
    EXPECT_THAT(log.Lines(), ElementsAre(testing::HasSubstr("A tween failed")));
}

TEST_F(Tweens, PunchesAndShakesKeepTheirBoundsAndEndWhereTheyBegan) {
    // Gives the least and greatest X of 120 frames, and also checks that the object is back
    // exactly where it began.
    const auto watchBounds = [&] {
        std::pair<float, float> bounds{X(), X()};
        for (int frame = 0; frame < 120; ++frame) {
            Stage.RunFrames(1);
            bounds = {std::min(bounds.first, X()), std::max(bounds.second, X())};
        }
        EXPECT_EQ(Place.GetLocalPosition(), Vector3(100, 0));
        return bounds;
    };
    Place.SetLocalPosition({100, 0});
    // With 0 as the last argument the punch never swings back past its start; with 1, below, it
    // goes 7.5 beyond it.
    Punch(Place, PunchDimension::Position, {10, 0}, 4, 1, 0);
    EXPECT_THAT(watchBounds(), testing::Pair(100, FloatNear(110, 0.1f)));
    Punch(Place, PunchDimension::Position, {10, 0}, 4, 1, 1);
    EXPECT_THAT(watchBounds(), testing::Pair(FloatNear(92.5f, 0.1f), FloatNear(110, 0.1f)));
    Shake(Place, PunchDimension::Position, 10, 4);
    const auto [least, most] = watchBounds();
    // A shake is random, so only its limits are fixed: within 10 of the start, and to both sides
    // of it.
    EXPECT_TRUE(least >= 90 && least < 100 && most > 100 && most <= 110);
}

TEST_F(Tweens, TurnsGoTheWholeWay) {
    TweenTurn(Place, {0, 0, 360}, 2).SetEase(Ease::Linear);
    Run(0.5);
    // After a quarter of the time the turn stands at 90 degrees, so the point (1, 0) lies at (0,
    // 1). The shortest way to 360 degrees would be no turn at all.
    EXPECT_NEAR(Place.ToWorld({1, 0}).Y, 1, 0.001f);
}

}  // namespace

}  // namespace Vantrell
