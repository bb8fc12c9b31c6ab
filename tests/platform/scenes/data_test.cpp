// What scene, template and asset files become, and what is said about their mistakes.
#include <gmock/gmock.h>

#include "platform/objects/object_fields.h"
#include "platform/scenes/data_check.h"
#include "support/log_capture.h"
#include "support/screens/test_stage.h"

namespace Vantrell {

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Palette final : public Asset {
public:
    static const ObjectType<Palette> Type;
    void Count() { ++Calls; }
    std::vector<Color> Colors;
    Ref<Palette> Next;
    int Calls = 0;
};
const ObjectType<Palette> Palette::Type{
    "Palette",
    Field<&Palette::Colors>(),
    Field<&Palette::Next>(),
    Operation<&Palette::Count>(),
};

// A member that the file leaves out keeps its default, so a stroke with just a To has the width 1.
struct Stroke {
    Vector2 To;
    float Width = 1;
    static constexpr auto Fields() { return FieldList(Field<&Stroke::To>(), Field<&Stroke::Width>()); }
};

class Painter : public Component {
public:
    static const ObjectType<Painter> Type;
    void Paint(const std::string& what) { Painted = what; }
    void Admire(Ref<Painter> other) { Admired = other; }

    Ref<Palette> Colors;
    Ref<Painter> Teacher;
    Ref<SceneObject> Hat;
    std::vector<Stroke> Strokes;
    AuthoredEvent<> OnDone;
    // Painted and Admired are not in Painter::Type. They record what the operations received, so
    // that the tests can see which painter an event reached.
    std::string Painted;
    Ref<Painter> Admired;
};
const ObjectType<Painter> Painter::Type{
    "Painter",
    Required<&Painter::Colors>(),
    Field<&Painter::Teacher>(),
    Field<&Painter::Hat>(),
    Field<&Painter::Strokes>(),
    Field<&Painter::OnDone>(),
    Operation<&Painter::Paint>(),
    Operation<&Painter::Admire>(),
};

class Master final : public Painter {
public:
    static const ObjectType<Master> Type;
    int Fame = 0;
};
// Naming Painter::Type brings in its fields and operations, so a Master in a file can have Colors
// or Strokes next to Fame.
const ObjectType<Master> Master::Type{"Master", Painter::Type, Field<&Master::Fame>()};

class DataTest : public testing::Test {
protected:
    DataTest() {
        // The palette names itself as Next, so loading has to cope with an asset that refers to
        // itself. The name is written Colors/Warm although the path is in lower case, since case
        // doesn't matter in these names.
        _stage.Files["assets/colors/warm.json"] =
            R"({"asset": "Palette", "Colors": ["#FF0000", "#FF000080"], "Next": "Colors/Warm"})";
        // Two Painters on one object make the index in Painter[1] necessary. The first has a Hat
        // and the second has none, which the scene fills in.
        _stage.Files["templates/pupil.json"] = R"({
            "name": "Pupil", "place": {"position": [1, 2]},
            "components": [{"component": "Painter", "Colors": "Colors/Warm", "Hat": "#hat"},
                           {"component": "Painter", "Colors": "Colors/Warm"}],
            "children": [{"name": "Hat", "id": "hat", "active": false}]
        })";
    }

    TestStage _stage;
};

TEST_F(DataTest, ASceneBecomesItsObjects) {
    // An entry with a template changes just what it mentions: the rotation is set, while the
    // position (1, 2) and the name Pupil remain. Objects inside the template are reached by their
    // ids, both as keys of "changes" and in paths such as #first/hat. The pupil refers to #master,
    // which comes later, and the master refers back, so references can be resolved only once the
    // objects exist.
    _stage.Files["scenes/school.json"] = R"({"objects": [
        {"name": "School", "children": [
            {"template": "Pupil", "id": "first", "place": {"rotation": [0, 0, 90]},
             "components": [{"component": "Painter[1]", "Teacher": "#master", "Hat": "#first/hat"}],
             "changes": {"hat": {"name": "Cap", "active": true}}},
            {"name": "Master", "id": "master", "layer": 5, "components": [
                {"component": "Master", "Colors": "colors/warm", "Fame": 3, "Teacher": "#first:Painter[1]",
                 "Strokes": [{"To": [1, 2]}, {"Width": 2}], "OnDone": [
                    {"target": "#first", "operation": "Paint", "argument": "sky"},
                    {"target": "#first", "operation": "Admire", "argument": "#master"},
                    {"target": "#first/hat", "operation": "SetActive", "argument": false},
                    {"target": "Colors/Warm", "operation": "Count"}]}]}
        ]}
    ]})";
    // Has to exist before the scene is opened to catch what is logged meanwhile.
    LogCapture log;
    _stage.Open("School");
    EXPECT_THAT(log.Lines(), IsEmpty());

    const SceneObject& pupil = *_stage.Find("Pupil");
    EXPECT_EQ(pupil.GetTransform().GetLocalPosition(), Vector3(1, 2, 0));
    EXPECT_NEAR(pupil.GetTransform().GetLocalRotation().ToEuler().Z, 90, 0.01);
    const auto painters = pupil.GetComponents<Painter>();
    ASSERT_EQ(painters.size(), 2u);
    EXPECT_EQ(painters[0]->Hat->Name, "Cap");
    EXPECT_EQ(painters[1]->Hat, painters[0]->Hat);
    const auto* master = _stage.Find("Master")->GetComponent<Master>();
    EXPECT_EQ(painters[1]->Teacher, master);
    // The text after the colon picks one component; the type alone would not tell the two Painters
    // apart.
    EXPECT_EQ(master->Teacher, painters[1]);
    EXPECT_EQ(master->Fame, 3);
    EXPECT_EQ(master->GetObject()->Layer, 5);
    EXPECT_EQ(master->Strokes[1].Width, 2);

    Palette* colors = master->Colors;
    EXPECT_EQ(painters[0]->Colors, colors) << "an asset exists once";
    EXPECT_EQ(colors->Next, colors);
    // The last two digits are the alpha value: hexadecimal 80 is 128 of 255.
    EXPECT_FLOAT_EQ(colors->Colors[1].A, 128 / 255.0f);
    EXPECT_EQ(FindAsset<Palette>("Colors/Cold"), nullptr);

    // A target names an object or an asset, and the operation is then looked up there. Paint and
    // Admire reach the first Painter of the pupil, SetActive belongs to the object itself, and
    // Count to the palette. The argument #master becomes a reference to the Master, which is
    // accepted as a Painter.
    master->OnDone.Raise();
    EXPECT_EQ(painters[0]->Painted, "sky");
    EXPECT_EQ(painters[0]->Admired, master);
    EXPECT_FALSE(painters[0]->Hat->IsActive());
    EXPECT_EQ(colors->Calls, 1);
}

TEST_F(DataTest, EachMistakeIsToldWithItsPlace) {
    // One mistake doesn't hide the next: the Painter of Child alone yields eight messages. The id
    // a stays with Child when Twin claims it too, so the events that name #a are still checked
    // against Child's Painter.
    _stage.Files["scenes/broken.json"] = R"({"objects": [{"name": "Root", "colour": 1, "children": [
        {"name": "Child", "active": "yes", "id": "a", "components": [
            {"component": "Painter", "Size": 1, "Teacher": "#nobody", "Hat": 5,
             "Strokes": [{"To": [1, "x"]}, {"Wdth": 2}],
             "OnDone": [{"target": "#a", "operation": "Dance"},
                        {"target": "#a", "operation": "Paint", "argument": 5}]},
            {"component": "Paintre"}]},
        {"name": "Twin", "id": "a"},
        {"name": "Lost", "template": "Nobody"}
    ]}]})";
    _stage.Files["scenes/torn.json"] = R"({"objects": [)";
    _stage.Files["templates/loop.json"] = R"({"name": "Loop", "children": [{"template": "Loop"}]})";
    _stage.Files["assets/odd.json"] = R"({"asset": "Painter"})";
    // The game's own files name classes of other rooms, which this program doesn't have.
    std::vector<std::string> mistakes = FindDataMistakes();
    // The file name is what stands before the first colon. A message without a colon is looked up
    // whole.
    std::erase_if(mistakes,
                  [&](const auto& one) { return !_stage.Files.Files.contains(one.substr(0, one.find(':'))); });
    EXPECT_THAT(
        mistakes,
        ElementsAre(
            testing::StartsWith("scenes/torn.json: "),
            "assets/odd.json: there is no asset \"Painter\"; that class is a component",
            "templates/loop.json: Loop: template: Loop would include itself",
            "scenes/broken.json: Root/Child: there is no component \"Paintre\"; did you mean Painter?",
            "scenes/broken.json: Root/Child: active: true or false was expected",
            "scenes/broken.json: Root/Twin: id: Root/Child has the id a already",
            "scenes/broken.json: Root/Lost: template: there is no template Nobody",
            "scenes/broken.json: Root: colour: this field is unknown",
            "scenes/broken.json: Root/Child: Painter.Size: this field is unknown",
            "scenes/broken.json: Root/Child: Painter.Teacher: #nobody leads nowhere",
            "scenes/broken.json: Root/Child: Painter.Hat: a text was expected",
            "scenes/broken.json: Root/Child: Painter.Strokes[0].To[1]: a number was expected",
            "scenes/broken.json: Root/Child: Painter.Strokes[1].Wdth: this field is unknown; did you mean Width?",
            "scenes/broken.json: Root/Child: Painter.OnDone[0]: #a has no operation Dance",
            "scenes/broken.json: Root/Child: Painter.OnDone[1]: the argument of Paint: a text was expected",
            "scenes/broken.json: Root/Child: Painter.Colors: this field must be filled in"));
}

}  // namespace

}  // namespace Vantrell
