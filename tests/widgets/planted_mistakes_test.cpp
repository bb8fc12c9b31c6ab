// The slips of an author in a hurry. The check tells each one, once, in words that lead to it.
#include <gmock/gmock.h>

#include "app/screens/base_scene.h"
#include "foundation/format.h"
#include "platform/objects/object_fields.h"
#include "platform/scenes/data_check.h"
#include "support/screens/test_stage.h"

namespace Vantrell {

namespace {

// A screen that lives only in this test, to provoke the complaint about a screen without a row in
// the scene table. A planted scene makes one by naming "UnlistedScreen" as a component, beside a
// Canvas, because a screen without a Canvas is a mistake of its own and the case allows for one
// message only.
class UnlistedScreen final : public Game::BaseScene {
public:
    static const ObjectType<UnlistedScreen> Type;
    // The number must stay one that no row of the scene table has. The expected text of the case
    // repeats it, so both change together.
    Game::Scene GetScene() const override { return Game::Scene{9999}; }
};
// The string is the name by which a planted file asks for the class, and the second argument ties
// it to the type of its base. Being defined at namespace scope, it is constructed before the first
// test runs.
const ObjectType<UnlistedScreen> UnlistedScreen::Type{"UnlistedScreen", Game::BaseScene::Type};

// An aggregate, so that a case can be written as two strings in braces: first the path, then the
// text of the file.
struct PlantedFile {
    std::string path, content;
};

// Wraps members in the only object of a scene. The object is named A, so the messages start with
// "A", and has the id a, so members can point back at it with "#a".
PlantedFile InScene(std::string_view members) {
    // Format turns doubled braces into single ones and puts members in place of {0}, so "active":
    // false gives {"objects": [{"name": "A", "id": "a", "active": false}]}. The members go in as
    // they are and need no doubling. They must not be empty, since a comma stands before them.
    return {"scenes/a.json", Format(R"({{"objects": [{{"name": "A", "id": "a", {0}}}]}})", members)};
}
// Wraps members in the only step of a Sequencer on object A, which is why the messages of these
// cases speak of Steps[0].
PlantedFile InStep(std::string_view members) {
    // Of the three braces on either side of the 0, two give the brace of the step itself and one
    // belongs to the placeholder. The result passes through InScene as an argument, so its single
    // braces are not read as placeholders there.
    return InScene(Format(R"("components": [{{"component": "Sequencer", "Steps": [{{{0}}}]}}])", members));
}
// Describes one place in table.json where assets are named: place says which fields to look at and
// what kind of asset they name, missing lists the assets known to be absent. An empty missing
// gives an empty list, which is valid JSON.
PlantedFile Naming(std::string_view place, std::string_view missing) {
    // This path is the one FindMistakesWith fills with "{}" beforehand, so a case built here
    // replaces that neutral text.
    return {"named_assets.json",
            Format(R"({{"places": [{{"file": "table.json", {0}}}], "stillMissing": [{1}]}})", place, missing)};
}

// The game's own files can be read, but the check comes across only a few: it runs once for each case.
class FewFiles : public DataFiles {
public:
    // Keeps a reference only, so the files must outlive this object.
    explicit FewFiles(TestFiles& files) : _files(files) {}

    // Reading is not limited. A scene that names Widgets/Switch can therefore use the real
    // template, although no listing shows that file.
    std::optional<std::string> Read(std::string_view path) override { return _files.Read(path); }
    // Only the style values and the English terms are listed in full, because the planted files
    // are compared with all of them: $ink and MISC/OK have to be found. For other folders the call
    // names MemoryFiles explicitly, which skips the override in TestFiles and yields just what was
    // put in memory.
    std::vector<std::string> List(std::string_view folder) override {
        return folder == "style" || folder == "texts/en" ? _files.List(folder) : _files.MemoryFiles::List(folder);
    }
    // Folders, too, come from memory alone. A language such as texts/de turns up when a case
    // plants a file in it.
    std::vector<std::string> ListFolders(std::string_view folder) override {
        return _files.MemoryFiles::ListFolders(folder);
    }

private:
    TestFiles& _files;
    // FindDataMistakes takes no argument, so this member is what puts the object in its way. It is
    // declared last and is therefore set up after _files and gone before it.
    Use<DataFiles> _use{*this};
};

// Runs the whole check once over a small world with the given files planted in it, and returns its
// messages. Each call builds a new stage, so nothing planted for one case can reach the next.
std::vector<std::string> FindMistakesWith(std::initializer_list<PlantedFile> planted) {
    TestStage stage;
    // Writing a real file back over itself changes no content but places it in memory, and so in
    // the listings of FewFiles. Cases that expect icons/coin or widgets/button as a suggestion, or
    // Text/Styles as an asset of the wrong type, lean on these three. If one of them is moved,
    // value() throws and the tests fail.
    for (const char* path : {"sprites/icons/coin.json", "templates/widgets/button.json", "assets/text/styles.json"}) {
        const std::string content = stage.Files.Read(path).value();
        stage.Files[path] = content;
    }
    // Names no places and no missing assets, so this part of the check stays quiet unless a case
    // uses Naming.
    stage.Files["named_assets.json"] = "{}";
    // Coin leads to a sprite that exists and Hat to one that doesn't, so a case picks a found or a
    // missing asset by the field it names.
    stage.Files["table.json"] = R"({"Coin": "Icons/Coin", "Hat": "Icons/Hat"})";
    // The planted files go in last, so that they win over the defaults above when the path is the
    // same.
    for (const auto& [path, content] : planted) stage.Files[path] = content;
    // Nothing refers to this variable again, but it has to live until the check has returned. It
    // is declared after stage, so it goes first and its reference stays valid.
    const FewFiles files(stage.Files);
    return FindDataMistakes();
}

// Each case plants one file and expects exactly one message. No message fails it, and so does a
// second one, so everything else in a planted text has to be correct.
TEST(PlantedMistakes, EachIsToldOnce) {
    const struct {
        PlantedFile file;
        // Only a part of the message, so a case may leave out its beginning or end. Where it holds
        // a position, that counts from 1: in {"objects": ["$whole",]} the last comma is character
        // 22, and the bracket that can't follow it is at column 23.
        std::string told;
    } cases[] = {
        // Terms, sounds, styles and assets
        {InScene(R"("template": "Widgets/Button", "caption": "MISC/OKK")"),
         "A/Body/Content/Label: LocalizedText._term: there is no term \"MISC/OKK\" in texts/en; did you mean MISC/OK?"},
        {InScene(R"("template": "Widgets/Button", "caption": "Play now")"),
         "A/Body/Content/Label: LocalizedText._term: there is no term \"Play now\" in texts/en; a term looks like "
         "MISC/OK"},
        {InScene(R"("look": {"component": "LocalizedText", "_term": "TIME/DAY", "_parameters": {"AMONT": "3"}})"),
         "A: LocalizedText._parameters.AMONT: TIME/DAY has no such parameter: \"{[AMOUNT]} days\""},
        {InScene(R"j("template": "Widgets/Button", "onPress": "#a/label.SetTerm(MISC/KO)")j"),
         "A: QelmButton.OnPointerUpCallback[0]: the argument of SetTerm: there is no term \"MISC/KO\" in texts/en; did "
         "you mean MISC/NO?"},
        {InScene(
             R"("template": "Widgets/Button", "components": [{"component": "QelmButton", "_soundTagOverride": "ButonDown"}])"),
         "A: QelmButton._soundTagOverride: there is no sound with the tag ButonDown; did you mean ButtonDown?"},
        {InScene(R"("look": {"component": "Text", "_style": "Titel"})"),
         "A: Text._style: there is no style Titel; did you mean Title?"},
        {InScene(R"("look": {"component": "Image", "_sprite": "Icons/Con"})"),
         "A: Image._sprite: there is no Sprite Icons/Con; did you mean icons/coin?"},
        {InScene(R"("look": {"component": "Image", "_material": "Text/Styles"})"),
         "A: Image._material: Text/Styles is of another type"},

        // Values
        {InScene(R"("look": {"component": "Text", "_align": "Centre"})"),
         "A: Text._align: the name \"Centre\" is unknown; did you mean Center?"},
        {InScene(R"("look": {"component": "Text", "_align": "Middle"})"),
         "A: Text._align: the name \"Middle\" is unknown; there are Left, Center, Right"},
        {InScene(R"("look": {"component": "Shape", "_fill": ["$cream", "$dsuk"]})"),
         "A: Shape._fill[1]: there is no value $dsuk in style/; did you mean dusk?"},
        {InScene(R"("look": {"component": "Text", "_text": "$inc"})"),
         "A: Text._text: there is no value $inc in style/; did you mean ink?"},
        {InScene(R"("look": {"component": "Shape", "_color": "$ink/0.5"})"),
         "A: Shape._color: $ink/0.5: only a colour takes an opacity, and that is a whole number"},
        {InScene(R"("look": {"component": "Shape", "_color": "#12345"})"),
         "A: Shape._color: a colour such as #RRGGBB or #RRGGBBAA was expected"},
        {InScene(R"("look": {"component": "Shape", "_raduis": 4})"),
         "A: Shape._raduis: this field is unknown; did you mean _radius?"},
        {InScene(R"("look": {"component": "Shape", "_radius": 4, "_radius": 8})"),
         "scenes/a.json: objects.A.look._radius: stands here twice"},
        {InScene(R"("rectangle": "$hole")"), "A: rectangle: there is no value $hole in style/; did you mean whole?"},
        {InScene(R"("rectangle": {"anchorMin": [1, 1]})"), "A: rectangle: anchorMin lies beyond anchorMax"},
        {InScene(R"("childern": [])"), "A: childern: this field is unknown; did you mean children?"},
        {InScene(R"("children": [{"name": "B", "id": "#b"}])"), "A/B: id: an id has none of # / : ."},

        // Components
        {InScene(R"("components": [{"component": "SlideWhenButtonOn", "_button": ""}])"),
         "A: SlideWhenButtonOn._button: this field must not be empty"},
        {InScene(
             R"("template": "Widgets/Switch", "changes": {"knob": {"components": [{"component": "SlideWhenButtonOn", "_button": null}]}})"),
         "A/Body/Knob: SlideWhenButtonOn._button: this field must not be empty"},
        {InScene(R"("components": [{"component": "GenericScene"}])"),
         "A: GenericScene: a screen needs a Canvas on its object or below it"},
        {InScene(R"("components": [{"component": "Canvas"}, {"component": "UnlistedScreen"}])"),
         "A: UnlistedScreen: the screen with the number 9999 has no row in app/screens/scene.cpp"},
        {InScene(R"("components": [{"component": "OpenSceneOnClick", "_sceneName": "Gardn"}])"),
         "A: OpenSceneOnClick._sceneName: there is no scene Gardn"},
        {InScene(R"("components": [{"component": "Unheard"}])"),
         "A: there is no component \"Unheard\"; a class is known once it has a Type of its own"},
        {InScene(R"("look": {"_sprite": "Icons/Coin"})"), "A: \"component\" is missing, which names the class"},
        {InScene(R"("look": "Shape")"), "A: look: a component was expected: {\"component\": ...}"},
        {InScene(R"("components": [{"component": "TabPage", "_page": "a"}])"),
         "A: TabPage._page: a leads nowhere; did you mean #a?"},
        {InScene(R"("components": [{"component": "TabPage", "_page": "#a:Canvas"}])"),
         "A: TabPage._page: #a has no Canvas"},

        // Templates
        {InScene(
             R"("template": "Widgets/Button", "changes": {"label": {"look": {"component": "Text", "_text": "Go"}}})"),
         "A/Body/Content/Label: Text: the object has a look already, and only that is drawn; to change it, say "
         "\"LocalizedText\""},
        {InScene(R"("template": "Widgets/Button", "changes": {"lable": {"active": false}})"),
         "A: changes.lable: nothing in the template has this id; did you mean label?"},
        {InScene(R"("template": "Widgets/Button", "changes": {"icon": {"template": "Widgets/Spinner"}})"),
         "A: changes.icon: a change can't put in a template; a new child can"},
        {InScene(R"("template": "Widgets/Button", "components": [{"component": "Sequencer[4]"}])"),
         "A: there is no Sequencer[4] to change, nor is it the next one; they count from 0"},
        {InScene(R"("template": "Widgets/Buton")"),
         "A: template: there is no template Widgets/Buton; did you mean widgets/button?"},
        {InScene(R"("template": "Text/Styles")"),
         "A: template: there is no template Text/Styles; assets/text/styles.json is of another kind, or can't be read"},

        // Calls
        {InScene(R"("template": "Widgets/Button", "onPress": "#a.Dance")"),
         "A: QelmButton.OnPointerUpCallback[0]: #a has no operation Dance"},
        {InScene(R"("template": "Widgets/Button", "onPress": "a.Destroy")"),
         "A: QelmButton.OnPointerUpCallback: a call such as \"#id.Operation(argument)\", or a list of calls, was "
         "expected"},
        {InScene(R"("template": "Widgets/Button", "onPress": "#a.SetActive")"),
         "A: QelmButton.OnPointerUpCallback: SetActive needs an argument that this event doesn't give"},
        {InScene(R"j("template": "Widgets/Button", "onPress": "#a.SetActive(yes)")j"),
         "A: QelmButton.OnPointerUpCallback[0]: the argument of SetActive: true or false was expected"},
        {InScene(R"j("template": "Widgets/Button", "onPress": "#a.Destroy(1)")j"),
         "A: QelmButton.OnPointerUpCallback[0]: the argument of Destroy: it takes none"},
        {InScene(R"j("template": "Widgets/Button", "onPress": "#a/icon.SetSprite(Icons/Con)")j"),
         "A: QelmButton.OnPointerUpCallback[0]: the argument of SetSprite: there is no Sprite Icons/Con"},

        // Sequencers
        {InStep(R"("Actions": ["$popIn"])"), "A: Sequencer.Steps[0].Target: a step needs a target"},
        {InStep(R"("Target": "#b")"), "A: Sequencer.Steps[0].Target: #b leads nowhere"},
        {InStep(R"("Target": "#a", "Actions": [{"Alpha": 1}])"),
         "A: Sequencer.Steps[0].Actions[0]: it doesn't say which Action it is"},
        {InStep(R"("Target": "#a", "Actions": [{"Action": "Fade"}])"),
         "A: Sequencer.Steps[0].Actions[0]: the target has neither a look nor a CanvasGroup to fade"},
        {InStep(R"("Target": "#a", "Actions": [{"Action": "Sequencer", "SequencerTag": "In"}])"),
         "A: Sequencer.Steps[0].Actions[0]: the target has no Sequencer with the tag \"In\""},

        // Whole files
        {{"scenes/a.json", R"({"name": "Shop", "objects": []})"},
         "scenes/a.json: name: the scene Shop would be looked for in scenes/shop.json"},
        {{"scenes/a.json", R"([{"name": "A"}])"}, "scenes/a.json: the file must hold one object"},
        {{"scenes/a.json", R"({"objects": ["$whole",]})"}, "scenes/a.json: parse error at line 1, column 23"},
        {{"scenes/a.jsn", R"({})"}, "scenes/a.jsn: the name of the file must end with .json"},
        {{"sprites/Hat.png", R"()"}, "sprites/Hat.png: the name of the file must be in lower case"},
        {{"sprites/a.json", R"({"shapes": [{"circle": [1, 1, 1], "fill": "$hony"}]})"},
         "sprites/a.json: shapes[0].fill: there is no value $hony in style/; did you mean honey?"},
        {{"assets/a.json", R"({"asset": "Material", "_shader": "Text/Default", "_floats": {"_OutlineWith": 1}})"},
         "assets/a.json: Material._floats._OutlineWith: the shader Text/Default has no such property; did you mean "
         "_OutlineWidth?"},
        {{"texts/en/a.json", R"({"A/B": "one", "A/B": "two"})"}, "texts/en/a.json: A/B: stands here twice"},
        {{"style/a.json", R"({"tiny": 1, "tiny": 2})"}, "style/a.json: tiny: stands here twice"},
        {{"style/z.json", R"({"ink": "#000000"})"}, "style/z.json: ink: another file has a value of this name"},
        {{"style/a.json", R"({"rim": {"color": "$inck"}})"},
         "style/a.json: rim.color: there is no value $inck in style/; did you mean ink?"},

        // What other files name
        {Naming(R"("fields": "Hat", "kind": "Sprite")", R"()"), "table.json: Hat: there is no Sprite Icons/Hat"},
        {Naming(R"("fields": "Coin", "kind": "Template")", R"()"),
         "table.json: Coin: there is no Template Icons/Coin; sprites/icons/coin.json is of another kind, or can't be "
         "read"},
        {Naming(R"("fields": "Coin", "kind": "Sprite")", R"("Icons/Coin")"),
         "named_assets.json: stillMissing: Icons/Coin exists by now; take it off the list"},
        {Naming(R"("fields": "Hat", "kind": "Sprite")", R"("Icons/Hat", "Icons/Cap")"),
         "named_assets.json: stillMissing: Icons/Cap is named nowhere; take it off the list"},
        {Naming(R"("fields": "Coin", "kind": "Drawing")", R"("Icons/Coin")"),
         "named_assets.json: places: Icons/Coin has a file, but there is no class Drawing"},
        {Naming(R"("fields": "Cap", "kind": "Sprite")", R"()"), "named_assets.json: places: table.json has no Cap"},
    };
    for (const auto& [file, told] : cases) {
        // The text of the file is printed on failure, since the cases share one assertion and many
        // share one path.
        EXPECT_THAT(FindMistakesWith({file}), testing::ElementsAre(testing::HasSubstr(told))) << file.content;
    }
}

// The empty step can be reached three ways: in inner.json itself, through outer.json and through
// the scene. The one message has to name the file where the step is written.
TEST(PlantedMistakes, OneInATemplateIsNotToldAgainWhereThatIsUsed) {
    EXPECT_THAT(
        FindMistakesWith({{"templates/inner.json", R"({"components": [{"component": "Sequencer", "Steps": [{}]}]})"},
                          {"templates/outer.json", R"({"children": [{"template": "Inner"}]})"},
                          InScene(R"("template": "Outer")")}),
        testing::ElementsAre("templates/inner.json: Sequencer.Steps[0].Target: a step needs a target"));
}

// Plants one German file and checks three rules: each English term needs a translation, each
// translation needs an English term, and the parameters must agree. "Ein Tag" shows the exception:
// the form for one may leave the number out, while {[HOURS]} in the same form is told, as English
// has no such parameter.
TEST(PlantedMistakes, ATranslationIsComparedWithTheEnglishTexts) {
    // The line break inside the raw string falls between two entries, where JSON allows it.
    const auto mistakes = FindMistakesWith({{"texts/de/time.json", R"({"TIME/DAY#one": "Ein Tag", "TIME/ERA": "Ära",
        "TIME/DAY#other": "Tage", "TIME/HOUR#one": "{[HOURS]} Stunde", "TIME/HOUR#other": "{[AMOUNT]} Stunden"})"}});
    // Only time.json is planted for German, so the terms of the other English files count as
    // untranslated. One of those many lines is checked as a sample.
    EXPECT_THAT(mistakes, testing::Contains("texts/de/misc.json: MISC/OK: has no translation"));
    std::vector<std::string> ofTheFile;
    for (const std::string& line : mistakes) {
        // Leaves out the complaints about absent translations, whose number grows with the English
        // texts. A term missing from time.json itself would be dropped here as well.
        if (!line.ends_with("has no translation")) ofTheFile.push_back(line);
    }
    // The order matters to ElementsAre and goes by the term, not by the file: TIME/ERA is planted
    // before TIME/DAY#other but told after it.
    EXPECT_THAT(ofTheFile, testing::ElementsAre(
                               "texts/de/time.json: TIME/DAY#other: has other parameters than \"{[AMOUNT]} days\"",
                               "texts/de/time.json: TIME/ERA: isn't in English, so nobody asks for it",
                               "texts/de/time.json: TIME/HOUR#one: has other parameters than \"{[AMOUNT]} hours\""));
}

// Egg includes Hen and Hen includes Egg. Followed from egg.json, the circle closes at the line in
// hen.json that names Egg again, and it must be told there alone, not once more from the other
// side.
TEST(PlantedMistakes, ACircleOfTemplatesIsToldWhereItCloses) {
    EXPECT_THAT(FindMistakesWith({{"templates/egg.json", R"({"template": "Hen"})"},
                                  {"templates/hen.json", R"({"template": "Egg"})"}}),
                testing::ElementsAre("templates/hen.json: template: Egg would include itself"));
}

}  // namespace

}  // namespace Vantrell
