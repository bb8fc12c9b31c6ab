/*
 * Moves the loose pieces through a Box2D world in which colliders are static lines, and casts rays
 * against those lines. In Run each piece's transform and speed go into its body, the world steps,
 * and the results go back before contacts are raised. The transforms lead: bodies are set from
 * them in each frame, so a move by other code counts. Collider bodies are rebuilt late, by the
 * first step or Cast after NoteChange, and only where the version of the transform differs.
 */
#include "platform/physics/loose_world.h"

#include <algorithm>
#include <box2d/box2d.h>

#include "platform/frame/raise_safely.h"
#include "platform/frame/world.h"

namespace Vantrell {

namespace {

constexpr float longestLooseStep = 1 / 50.0f;
constexpr float smallestHalfSize = 0.02f;
constexpr float rollingDrag = 1;  // or balls would roll for ever

b2Vec2 ToBox2d(Vector3 vector) { return {vector.X, vector.Y}; }

float AngleOf(const Transform& transform) {
    const Vector3 right = transform.GetRotation() * Vector3(1, 0, 0);
    return std::atan2(right.Y, right.X);
}

Component* OwnerOf(b2Fixture* fixture) {
    return reinterpret_cast<Component*>(fixture->GetBody()->GetUserData().pointer);
}

b2Body* AddBody(b2World& world, Component& owner, b2BodyDef definition) {
    // Stored as a Component pointer, since OwnerOf reads it back as one; the address of a derived
    // type need not be the same.
    definition.userData.pointer = reinterpret_cast<uintptr_t>(&owner);
    return world.CreateBody(&definition);
}

struct NearestLine final : b2RayCastCallback {
    int layerMask = 0;
    std::optional<SceneHit> hit;

    float ReportFixture(b2Fixture* fixture, const b2Vec2& point, const b2Vec2& normal, float fraction) override {
        // Box2D takes -1 as leaving out this fixture and going on with the ray as it was.
        constexpr float passOver = -1;
        SceneObject* object = OwnerOf(fixture)->GetObject();
        if (fixture->GetType() != b2Shape::e_edge || fixture->IsSensor() || !(MaskOf(object->Layer) & layerMask)) {
            return passOver;
        }
        hit = {{point.x, point.y}, {normal.x, normal.y}, fraction, object};
        // This cuts the ray off at the hit. Fixtures are reported in no fixed order, but later
        // ones can then only be nearer, so the last hit kept is the nearest.
        return fraction;
    }
};

}  // namespace

// Nothing may change the world in the middle of a step, so contacts are told after it.
class LooseWorld::Contacts final : public b2ContactListener {
public:
    std::vector<std::pair<Ref<Debris>, Ref<SceneObject>>> Begun;

    void BeginContact(b2Contact* contact) override {
        b2Fixture *line = contact->GetFixtureA(), *body = contact->GetFixtureB();
        // Either fixture may be the line. The other is a piece, as pieces don't collide with each
        // other and neither do static bodies.
        if (line->GetType() != b2Shape::e_edge) std::swap(line, body);
        auto* piece = static_cast<Debris*>(OwnerOf(body));
        // A solid line ends the flight along Z, while a trigger lets the piece go on. FinishStep
        // reads this after the steps.
        if (!line->IsSensor()) piece->_velocity.Z = 0;
        SceneObject* object = OwnerOf(line)->GetObject();
        const auto isSame = [&](const auto& known) { return known.first == piece && known.second == object; };
        // An object can have many lines, but a piece that begins to touch several of them in one
        // frame is noted once.
        if (std::ranges::none_of(Begun, isSame)) Begun.emplace_back(piece, object);
    }
};

const FrameSystemType<LooseWorld> LooseWorld::Type({FrameStage::Animate}, 1);

LooseWorld& LooseWorld::Get() { return Current<World>().Get<LooseWorld>(); }

LooseWorld::LooseWorld()
    : _contacts(std::make_unique<Contacts>()), _world(std::make_unique<b2World>(b2Vec2(0, Debris::Gravity))) {
    _world->SetContactListener(_contacts.get());
}

LooseWorld::~LooseWorld() = default;

// Colliders

void LooseWorld::Add(SceneCollider& collider) {
    _colliders.push_back(&collider);
    // Makes sure of a new body: Remove destroyed the old one, and the transform may not have
    // changed since.
    collider.NoteChange();
}

void LooseWorld::Remove(SceneCollider& collider) {
    std::erase(_colliders, &collider);
    if (collider._body) _world->DestroyBody(std::exchange(collider._body, nullptr));
}

void LooseWorld::PlaceColliders() {
    // Further calls cost nothing until NoteChange, which Run calls in each frame. A collider moved
    // in between keeps its old place for rays until then.
    if (std::exchange(_areCollidersPlaced, true)) return;
    for (SceneCollider* collider : _colliders) {
        const Transform& transform = collider->GetTransform();
        if (std::exchange(collider->_placeVersion, transform.GetVersion()) == transform.GetVersion()) continue;
        if (collider->_body) _world->DestroyBody(collider->_body);
        // The body stays at the origin, as the points below are already in world coordinates.
        collider->_body = AddBody(*_world, *collider, {});
        for (const SceneCollider::Outline& outline : collider->_outlines) {
            for (size_t i = 1; i < outline.size(); ++i) {
                const b2Vec2 from = ToBox2d(transform.ToWorld(outline[i - 1])),
                             to = ToBox2d(transform.ToWorld(outline[i]));
                // Box2D can't work with an edge of almost no length. Written with a negation, the
                // test leaves out NaN as well.
                if (!(b2Distance(from, to) > b2_linearSlop)) continue;
                b2EdgeShape line;
                line.SetTwoSided(from, to);
                b2FixtureDef fixture;
                fixture.shape = &line;
                // Box2D takes the root of the product of both frictions, so the 0.6 of a piece
                // acts as about 0.77.
                fixture.friction = 1;
                fixture.isSensor = collider->_isTrigger;
                collider->_body->CreateFixture(&fixture);
            }
        }
    }
}

std::optional<SceneHit> LooseWorld::Cast(Vector3 origin, Vector2 direction, float length, int layerMask) {
    constexpr float longestRay = 1e5f;
    length = std::min(length, longestRay);
    const b2Vec2 from = ToBox2d(origin), to = ToBox2d(origin + direction * (length / direction.Length()));
    // With a zero direction the division above ends in NaN, which fails this comparison, so
    // nothing is hit.
    if (!(length > 0 && b2DistanceSquared(from, to) > 0)) return {};
    PlaceColliders();
    NearestLine nearest;
    nearest.layerMask = layerMask;
    _world->RayCast(&nearest, from, to);
    if (nearest.hit) {
        nearest.hit->Point.Z = origin.Z;
        // Until here it is the fraction of the ray: 0.25 of a length of 8 becomes 2.
        nearest.hit->Distance *= length;
    }
    return nearest.hit;
}

// Debris

void LooseWorld::Remove(Debris& piece) {
    std::erase(_pieces, &piece);
    if (piece._body) _world->DestroyBody(std::exchange(piece._body, nullptr));
}

void LooseWorld::MakeBody(Debris& piece) {
    b2BodyDef definition;
    definition.type = b2_dynamicBody;
    definition.position = ToBox2d(piece.GetTransform().GetPosition());
    definition.angularDamping = rollingDrag;
    piece._body = AddBody(*_world, piece, definition);

    const Vector3 scale = piece.GetTransform().GetScale();
    // Mirrored objects have a negative scale: radius 0.25 at scale -2 gives 0.5. Tiny ones are
    // held at the limit: 0.1 at scale 0.1 gives 0.02.
    const auto fitted = [](float half) { return std::max(std::abs(half), smallestHalfSize); };
    b2CircleShape ball;
    ball.m_radius = fitted(piece._radius * scale.X);
    b2PolygonShape box;
    box.SetAsBox(fitted(piece._boxSize.X * scale.X / 2), fitted(piece._boxSize.Y * scale.Y / 2));
    b2FixtureDef fixture;
    fixture.shape = piece._boxSize == Vector2() ? static_cast<b2Shape*>(&ball) : &box;
    // The body's mass need not match _mass: pieces meet only static lines, and Debris itself turns
    // impulses into speed.
    fixture.density = 1;
    fixture.restitution = piece._bounce;
    fixture.friction = piece._friction;
    // Fixtures that share a negative group never collide, which lets pieces pass through each
    // other.
    fixture.filter.groupIndex = -1;
    piece._body->CreateFixture(&fixture);
}

void LooseWorld::PrepareStep(Debris& piece) {
    if (!piece._body) MakeBody(piece);
    b2Body& body = *piece._body;
    const b2Vec2 place = ToBox2d(piece.GetTransform().GetPosition());
    const float angle = AngleOf(piece.GetTransform());
    // SetTransform doesn't wake a sleeping body, so a piece that was moved elsewhere would hang
    // there.
    if (b2Distance(place, body.GetPosition()) > b2_linearSlop) body.SetAwake(true);
    body.SetTransform(place, angle);
    // Setting a speed wakes the body, even if it is the same.
    if (body.GetLinearVelocity() != ToBox2d(piece._velocity)) body.SetLinearVelocity(ToBox2d(piece._velocity));
    if (body.GetAngularVelocity() != piece._spin) body.SetAngularVelocity(piece._spin);
    body.SetGravityScale(piece.GravityScale);
}

void LooseWorld::FinishStep(Debris& piece, float seconds) {
    const b2Body& body = *piece._body;
    piece._velocity = {body.GetLinearVelocity().x, body.GetLinearVelocity().y, piece.FreezesZ ? 0 : piece._velocity.Z};
    piece._spin = body.GetAngularVelocity();
    // A piece at rest leaves its transform alone.
    if (!body.IsAwake()) return;
    Transform& transform = piece.GetTransform();
    // PrepareStep started the body at this same angle, so the difference is what it turned in this
    // frame. Applied around the world's Z, it keeps a tilt of the object.
    const float turn = (body.GetAngle() - AngleOf(transform)) / DegreesToRadians;
    transform.SetRotation(Quaternion::FromEuler({0, 0, turn}) * transform.GetRotation());
    transform.SetPosition(
        {body.GetPosition().x, body.GetPosition().y, transform.GetPosition().Z + piece._velocity.Z * seconds});
}

void LooseWorld::Run(FrameStage) {
    NoteChange();
    const float seconds = FrameTime::Now().Step;
    if (_pieces.empty() || seconds <= 0) return;
    PlaceColliders();
    for (Debris* piece : _pieces) PrepareStep(*piece);
    // A long frame is split evenly: 0.05 seconds become three steps of about 0.017.
    const int steps = static_cast<int>(std::ceil(seconds / longestLooseStep));
    for (int i = 0; i < steps; ++i) _world->Step(seconds / float(steps), 6, 2);
    for (Debris* piece : _pieces) FinishStep(*piece, seconds);
    for (const auto& [piece, object] : std::exchange(_contacts->Begun, {})) {
        // A handler may destroy objects that later entries name, so both references are tested
        // just before each call.
        if (piece && object) RaiseSafely(piece->OnContact, *object);
    }
}

}  // namespace Vantrell
