// The race's physics by hand: a press drops a body, into a world of its own or into a race without a server.
#include <memory>

#include "devtools/controls/debug_lines.h"
#include "devtools/controls/desk_input.h"
#include "devtools/controls/option_picker.h"
#include "engine/physics/physics_world.h"
#include "platform/drawing/camera.h"
#include "platform/objects/object_fields.h"
#include "platform/touch/keyboard.h"
#include "platform/touch/pointer_handlers.h"
#include "race/driver/game_controller.h"

namespace Vantrell::Game {

namespace {

using NOX::Fixed;
using NOX::NOXBody;
using NOX::NOXInstance;
using NOX::Vector2D;
using Qelm::PlayerEntity;
namespace FixedMath = NOX::FixedMath;
namespace NOXLayer = NOX::NOXLayer;

// A body only moves when it belongs to something that does.
struct LooseThing final : NOX::INOXOwner {
    int GetEntityType() const override { return NOXBody::LastPowerupType; }
    int GetDestroyFrame(int) const override { return 0; }
    void OnCollision(int, NOX::NOXCollider&, NOX::NOXCollider&, std::span<const Vector2D, 2>, int, Vector2D) override {}
};

NOXBody& CreateBody(NOXInstance& world, Fixed friction, Fixed restitution, bool moves) {
    // One owner serves all bodies of all worlds: it has no state, and being static it outlives
    // them.
    static LooseThing owner;
    NOXBody& body = world.CreateBody();
    // A body that should stay where it is gets no owner at all.
    if (moves) body.AttachPowerup(&owner, -1);
    body.SetStaticFriction(friction);
    body.SetDynamicFriction(friction);
    body.SetRestitution(restitution);
    return body;
}

// Given as a fraction, here 8/10.
constexpr Fixed Rough = FixedMath::Create(8, 10);

NOXBody& CreateNewDynamicBody(NOXInstance& world) { return CreateBody(world, Rough, FixedMath::Create(6, 10), true); }

// The last step for a new body. Its colliders and position have to be set before the bounding box
// is made from them, and only then is it handed to its world.
void Launch(NOXBody& body, Vector2 position, Vector2 velocity) {
    body.SetPosition({position.X, position.Y});
    body.SetVelocity({velocity.X, velocity.Y});
    body.CreateBoundingBox();
    body.WakeUp();
    body.GetInstance()->AddPendingBody(&body);
}

// A box where it has a size, else a strip of lines.
struct TestGround {
    // Counts from 1, as the keys do, while the picker counts from 0. Grounds that share a key are
    // built together.
    int Key;
    bool IsStatic;
    Vector2 HalfSize{}, Position{};
    float Degrees = 0;
    // Anything but 0 also makes AddGround attach an owner, without which the ground would not
    // turn.
    Fixed Spin{};
    std::vector<Vector2D> Strip{};
};

std::vector<TestGround> GetTestGrounds() {
    const auto strip = [](int key, bool isStatic, std::vector<Vector2D> points) {
        return TestGround{.Key = key, .IsStatic = isStatic, .Strip = std::move(points)};
    };
    // The strips have no Position, so their points are places in the world. Key 3 is two slopes
    // that form a V, and key 4 is a flight of steps. A strip that repeats its first point at the
    // end, as in 6 and 8, is closed.
    return {
        {1, true, {10, 1}, {0, -3}, 45},
        strip(2, true, {{7, -2}, {-7, -2}}),
        {3, true, {10, 1}, {5, -3}, 45},
        {3, true, {10, 1}, {-5, -3}, -45},
        strip(4, true, {{3, 1}, {1, 1}, {1, 0}, {-1, 0}, {-1, -1}, {-3, -1}, {-3, -2}, {-5, -2}}),
        {5, false, {10, 1}, {0, -3}, 0, FixedMath::Create(6283, 10000)},
        {6, true, {3, 3}, {-4, -3}},
        strip(6, true, {{1, -6}, {7, -6}, {7, 0}, {1, 0}, {1, -6}}),
        strip(7, false, {{2, 2}, {7, 0}, {-7, 0}}),
        strip(8, false, {{10.0, 0.2}, {-10.0, 0.2}, {-10.0, -0.2}, {10.0, -0.2}, {10.0, 0.2}}),
    };
}

void AddGround(NOXInstance& world, const TestGround& ground) {
    NOXBody& body = CreateBody(world, Rough, FixedMath::One, ground.Spin != 0);
    // Kinematic and without gravity, so the falling bodies do not carry the ground along.
    body.Kinematic = true;
    body.Static = ground.IsStatic;
    body.SetGravityScale(0);
    // An empty Strip is what marks a box; Degrees and Spin are applied in this branch only.
    if (ground.Strip.empty()) {
        const Vector2D half{ground.HalfSize.X, ground.HalfSize.Y};
        body.AddCollider(std::make_unique<NOX::NOXPolygonCollider>(&body, false, NOXLayer::TerrainLayer,
                                                                   NOXLayer::TerrainHitMask, half.X, half.Y));
        body.SetIsRotationalBody();
        // The table has degrees and the engine takes radians: 45 becomes about 0.785.
        body.SetRotation(FixedMath::Create(ground.Degrees * DegreesToRadians));
        body.SetAngularVelocity(ground.Spin);
        // Brings the collider in line with the rotation just set, so it has to come after that.
        body.UpdateColliderRotation();
    } else {
        body.AddCollider(std::make_unique<NOX::NOXLineCollider>(
            &body, false, NOXLayer::TerrainLayer, NOXLayer::TerrainHitMask, ground.Strip, false, Vector2D()));
    }
    body.SetMass(0);
    body.SetInertia(0);
    Launch(body, ground.Position, {});
}

}  // namespace

// On a look that takes the presses. The keys 1 to 8 choose the ground; with Control a body comes from SpawnFrom.
class PhysicsTester final : public Component, public PointerHandler {
public:
    static const ObjectType<PhysicsTester> Type;

    Vector2 StartVelocity, SpawnFrom;

    void OnPointerDown(const PointerEvent& pointer) override {
        // The picker's index is used directly as a Kind, so its options must keep the order of the
        // enum.
        const auto kind = static_cast<Kind>(_kind->GetIndex());
        NOXBody& body =
            kind == Kind::Runner ? CreatePlayerBody() : CreateNewDynamicPolygonBody(kind == Kind::TurningBox);
        // With Control the place of the press is ignored, so a drop can be repeated from exactly
        // the same spot.
        Launch(body, DeskInput::Get().IsControlHeld ? SpawnFrom : _main->ScreenToWorld(pointer.Position).XY(),
               StartVelocity);
    }

private:
    enum class Kind { Runner, Box, TurningBox };  // as the picker lists them
    // An index and not a key: 3 stands for the ground with Key 4.
    static constexpr int Steps = 3;               // the ground at first

    void OnStart() override {
        // Selected without notifying and then built by hand, so the first world is made exactly
        // once.
        _ground->SelectWithoutNotify(Steps);
        _ground->OnValueChanged.Add<&PhysicsTester::CreateNewNOXInstance>(this);
        CreateNewNOXInstance(Steps);
    }

    void OnFixedStep() override {
        // The world exists only from OnStart on, and a step may come sooner.
        if (_physicsInstance) _physicsInstance->FixedUpdate(0, 0, false);
    }

    void OnFrame() override {
        for (int ground = 0; ground < std::ssize(_ground->GetOptions()); ++ground) {
            // Index 0 belongs to the character '1' and index 7 to '8'.
            if (!Keyboard::Get().WasPressed(char32_t('1' + ground))) continue;
            _ground->SelectWithoutNotify(ground);
            CreateNewNOXInstance(ground);
        }
        // Drawn after the keys are handled, so the outlines come from the new world and not from
        // one just replaced.
        _outlines.Show(*_lines, _physicsInstance->GetAllBodies());
    }

    // Starts over with an empty world. The old one is destroyed together with the bodies dropped
    // into it, so no reference to them may be kept.
    void CreateNewNOXInstance(int groundIndex) {
        constexpr int reach = 40;
        _physicsInstance = std::make_unique<NOXInstance>();
        for (const TestGround& ground : GetTestGrounds()) {
            if (ground.Key == groundIndex + 1) AddGround(*_physicsInstance, ground);
        }
        // Follows the grounds, and spans from -40 to 40, which is wider than any of them.
        _physicsInstance->CreateBucketContainers(FixedMath::Create(-reach), FixedMath::Create(reach));
    }

    // Uses the friction, capsule and mass of the race's runner and no bounce, so it behaves by the
    // same numbers. It is not made rotational, unlike the turning box.
    NOXBody& CreatePlayerBody() {
        NOXBody& body = CreateBody(*_physicsInstance, PlayerEntity::Friction, 0, true);
        body.AddCollider(NOX::NOXPolygonCollider::CreateCapsuleCollider(
            &body, false, NOXLayer::PlayerLayer, NOXLayer::HitTerrain, PlayerEntity::CapsuleSize.Y,
            PlayerEntity::CapsuleSize.X, PlayerEntity::CapsuleCenter));
        body.SetMass(PlayerEntity::Mass);
        return body;
    }

    NOXBody& CreateNewDynamicPolygonBody(bool enableRotation) {
        NOXBody& body = CreateNewDynamicBody(*_physicsInstance);
        // Half of a side each way makes a box of 1 by 1.
        body.AddCollider(std::make_unique<NOX::NOXPolygonCollider>(
            &body, false, NOXLayer::PlayerLayer, NOXLayer::HitTerrain, FixedMath::Half, FixedMath::Half));
        // A plain box ends here and keeps its angle; only the turning one gets inertia and can tip
        // over.
        if (!enableRotation) return body;
        body.SetIsRotationalBody();
        body.SetInertia(FixedMath::One);
        return body;
    }

    Ref<Camera> _main;
    Ref<SceneObject> _lines;
    Ref<OptionPicker> _ground, _kind;

    std::unique_ptr<NOXInstance> _physicsInstance;
    BodyOutlines _outlines;
};

const ObjectType<PhysicsTester> PhysicsTester::Type{
    "PhysicsTester",
    Field<&PhysicsTester::StartVelocity>(),
    Field<&PhysicsTester::SpawnFrom>(),
    Required<&PhysicsTester::_main>(),
    Required<&PhysicsTester::_lines>(),
    Required<&PhysicsTester::_ground>(),
    Required<&PhysicsTester::_kind>(),
};

// On a look that takes the presses. Online it does nothing: the server knows of no such bodies.
class InGamePhysicsTester final : public Component, public PointerHandler {
public:
    static const ObjectType<InGamePhysicsTester> Type;

    // Read when a body is dropped, so a change applies to the next ones and not to those already
    // falling.
    bool Gravity = true;
    Vector2 Velocity;

    void OnPointerDown(const PointerEvent& pointer) override {
        const GameController* race = GameController::Instance();
        const Camera* camera = Camera::GetMain();
        // Also covers the moments without a race or a camera, when there is no world to drop into
        // or no way to place the press.
        if (!race || !race->IsLocalGame() || !camera) return;

        // On a layer of its own, since boxes and traps take whatever touches them for a runner.
        constexpr int layer = NOXLayer::Bit(20);
        NOXBody& body = CreateNewDynamicBody(race->Session().GetPhysicsInstance());
        body.SetGravityScale(Gravity ? PlayerEntity::GravityScale : 0);
        body.AddCollider(
            std::make_unique<NOX::NOXCircleCollider>(&body, FixedMath::One, false, layer, NOXLayer::HitTerrain));
        // The track lies at Z 0, so a camera at Z -20 is 20 away from it. At that depth the point
        // under the pointer lies on the track.
        const float toTrack = -camera->GetTransform().GetPosition().Z;
        Launch(body, camera->ScreenToWorld({pointer.Position, toTrack}).XY(), Velocity);
        _bodies.push_back(&body);
    }

private:
    void OnLateFrame() override {
        // The bodies end with their race, so the pointers are dropped before Show could read them.
        if (!GameController::Instance()) _bodies.clear();
        _outlines.Show(*_lines, _bodies);
    }

    Ref<SceneObject> _lines;

    std::vector<NOXBody*> _bodies;  // the race's world owns them
    BodyOutlines _outlines;
};

const ObjectType<InGamePhysicsTester> InGamePhysicsTester::Type{
    "InGamePhysicsTester",
    Field<&InGamePhysicsTester::Gravity>(),
    Field<&InGamePhysicsTester::Velocity>(),
    Required<&InGamePhysicsTester::_lines>(),
};

}  // namespace Vantrell::Game
