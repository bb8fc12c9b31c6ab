/*
 * Exercises a tree of scene objects: searching it for components and names, reordering and
 * reparenting its nodes, laying out rectangles and cloning a branch. The fixture builds a stage
 * and an object called Root for each test, and Add hangs further objects with a Figure below it.
 * Figure and Link carry one example of several kinds of field, so that the clone test can tell
 * copied values, redirected references and untouched members apart.
 */
#include "platform/objects/scene_object.h"

#include <gmock/gmock.h>

#include "platform/objects/object_fields.h"
#include "support/screens/test_stage.h"

namespace Vantrell {

namespace {

using testing::ElementsAre;

struct IShape {
    virtual ~IShape() = default;
    virtual int CountCorners() const = 0;
};

// Fields() describes the members of a plain struct, so a vector of Links can be a field of Figure.
// Clone relies on this to reach the reference inside each element.
struct Link {
    Ref<SceneObject> To;
    int Length = 0;
    static constexpr auto Fields() { return FieldList(Field<&Link::To>(), Field<&Link::Length>()); }
};

class Figure : public Component, public IShape {
public:
    static const ObjectType<Figure> Type;
    int CountCorners() const override { return Corners; }
    void SetCorners(int corners) { Corners = corners; }

    int Corners = 3;
    // Absent from Figure::Type, so a clone gets the default 0 here, whatever the source holds.
    int NotAuthored = 0;
    Ref<IShape> Friend;
    std::vector<Link> Links;
    AuthoredEvent<int> OnChange;
};
const ObjectType<Figure> Figure::Type{
    "Figure",
    Field<&Figure::Corners>(),
    Field<&Figure::Friend>(),
    Field<&Figure::Links>(),
    Field<&Figure::OnChange>(),
    Operation<&Figure::SetCorners>(),
};

class SceneObjectTest : public testing::Test {
protected:
    static Figure* Add(const char* name, SceneObject* parent, int corners) {
        Figure* shape = SceneObject::Create(name, parent)->AddComponent<Figure>();
        shape->Corners = corners;
        return shape;
    }
    static std::vector<std::string> NamesOf(const std::vector<SceneObject*>& objects) {
        std::vector<std::string> names;
        for (const SceneObject* object : objects) names.push_back(object->Name);
        return names;
    }

    // Must stay above _root: members are initialised in the order of declaration, and Root is to
    // be created on a stage that exists.
    TestStage _stage;
    SceneObject* _root = SceneObject::Create("Root");
};

TEST_F(SceneObjectTest, FindsComponentsByTypeAndInterface) {
    Figure* a = Add("A", _root, 4);
    Figure* inner = Add("Inner", a->GetObject(), 5);
    Figure* second = inner->GetObject()->AddComponent<Figure>();
    Figure* b = Add("B", _root, 6);
    // Switching A off also hides Inner below it from searches that skip inactive objects. That is
    // why the plain searches from Root give b, while Inactive::Include gives a, and then
    // everything depth first: a, inner, second, b.
    a->GetObject()->SetActive(false);

    EXPECT_EQ(inner->GetComponent<IShape>(), inner);
    EXPECT_THAT(inner->GetComponents<Figure>(), ElementsAre(inner, second));
    EXPECT_EQ(_root->GetComponentInChildren<IShape>(), b);
    EXPECT_EQ(_root->GetComponentInChildren<IShape>(Inactive::Include), a);
    EXPECT_THAT(_root->GetComponentsInChildren<Figure>(Inactive::Include), ElementsAre(a, inner, second, b));
    // The search upwards starts at the object itself, so with Inactive::Include it ends at once
    // with inner.
    EXPECT_EQ(inner->GetObject()->GetComponentInParent<Figure>(), nullptr);
    EXPECT_EQ(inner->GetObject()->GetComponentInParent<Figure>(Inactive::Include), inner);
    EXPECT_EQ(FindComponent<Figure>(), b);
    EXPECT_EQ(FindObject("Inner"), nullptr);
    EXPECT_EQ(_root->FindByName("Inner"), inner->GetObject());
    // Removes this one component; its object and the second Figure on it live on.
    inner->DestroyNow();
    EXPECT_THAT(second->GetComponents<Figure>(), ElementsAre(second));
}

TEST_F(SceneObjectTest, SiblingsKeepTheirOrder) {
    SceneObject* a = SceneObject::Create("A", _root);
    SceneObject* b = SceneObject::Create("B", _root);
    SceneObject::Create("C", _root);
    a->MoveToBack();
    EXPECT_THAT(NamesOf(_root->GetChildren()), ElementsAre("B", "C", "A"));
    // The index counts in the finished list: B, C, A becomes B, A, C.
    a->SetSiblingIndex(1);
    EXPECT_THAT(NamesOf(_root->GetChildren()), ElementsAre("B", "A", "C"));
    b->SetParent(a);
    EXPECT_EQ(b->GetPath(), "Root/A/B");
    // b is a child of a by now, so this would close a circle, and SetParent throws instead.
    EXPECT_THROW(a->SetParent(b), std::logic_error);
}

TEST_F(SceneObjectTest, ANewParentMayKeepThePlaceInTheWorld) {
    _root->GetTransform().SetLocalPosition({10, 0, 0});
    _root->GetTransform().SetLocalRotation(Quaternion::FromEuler({0, 0, 90}));
    _root->GetTransform().SetLocalScale({2, 2, 2});
    SceneObject* object = SceneObject::Create("A");
    object->GetTransform().SetPosition({1, 2, 3});
    const auto expectAt = [&](Vector3 expected) {
        const Vector3 position = object->GetTransform().GetPosition();
        EXPECT_LT((position - expected).Length(), 1e-4f) << position.X << ' ' << position.Y << ' ' << position.Z;
    };
    // Without a KeepPlace argument the world position survives the change of parent, so the local
    // one is recalculated.
    object->SetParent(_root);
    expectAt({1, 2, 3});
    object->SetParent(nullptr);
    expectAt({1, 2, 3});
    object->SetParent(_root, KeepPlace::InParent);
    // The local position (1, 2, 3) now counts within Root: scaled by 2 it is (2, 4, 6), turned by
    // 90 degrees about Z (-4, 2, 6), and moved by 10 along X (6, 2, 6).
    expectAt({6, 2, 6});
}

TEST_F(SceneObjectTest, ARectangleHangsOnItsAnchors) {
    _root->GetTransform().SetLayout({.Pivot = {0, 0}, .SizeDelta = {400, 200}});
    Transform& inner = SceneObject::Create("Inner", _root)->GetTransform();
    // The anchors span 400 by 100 of the parent, and SizeDelta is added to that: 380 by 110. The
    // middle of the span is (200, 50), and AnchoredPosition lifts it to (200, 55). At a parent
    // width of 200 only the horizontal numbers change, to 180 and 100.
    inner.SetLayout({.AnchorMin = {0, 0}, .AnchorMax = {1, 0.5f}, .AnchoredPosition = {0, 5}, .SizeDelta = {-20, 10}});
    EXPECT_EQ(inner.GetSize(), Vector2(380, 110));
    EXPECT_EQ(inner.GetPosition(), Vector3(200, 55));
    _root->GetTransform().SetSize({200, 200});
    EXPECT_EQ(inner.GetSize(), Vector2(180, 110));
    EXPECT_EQ(inner.GetPosition(), Vector3(100, 55));
}

TEST_F(SceneObjectTest, ACloneHasTheAuthoredFieldsAndReferencesOfItsOwn) {
    SceneObject* outside = SceneObject::Create("Outside");
    Figure* a = Add("A", _root, 4);
    Figure* b = Add("B", _root, 5);
    a->NotAuthored = 7;
    a->Friend = b;
    a->Links = {{b->GetObject(), 1}, {outside, 2}};
    // The authored argument is left empty, so the value given to Raise reaches SetCorners.
    a->OnChange.GetAuthored().push_back({b, Figure::Type.FindOperation("SetCorners"), {}});

    const SceneObject* copy = _root->Clone();
    const Figure* copyOfA = copy->GetChild(0)->GetComponent<Figure>();
    const Figure* copyOfB = copy->GetChild(1)->GetComponent<Figure>();
    EXPECT_EQ(copyOfA->Corners, 4);
    EXPECT_EQ(copyOfA->NotAuthored, 0);
    // References to objects within the cloned branch lead to their copies, while the one to
    // Outside stays as it was. The target of the event follows the same rule, so raising it
    // changes the copy of B and leaves b at 5.
    EXPECT_EQ(copyOfA->Friend, copyOfB);
    EXPECT_EQ(copyOfA->Links[0].To, copy->GetChild(1));
    EXPECT_EQ(copyOfA->Links[1].To, outside);
    copyOfA->OnChange.Raise(8);
    EXPECT_EQ(copyOfB->Corners, 8);
    EXPECT_EQ(b->Corners, 5);
}

}  // namespace

}  // namespace Vantrell
