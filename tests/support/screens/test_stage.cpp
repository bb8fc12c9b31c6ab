/*
 * Finds objects by the end of their path and plays the part of the player: it turns a path into a
 * point on the screen, adds input there and runs frames so that the world reacts. Time passes only
 * through RunFrames, which most of the deeds call themselves. Deeds and readings that need exactly
 * one fitting object go through FindOnly, which throws with the objection to each candidate; Find
 * and PlaceOf are content with the first. Files come from memory before the shipped ones.
 */
#include "support/screens/test_stage.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "foundation/format.h"
#include "support/screens/sight.h"

namespace Vantrell {

namespace {

std::vector<std::string> Merged(std::vector<std::string> paths, const std::vector<std::string>& more) {
    paths.insert(paths.end(), more.begin(), more.end());
    // Sorting must come first, because unique removes only equal neighbours.
    std::sort(paths.begin(), paths.end());
    paths.erase(std::unique(paths.begin(), paths.end()), paths.end());
    return paths;
}

// The last name must be the object's own, while the names before it may belong to any outer
// objects in that order: "Shop/Buy" fits Shop/Deals/Buy. Without a slash, npos + 1 wraps to 0 and
// the whole path is compared.
bool HasPath(const SceneObject* object, std::string_view path) {
    const size_t slash = path.rfind('/');
    if (object->Name != path.substr(slash + 1)) return false;
    if (slash == path.npos) return true;
    while ((object = object->GetParent())) {
        if (HasPath(object, path.substr(0, slash))) return true;
    }
    return false;
}

void Collect(SceneObject* object, std::string_view path, std::vector<SceneObject*>& found) {
    // Parents are added before their children, so the first one found is the first in the order of
    // the tree.
    if (HasPath(object, path)) found.push_back(object);
    for (SceneObject* child : object->GetChildren()) Collect(child, path, found);
}

std::vector<SceneObject*> FindAll(std::string_view path) {
    std::vector<SceneObject*> found;
    for (SceneObject* root : GetRootObjects()) Collect(root, path, found);
    // Callers may use the first element without a check, because an empty result never leaves this
    // function.
    if (found.empty()) throw std::runtime_error(Format("There is no object {0}", path));
    return found;
}

// The only one of that path against which there is no objection.
SceneObject& FindOnly(std::string_view path, std::string_view deed, auto findObjection) {
    std::vector<SceneObject*> fitting;
    std::string objections;
    for (SceneObject* object : FindAll(path)) {
        if (const std::optional<std::string> objection = findObjection(*object)) {
            objections += Format("\n  {0} {1}", object->GetPath(), *objection);
        } else {
            fitting.push_back(object);
        }
    }
    if (fitting.empty()) throw std::runtime_error(Format("{0} can't be {1}:{2}", path, deed, objections));
    if (fitting.size() > 1) {
        throw std::runtime_error(
            Format("{0} is ambiguous:\n  {1}\n  {2}", path, fitting[0]->GetPath(), fitting[1]->GetPath()));
    }
    return *fitting[0];
}

}  // namespace

std::optional<std::string> TestFiles::Read(std::string_view path) {
    const auto own = MemoryFiles::Read(path);
    // A file in memory hides the shipped one of the same path, so a test can replace a single file
    // and keep the rest.
    return own ? own : DataFiles::Default().Read(path);
}

std::vector<std::string> TestFiles::List(std::string_view folder) {
    return Merged(MemoryFiles::List(folder), DataFiles::Default().List(folder));
}

std::vector<std::string> TestFiles::ListFolders(std::string_view folder) {
    return Merged(MemoryFiles::ListFolders(folder), DataFiles::Default().ListFolders(folder));
}

// Frames

void TestStage::RunFrames(int count) {
    for (int i = 0; i < count; ++i) {
        // The clock moves first, so that the frame already sees the new time.
        Clock.Advance(TimeSpan::FromSeconds(1) * (1.0 / FramesPerSecond));
        World.RunFrame();
    }
}

bool TestStage::CanTouch(std::string_view path) {
    // Collects by itself instead of calling FindAll, since an object that doesn't exist is a plain
    // "no" here and not an error.
    std::vector<SceneObject*> found;
    for (SceneObject* root : GetRootObjects()) Collect(root, path, found);
    return std::ranges::any_of(found, [](const SceneObject* object) { return !WhyUntouchable(*object); });
}

// Rounds, because a product such as 0.29 * 100 comes out just below 29 and would lose a frame if
// it were cut.
void TestStage::RunFor(double seconds) { RunFrames(static_cast<int>(std::lround(seconds * FramesPerSecond))); }

void TestStage::Resize(int width, int height) {
    World.Screen.Width = width;
    World.Screen.Height = height;
}

void TestStage::Open(std::string_view scene) {
    // Scenes that are already loaded stay, so several can be open at once.
    World.Scenes.Load(scene, LoadMode::Additive);
    RunFrames(1);
}

// Looking

SceneObject* TestStage::Find(std::string_view path) { return FindAll(path).front(); }

Vector2 TestStage::PlaceOf(std::string_view path) {
    const auto objects = FindAll(path);
    // Prefers an active object but accepts an inactive one, and doesn't ask whether it can be
    // touched. Reach is the strict counterpart.
    const auto active = std::ranges::find_if(objects, &SceneObject::IsActive);
    return GetScreenRect((active == objects.end() ? objects.front() : *active)->GetTransform()).Center();
}

std::string TestStage::TextOf(std::string_view path) {
    const Sight sight;
    const SceneObject& object =
        FindOnly(path, "read", [&](const SceneObject& one) { return sight.WhyUnreadable(one); });
    std::string lines;
    for (const Text* label : object.GetComponentsInChildren<Text>()) {
        // One readable label was enough to get here, so the text may include labels that are
        // covered or scrolled away, as long as they are painted.
        if (!sight.IsPainted(*label) || label->GetText().empty()) continue;
        if (!lines.empty()) lines += '\n';
        lines += label->GetPlainText();
    }
    return lines;
}

// Doing

Vector2 TestStage::Reach(std::string_view path) {
    return GetScreenRect(FindOnly(path, "touched", WhyUntouchable).GetTransform()).Center();
}

void TestStage::Tap(std::string_view path) { TapAt(Reach(path)); }

void TestStage::TapAt(Vector2 place) {
    // Each event gets its own frame, so the world sees the finger down before it is lifted.
    Do({.kind = InputEvent::Kind::TouchDown, .place = place});
    Do({.kind = InputEvent::Kind::TouchUp, .place = place});
}

void TestStage::TurnWheel(std::string_view path, float notches) {
    Do({.kind = InputEvent::Kind::Scroll, .place = Reach(path), .amount = {0, notches}});
}

void TestStage::Press(Key key) {
    // Both events wait for the next frame, as none is run here; the caller has to run one for the
    // key to have an effect.
    World.AddInput({.kind = InputEvent::Kind::KeyDown, .key = key});
    World.AddInput({.kind = InputEvent::Kind::KeyUp, .key = key});
}

void TestStage::Do(const InputEvent& event) {
    World.AddInput(event);
    RunFrames(1);
}

void TestStage::Stroke(Vector2 from, Vector2 by, int restingFrames) {
    Do({.kind = InputEvent::Kind::TouchDown, .place = from});
    // From x = 100 by 40, the finger passes 110, 120, 130 and 140, with a frame for each.
    for (const float part : {0.25f, 0.5f, 0.75f, 1.0f}) {
        Do({.kind = InputEvent::Kind::TouchMove, .place = from + by * part});
    }
    // The finger rests at the end of its way while still down, so a drag that was stopped can be
    // told from one released in motion.
    RunFrames(restingFrames);
    Do({.kind = InputEvent::Kind::TouchUp, .place = from + by});
}

}  // namespace Vantrell
