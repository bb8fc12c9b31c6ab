// Scrolling by finger, wheel and code, and lists that only keep views for what is in sight.
#include <gmock/gmock.h>
#include <numeric>
#include <random>

#include "platform/canvas/graphic.h"
#include "platform/layout/wanted_size.h"
#include "platform/lists/row_models.h"
#include "platform/lists/row_snapper.h"
#include "platform/lists/scroll_view.h"
#include "platform/objects/object_fields.h"
#include "platform/touch/touch_input.h"
#include "support/screens/test_stage.h"

namespace Vantrell {

namespace {

using testing::ElementsAre;

// A viewport "List" of 200 x 300 units, each of which is two pixels.
void OpenList(TestStage& stage, const std::string& components, const std::string& children = "") {
    // The fitter turns the preferred height into the row's real height, so a list can size a row
    // through its WantedSize alone.
    stage.Files["templates/row.json"] = R"({"name": "Row", "rectangle": {"size": [50, 50]}, "components": [
        {"component": "WantedSize"}, {"component": "FitToContent", "_height": "Preferred"}]})";
    stage.Files["scenes/list.json"] = R"({"name": "List", "objects": [{"rectangle": {},
        "components": [{"component": "Canvas", "_referenceSize": [270, 480]}], "children": [
            {"name": "List", "rectangle": {"size": [200, 300]}, "look": {"component": "TouchArea"},
             "components": [)" + components +
                                      R"(], "children": [)" + children + "]}]}]}";
    // Twice the canvas's reference size in both directions, which makes a unit two pixels. Drags
    // and flings below are given in pixels, so 200 of them move the content by 100 units.
    stage.World.Screen = {540, 960};
    stage.Open("List");
}

// How far an object's upper left corner is from the list's, rightwards and downwards.
Vector2 CornerInList(TestStage& stage, const SceneObject* object) {
    const Rect list = GetScreenRect(stage.Find("List")->GetTransform()), own = GetScreenRect(object->GetTransform());
    // Halving turns pixels into units, and rounding lets the tests compare exactly. A negative
    // result lies left of or above the list's corner.
    return {std::round((own.Min.X - list.Min.X) / 2), std::round((list.Max().Y - own.Max().Y) / 2)};
}

// The content is 1300 high in a view of 300, which leaves 1000 units to scroll. The strip near its
// top is a second scroll view, 600 wide in 200, with 400 units to go sideways.
struct ScrollViews : testing::Test {
    ScrollViews() {
        OpenList(Stage, R"({"component": "ScrollView", "_content": "#content"})",
                 R"({"name": "Content", "id": "content", "rectangle": {"size": [200, 1300]}, "children": [
                     {"name": "Strip", "rectangle": {"size": [200, 50], "position": [0, 600]},
                      "look": {"component": "TouchArea"},
                      "components": [{"component": "ScrollView", "_content": "#wide", "_direction": "Horizontal"}],
                      "children": [{"id": "wide", "rectangle": {"size": [600, 50]}}]}]})");
        View = Stage.Find("List")->GetComponent<ScrollView>();
    }
    // Falls as the list is scrolled on: at an offset of 100 it is -100.
    float Top() { return CornerInList(Stage, Stage.Find("Content")).Y; }

    TestStage Stage;
    ScrollView* View;
};

TEST_F(ScrollViews, FollowFingerWheelAndCode) {
    EXPECT_EQ(Top(), 0);
    EXPECT_EQ(View->GetNormalizedPosition(), 1);
    Stage.Drag("List", {0, 200});
    // Half a second or so of rest would show a swing, but a drag leaves none behind, unlike a
    // fling.
    Stage.RunFrames(30);
    EXPECT_EQ(Top(), -100);
    Stage.TurnWheel("List", -2);
    // Two notches of the wheel add 120 units to the 100 of the drag.
    EXPECT_EQ(Top(), -220);
    // Vertically 1 is the start and 0 the end, so this goes to the full offset of 1000.
    View->SetNormalizedPosition(0);
    EXPECT_EQ(Top(), -1000);
    EXPECT_TRUE(View->IsAtEnd());

    // Content lower than the view has nothing to scroll. The gravity then decides where it rests:
    // at the lower edge, 300 - 100 = 200 from the top.
    View->GetContent().SetSize({200, 100});
    View->SetGravity(ContentGravity::End);
    Stage.RunFrames(45);
    EXPECT_EQ(Top(), 200);
}

TEST_F(ScrollViews, SwingOnUntilTheyRestOrAreTouched) {
    Stage.Fling("List", {0, 200});
    // Taken right after the release, so what comes on top is the swing and not the finger's own
    // way.
    const float released = Top();
    Stage.RunFrames(5);
    EXPECT_LT(Top(), released - 50);
    Stage.Tap("List");
    EXPECT_EQ(View->GetVelocity(), 0);

    Stage.Fling("List", {0, 900});
    double farthest = 0;
    // The offset has to be looked at frame by frame, because the overshoot past 1000 is gone again
    // by the end.
    for (int frame = 0; frame < 90; ++frame) {
        Stage.RunFrames(1);
        farthest = std::max(farthest, View->GetOffset());
    }
    EXPECT_GT(farthest, 1010);
    EXPECT_EQ(View->GetOffset(), 1000);
    EXPECT_EQ(View->GetVelocity(), 0);
}

TEST_F(ScrollViews, GiveWayBeyondAnEndOnlyWhenElastic) {
    Stage.Drag("List", {0, -400});
    // The finger went 200 units, but the content gives way by less than half of that.
    EXPECT_TRUE(Top() > 30 && Top() < 100) << Top();
    Stage.RunFrames(30);
    EXPECT_EQ(View->GetOffset(), 0);
    View->IsElastic = false;
    Stage.Drag("List", {0, -400});
    // Checked without a frame in between: an inelastic view doesn't go beyond its end even for a
    // moment.
    EXPECT_EQ(View->GetOffset(), 0);
}

// The longer side of the movement picks the view, and the other one ignores its share: 100 of the
// strip's 400 units are 0.25, while the 40 pixels upwards leave the list where it is.
TEST_F(ScrollViews, OfTwoNestedOnesTheDirectionDecides) {
    const auto* strip = Stage.Find("Strip")->GetComponent<ScrollView>();
    Stage.Drag("Strip", {-200, 40});
    EXPECT_NEAR(strip->GetNormalizedPosition(), 0.25, 1e-4);
    EXPECT_EQ(Top(), 0);
    Stage.Drag("Strip", {-40, 200});
    EXPECT_NEAR(strip->GetNormalizedPosition(), 0.25, 1e-4);
    EXPECT_EQ(Top(), -100);
}

// A model is the height of its row. High and low rows are two kinds.
class Heights final : public RecyclingList {
public:
    static const ObjectType<Heights> Type;
    RowModels<float> Data{*this};
    int ViewsMade = 0, Fillings = 0;

private:
    struct View : RowView {
        // The kind is fixed when the view is made. Later fillings change its height but not its
        // kind.
        explicit View(bool isHigh) : IsHigh(isHigh) {}
        void CollectViews() override { Size = Root->GetComponent<WantedSize>(); }
        bool IsHigh;
        WantedSize* Size = nullptr;
    };
    std::unique_ptr<RowView> CreateViewsHolder(int index) override {
        ++ViewsMade;
        return MakeView<View>(*FindTemplate("Row"), Data[index] > 80);
    }
    void UpdateViewsHolder(RowView& view) override {
        ++Fillings;
        // Checks the list's side of the bargain: a view is filled just with items that
        // IsRecyclable accepts for it.
        EXPECT_TRUE(IsRecyclable(view, view.ItemIndex));
        static_cast<View&>(view).Size->SetPreferred(Axis::Vertical, Data[view.ItemIndex]);
    }
    bool IsRecyclable(const RowView& view, int index) const override {
        // The cast relies on CreateViewsHolder making no other type of view. A height of exactly
        // 80 counts as low in both places.
        return static_cast<const View&>(view).IsHigh == (Data[index] > 80);
    }
};
const ObjectType<Heights> Heights::Type{"Heights", RecyclingList::Type};

// In a row: takes the first item off its list as the row leaves the screen.
class Thief final : public Component {
public:
    static const ObjectType<Thief> Type;

private:
    // Changes the data while the list is busy putting rows away. The search has to include
    // inactive objects, since the row is being switched off at this moment.
    void OnDisable() override { GetObject()->GetComponentInParent<Heights>(Inactive::Include)->Data.RemoveAt(0); }
};
const ObjectType<Thief> Thief::Type{"Thief"};

class PressCounter final : public Component, public PointerHandler {
public:
    static const ObjectType<PressCounter> Type;
    void OnPointerDown(const PointerEvent&) override { ++Count; }
    int Count = 0;
};
const ObjectType<PressCounter> PressCounter::Type{"PressCounter"};

struct RecyclingLists : testing::Test {
    void Open(const std::string& fields, std::vector<float> heights, const std::string& beside = "") {
        OpenList(Stage, R"({"component": "Heights")" + fields + "}" + beside);
        List = Stage.Find("List")->GetComponent<Heights>();
        // Shows the rows at once; many tests look at them without running a frame.
        List->Data.Reset(std::move(heights));
    }
    static std::vector<float> Uneven(int count) {
        std::vector<float> heights;
        // The product is taken before the remainder, so heights run from 30 to 129: 30, 67, 104,
        // 41 and so on. A hundred rows in succession have a hundred different heights, of both
        // kinds.
        for (int i = 0; i < count; ++i) heights.push_back(static_cast<float>(30 + i * 37 % 100));
        return heights;
    }
    Vector2 CornerOf(int index) {
        const RowView* view = List->FindView(index);
        // NaN equals nothing and fails every comparison, so a row without a view can't pass a
        // check by accident.
        return view ? CornerInList(Stage, view->Root) : Vector2(NAN, NAN);
    }
    std::vector<int> Visible() const {
        std::vector<int> indexes;
        for (const RowView* view : List->GetVisibleViews()) indexes.push_back(view->ItemIndex);
        return indexes;
    }

    TestStage Stage;
    Heights* List = nullptr;
};

TEST_F(RecyclingLists, KeepAFewViewsForManyRows) {
    // Rows begin at 20, 130 and 240, and the next would be at 350, out of sight. Their width is
    // 200 - 5 - 15 = 180.
    Open(R"(, "_spacing": 10, "_padding": {"left": 5, "right": 15, "top": 20})", std::vector<float>(10000, 100));
    EXPECT_THAT(Visible(), ElementsAre(0, 1, 2));
    EXPECT_EQ(CornerOf(1), Vector2(5, 130));
    EXPECT_EQ(List->FindView(1)->Root->GetTransform().GetSize(), Vector2(180, 100));
    Stage.Fling("List", {0, 800});
    Stage.RunFrames(120);
    EXPECT_GT(Visible().front(), 5);
    List->SetNormalizedPosition(0);
    EXPECT_EQ(CornerOf(9999).Y, 200);
    // With 110 units from row to row, a view of 300 can touch four rows at most, so more views
    // than that would mean that some weren't used again.
    EXPECT_LE(List->ViewsMade, 4);

    // Rows that rest must not be filled anew in each frame.
    List->Fillings = 0;
    Stage.RunFrames(5);
    EXPECT_EQ(List->Fillings, 0);
}

TEST_F(RecyclingLists, ASecondPressIsNotForTheItemThatHasTakenARowOver) {
    // A row is as high as the list, so one view is enough and item 50 has to take over the one of
    // item 0.
    Open("", std::vector<float>(100, 300));
    SceneObject* row = List->FindView(0)->Root;
    row->AddComponent<TouchArea>();
    const auto* presses = row->AddComponent<PressCounter>();
    Stage.Tap("List");
    List->ScrollTo(50, 0, 0);
    ASSERT_EQ(List->FindView(50)->Root, row);
    Stage.Tap("List");
    // The second tap hits the same object soon after the first, but it is now another item's row,
    // so it isn't passed on.
    EXPECT_EQ(presses->Count, 1);
    // Once the time for a double press is over, the same row takes presses again.
    Stage.RunFor(TouchInput::DoublePressTime);
    Stage.Tap("List");
    EXPECT_EQ(presses->Count, 2);
}

TEST_F(RecyclingLists, APressOnOneThatSwingsOnlyStopsIt) {
    Open("", std::vector<float>(500, 300));
    const auto countPresses = [&] {
        int count = 0;
        for (const RowView* view : List->GetVisibleViews()) count += view->Root->GetComponent<PressCounter>()->Count;
        return count;
    };
    const auto tap = [&] {
        for (const RowView* view : List->GetVisibleViews()) {
            // Rows that came into sight since the last tap may have views without these
            // components.
            if (!view->Root->GetComponent<PressCounter>()) view->Root->AddComponent<PressCounter>();
            if (!view->Root->GetComponent<TouchArea>()) view->Root->AddComponent<TouchArea>();
        }
        Stage.Tap("List");
        // This is the total over the rows in sight, not the presses of this one tap.
        return countPresses();
    };
    Stage.Fling("List", {0, 200});
    Stage.RunFrames(3);
    EXPECT_EQ(tap(), 0);
    EXPECT_EQ(List->GetVelocity(), 0);
    // Otherwise the next tap would count as the second of a double press.
    Stage.RunFor(TouchInput::DoublePressTime);
    EXPECT_EQ(tap(), 1);

    Stage.Fling("List", {0, 200});
    while (List->IsSwinging()) Stage.RunFrames(1);
    EXPECT_GT(List->GetVelocity(), 0) << "it creeps";
    EXPECT_GT(tap(), 0);
    List->SmoothScrollTo(100, 2);
    // Halfway through a glide of 2 seconds. Moving by code doesn't count as swinging.
    Stage.RunFor(1);
    EXPECT_FALSE(List->IsSwinging()) << "nobody has sent it on its way";
}

TEST_F(RecyclingLists, JumpsAndGlidesArriveExactlyAmongRowsNeverMeasured) {
    Open("", Uneven(500));
    List->ScrollTo(200, 0.5f, 0.5f);
    // Both halves put the row's middle on the list's middle at 150. Row 200 is 30 high, so it
    // begins at 135, however wrong the guess for the rows above may have been.
    EXPECT_EQ(CornerOf(200).Y, 150 - List->Data[200] / 2);
    int arrivals = 0;
    // Adds 100 so that its arrival can be told from the next one's. The glide below replaces this
    // one, whose callback then doesn't run.
    List->SmoothScrollTo(100, 1, 0, 0, [&] { arrivals += 100; });
    List->SmoothScrollTo(400, 0.5f, 1, 1, [&] { ++arrivals; });
    Stage.RunFrames(10);
    EXPECT_TRUE(List->IsGliding());
    Stage.RunFrames(6);
    // A 1 for both puts the row's lower edge on the list's lower edge.
    EXPECT_EQ(CornerOf(400).Y, 300 - List->Data[400]);
    EXPECT_EQ(arrivals, 1);
    List->SetNormalizedPosition(0);
    EXPECT_EQ(CornerOf(499).Y, 300 - List->Data[499]);

    List->SmoothScrollTo(0, 5, 0, 0, [&] { ++arrivals; });
    Stage.Drag("List", {0, -50});
    EXPECT_FALSE(List->IsGliding());
    // A finger ends the glide and its callback still runs, unlike that of a glide replaced by
    // another.
    EXPECT_EQ(arrivals, 2);
}

TEST_F(RecyclingLists, RowsInSightStayPutWhateverHappensBeforeThem) {
    Open("", Uneven(500));
    List->ScrollTo(200);
    Stage.Drag("List", {0, -400});
    // ScrollTo put row 200 at the top, and pulling down by 400 pixels brought it to 200.
    EXPECT_EQ(CornerOf(200).Y, 200);
    const SceneObject* root = List->FindView(200)->Root;
    List->Data.Insert(3, 70);
    List->Data.Insert(3, 70);
    List->Data.RemoveAt(0);
    List->Data.Add(70);
    // Two rows more and one less before it make row 200 number 201. The one added at the end
    // doesn't count. It keeps its place and even its object.
    EXPECT_EQ(CornerOf(201).Y, 200);
    EXPECT_EQ(List->FindView(201)->Root, root);
}

TEST_F(RecyclingLists, FollowRowsThatGrowAndListsThatShrink) {
    Open(R"(, "_gravity": "End")", std::vector<float>(50, 50));
    // Goes past the data, as a row does whose content grows. Then 200 + 50 + 50 fill the 300
    // units, which leaves three rows in sight.
    List->FindView(0)->Root->GetComponent<WantedSize>()->SetPreferred(Axis::Vertical, 200);
    Stage.RunFrames(2);
    EXPECT_THAT(Visible(), ElementsAre(0, 1, 2));
    List->ScrollTo(49);
    List->Data.Reset({40, 60});
    // The two new rows are 100 high together, so the gravity moves them down to 200.
    EXPECT_EQ(CornerOf(0).Y, 200);
    EXPECT_EQ(CornerOf(1).Y, 240);
    List->Data.Reset({});
    EXPECT_FALSE(FindObject("Row"));
    EXPECT_THROW(List->Data.RemoveAt(0), std::out_of_range);
}

TEST_F(RecyclingLists, RowsMayChangeTheItemsAsTheyLeaveTheScreen) {
    std::vector<float> heights(20, 50);
    heights.resize(40, 100);
    Open("", heights);
    for (const RowView* view : List->GetVisibleViews()) view->Root->AddComponent<Thief>();
    // Six low rows are in sight and can't serve as high ones, so they leave, and each takes an
    // item with it: 40 - 6 = 34. The index 30 stands, although the item that had it has slid down
    // to 24.
    List->ScrollTo(30);
    EXPECT_EQ(List->Data.GetCount(), 34);
    EXPECT_THAT(Visible(), ElementsAre(30, 31, 32));
    EXPECT_EQ(CornerOf(30).Y, 0);
}

TEST_F(RecyclingLists, OneThatIsHiddenCatchesUpWhenItIsShown) {
    Open("", {});
    List->GetObject()->SetActive(false);
    List->Data.Reset(Uneven(100));
    // A hidden list has to remember this target until it can lay out its rows.
    List->ScrollTo(50);
    List->GetObject()->SetActive(true);
    Stage.RunFrames(1);
    EXPECT_EQ(CornerOf(50).Y, 0);
}

TEST_F(RecyclingLists, NeverShowAGapWhateverIsDoneToThem) {
    Open("", Uneven(60));
    // An elastic list can be pulled past its ends, which would open a real gap.
    List->IsElastic = false;
    // A fixed seed makes a failing turn come back in the next run.
    std::mt19937 chance(7);
    for (int turn = 0; turn < 300; ++turn) {
        const int index = static_cast<int>(chance() % List->Data.GetCount());
        const std::function<void()> deeds[] = {
            [&] { List->Data.Insert(index, static_cast<float>(10 + chance() % 200)); },
            [&] { List->Data.RemoveAt(index); },
            [&] { List->ScrollTo(index, 0.5f); },
            [&] { Stage.TurnWheel("List", static_cast<float>(chance() % 21) - 10); },
            [&] { List->Data.Reset(Uneven(30 + index)); },
        };
        deeds[chance() % std::size(deeds)]();
        Stage.RunFrames(1);
        // The first row has to start at or above the upper edge, each further one where the last
        // ended, and the sum has to reach the lower edge. The 1 unit of slack is for the rounding
        // in CornerInList.
        float reached = CornerOf(Visible().front()).Y;
        ASSERT_LE(reached, 0) << turn;
        for (const int visible : Visible()) {
            ASSERT_NEAR(CornerOf(visible).Y, reached, 1) << turn;
            reached += List->Data[visible];
        }
        ASSERT_GE(reached, 299) << turn;
    }
}

TEST_F(RecyclingLists, GridsTakeAsManyCellsAsFit) {
    Open(R"(, "_cellSize": [60, 50], "_spacing": 5)", std::vector<float>(100, 50));
    // Three columns need 3 * 60 + 2 * 5 = 190 of 200, and the other 10 are split between the
    // sides. Item 4 is the second of the second line: 5 + 65 = 70 and 50 + 5 = 55.
    EXPECT_EQ(CornerOf(4), Vector2(70, 55));
    List->ScrollTo(99, 1, 1);
    EXPECT_EQ(CornerOf(99), Vector2(5, 250));
    // Two columns fit exactly, so item 4 moves to the start of the third line at 2 * 55 = 110.
    List->GetTransform().SetSize({125, 300});
    List->ScrollTo(0);
    EXPECT_EQ(CornerOf(4), Vector2(0, 110));
}

TEST_F(RecyclingLists, ACarouselComesToRestWithARowInTheMiddle) {
    // 75 is (200 - 50) / 2, so the first and the last row can reach the middle too.
    Open(R"(, "_direction": "Horizontal", "_padding": {"left": 75, "right": 75})", std::vector<float>(40, 50),
         R"(, {"component": "RowSnapper"})");
    EXPECT_EQ(List->GetNormalizedPosition(), 0);
    // 130 units are 2.6 rows, so row 3 is the nearest and the snapper covers the missing 20 units.
    Stage.Drag("List", {-260, 0});
    EXPECT_TRUE(List->GetComponent<RowSnapper>()->IsSnapping());
    Stage.RunFrames(15);
    EXPECT_EQ(CornerOf(3).X, 75);
    EXPECT_FALSE(List->GetComponent<RowSnapper>()->IsSnapping());
}

}  // namespace

}  // namespace Vantrell
