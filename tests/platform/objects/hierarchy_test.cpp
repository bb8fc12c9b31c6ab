/*
 * Checks the helpers that search, copy and clear the object tree, and those that turn things. The
 * first test builds a small family whose members share one name, so that a search reaching too far
 * or not far enough returns the wrong one. It then copies a component within that family and
 * clears it away. The second test turns each axis of an arrow towards several directions and
 * compares the result in world space.
 */
#include "platform/objects/hierarchy.h"

#include <gmock/gmock.h>

#include "platform/objects/object_fields.h"
#include "support/screens/test_stage.h"

namespace Vantrell {

namespace {

using namespace Utils::Extensions;
using testing::ElementsAre;

class Luggage final : public Component {
public:
    static const ObjectType<Luggage> Type;
    // Keeps what the field held when this hook ran, which shows whether a copy gets its values
    // before its creation or after.
    void OnCreate() override { ContentsAtCreation = Contents; }
    std::string Contents, ContentsAtCreation;
};
const ObjectType<Luggage> Luggage::Type{"Luggage", Field<&Luggage::Contents>()};

TEST(Hierarchy, LookUpsKeepToTheirRange) {
    TestStage stage;
    const auto add = [](SceneObject* parent) { return SceneObject::Create("Twin", parent)->AddComponent<Luggage>(); };
    Luggage* root = add(nullptr);
    // Has no component of its own, so a search among direct relatives must stop here and not go on
    // to the grandchild or the root.
    SceneObject* bare = SceneObject::Create("Twin", root->GetObject());
    Luggage* grandchild = add(bare);
    Luggage* child = add(root->GetObject());
    // Inactive on purpose: the searches below have to find it all the same.
    child->GetObject()->SetActive(false);

    EXPECT_THAT(GetComponentsInImmediateChildren<Luggage>(*root), ElementsAre(child));
    EXPECT_EQ(TryGetComponentInImmediateChildren<Luggage>(*root), child);
    EXPECT_EQ(TryGetComponentInParent<Luggage>(*child), child);
    EXPECT_EQ(TryGetComponentInImmediateParent<Luggage>(*child), root);
    EXPECT_FALSE(TryGetComponentInImmediateParent<Luggage>(*grandchild));
    EXPECT_FALSE(TryGetComponentInImmediateParent<Luggage>(*root));
    // This search begins with the starting object itself. The next one leaves it out and, of two
    // children with this name, finds the one added later.
    EXPECT_EQ(Find_R(root->GetTransform(), "Twin"), &root->GetTransform());
    EXPECT_EQ(TryFindImmediateChild(root->GetTransform(), "Twin"), &child->GetTransform());

    root->Contents = "a hat";
    const Luggage* copy = CopyTo(*root, *bare);
    EXPECT_EQ(copy->ContentsAtCreation, "a hat");
    EXPECT_EQ(GetOrAddComponent<Luggage>(*bare), copy);

    DestroyChildren(root->GetTransform());
    // The children are gone by the end of a frame.
    stage.RunFrames(1);
    EXPECT_EQ(root->GetObject()->GetChildCount(), 0);
}

TEST(Hierarchy, AnyAxisCanPointAnywhere) {
    TestStage stage;
    Transform& place = SceneObject::Create("Arrow")->GetTransform();
    const std::pair<TransformAxis, Vector3> axes[] = {
        {TransformAxis::Up, {0, 1, 0}},    {TransformAxis::Down, {0, -1, 0}},   {TransformAxis::Left, {-1, 0, 0}},
        {TransformAxis::Right, {1, 0, 0}}, {TransformAxis::Forward, {0, 0, 1}}, {TransformAxis::Backward, {0, 0, -1}}};
    for (const auto& [axis, local] : axes) {
        // For some axes a direction is the exact opposite, a half turn with no single way round.
        // Tripling it shows that its length doesn't matter.
        for (const Vector3 direction : {Vector3(1, 0, 0), Vector3(0, -1, 0), Vector3(0.48f, 0.6f, -0.64f)}) {
            SetAxis(place, axis, direction * 3);
            EXPECT_LT((place.ToWorld(local) - direction).Length(), 1e-4f) << static_cast<int>(axis);
        }
    }
    EXPECT_LT((Rotate({1, 0}, 90) - Vector2(0, 1)).Length(), 1e-6f);
}

}  // namespace

}  // namespace Vantrell
