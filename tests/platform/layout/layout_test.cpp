// Where layouts put rectangles, and when.
#include "platform/layout/layout.h"

#include <gmock/gmock.h>

#include "foundation/format.h"
#include "platform/layout/line_layout.h"
#include "platform/layout/wanted_size.h"
#include "platform/objects/object_fields.h"
#include "support/screens/test_stage.h"

namespace Vantrell {

namespace {

// Like a text: the narrower, the higher.
class Paragraph final : public Component, public LayoutElement {
public:
    static const ObjectType<Paragraph> Type;
    // The height depends on the width the rectangle has at that moment, so it comes out right only
    // if widths are settled before heights are asked for. A Length of 250 at a width of 100 gives
    // ceil(2.5) = 3 lines, a height of 30. The minimum is 0 along both axes.
    LayoutSizes GetLayoutSizes(Axis axis) override {
        ++Questions;
        return {0, axis == Axis::Horizontal ? Length : 10 * std::ceil(Length / GetTransform().GetSize().X)};
    }
    // Keeps one size per call, so that a test sees sizes in between as well as the last one.
    void OnResize() override { Sizes.push_back(GetTransform().GetSize()); }

    float Length = 250;
    // Counts the questions for both axes. A test sets it back to 0 to find out whether a layout
    // has asked again.
    int Questions = 0;
    std::vector<Vector2> Sizes;
};
const ObjectType<Paragraph> Paragraph::Type{"Paragraph"};

struct Layouts : testing::Test {
    // A rectangle "Box" of 300 x 100.
    void OpenBox(const std::string& components, const std::string& children) {
        Stage.Files["scenes/box.json"] =
            R"({"name": "Box", "objects": [{"name": "Box", "rectangle": {"size": [300, 100]}, "components": [)" +
            components + R"(], "children": [)" + children + "]}]}";
        Stage.World.Scenes.Load("Box", LoadMode::Single);
        // Layouts do their work within a frame. Without this one the children would still have the
        // sizes given in the JSON.
        Stage.RunFrames(1);
    }
    // "left,top widthxheight" of each active child.
    std::string Describe(std::string_view name = "Box") {
        const SceneObject* parent = Stage.Find(name);
        const Rect outer = parent->GetTransform().GetRect();
        std::string text;
        for (const SceneObject* child : parent->GetChildren()) {
            if (!child->IsActive()) continue;
            const Rect rect = child->GetTransform().GetRect();
            // Heights count upwards, the text counts downwards from the parent's top edge. With
            // pivots in the middle, a child of 40 x 20 in the box's upper left corner has its
            // origin at (-130, 40): -130 - 20 + 150 = 0 and 50 - 40 - 10 = 0. Scale is not taken
            // into account.
            const Vector2 origin = child->GetTransform().GetLocalPosition().XY();
            text += Format("{0}{1},{2} {3}x{4}", text.empty() ? "" : " | ", origin.X + rect.Min.X - outer.Min.X,
                           outer.Max().Y - origin.Y - rect.Max().Y, rect.Size.X, rect.Size.Y);
        }
        return text;
    }

    TestStage Stage;
};

// The wishes follow a comma as further JSON fields, so they can't be empty. 40 x 20 is what
// remains along an axis whose size the layout leaves alone.
std::string Child(const std::string& wishes) {
    return R"({"rectangle": {"size": [40, 20]}, "components": [{"component": "WantedSize", )" + wishes + "}]}";
}

TEST_F(Layouts, LinesShareOutTheirRoom) {
    // The first can shrink to a width of 20. The second has no preferred width, so its minimum of
    // 60 counts as one. Its minimum height of 120 is more than the box has.
    const std::string children = Child(R"("_minWidth": 20, "_preferredWidth": 100, "_preferredHeight": 30)") + "," +
                                 Child(R"("_minWidth": 60, "_flexibleWidth": 3, "_minHeight": 120)");
    // Wanted: 300 less 100 and 60 leaves 140, which goes to the flexible second child. Fill gives
    // the first a share of 1 as well, so the 140 split into 35 and 105. A right padding of 180
    // leaves 120, halfway between the minimums (80) and the preferred widths (160): the first gets
    // 60 of 20 to 100. A padding of 290 leaves 10, and the minimums stick out. Centred, the row is
    // 40 + 10 + 40 wide and starts at (300 - 90) / 2 = 105.
    const std::pair<std::string, std::string_view> cases[] = {
        {R"("HorizontalLayout")", "0,0 40x20 | 40,0 40x20"},
        {R"("HorizontalLayout", "_alignment": "Center", "_spacing": 10)", "105,40 40x20 | 155,40 40x20"},
        {R"("HorizontalLayout", "_isReversed": true, "_padding": {"left": 5, "top": 7})", "45,7 40x20 | 5,7 40x20"},
        {R"("HorizontalLayout", "_widths": "Wanted", "_heights": "Wanted")", "0,0 100x30 | 100,0 200x120"},
        {R"("HorizontalLayout", "_widths": "Fill", "_heights": "Fill")", "0,0 135x100 | 135,0 165x120"},
        {R"("HorizontalLayout", "_widths": "Wanted", "_padding": {"right": 180})", "0,0 60x20 | 60,0 60x20"},
        {R"("HorizontalLayout", "_widths": "Wanted", "_padding": {"right": 290})", "0,0 20x20 | 20,0 60x20"},
        {R"("VerticalLayout", "_alignment": "BottomRight", "_widths": "Wanted")", "200,60 100x20 | 0,80 300x20"},
    };
    for (const auto& [group, expected] : cases) {
        OpenBox(R"({"component": )" + group + "}", children);
        EXPECT_EQ(Describe(), expected) << group;
    }
}

TEST_F(Layouts, GridsFillLineByLine) {
    const std::string cell = R"({"rectangle": {}})";
    // With gaps of 10, three columns would need 320 of the 300 units, so two remain and the height
    // is 40 + 5 + 40 = 85. A left padding of 250 leaves 50, less than a cell, yet one column stays
    // and sticks out. The start corner decides where the first cell goes, the alignment where the
    // whole block sits.
    const struct {
        std::string settings;
        std::string_view places;
        float height;
    } cases[] = {
        {R"("_spacing": [10, 5])", "0,0 100x40 | 110,0 100x40 | 0,45 100x40", 85},
        {R"("_alignment": "Bottom")", "0,60 100x40 | 100,60 100x40 | 200,60 100x40", 40},
        {R"("_columns": 2, "_startCorner": "LowerRight")", "100,40 100x40 | 0,40 100x40 | 100,0 100x40", 80},
        {R"("_rows": 2, "_startAxis": "Vertical")", "0,0 100x40 | 0,40 100x40 | 100,0 100x40", 80},
        {R"("_padding": {"left": 250})", "250,0 100x40 | 250,40 100x40 | 250,80 100x40", 120},
    };
    for (const auto& [settings, places, height] : cases) {
        OpenBox(R"({"component": "GridLayout", "_cellSize": [100, 40], )" + settings + "}",
                cell + "," + cell + "," + cell);
        EXPECT_EQ(Describe(), places) << settings;
        EXPECT_EQ(GetWantedSizes(*Stage.Find("Box"), Axis::Vertical).Preferred, height) << settings;
    }
}

// The box sets the row's width, which overrules the row's own fitter: its minimum would be 200,
// but it gets 300. Heights go the other way, from the text through the row's fitter up to the box.
struct NestedLayouts : Layouts {
    NestedLayouts() {
        OpenBox(
            R"({"component": "VerticalLayout", "_widths": "Fill"}, {"component": "FitToContent", "_height": "Preferred"})",
            R"({"name": "Row", "rectangle": {}, "components": [
                       {"component": "HorizontalLayout", "_widths": "Wanted", "_heights": "Wanted"},
                       {"component": "FitToContent", "_width": "Minimum", "_height": "Preferred"}],
                    "children": [
                       {"name": "Icon", "rectangle": {}, "components": [{"component": "WantedSize", "_minWidth": 200}]},
                       {"name": "Text", "rectangle": {}, "components": [{"component": "Paragraph"}]}]},
                   {"name": "Footer", "rectangle": {"size": [0, 5]}})");
        Text = Stage.Find("Text")->GetComponent<Paragraph>();
    }
    float GetHeightAfterAFrame() {
        Stage.RunFrames(1);
        return Stage.Find("Box")->GetTransform().GetSize().Y;
    }
    Paragraph* Text;
};

TEST_F(NestedLayouts, HeightsFollowFromWidthsWithinTheFirstFrame) {
    EXPECT_EQ(Describe("Row"), "0,0 200x0 | 200,0 100x30");
    EXPECT_EQ(Describe(), "0,0 300x30 | 0,30 300x5");
    // A single entry: the text hears of its final size, not of a width that still lacks its
    // height.
    EXPECT_THAT(Text->Sizes, testing::ElementsAre(Vector2(100, 30)));
}

// The icon takes its minimum width and the text gets the rest, up to its length. So 650 takes 7
// lines at a width of 100, 3 at 300, 4 at 200 and 1 at 650. To ten units a line come 5, later 8,
// for the footer.
TEST_F(NestedLayouts, FollowEveryKindOfChange) {
    SceneObject* icon = Stage.Find("Icon");
    Text->Length = 650;
    // Length is a plain field that tells nobody of a change, so the layout has to be marked by
    // hand.
    MarkLayoutChanged(*Text);
    EXPECT_EQ(GetHeightAfterAFrame(), 75);
    icon->SetActive(false);
    EXPECT_EQ(GetHeightAfterAFrame(), 35);
    icon->SetActive(true);
    icon->GetComponent<WantedSize>()->SetMinimum(Axis::Horizontal, 100);
    EXPECT_EQ(GetHeightAfterAFrame(), 45);
    icon->GetComponent<WantedSize>()->SetIgnoresLayout(true);
    EXPECT_EQ(GetHeightAfterAFrame(), 35);
    // The height of 0 doesn't last, as the box's fitter sets it anew.
    Stage.Find("Box")->GetTransform().SetSize({700, 0});
    EXPECT_EQ(GetHeightAfterAFrame(), 15);
    Stage.Find("Footer")->GetTransform().SetSize({0, 8});
    EXPECT_EQ(GetHeightAfterAFrame(), 18);
    Stage.Find("Footer")->Clone(Stage.Find("Box"));
    EXPECT_EQ(GetHeightAfterAFrame(), 26);
    Stage.Find("Row")->DestroyNow();
    EXPECT_EQ(GetHeightAfterAFrame(), 16);
}

TEST_F(NestedLayouts, CanBeRebuiltAtOnce) {
    Stage.Find("Box")->GetComponent<LineLayout>()->SetSpacing(4);
    // No frame runs before the check, so the footer's move from 30 to 34 is this call's doing.
    RebuildLayoutNow(*Stage.Find("Box"));
    EXPECT_EQ(Describe(), "0,0 300x30 | 0,34 300x5");
}

TEST_F(NestedLayouts, RestWhileThingsOnlyMoveOrScale) {
    Text->Questions = 0;
    const int64_t version = Stage.Find("Footer")->GetTransform().GetVersion();
    Stage.RunFrames(2);
    // An equal version shows that a resting layout doesn't even write the same values again.
    EXPECT_EQ(Stage.Find("Footer")->GetTransform().GetVersion(), version);
    Stage.Find("Box")->GetTransform().SetAnchoredPosition({5, 5});
    Stage.Find("Row")->GetTransform().SetLocalScale({2, 2, 1});
    Stage.RunFrames(2);
    EXPECT_EQ(Text->Questions, 0);
}

TEST_F(Layouts, StretchedChildrenHearOfTheirParentsSize) {
    OpenBox("", R"({"name": "Text", "rectangle": {"anchorMin": [0, 0], "anchorMax": [1, 1]},
                    "components": [{"component": "Paragraph"}]})");
    Stage.Find("Box")->GetTransform().SetSize({10, 10});
    // Both sizes are set before the next frame, so the child hears of the second one and not of 10
    // x 10.
    Stage.Find("Box")->GetTransform().SetSize({50, 60});
    Stage.RunFrames(2);
    EXPECT_THAT(Stage.Find("Text")->GetComponent<Paragraph>()->Sizes,
                testing::ElementsAre(Vector2(300, 100), Vector2(50, 60)));
}

}  // namespace

}  // namespace Vantrell
