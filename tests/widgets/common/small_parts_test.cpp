// Labels, layouts and the small screens that only need a few lines each.
#include <gmock/gmock.h>

#include "app/online/social_server_module.h"
#include "app/screens/scene_manager.h"
#include "platform/objects/object_fields.h"
#include "platform/text/markup.h"
#include "support/log_capture.h"
#include "support/screens/test_game.h"
#include "ui/common/labels/mobile_keyboard_controller.h"
#include "ui/common/labels/player_words.h"
#include "ui/common/labels/time_labels.h"
#include "ui/common/lists/data_router.h"
#include "ui/common/lists/mixed_list.h"
#include "ui/common/popups/float_message.h"
#include "ui/common/screens/focus_overlay_highlighter.h"
#include "ui/common/screens/network_warning.h"
#include "ui/common/sprites/rarity_background.h"

namespace Vantrell::Game {

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Runs no frames after opening, so a test that needs layout or time to pass has to run the stage
// itself.
void OpenCanvasWith(TestStage& stage, const std::string& children) {
    stage.Files["scenes/parts.json"] =
        R"({"objects": [{"components": [{"component": "Canvas"}], "children": [)" + children + "]}]}";
    stage.Open("Parts");
}

TEST(PlayerWords, NeverActAsMarkupATermOrANumber) {
    TestStage stage;
    OpenCanvasWith(stage, R"({"name": "Line", "rectangle": {"size": [1800, 100]},
        "look": {"component": "LocalizedText", "_term": "SOCIAL/PARTY_INVITE"}})");
    LocalizedText& line = *stage.Find("Line")->GetComponent<LocalizedText>();
    // The words include whole and broken tags, a real term, a number and the placeholder of the
    // very parameter they are put into. Each must come out letter for letter, so neither markup,
    // translation nor a second round of replacing may touch them.
    for (const std::string words : {"<color=red>Pip", "</style><b>", "<<b>b>", "<char=<>", "I <3 you >", "MISC/OK",
                                    "{[PLAYER]}", "Zoë <", "12345", "-12345.5"}) {
        line.SetParameter("PLAYER", Verbatim(words));
        EXPECT_EQ(line.GetPlainText(), words + " invites you");
        // The same holds when the words are wrapped in a style: the tags around them work, while
        // those inside stay text.
        EXPECT_EQ(StyledText::FromMarkup(InStyle(Verbatim(words), "Gold")).GetPlain(), words);
    }
}

TEST(TimeLabels, CountInBothDirectionsAndStayWithinTheirRange) {
    TestStage stage;
    OpenCanvasWith(stage, R"({"template": "Widgets/Timer"})");
    auto& time = *stage.Find("Time")->GetComponent<LocalizationTimeManager>();
    // All rows use one label, so a format set in one row stays until another row sets a new one.
    // After 5.5 seconds, 90 remaining are 84.5, shown rounded up as 1m 25s, while 90 ago are 95.5,
    // shown rounded down as 1m 35s. Passing false keeps the time still. Two seconds remaining stop
    // at 0s instead of going below, and 200 days ago are cut to 100.
    const std::pair<std::function<void()>, const char*> cases[] = {
        {[&] { time.SetSecondsRemaining(90); }, "1m 25s"},
        {[&] { time.SetSecondsRemaining(90, false); }, "1m 30s"},
        {[&] { time.SetSecondsAgo(90); }, "1m 35s"},
        {[&] { time.WithLocalizedTimeFormat(LocalizedTimeFormat::Short).SetSecondsRemaining(2); }, "0s"},
        {[&] { time.WithLocalizedTimeFormat(LocalizedTimeFormat::Verbose).SetSecondsAgo(200 * 86400); }, "100 days"},
    };
    for (const auto& [set, expected] : cases) {
        set();
        stage.RunFor(5.5);
        // The text is written anew here, so the check doesn't depend on when the label last did so
        // by itself.
        time.OnLocalize();
        EXPECT_EQ(stage.TextOf("Timer"), expected);
    }
}

TEST(FloatMessage, ShowsTheLastTermWithTheLastValueOfEachParameterAndGoes) {
    TestStage stage;
    FloatMessageScene::Load("MISC/OK", {{"AMOUNT", "2"}});
    FloatMessageScene::Load("MISC/NO", {{"AMOUNT", "5"}});
    // The three calls come before any frame and end in one message. This last one brings the term
    // but no amount, so the 5 of the second call is used and the 2 of the first is lost.
    FloatMessageScene::Load("TIME/DAY");
    stage.RunFor(1);
    EXPECT_EQ(stage.TextOf("FloatMessage"), "5 days");
    // Nothing under the ribbon's place takes a touch, so the message doesn't block what lies
    // behind it.
    EXPECT_THAT(FindGraphicsAt(stage.PlaceOf("Ribbon")), testing::IsEmpty());
    stage.RunFor(2);
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::FloatMessage));
}

TEST(SafeArea, ContentKeepsClearOfNotchesAndABackdropReachesUnderThem) {
    TestStage stage;
    stage.World.Screen.Covered = {.Left = 48, .Right = 48};
    OpenCanvasWith(stage, R"({"name": "Safe", "rectangle": "$whole", "components": [{"component": "SafeArea"}],
        "children": [{"name": "Backdrop", "rectangle": "$whole",
                      "components": [{"component": "NegateSafeArea", "Left": true}]}]})");
    const auto onScreen = [&](const char* name) { return GetScreenRect(stage.Find(name)->GetTransform()); };
    EXPECT_NEAR(onScreen("Safe").Min.X, 48, 0.01);
    EXPECT_NEAR(onScreen("Backdrop").Min.X, 0, 0.01);
    // The backdrop undoes the margin on the left alone. On the right it still ends with the safe
    // area, at 960 - 48 = 912.
    EXPECT_NEAR(onScreen("Backdrop").Max().X, 912, 0.01);

    stage.World.Screen.Covered = {};
    stage.World.Screen.Orientation = ScreenArea::Turn::LandscapeRight;
    // The change of the screen isn't announced to the component, so it gets a little over a second
    // to notice it.
    stage.RunFor(1.1);
    EXPECT_NEAR(onScreen("Safe").Min.X, 0, 0.01);
}

TEST(Layouts, AStretchyGridFillsItsRectangleAndALimitedOneStopsGrowing) {
    TestStage stage;
    OpenCanvasWith(stage, R"({"name": "Grid", "rectangle": {"size": [600, 100]},
        "components": [{"component": "StretchyGridLayoutGroup", "_columns": 2}],
        "children": [{"rectangle": {}}, {"rectangle": {}}, {"name": "Third", "rectangle": {}, "children": [
            {"name": "Limited", "rectangle": "$whole",
             "components": [{"component": "RectTransformSizeLimiter", "_maxSize": [250, 0]}]}]}]})");
    // Three children in two columns need two rows, so a cell is 600 / 2 = 300 wide and 100 / 2 =
    // 50 high.
    EXPECT_EQ(stage.Find("Third")->GetTransform().GetSize(), Vector2(300, 50));
    // The width is cut from 300 to 250. The 0 given for the height means no limit, since the 50
    // remains.
    EXPECT_EQ(stage.Find("Limited")->GetTransform().GetSize(), Vector2(250, 50));
    stage.Find("Grid")->GetTransform().SetSize({400, 100});
    stage.RunFrames(1);
    // A cell is now 400 / 2 = 200 wide, which is below the limit, so the child fills it again.
    EXPECT_EQ(stage.Find("Limited")->GetTransform().GetSize(), Vector2(200, 50));
}

TEST(Layouts, ATallScreenHasLargerPiecesInOtherPlacesAndAFlatOneTheUsual) {
    TestStage stage;
    OpenCanvasWith(stage, R"({"name": "Room", "rectangle": "$whole",
        "components": [{"component": "GrowingArea", "_width": 100, "_content": "#window"},
                       {"component": "TallArrangement", "_fromHeight": 1100,
                        "_places": [{"_target": "#news", "_anchorMin": [0, 0], "_anchorMax": [1, 0], "_size": [0, 40],
                                     "_scale": 1.5}]}],
        "children": [{"name": "Window", "id": "window", "rectangle": {"size": [1500, 600]}},
                     {"name": "News", "id": "news", "rectangle": {"size": [300, 200]}}]})");
    const struct {
        int width;
        float scale;
        Vector2 news;
    } cases[] = {{1280, 1, {300, 200}}, {960, 1.2f, {1600, 40}}, {1680, 1, {300, 200}}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.width);
        stage.Resize(each.width, 720);
        stage.RunFrames(2);
        const Transform& room = stage.Find("Room")->GetTransform();
        EXPECT_NEAR(room.GetLocalScale().X, each.scale, 0.001);
        // However much the room is scaled, it has to cover the full width of the screen.
        EXPECT_NEAR(GetScreenRect(room).Size.X, each.width, 0.1);
        EXPECT_NEAR(stage.Find("News")->GetTransform().GetSize().X, each.news.X, 0.1);
        EXPECT_NEAR(stage.Find("News")->GetTransform().GetSize().Y, each.news.Y, 0.1);
        EXPECT_NEAR(stage.Find("News")->GetTransform().GetLocalScale().X, each.scale > 1 ? 1.5 : 1, 0.001);
    }
}

TEST(RarityBackground, KindsComeBeforeRarities) {
    TestGame game;
    // Ids such as 202 and 102 get the background of their kind, and 13001 and 1000 get one by
    // rarity. The negative id falls back to the neutral one.
    const std::pair<int, const char*> cases[] = {{202, "UIItem_Paw"},    {102, "UIItem_Gem"}, {101, "UIItem_Coin"},
                                                 {13001, "UIItem_Rare"}, {212, "UIItem_XP"},  {1000, "UIItem_Common"},
                                                 {-7, "UIItem_Neutral"}};
    for (const auto& [productId, name] : cases) {
        EXPECT_EQ(SetSpriteRarityBackground::GetBackgroundSpriteName(productId), name) << productId;
    }
}

TEST(FocusOverlay, OnlyWhatItPointsAtCanBeTappedAndThatClosesIt) {
    TestStage stage;
    OpenCanvasWith(stage, R"({"template": "Widgets/Button", "name": "Play",
        "components": [{"component": "FocusOverlayHighlighter", "_myCategories": ["PlayButton"]}]})");
    const struct {
        FocusOverlayCategory categories;
        // A tap closes the overlay under two conditions together: the button's category is among
        // those pointed at, and input is allowed. The first two rows each miss one of them, and
        // the third also shows that categories can be combined.
        bool allowInput, closes;
    } cases[] = {{FocusOverlayCategory::PawTokenChest, true, false},
                 {FocusOverlayCategory::PlayButton, false, false},
                 {FocusOverlayCategory::PawTokenChest | FocusOverlayCategory::PlayButton, true, true}};
    for (const auto& each : cases) {
        FocusOverlay::Load(each.categories, {}, each.allowInput);
        stage.RunFor(0.5);
        stage.TapAt(stage.PlaceOf("Play"));
        EXPECT_EQ(SceneManager::IsSceneLoaded(Scene::FocusOverlay), !each.closes);
        // Called in every round, including the last, where the tap has already closed the overlay.
        FocusOverlay::Unload();
        stage.RunFor(0.5);
        // No canvas may be left on the button once the overlay is gone, or the button would go on
        // being drawn apart from its surroundings.
        EXPECT_FALSE(stage.Find("Play")->GetComponent<Canvas>());
    }
}

TEST(NetworkWarning, ClosesWhatLiesOnTheMenuAndOffersToQuitInTheEnd) {
    TestGame game;
    game.Files["scenes/mainmenu.json"] = game.Files["scenes/shop.json"] = R"({"objects": []})";
    SceneManager::Load(Scene::Shop);
    // This update comes before the menu is loaded, and the one further down comes right after a
    // resume. Neither may bring up the warning.
    SocialServerModule::OnUpdated.Raise();
    SceneManager::Load(Scene::MainMenu);
    SocialServerModule::OnResumed.Raise();
    SocialServerModule::OnUpdated.Raise();
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::NetworkWarning));

    game.RunFor(2.1);
    SocialServerModule::OnUpdated.Raise();
    // More than two seconds after the resume, the same signal opens the warning and closes the
    // shop, leaving the menu beneath.
    EXPECT_THAT(SceneManager::GetLoadedScenes(), ElementsAre(Scene::MainMenu, Scene::NetworkWarning));
    // After this long wait, accepting quits the game.
    game.RunFor(31);
    game.Tap("AcceptButton");
    EXPECT_TRUE(game.World.IsQuitting());
}

TEST(MobileKeyboard, ReportsChangesAndThenOneEnd) {
    TestStage stage;
    SceneObject::Create("Keyboard")->AddComponent<MobileKeyboardController>();
    for (const auto& [key, end] : {std::pair{Key::Enter, "sent hi!"}, std::pair{Key::Escape, "dropped hi!"}}) {
        std::vector<std::string> heard;
        const auto note = [&](std::string what) {
            // The prefix is copied into the closure, but the list is held by reference, so the
            // keyboard has to be done with it before the round ends.
            return [&, what](const std::string& text) { heard.push_back(what + text); };
        };
        MobileKeyboardController::OpenKeyboard(note(""), note("sent "), note("dropped "), "hi", false);
        stage.RunFrames(1);
        stage.Type("!");
        stage.Press(key);
        stage.RunFrames(3);
        // The starting text is reported first, then the change, then one end. The match is exact,
        // so an end repeated during the three frames would fail it.
        EXPECT_THAT(heard, ElementsAre("hi", "hi!", end));
    }
}

// The two models hold nothing and differ by type alone, which is all the check needs.
struct HeadingModel : ModelBase {};
struct LineModel : ModelBase {};

template <class Model>
class CheckingView : public ViewBase<Model> {
    // ModelToType throws when the model is of another kind, so a view reused for the wrong row
    // would end the test with an error.
    void Update(const ModelBase& model) override { this->ModelToType(model); }
};

TEST(MixedList, AViewOnlyEverShowsModelsOfItsKind) {
    TestStage stage;
    stage.Files["templates/row.json"] = R"({"rectangle": {"size": [100, 50]}})";
    OpenCanvasWith(
        stage, R"({"name": "List", "rectangle": {"size": [100, 200]}, "components": [{"component": "MixedList"}]})");
    MixedList& list = *stage.Find("List")->GetComponent<MixedList>();
    list.AddKind<CheckingView<HeadingModel>>(FindTemplate("Row"));
    list.AddKind<CheckingView<LineModel>>(FindTemplate("Row"));
    for (int row = 0; row < 60; ++row) {
        // Every seventh row, starting with row 0, is a heading. The first branch is converted to
        // the base pointer so that both branches have a common type.
        list.Rows.Add(row % 7 ? std::shared_ptr<ModelBase>(std::make_shared<LineModel>())
                              : std::make_shared<HeadingModel>());
    }
    // Scrolling through all the rows makes views leave at one end and be needed at the other,
    // where the two kinds must not be mixed up.
    list.SmoothScrollTo(59, 1);
    stage.RunFor(1.2);
    EXPECT_TRUE(list.FindView(59));
    // Four rows of 50 fit into the height of 200, so fewer than 12 children for 60 rows shows that
    // views are reused.
    EXPECT_LT(list.GetObject()->GetChildCount(), 12);
    EXPECT_THAT([] { ViewBase<LineModel>::ModelToType(HeadingModel()); },
                testing::ThrowsMessage<std::invalid_argument>(HasSubstr("Expected LineModel but got HeadingModel")));
}

class CountingClanScreen final : public BaseScene, public IHasDataRouter<int> {
public:
    static const ObjectType<CountingClanScreen> Type;
    Scene GetScene() const override { return Scene::Clans; }
    // The unnamed argument carries no data; its type picks the router, so a screen could offer
    // several.
    DataRouter<int>& GetDataRouter(Of<int>) override { return Members; }
    DataRouter<int> Members;
};
const ObjectType<CountingClanScreen> CountingClanScreen::Type{"CountingClanScreen", BaseScene::Type};

class MemberCountView final : public DataRouterView<int> {
public:
    static const ObjectType<MemberCountView> Type;
    std::vector<int> Shown;

private:
    // Notes the value at each call, so the list shows how often the view was told as well as what
    // it saw.
    void OnDataChanged() override { Shown.push_back(Router->Get()); }
};
const ObjectType<MemberCountView> MemberCountView::Type{"MemberCountView"};

TEST(DataRouter, AViewFollowsTheRouterOfItsScreenOrGivesUp) {
    TestStage stage;
    // Closes the brackets that both scene texts below leave open, so the two scenes differ in
    // their screen component and name.
    const std::string view = R"({"component": "Canvas"}, {"component": "MemberCountView"}]}]})";
    stage.Files["scenes/clans.json"] =
        R"({"objects": [{"name": "Clans", "components": [{"component": "CountingClanScreen"},)" + view;
    stage.Files["scenes/shop.json"] =
        R"({"objects": [{"name": "Shop", "components": [{"component": "GenericScene", "_scene": "Shop"},)" + view;
    stage.Open("Clans");
    stage.Find("Clans")->GetComponent<CountingClanScreen>()->Members.SetLiveData(12);
    // The 0 is what the view read from the router on opening, before any data was set.
    EXPECT_THAT(stage.Find("Clans")->GetComponent<MemberCountView>()->Shown, ElementsAre(0, 12));

    const LogCapture log;
    stage.Open("Shop");
    // The shop's screen offers no router, so the view switches itself off and leaves two lines in
    // the log instead of waiting for data.
    EXPECT_FALSE(stage.Find("Shop")->GetComponent<MemberCountView>()->IsEnabled());
    EXPECT_THAT(log.Lines(), ElementsAre(HasSubstr("Shop does not have"), HasSubstr("Could not find data router")));
}

}  // namespace

}  // namespace Vantrell::Game
