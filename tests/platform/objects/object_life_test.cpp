// Which hooks run when, and what is left of an object afterwards.
#include <gmock/gmock.h>
#include <random>
#include <set>

#include "platform/frame/routine.h"
#include "platform/objects/object_fields.h"
#include "support/log_capture.h"
#include "support/screens/test_stage.h"

namespace Vantrell {

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Writes down its hooks, such as "A created", and does something in one of them.
class Diary final : public Component {
public:
    static const ObjectType<Diary> Type;

    // Shared by all diaries, so the order of hooks across objects can be seen, and the lines
    // outlive the objects that wrote them.
    static inline std::vector<std::string> Lines;
    static std::vector<std::string> Take() { return std::exchange(Lines, {}); }

    std::function<void(const std::string& hook)> Act;

private:
    void OnCreate() override { Write("created"); }
    void OnEnable() override { Write("enabled"); }
    void OnStart() override { Write("started"); }
    void OnFrame() override { Write("frame"); }
    void OnLateFrame() override { Write("late"); }
    void OnDisable() override { Write("disabled"); }
    void OnDestroy() override { Write("destroyed"); }
    void OnPause() override { Write("paused"); }
    void OnResume() override { Write("resumed"); }
    void OnQuit() override { Write("quit"); }

    void Write(const std::string& hook) {
        // Written down before acting, because the action may destroy this very object. Nothing
        // here touches the component afterwards.
        Lines.push_back(GetObject()->Name + ' ' + hook);
        if (Act) Act(hook);
    }
};
const ObjectType<Diary> Diary::Type{"Diary"};

// Does something at random to the others in each of its hooks. Like a canvas or a camera it is known elsewhere by its
// plain address while it works.
class Rascal final : public Component {
public:
    static const ObjectType<Rascal> Type;

    static inline std::minstd_rand Chance;
    // Plain addresses, which don't notice a destruction. An entry left behind would point to freed
    // memory, and the destructor checks that there is none.
    static inline std::set<Rascal*> Working;
    // Known counts rascals that were enabled at least once, Destroyed those of them that got their
    // last hook. In the end both have to be equal.
    static inline int Known, Destroyed, DeedsLeft;

    ~Rascal() override { EXPECT_FALSE(Working.contains(this)); }

private:
    void OnCreate() override { ActUp(); }
    void OnEnable() override {
        // Fails if the hook comes twice without a disabling in between.
        EXPECT_TRUE(Working.insert(this).second);
        // Adds 1 the first time and 0 whenever it is enabled again.
        Known += !std::exchange(_isKnown, true);
        ActUp();
    }
    void OnStart() override { ActUp(); }
    void OnFrame() override { ActUp(); }
    void OnDisable() override {
        // Has to come before ActUp, which may destroy this rascal.
        EXPECT_EQ(Working.erase(this), 1u);
        ActUp();
    }
    void OnDestroy() override {
        // The last hook must come once, and after the disabling.
        EXPECT_FALSE(IsWorking() || std::exchange(_isOver, true));
        Destroyed += _isKnown;
        ActUp();
    }
    // Misbehaves between the hooks as well, at two points of a frame where the others may have
    // vanished in the meantime.
    Routine Linger() {
        co_await NextFrame();
        ActUp();
        co_await EndOfFrame();
        ActUp();
    }

    // Gathers everybody anew at each call, since any deed may have removed some. Inactive ones can
    // be picked too, and so can the caller.
    static SceneObject* Choose() {
        std::vector<SceneObject*> all;
        for (SceneObject* root : GetRootObjects()) {
            for (const Rascal* one : root->GetComponentsInChildren<Rascal>(Inactive::Include))
                all.push_back(one->GetObject());
        }
        return all.empty() ? nullptr : all[Chance() % all.size()];
    }

    void ActUp() {
        SceneObject *const other = Choose(), *const third = Choose();
        // A deed sets off hooks that come back here, so the deeds nest. The shared budget puts an
        // end to that, and to objects multiplying.
        if (!other || --DeedsLeft < 0) return;
        Ref<Rascal> rascal = other->GetComponent<Rascal>();
        // Switching an object on or off stands here twice and so comes up twice as often. A new
        // parent must not lie inside the object itself, in which case the object becomes a root.
        const std::function<void()> deeds[] = {
            [&] { other->Destroy(); },
            [&] { other->DestroyNow(); },
            [&] { rascal->Destroy(); },
            [&] { rascal->DestroyNow(); },
            [&] { rascal->SetEnabled(!rascal->IsEnabled()); },
            [&] { other->SetActive(!other->IsActiveSelf()); },
            [&] { other->SetActive(!other->IsActiveSelf()); },
            [&] { other->SetParent(third->IsInside(other) ? nullptr : third); },
            [&] { other->SurviveSceneLoads(); },
            [&] { other->MoveToFront(); },
            [&] { other->Clone(third); },
            [&] { SceneObject::Create("New")->AddComponent<Rascal>(); },
            [&] { other->AddComponent<Rascal>(); },
            [&] { StopAllRoutines(); },
            [&] {
                if (IsWorking()) StartRoutine(Linger());
            },
        };
        // The deed may have destroyed this rascal, so nothing of it is used after this line.
        deeds[Chance() % std::size(deeds)]();
    }

    bool _isKnown = false, _isOver = false;
};
const ObjectType<Rascal> Rascal::Type{"Rascal"};

class ObjectLifeTest : public testing::Test {
protected:
    // Throws away lines that the objects of an earlier test wrote while they were cleared away.
    ObjectLifeTest() { Diary::Take(); }

    // Not active yet, so that its component can be told what to do.
    static Diary* Add(const char* name, SceneObject* parent = nullptr) {
        SceneObject* object = SceneObject::Create(name, parent);
        object->SetActive(false);
        return object->AddComponent<Diary>();
    }

    TestStage _stage;
};

TEST_F(ObjectLifeTest, HooksComeInTheirOrder) {
    Diary* diary = Add("A");
    EXPECT_THAT(Diary::Take(), IsEmpty()) << "an inactive object waits for its first activation";
    diary->GetObject()->SetActive(true);
    EXPECT_THAT(Diary::Take(), ElementsAre("A created", "A enabled"));
    _stage.RunFrames(1);
    // The start waits for the first frame and comes right before the frame hook.
    EXPECT_THAT(Diary::Take(), ElementsAre("A started", "A frame", "A late"));
    diary->SetEnabled(false);
    _stage.RunFrames(1);
    diary->SetEnabled(true);
    // Switched off it gets no frame hooks, and switching it on again repeats neither the creation
    // nor the start.
    EXPECT_THAT(Diary::Take(), ElementsAre("A disabled", "A enabled"));
    _stage.World.Pause();
    _stage.RunFrames(1);
    _stage.World.Resume();
    // A frame runs during the pause but calls no frame hook.
    EXPECT_THAT(Diary::Take(), ElementsAre("A paused", "A resumed"));

    const Ref<SceneObject> object = diary->GetObject();
    object->Destroy();
    EXPECT_TRUE(object) << "it stays until the end of the frame";
    _stage.RunFrames(1);
    // After Destroy the object still goes through the rest of this frame, hence the two lines
    // before the disabling.
    EXPECT_THAT(Diary::Take(), ElementsAre("A frame", "A late", "A disabled", "A destroyed"));
    EXPECT_FALSE(object);
    EXPECT_THROW(object->Destroy(), EmptyRefError);
}

TEST_F(ObjectLifeTest, ACreationHookMayHideItsNeighbour) {
    SceneObject* parent = SceneObject::Create("Parent");
    parent->SetActive(false);
    Diary* first = Add("First", parent);
    Diary* second = Add("Second", parent);
    // Add leaves them inactive. The parent is still inactive as well, so nothing is created before
    // it is switched on.
    for (SceneObject* child : parent->GetChildren()) child->SetActive(true);
    first->Act = [&](const std::string& hook) {
        if (hook == "created") second->GetObject()->SetActive(false);
    };
    parent->SetActive(true);
    _stage.RunFrames(1);
    // The whole family is created before anyone is enabled. So the second is still created after
    // the first has hidden it, but gets no further hook.
    EXPECT_THAT(Diary::Take(), ElementsAre("First created", "Second created", "First enabled", "First started",
                                           "First frame", "First late"));
}

TEST_F(ObjectLifeTest, WhatIsDestroyedInItsOwnCreationGetsNoLaterHook) {
    for (const bool atOnce : {false, true}) {
        Diary* diary = Add("A");
        const Ref<SceneObject> object = diary->GetObject();
        // Captures by value, as the hook runs after this statement. The reference shows the
        // difference: it is empty right after DestroyNow, but not before the end of the frame
        // after Destroy.
        diary->Act = [=](const std::string&) { atOnce ? object->DestroyNow() : object->Destroy(); };
        object->SetActive(true);
        EXPECT_EQ(object == nullptr, atOnce);
        _stage.RunFrames(2);
        EXPECT_FALSE(object);
        // Not even the hooks for disabling and destroying come, in either case.
        EXPECT_THAT(Diary::Take(), ElementsAre("A created"));
    }
}

TEST_F(ObjectLifeTest, AnObjectMayDestroyItselfAndOthersInAnyHook) {
    for (const std::string hook : {"created", "enabled", "started", "frame", "late", "disabled", "destroyed"}) {
        Diary* first = Add("First");
        // A child of the first, so the blow hits the parent of the object whose hook is running,
        // and through it that object too.
        Diary* second = Add("Second", first->GetObject());
        second->GetObject()->SetActive(true);
        const Ref<SceneObject> object = first->GetObject();
        second->Act = [&](const std::string& now) {
            if (now == hook && object) object->DestroyNow();
        };
        object->SetActive(true);
        _stage.RunFrames(1);
        // Nothing has been destroyed yet if the hook is "disabled" or "destroyed". This call sets
        // those off, and the action then destroys the object a second time from within.
        if (object) object->DestroyNow();
        _stage.RunFrames(1);
        EXPECT_FALSE(object) << hook;
    }
}

TEST_F(ObjectLifeTest, EachTakesItsLeaveWhateverAllDoToEachOther) {
    _stage.Files["scenes/empty.json"] = "{}";
    for (int seed = 1; seed <= 100; ++seed) {
        Rascal::Chance.seed(seed);
        Rascal::Known = Rascal::Destroyed = 0;
        Rascal::DeedsLeft = 300;
        for (int i = 0; i < 10; ++i) SceneObject::Create("Rascal")->AddComponent<Rascal>();
        _stage.RunFrames(10);
        // Removes what belongs to the scene, apart from those that chose to survive scene loads.
        _stage.World.Scenes.Load("Empty", LoadMode::Single);
        _stage.RunFrames(1);
        // Without this the rascals would create new ones while the last are cleared away.
        Rascal::DeedsLeft = 0;
        for (SceneObject* root : GetRootObjects()) root->Destroy();
        _stage.RunFrames(1);
        ASSERT_THAT(Rascal::Working, IsEmpty()) << seed;
        ASSERT_EQ(Rascal::Destroyed, Rascal::Known) << seed;
        // The checks inside the hooks don't end the test by themselves. This stops at the first
        // bad seed and names it.
        if (HasFailure()) FAIL() << seed;
    }
}

TEST_F(ObjectLifeTest, AFailingHookStopsNobodyElse) {
    Diary* first = Add("First");
    first->Act = [](const std::string& hook) {
        if (hook == "frame") throw std::runtime_error("no more paint");
    };
    first->GetObject()->SetActive(true);
    Add("Second")->GetObject()->SetActive(true);
    LogCapture log;
    _stage.RunFrames(1);
    EXPECT_THAT(Diary::Take(), testing::Contains("Second frame"));
    // One line for the one failing hook, while the second object's frame hook ran as usual.
    ASSERT_EQ(log.Lines().size(), 1u);
    EXPECT_THAT(log.Lines()[0], testing::HasSubstr("no more paint"));
}

TEST_F(ObjectLifeTest, TheEndOfTheWorldIsAnnounced) {
    {
        Add("A")->GetObject()->SetActive(true);
        _stage.RunFrames(1);
        Diary::Take();
        _stage.World.~World();
        // The stage destroys its world again at its own end, so there has to be a living one in
        // its place.
        new (&_stage.World) World();
    }
    // Quitting is announced while the object is still enabled, before it is taken apart.
    EXPECT_THAT(Diary::Take(), ElementsAre("A quit", "A disabled", "A destroyed"));
}

}  // namespace

}  // namespace Vantrell
