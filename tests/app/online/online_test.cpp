/*
 * Builds the game that the online tests play in and reads back what it shows and records. The
 * constructor replaces shipped files with tiny ones before the mobile services start and the first
 * frame runs. After that a test opens scenes, reads the dialogue by its term and presses buttons
 * by theirs. The analytics and warnings come from the recorded phone and the captured log.
 */
#include "app/online/online_test.h"

#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

namespace {

class BareButton final : public Clickable {
public:
    static const ObjectType<BareButton> Type;
};
const ObjectType<BareButton> BareButton::Type{"BareButton"};

// The "#" references point at the ids of the children, while Dialogue() and Choose() find objects
// by name, so both have to be kept.
constexpr const char* bareDialogue = R"({"objects": [{"name": "Dialogue", "components": [{"component": "Canvas"},
    {"component": "ModalDialogue", "_descriptionText": "#text", "_acceptButton": "#a", "_cancelButton": "#b",
     "_optionButton": "#c"}],
    "children": [
        {"name": "Description", "id": "text", "look": {"component": "LocalizedText"}},
        {"id": "a", "look": {"component": "LocalizedText"}, "components": [{"component": "BareButton"}]},
        {"id": "b", "look": {"component": "LocalizedText"}, "components": [{"component": "BareButton"}]},
        {"id": "c", "look": {"component": "LocalizedText"}, "components": [{"component": "BareButton"}]}]}]})";

std::vector<std::string> LinesAfter(std::string_view prefix, const std::vector<std::string>& lines) {
    std::vector<std::string> found;
    for (const std::string& line : lines) {
        if (line.starts_with(prefix)) found.push_back(line.substr(prefix.size()));
    }
    return found;
}

}  // namespace

OnlineTest::OnlineTest() {
    // Raised before use, so the shipped passes get 91, 92 and so on, with no id twice.
    int otherPassId = 90;
    for (const std::string& shipped : game.Files.List("Config/Dynamic/BattlePass")) {
        game.Files[shipped] = Format(R"({{"id": {0}}})", ++otherPassId);
    }
    ConfigureSmallEconomy(game);
    game.Configure("Dynamic/awards", R"({"dailyGemBank": {"Values": [6, 9]},
        "TrophiesResetCompensation": {"10": 50, "100": 200},
        "runnersRoad": {"steps": [
            {"id": "coins", "accountLevelRequired": 2, "reward": {"101": 40}}, {"id": "chest", "reward": {"13001": 1}},
            {"id": "clans", "unlocksClans": true}, {"id": "pass", "unlocksRunnerPass": true},
            {"id": "duos", "unlocks2v2": true}]}})");

    game.Files["scenes/modaldialogue.json"] = bareDialogue;
    using enum Scene;
    for (const Scene scene : {Loading, MainMenu, PreGame, InGame, SoftRestart, ScheduledDeletion, AnimalDetails}) {
        game.Files["scenes/" + SceneManager::ToSceneName(scene) + ".json"] = Format(
            R"({{"objects": [{{"components": [{{"component": "Canvas"}}, {{"component": "GenericScene", "_scene": "{0}"}}]}}]}})",
            scene);
    }
    BaseMobileServices::InitMobileServices({}, {});
    game.RunFrames(1);
}

void OnlineTest::Open(Scene scene) {
    SceneManager::Load(scene);
    game.RunFrames(1);
}

std::string OnlineTest::Dialogue() {
    // A dialogue asked for by the step before gets a frame in which to appear.
    game.RunFrames(1);
    if (!ModalDialogue::IsShowing()) return "";
    const auto* description = game.Find("Dialogue/Description")->GetComponent<LocalizedText>();
    // A term without a translation fails the test, but is still returned for the caller to
    // compare.
    EXPECT_TRUE(description->HasTranslation()) << description->GetTerm();
    return description->GetTerm();
}

void OnlineTest::Choose(std::string_view term) {
    game.RunFrames(1);
    for (BareButton* button : game.Find("Dialogue")->GetComponentsInChildren<BareButton>()) {
        // Raises the callback directly, without a simulated touch, and stops at the first label
        // that matches.
        if (button->GetComponent<LocalizedText>()->GetTerm() == term) return button->OnPointerUpCallback.Raise();
    }
    ADD_FAILURE() << "The dialogue has no button " << term;
}

// Takes all recorded calls away, so those that aren't events are dropped too. Warnings() leaves
// the log as it is and repeats earlier lines.
std::vector<std::string> OnlineTest::Events() { return LinesAfter("event ", std::exchange(phone.Calls, {})); }

std::vector<std::string> OnlineTest::Warnings() const { return LinesAfter("warning ", log.Lines()); }

}  // namespace Vantrell::Game
