/*
 * Checks rays against collider outlines, and debris that falls onto them. AddLines puts an outline
 * on a layer; the ray tests then cast at known lines and compare object, point, normal and
 * distance. The debris test follows one piece through flight, contact, rest and its removal from
 * within its own contact event. Triggers matter in both: rays pass through them, while debris
 * reports them without being stopped.
 */
#include <gtest/gtest.h>

#include "platform/physics/debris.h"
#include "platform/physics/scene_collider.h"
#include "support/screens/test_stage.h"

namespace Vantrell {
namespace {

SceneObject* AddLines(const char* name, int layer, SceneCollider::Outline outline) {
    SceneObject* object = SceneObject::Create(name);
    object->Layer = layer;
    object->AddComponent<SceneCollider>()->SetOutlines({std::move(outline)});
    return object;
}

TEST(Rays, HitTheNearestLineOfTheirLayers) {
    TestStage stage;
    // The repeated point makes a line of no length, which must not disturb the hits on its
    // neighbours.
    AddLines("Ground", TerrainLayer, {{-10, 0}, {0, 0}, {0, 0}, {10, 10}});
    AddLines("Roof", 0, {{-10, 3}, {-2, 3}});
    AddLines("Pad", TerrainLayer, {{-10, 1}, {-2, 1}})->GetComponent<SceneCollider>()->SetTrigger(true);
    const float slant = std::sqrt(0.5f);
    // The direction need not have length 1, and the distance is still in world units. The second
    // ray passes the Roof because of its mask and the Pad because it is a trigger. The third comes
    // from below, so the normal points down, towards its origin. The fifth ends at 1.9, just short
    // of the Roof at 2, and the last runs along Z and meets nothing.
    const struct {
        Vector3 origin, direction;
        float length;
        int mask;
        std::string object;
        Vector3 point{}, normal{};
    } cases[] = {
        {{-5, 5, 2}, {0, -9}, 6, AllLayers, "Roof", {-5, 3, 2}, {0, 1}},
        {{-5, 5}, {0, -1}, INFINITY, MaskOf(TerrainLayer), "Ground", {-5, 0}, {0, 1}},
        {{-5, -1}, {0, 1}, 6, AllLayers, "Ground", {-5, 0}, {0, -1}},
        {{0, 4}, {1, 0}, 6, AllLayers, "Ground", {4, 4}, {-slant, slant}},
        {{-5, 5}, {0, -1}, 1.9f, AllLayers, ""},
        {{-5, 5}, {0, 0, 1}, 9, AllLayers, ""},
    };
    for (const auto& [origin, direction, length, mask, object, point, normal] : cases) {
        const auto hit = CastRay(origin, direction, length, mask);
        ASSERT_EQ(hit ? hit->Object->Name : "", object);
        if (!hit) continue;
        EXPECT_LT((hit->Point - point).Length() + (hit->Normal - normal).Length(), 0.01f) << object;
        EXPECT_NEAR(hit->Distance, (point - origin).Length(), 0.01f);
    }
}

TEST(Rays, FindCollidersWhereTheirObjectsAre) {
    TestStage stage;
    SceneObject* lift = AddLines("Lift", 0, {{-1, 0}, {1, 0}});
    EXPECT_FALSE(CastRay({2, 5}, {0, -1}, 9));
    lift->GetTransform().SetLocalPosition({0, 3});
    // At three times its width the line reaches from -3 to 3, so the ray at x = 2 now hits it, at
    // 5 - 3 = 2.
    lift->GetTransform().SetLocalScale({3, 3, 3});
    stage.RunFrames(1);
    EXPECT_NEAR(CastRay({2, 5}, {0, -1}, 9).value().Distance, 2, 1e-4);
    lift->SetActive(false);
    EXPECT_FALSE(CastRay({2, 5}, {0, -1}, 9));
}

TEST(Debris, FliesTellsWhatItTouchesAndComesToRest) {
    TestStage stage;
    AddLines("Ground", TerrainLayer, {{-50, 0}, {50, 0}});
    AddLines("Pad", 0, {{-50, 1}, {50, 1}})->GetComponent<SceneCollider>()->SetTrigger(true);
    Debris* piece = SceneObject::Create("Bone")->AddComponent<Debris>();
    Transform& transform = piece->GetTransform();
    transform.SetPosition({0, 5, 1});
    std::string touched;
    piece->OnContact.Add([&](SceneObject& object) { touched += object.Name; });
    piece->GravityScale = 2;
    piece->AddImpulse({2, 0, 3});
    piece->AddTorque({0, 0, 1});
    stage.RunFrames(TestStage::FramesPerSecond / 2);
    // After half a second at double gravity the fall is Gravity * 2 * 0.25 / 2, which is Gravity /
    // 4. The impulse along Z has no effect: the piece stays at z = 1.
    EXPECT_LT((transform.GetPosition() - Vector3(1, 5 + Debris::Gravity / 4, 1)).Length(), 0.1f);
    EXPECT_GT(transform.GetRotation().ToEuler().Z, 5);

    stage.RunFor(20);
    // The Pad lies above the Ground and is touched first. Bounces may add more names, so just the
    // beginning is compared.
    EXPECT_TRUE(touched.starts_with("PadGround")) << touched;
    EXPECT_NEAR(transform.GetPosition().Y, 0.25f, 0.02f);
    // A piece at rest must stop writing to its transform, or the version would go on rising.
    const int64_t version = transform.GetVersion();
    stage.RunFrames(2);
    EXPECT_EQ(transform.GetVersion(), version);

    // The handler destroys the component during its own event. The object and its transform
    // remain, so the place can still be read: near the Pad at y = 1, where the piece stopped
    // moving.
    piece->OnContact.Add([&](SceneObject&) { piece->DestroyNow(); });
    transform.SetPosition({20, 3});
    stage.RunFor(2);
    EXPECT_NEAR(transform.GetPosition().X, 20, 0.01f);
    EXPECT_NEAR(transform.GetPosition().Y, 1, 0.4f);
}

}  // namespace
}  // namespace Vantrell
