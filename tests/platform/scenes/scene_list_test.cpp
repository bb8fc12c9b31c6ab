/*
 * Checks how a list of scenes opens and closes them, using small scene files put into a test
 * stage. A load is only requested at first and takes effect when a frame runs, so the tests ask,
 * run frames and then compare the names of the open scenes. The fixture notes each opening as "+"
 * and each closing as "-" with the scene's name. Two components act while their scene closes, one
 * by spreading news and one by making and moving objects.
 */
#include "platform/scenes/scene_list.h"

#include <gmock/gmock.h>

#include "platform/objects/object_fields.h"
#include "support/log_capture.h"
#include "support/screens/test_stage.h"

namespace Vantrell {

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Tells all others that it goes, and writes down who hears of it.
class Gossip final : public Component {
public:
    static const ObjectType<Gossip> Type;
    static inline std::vector<std::string> Heard;

private:
    void OnCreate() override {
        _self = GetObject();
        // The Ref turns false once its object is gone, so "a ghost" in Heard betrays a listener
        // that outlived its object.
        _news = Told.Subscribe([this] { Heard.push_back(_self ? _self->Name : "a ghost"); });
    }
    void OnDisable() override { Told.Raise(); }
    void OnDestroy() override { Told.Raise(); }

    static inline Event<> Told;
    // Declared before _news, so that the subscription ends first when the component is destroyed
    // and its callback cannot meet a dead _self.
    Ref<SceneObject> _self;
    Subscription _news;
};
const ObjectType<Gossip> Gossip::Type{"Gossip"};

// Leaves a new object behind, and takes the one below it to safety.
class Parent final : public Component {
public:
    static const ObjectType<Parent> Type;

private:
    // Runs while the scene closes, when an object made or moved to the top level could slip past
    // the closing.
    void OnDestroy() override {
        SceneObject::Create("Heir")->AddComponent<Gossip>();
        if (GetObject()->GetChildCount() > 0) GetObject()->GetChild(0)->SetParent(nullptr);
    }
};
const ObjectType<Parent> Parent::Type{"Parent"};

class SceneListTest : public testing::Test {
protected:
    SceneListTest() {
        for (const std::string name : {"Menu", "Shop", "Chat"}) {
            std::string path = "scenes/" + name + ".json";
            // Index 7 is the first letter after "scenes/": "scenes/Menu.json" becomes
            // "scenes/menu.json", while the name inside the file keeps its capital.
            path[7] = static_cast<char>(path[7] + 'a' - 'A');
            _stage.Files[path] = R"({"name": ")" + name + R"(", "objects": [{"name": "Root of )" + name + R"("}]})";
        }
        _happened.clear();
    }

    std::vector<std::string> Names() const {
        std::vector<std::string> names;
        for (const LoadedScene* scene : _scenes.GetAll()) names.push_back(scene->GetName());
        return names;
    }

    TestStage _stage;
    SceneList& _scenes = _stage.World.Scenes;
    std::vector<std::string> _happened;
    // Both subscriptions write to _happened and hang on _stage, so they stand below them and are
    // destroyed before them.
    Subscription _loaded = _scenes.OnLoaded.Subscribe(
        [this](LoadedScene& scene, LoadMode) { _happened.push_back("+" + scene.GetName()); });
    Subscription _unloaded =
        _scenes.OnUnloaded.Subscribe([this](LoadedScene& scene) { _happened.push_back("-" + scene.GetName()); });
};

TEST_F(SceneListTest, RequestsAreAppliedInTheirOrderBetweenFrames) {
    _scenes.Load("menu", LoadMode::Single);
    _scenes.Load("SHOP", LoadMode::Additive);
    EXPECT_THAT(Names(), IsEmpty());
    _stage.RunFrames(1);
    EXPECT_THAT(Names(), ElementsAre("Menu", "Shop"));
    EXPECT_EQ(_scenes.Find("sHoP")->GetRoots()[0]->Name, "Root of Shop");
    EXPECT_EQ(_scenes.GetActive().GetName(), "Menu");

    SceneObject::Create("Survivor")->SurviveSceneLoads();
    _scenes.Load("Chat", LoadMode::Single);
    _scenes.Load("Shop", LoadMode::Additive);
    EXPECT_THAT(Names(), ElementsAre("Menu", "Shop"));
    _stage.RunFrames(1);
    EXPECT_THAT(Names(), ElementsAre("Chat", "Shop"));
    // The single load closes both open scenes before it opens Chat, and the Shop requested after
    // it is opened afresh.
    EXPECT_THAT(_happened, ElementsAre("+Menu", "+Shop", "-Menu", "-Shop", "+Chat", "+Shop"));
    EXPECT_NE(FindObject("Survivor"), nullptr);
}

TEST_F(SceneListTest, UnloadingHitsTheOldSceneBeforeTheRequestedOne) {
    EXPECT_FALSE(_scenes.Unload("Shop"));
    _scenes.Load("Shop", LoadMode::Additive);
    EXPECT_TRUE(_scenes.Unload("Shop")) << "cancels it";
    _stage.RunFrames(1);
    EXPECT_THAT(_happened, IsEmpty());

    _stage.Open("Shop");
    const Ref<SceneObject> old = FindObject("Root of Shop");
    _scenes.Load("Shop", LoadMode::Additive);  // opened again in the frame in which it closes
    // With one Shop open and another requested, the unload takes the open one. The request stands,
    // and the new Shop has a new root object.
    EXPECT_TRUE(_scenes.Unload("Shop"));
    _stage.RunFrames(1);
    EXPECT_FALSE(old);
    EXPECT_THAT(Names(), ElementsAre("Shop"));
}

TEST_F(SceneListTest, UnloadingWhatASingleLoadHasClosedLeavesTheNewSceneAlone) {
    _stage.Open("Menu");
    _scenes.Load("Shop", LoadMode::Additive);
    _stage.RunFrames(1);
    _scenes.Load("Chat", LoadMode::Single);
    EXPECT_TRUE(_scenes.Unload("Menu"));
    EXPECT_TRUE(_scenes.Unload("Shop"));
    // The second frame would show an unload that was left waiting and strikes late.
    _stage.RunFrames(2);
    EXPECT_THAT(Names(), ElementsAre("Chat"));
}

TEST_F(SceneListTest, ALoadInTheBackgroundWaitsForItsActivation) {
    SceneLoad load = _scenes.LoadInBackground("Shop", LoadMode::Additive, SceneList::Activation::Held);
    // Chat is asked for later and still opens first: a held load keeps no other waiting, and its
    // progress rests at 0.9 until activation is allowed.
    _stage.Open("Chat");
    _stage.RunFrames(3);
    EXPECT_THAT(Names(), ElementsAre("Chat"));
    EXPECT_FLOAT_EQ(load.GetProgress(), 0.9f);
    load.AllowActivation();
    _stage.RunFrames(1);
    EXPECT_TRUE(load.IsDone());
    EXPECT_THAT(Names(), ElementsAre("Chat", "Shop"));
}

TEST_F(SceneListTest, WhatClosesNeverHearsOfOthersOnceItIsGone) {
    for (const std::string name : {"menu", "shop"}) {
        _stage.Files["scenes/" + name + ".json"] =
            R"({"objects": [{"name": "A", "components": [{"component": "Gossip"}]},
                            {"name": "B", "components": [{"component": "Gossip"}]}]})";
        _scenes.Load(name, LoadMode::Additive);
    }
    _stage.RunFrames(1);
    _scenes.Load("Chat", LoadMode::Single);
    _stage.RunFrames(1);
    // A Gossip raises the event twice, when disabled and when destroyed. The first scene's two
    // make 4 calls heard by 4, the second's two make 4 calls heard by the 2 left: 16 + 8 = 24. The
    // exchange empties Heard, which is static and lasts beyond the test.
    EXPECT_THAT(std::exchange(Gossip::Heard, {}),
                testing::AllOf(testing::SizeIs(24), testing::Each(testing::Ne("a ghost"))));
}

TEST_F(SceneListTest, NothingOutlivesTheSceneInWhichItWasMade) {
    _stage.Files["scenes/menu.json"] = R"({"objects": [{"components": [{"component": "Parent"}],
        "children": [{"name": "Child", "components": [{"component": "Gossip"}]}]}]})";
    _stage.Open("Menu");
    Gossip::Heard.clear();
    _scenes.Load("Chat", LoadMode::Single);
    _stage.RunFrames(2);
    EXPECT_THAT(Gossip::Heard, ElementsAre("Child", "Child")) << "it hears of its own end, and the heir never lives";
    EXPECT_FALSE(FindObject("Child") || FindObject("Heir"));
}

TEST_F(SceneListTest, AListenerThatFailsKeepsNoSceneFromOpening) {
    _stage.Open("Menu");
    // This throws between the closing of Menu and the opening of Chat, which must go on.
    const Subscription failing = _scenes.OnUnloaded.Subscribe([](LoadedScene&) { throw std::runtime_error("oh"); });
    LogCapture log;
    _scenes.Load("Chat", LoadMode::Single);
    _stage.RunFrames(1);
    EXPECT_THAT(Names(), ElementsAre("Chat"));
    EXPECT_THAT(log.Lines(), ElementsAre(testing::HasSubstr("A listener failed")));
}

TEST_F(SceneListTest, AMissingSceneClosesNothing) {
    _stage.Open("Menu");
    LogCapture log;
    // The missing file must be noticed before Menu is closed, or a single load would leave no
    // scene open.
    _scenes.Load("Nowhere", LoadMode::Single);
    _stage.RunFrames(1);
    EXPECT_THAT(Names(), ElementsAre("Menu"));
    EXPECT_THAT(log.Lines(), ElementsAre("error Scene:There is no scene Nowhere"));
}

}  // namespace

}  // namespace Vantrell
