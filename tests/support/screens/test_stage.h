// A world for a test, with a clock that only moves when the test runs frames, and files that exist for the test only.
// Screens that read the model take a TestGame, which is a stage too.
//   TestStage stage;
//   stage.Open("Report");
//   stage.Tap("Reasons/Switch");
//   EXPECT_EQ(stage.TextOf("Send"), "Send");
// Objects are named by paths: each name is that of an object somewhere inside the one before. What a player couldn't
// do is thrown, and so fails the test: to touch or read what is hidden or covered, or what could be either of two.
#pragma once

#include <random>

#include "foundation/services/chance.h"
#include "platform/canvas/canvas.h"
#include "platform/frame/world.h"
#include "platform/objects/scene_object.h"
#include "platform/text/text.h"
#include "support/memory_files.h"
#include "support/test_clock.h"

namespace Vantrell {

// The real files below the data folder, with those of the test before them.
class TestFiles : public MemoryFiles {
public:
    std::optional<std::string> Read(std::string_view path) override;
    std::vector<std::string> List(std::string_view folder) override;
    std::vector<std::string> ListFolders(std::string_view folder) override;

    std::string& operator[](const std::string& path) { return Files[path]; }
};

// The same in every run.
class RepeatedChance : public Chance {
public:
    int Next(int count) override { return static_cast<int>(_numbers() % count); }

private:
    std::minstd_rand _numbers;
    Use<Chance> _use{*this};
};

class TestStage {
public:
    static constexpr int FramesPerSecond = 30;

    void RunFrames(int count);
    void RunFor(double seconds);
    void Settle() { RunFor(0.6); }  // until what opens or closes has come to rest
    void Resize(int width, int height);

    // Opens a scene on top of the others and runs its first frame.
    void Open(std::string_view scene);

    // For a look behind the scenes: the first object of that path, shown or not.
    SceneObject* Find(std::string_view path);
    Vector2 PlaceOf(std::string_view path);  // its middle; an active one comes before inactive ones

    // What the player reads on an object and below it: each label that is shown, without markup, one a line.
    std::string TextOf(std::string_view path);

    bool CanTouch(std::string_view path);  // there is one that a finger would reach

    // Whole deeds, with the frames that they take. The finger comes down on the middle of the object.
    void Tap(std::string_view path);
    void TapAt(Vector2 place);  // whatever is there
    // Each in turn, once what the one before has set off is at rest.
    void TapAndSettle(const std::convertible_to<std::string_view> auto&... paths) { ((Tap(paths), Settle()), ...); }
    // By so many pixels. A drag rests before the finger lifts, a fling doesn't.
    void Drag(std::string_view path, Vector2 by) { Stroke(Reach(path), by, 10); }
    void Fling(std::string_view path, Vector2 by) { Stroke(Reach(path), by, 0); }
    void TurnWheel(std::string_view path, float notches);
    void Type(std::string text) { Do({.kind = InputEvent::Kind::Text, .text = std::move(text)}); }

    // What the player does before the next frame; places are in pixels from the lower left corner.
    void TouchDown(Vector2 place) { World.AddInput({.kind = InputEvent::Kind::TouchDown, .place = place}); }
    void TouchMove(Vector2 place) { World.AddInput({.kind = InputEvent::Kind::TouchMove, .place = place}); }
    void TouchUp(Vector2 place) { World.AddInput({.kind = InputEvent::Kind::TouchUp, .place = place}); }
    void Press(Key key);

    TestClock Clock;
    TestFiles Files;
    RepeatedChance Chance;
    Vantrell::World World;

private:
    Vector2 Reach(std::string_view path);
    void Do(const InputEvent& event);
    void Stroke(Vector2 from, Vector2 by, int restingFrames);
};

}  // namespace Vantrell
