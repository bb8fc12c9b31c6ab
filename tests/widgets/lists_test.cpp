/*
 * Checks two ways of feeding views with data: a list that mixes kinds of rows, and a router that
 * passes live values to views on the same screen. The small models, views and screen defined here
 * record or verify what they are given, so the tests can see that reused views get the right kind
 * and that each change arrives.
 */
#include <gmock/gmock.h>

#include "platform/objects/object_fields.h"
#include "support/log_capture.h"
#include "widgets/canvas_scene.h"
#include "widgets/lists/data_router.h"
#include "widgets/lists/mixed_list.h"

namespace Vantrell::Game {

namespace {

struct HeadingModel : ModelBase {};
struct LineModel : ModelBase {};

// Update converts the model only for the check: a view handed a model of another kind throws.
template <class Model>
class CheckingView : public ViewBase<Model> {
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
    // Rows 0, 7, 14 and so on are headings. The first branch names the base pointer so that both
    // branches share a type.
    for (int row = 0; row < 60; ++row) {
        list.Rows.Add(row % 7 ? std::shared_ptr<ModelBase>(std::make_shared<LineModel>())
                              : std::make_shared<HeadingModel>());
    }
    list.SmoothScrollTo(59, 1);
    stage.RunFor(1.2);
    EXPECT_TRUE(list.FindView(59));
    // At 50 units a row, 200 units show about four of the 60 rows. A child count below 12 after
    // the long scroll means that views are reused.
    EXPECT_LT(list.GetObject()->GetChildCount(), 12);
    EXPECT_THAT(
        [] { ViewBase<LineModel>::ModelToType(HeadingModel()); },
        testing::ThrowsMessage<std::invalid_argument>(testing::HasSubstr("Expected LineModel but got HeadingModel")));
}

// The Of<int> argument only selects the overload for a type of data; its value is not used.
class CountingClanScreen final : public BaseScene, public IHasDataRouter<int> {
public:
    static const ObjectType<CountingClanScreen> Type;
    Scene GetScene() const override { return Scene::Clans; }
    DataRouter<int>& GetDataRouter(Of<int>) override { return Members; }
    DataRouter<int> Members;
};
const ObjectType<CountingClanScreen> CountingClanScreen::Type{"CountingClanScreen", BaseScene::Type};

class MemberCountView final : public DataRouterView<int> {
public:
    static const ObjectType<MemberCountView> Type;
    std::vector<int> Shown;

private:
    // Keeps every value it is told of, so the test sees the order and any repeat. The first is 0,
    // from before data was set.
    void OnDataChanged() override { Shown.push_back(Router->Get()); }
};
const ObjectType<MemberCountView> MemberCountView::Type{"MemberCountView"};

TEST(DataRouter, AViewFollowsTheRouterOfItsScreenOrGivesUp) {
    TestStage stage;
    // This text also closes the brackets that both scenes below leave open.
    const std::string view = R"({"component": "Canvas"}, {"component": "MemberCountView"}]}]})";
    stage.Files["scenes/clans.json"] =
        R"({"objects": [{"name": "Clans", "components": [{"component": "CountingClanScreen"},)" + view;
    stage.Files["scenes/shop.json"] =
        R"({"objects": [{"name": "Shop", "components": [{"component": "GenericScene", "_scene": "Shop"},)" + view;
    stage.Open("Clans");
    stage.Find("Clans")->GetComponent<CountingClanScreen>()->Members.SetLiveData(12);
    EXPECT_THAT(stage.Find("Clans")->GetComponent<MemberCountView>()->Shown, testing::ElementsAre(0, 12));

    // Capturing starts after the first screen, so just the complaints about the shop are compared.
    // Its screen offers no router, and the view disables itself.
    const LogCapture log;
    stage.Open("Shop");
    EXPECT_FALSE(stage.Find("Shop")->GetComponent<MemberCountView>()->IsEnabled());
    EXPECT_THAT(log.Lines(), testing::ElementsAre(testing::HasSubstr("Shop does not have"),
                                                  testing::HasSubstr("Could not find data router")));
}

}  // namespace

}  // namespace Vantrell::Game
