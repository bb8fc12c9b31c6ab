// A world for a test, with a clock that only moves when the test runs frames, and files that exist for the test only.
//   TestStage stage;
//   stage.Open("MainMenu");
//   stage.RunFor(TimeSpan::FromSeconds(1));
//   EXPECT_TRUE(stage.Find("PlayButton")->IsActive());
#pragma once

#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>
#include <map>

#include "foundation/services/data_files.h"
#include "platform/canvas/canvas.h"
#include "platform/frame/world.h"
#include "platform/objects/scene_object.h"
#include "platform/text/text.h"
#include "support/test_clock.h"

namespace Vantrell {

// The real files below the data folder, with those of the test before them.
class TestFiles : public DataFiles {
public:
    std::optional<std::string> Read(std::string_view path) override {
        const auto own = Files.find(path);
        return own == Files.end() ? DataFiles::Default().Read(path) : std::optional(own->second);
    }
    std::vector<std::string> List(std::string_view folder) override {
        std::vector<std::string> paths = DataFiles::Default().List(folder);
        for (const auto& [path, content] : Files) {
            if (path.substr(0, path.rfind('/')) == folder) paths.push_back(path);
        }
        std::sort(paths.begin(), paths.end());
        paths.erase(std::unique(paths.begin(), paths.end()), paths.end());
        return paths;
    }
    std::vector<std::string> ListFolders(std::string_view folder) override {
        return DataFiles::Default().ListFolders(folder);
    }

    std::string& operator[](const std::string& path) { return Files[path]; }
    std::map<std::string, std::string, std::less<>> Files;  // by path

private:
    Use<DataFiles> _use{*this};
};

class TestStage {
public:
    static constexpr int FramesPerSecond = 30;

    void RunFrames(int count) {
        for (int i = 0; i < count; ++i) {
            Clock.Advance(TimeSpan::FromSeconds(1) * (1.0 / FramesPerSecond));
            World.RunFrame();
        }
    }
    void RunFor(TimeSpan time) { RunFrames(static_cast<int>(std::lround(time.TotalSeconds() * FramesPerSecond))); }

    // Opens a scene on top of the others and runs its first frame.
    void Open(std::string_view scene) {
        World.Scenes.Load(scene, LoadMode::Additive);
        RunFrames(1);
    }

    // The first object of that name, active or not; the test fails when there is none.
    SceneObject* Find(std::string_view name) {
        for (SceneObject* root : GetRootObjects()) {
            if (SceneObject* found = root->FindByName(name)) return found;
        }
        ADD_FAILURE() << "there is no object " << name;
        return nullptr;
    }

    // What the player does before the next frame; places are in pixels from the lower left corner.
    void TouchDown(Vector2 place) { World.AddInput({.kind = InputEvent::Kind::TouchDown, .place = place}); }
    void TouchMove(Vector2 place) { World.AddInput({.kind = InputEvent::Kind::TouchMove, .place = place}); }
    void TouchUp(Vector2 place) { World.AddInput({.kind = InputEvent::Kind::TouchUp, .place = place}); }
    void Press(Key key) {
        World.AddInput({.kind = InputEvent::Kind::KeyDown, .key = key});
        World.AddInput({.kind = InputEvent::Kind::KeyUp, .key = key});
    }

    // The middle of an object on the screen; an active one of that name comes before inactive ones.
    Vector2 PlaceOf(std::string_view name) {
        const SceneObject* object = FindShown(name);
        return object ? GetScreenRect(object->GetTransform()).Center() : Vector2();
    }

    // What the player reads on an object and below it: each label that is shown, without markup, one a line.
    std::string TextOf(std::string_view name) {
        const SceneObject* object = FindShown(name);
        std::string lines;
        for (const Text* label : object ? object->GetComponentsInChildren<Text>() : std::vector<Text*>()) {
            if (!label->IsWorking() || label->GetText().empty()) continue;
            if (!lines.empty()) lines += '\n';
            lines += label->GetPlainText();
        }
        return lines;
    }

    // Whole deeds, with the frames that they take. The finger comes down on the middle of the object, and whatever is
    // on top there gets it.
    void Tap(std::string_view name) {
        const Vector2 place = PlaceOf(name);
        Do({.kind = InputEvent::Kind::TouchDown, .place = place});
        Do({.kind = InputEvent::Kind::TouchUp, .place = place});
    }
    // By so many pixels. A drag rests before the finger lifts, a fling doesn't.
    void Drag(std::string_view name, Vector2 by) { Stroke(PlaceOf(name), by, 10); }
    void Fling(std::string_view name, Vector2 by) { Stroke(PlaceOf(name), by, 0); }
    void TurnWheel(std::string_view name, float notches) {
        Do({.kind = InputEvent::Kind::Scroll, .place = PlaceOf(name), .amount = {0, notches}});
    }
    void Type(std::string text) { Do({.kind = InputEvent::Kind::Text, .text = std::move(text)}); }

    TestClock Clock;
    TestFiles Files;
    Vantrell::World World;

private:
    SceneObject* FindShown(std::string_view name) {
        SceneObject* active = FindObject(name);
        return active ? active : Find(name);
    }
    void Do(const InputEvent& event) {
        World.AddInput(event);
        RunFrames(1);
    }
    void Stroke(Vector2 from, Vector2 by, int restingFrames) {
        Do({.kind = InputEvent::Kind::TouchDown, .place = from});
        for (const float part : {0.25f, 0.5f, 0.75f, 1.0f}) {
            Do({.kind = InputEvent::Kind::TouchMove, .place = from + by * part});
        }
        RunFrames(restingFrames);
        Do({.kind = InputEvent::Kind::TouchUp, .place = from + by});
    }
};

}  // namespace Vantrell
