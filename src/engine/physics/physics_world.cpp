/*
 * Moves the bodies of a world through one frame and reports which of them touched. FixedUpdate
 * admits the queued bodies, refills the bucket of moving ones and runs the half steps; each of
 * these pairs the enabled bodies with what the buckets return, turns touching colliders into
 * pooled contact records and lets the records act on the bodies. The records of both half steps
 * gather in _fullStepContacts, from which PostFixedUpdate tells both bodies. Body lookups share
 * one scratch list, so a result must be used up before the next lookup.
 */
#include "engine/physics/physics_world.h"

#include <algorithm>

#include "foundation/log.h"

namespace Vantrell::NOX {

namespace {

// The result refers to the collider's matrix and polygon, so it must not outlive the collider. The
// cast is unchecked: callers have to rule out circles and lines first.
PlacedPolygon Place(const NOXBody& body, const NOXCollider& collider) {
    return {body.GetPosition(), collider.RotationMatrix, static_cast<const NOXPolygonCollider&>(collider).Polygon,
            collider.Sensor};
}

// The normal comes out pointing from the circle to the polygon, whichever of them is the record's
// first body; the caller has to turn it if the circle is the second.
void TestCircleAndPolygon(NOXManifold& manifold, const NOXBody& circleBody, const NOXCollider& circleCollider,
                          const PlacedPolygon& polygon) {
    const auto& circle = static_cast<const NOXCircleCollider&>(circleCollider);
    NOXCirclePolygonCollider::HandleCollision(manifold, circleBody.GetPosition() + circle.Offset(), circle.Radius,
                                              circle.Sensor, polygon);
}

}  // namespace

// Room for a lively race, so that none allocates contacts later on.
NOXInstance::NOXInstance(Qelm::QelmSession* session) : _session(session), _manifolds(256) {
    _fullStepContacts.reserve(_manifolds.size());
    for (auto* bodies : {&_bodies, &_enabledBodies, &_foundBodies}) bodies->reserve(128);
    _lineSegmentList.reserve(128);
    // A cast cuts its list to MaxHits only after it has gathered all hits, so the list may still
    // grow beyond this.
    _rayCastHits.reserve(MaxHits);
}

// A deque doesn't move its elements when it grows at the end, so pointers to earlier bodies stay
// valid. The new body takes no part until AddPendingBody queues it.
NOXBody& NOXInstance::CreateBody() { return _ownedBodies.emplace_back(this); }

void NOXInstance::CreateBucketContainers(Fixed minX, Fixed maxX) {
    _dynamicBodiesBucket = NOXBucketContainer(minX, maxX);
    _staticBodiesBucket = NOXBucketContainer(minX, maxX);
    // Queued bodies count too, because they reach _bodies only in the next FixedUpdate. Moving
    // bodies are left out, as FixedUpdate inserts them anew in every frame.
    for (const auto* bodies : {&_bodies, &_bodiesToAdd}) {
        for (NOXBody* body : *bodies) {
            const BoundingBox2D box = body->GetBoundingBox();
            if (!body->IsMoving()) _staticBodiesBucket.Insert(box.xMin, box.xMax, body);
        }
    }
}

void NOXInstance::DestroyBody(NOXBody* body) {
    // A body that was added twice is enabled twice.
    for (auto* bodies : {&_enabledBodies, &_bodies, &_enabledBodies, &_bodiesToAdd}) {
        const auto found = std::find(bodies->begin(), bodies->end(), body);
        // Erasing keeps the order of the remaining bodies, which is binding; filling the gap with
        // the last body would change the results.
        if (found != bodies->end()) bodies->erase(found);
    }
}

void NOXInstance::FixedUpdate(int offset, int currentFrame, bool inRewind) {
    _bodies.insert(_bodies.end(), _bodiesToAdd.begin(), _bodiesToAdd.end());
    _bodiesToAdd.clear();
    // A positive offset counts as a rewind even if the caller passes false.
    _inRewind = offset > 0 || inRewind;

    _enabledBodies.clear();
    _dynamicBodiesBucket.Clear();
    for (NOXBody* body : _bodies) {
        if (!body->IsMoving() || !body->IsEnabled(offset, currentFrame)) continue;
        _enabledBodies.push_back(body);
        const BoundingBox2D box = body->GetBoundingBox();
        // This happens once, ahead of both half steps, so the second one still looks a body up
        // under the extent it had when the frame began.
        _dynamicBodiesBucket.Insert(box.xMin, box.xMax, body);
    }

    // The contacts of a frame stay readable through GetActiveContacts until this point of the next
    // one.
    _fullStepContacts.clear();
    for (int step = 0; step < NumberOfMultiPhysicsSteps; ++step) SimulateHalfStep();
    for (NOXBody* body : _enabledBodies) body->FallAsleepIfStandingStill();
}

void NOXInstance::SimulateHalfStep() {
    // The list also holds the contacts of the earlier half step, which must not be solved again.
    // If that one found 3 and this one finds 2, before is 3 and the span covers entries 3 and 4.
    // The span is taken after the search, since growth of the list would leave it dangling.
    const size_t before = _fullStepContacts.size();
    FindAllContacts();
    const auto contacts = std::span(_fullStepContacts).subspan(before);

    // Each loop finishes before the next begins, so a contact is initialized only when all bodies
    // have their forces integrated, and the first impulse waits until all contacts are
    // initialized. Merged loops would let a contact see bodies that are only partly updated.
    for (NOXBody* body : _enabledBodies) body->IntegrateForces(MultiFramePhysicsStep);
    for (NOXManifold* contact : contacts) contact->Initialize();
    for (NOXManifold* contact : contacts) contact->ApplyImpulse();
    for (NOXBody* body : _enabledBodies) body->IntegrateVelocities(MultiFramePhysicsStep);
    for (NOXManifold* contact : contacts) contact->PositionalCorrection();
    for (NOXBody* body : _enabledBodies) body->ClearForces();
}

// A pair is tested from the side of each moving body, and once for each bucket that both share: its contacts are then
// solved as often.
void NOXInstance::FindAllContacts() {
    // Hands out the records from the front again, including those that the first half step left in
    // _fullStepContacts.
    _contactCount = 0;
    for (NOXBody* a : _enabledBodies) {
        // The loop runs over _foundBodies itself, so nothing called from it may look up bodies.
        for (NOXBody* b : FindBodies(a->GetBoundingBox(), FixedMath::Create(2), a)) {
            if (a->GetInverseMass() == 0 && b->GetInverseMass() == 0) continue;
            // A sleeping body is still tested against an awake one that isn't kinematic.
            if (a->IsSleeping() && (b->IsSleeping() || b->Kinematic)) continue;
            if (a->Kinematic && b->IsSleeping()) continue;
            CompareAllColliders(*a, *b);
        }
    }
}

void NOXInstance::CompareAllColliders(NOXBody& a, NOXBody& b) {
    for (const auto& colliderA : a.GetColliders()) {
        if (!colliderA->Enabled) continue;
        for (const auto& colliderB : b.GetColliders()) {
            if (!colliderB->Enabled) continue;
            // One side's consent is enough: if the mask of a names the layer of b, the pair is
            // tested even when the mask of b doesn't name the layer of a.
            if (NOXLayer::CheckCollisionBetween(colliderA->GetLayerMask(), colliderB->GetLayer()) ||
                NOXLayer::CheckCollisionBetween(colliderA->GetLayer(), colliderB->GetLayerMask())) {
                AddManifoldIfColliding(a, b, *colliderA, *colliderB);
            }
        }
    }
}

void NOXInstance::AddManifoldIfColliding(NOXBody& a, NOXBody& b, NOXCollider& colliderA, NOXCollider& colliderB) {
    using enum ColliderKind;
    const ColliderKind kindA = colliderA.Kind, kindB = colliderB.Kind;
    if (kindA == Line && kindB == Line) {
        Core::Log::Loggers::Engine.Warn("Unhandled collision comparison: {0} vs {1}", ColliderTypeName(kindA),
                                        ColliderTypeName(kindB));
        return;
    }
    // Lines go first because they need several records for a pair. The line's body becomes the
    // first of the record, whichever side it came from.
    if (kindA == Line) return AddGroundManifolds(a, static_cast<NOXLineCollider&>(colliderA), b, colliderB);
    if (kindB == Line) return AddGroundManifolds(b, static_cast<NOXLineCollider&>(colliderB), a, colliderA);

    // The record is taken before the outcome is known. A pair that turns out to be apart keeps it
    // in use until the next search, but it never enters the contact list.
    NOXManifold& manifold = GetManifoldPooled(&a, &b, &colliderA, &colliderB);
    if (kindA == Circle && kindB == Circle) {
        NOXCircleCircleCollider::HandleCollision(manifold, a, b, static_cast<NOXCircleCollider&>(colliderA),
                                                 static_cast<NOXCircleCollider&>(colliderB));
    } else if (kindA == Circle) {
        TestCircleAndPolygon(manifold, a, colliderA, Place(b, colliderB));
    } else if (kindB == Circle) {
        TestCircleAndPolygon(manifold, b, colliderB, Place(a, colliderA));
        // The circle belongs to b here, so the test's normal points from b to a. A normal of (-1,
        // 0) becomes (1, 0), from first body to second.
        manifold.Normal = -manifold.Normal;
    } else {
        // This test's normal points from its second polygon to its first, so b is passed first to
        // get a normal from a to b.
        NOXPolygonPolygonCollider::HandleCollision(manifold, Place(b, colliderB), Place(a, colliderA));
    }
    AddIfTouching(manifold);
}

void NOXInstance::AddGroundManifolds(NOXBody& ground, NOXLineCollider& line, NOXBody& body, NOXCollider& collider) {
    LineManifolds manifolds;
    for (NOXManifold*& manifold : manifolds) manifold = &GetManifoldPooled(&ground, &body, &line, &collider);

    // The polygon test returns no count, so all five records are looked at and the empty ones are
    // dropped by AddIfTouching.
    int hits = MaxCollisionManifolds;
    if (collider.Kind == ColliderKind::Circle) {
        hits = NOXCircleLineCollider::HandleCollision(manifolds, body, static_cast<NOXCircleCollider&>(collider), line,
                                                      _lineSegmentList);
    } else {
        NOXPolygonLineCollider::HandleCollision(manifolds, body, static_cast<NOXPolygonCollider&>(collider), line,
                                                _lineSegmentList);
        // Must run before the records are listed, because it still clears some of them.
        NOXPolygonLineCollider::FindBestFromMultiple(manifolds, body);
    }
    for (int i = 0; i < hits; ++i) AddIfTouching(*manifolds[i]);
}

void NOXInstance::AddIfTouching(NOXManifold& manifold) {
    if (manifold.ContactCount > 0) _fullStepContacts.push_back(&manifold);
}

NOXManifold& NOXInstance::GetManifoldPooled(NOXBody* a, NOXBody* b, NOXCollider* colliderA, NOXCollider* colliderB) {
    // Growth of the deque leaves the existing records in place; _fullStepContacts and running
    // tests hold pointers to them.
    if (_contactCount == std::ssize(_manifolds)) _manifolds.emplace_back();
    NOXManifold& manifold = _manifolds[_contactCount++];
    manifold.Recycle(a, b, colliderA, colliderB);
    return manifold;
}

std::span<NOXBody* const> NOXInstance::FindBodies(const BoundingBox2D& box, Fixed margin, const NOXBody* ignoreBody) {
    _foundBodies.clear();
    _staticBodiesBucket.GetAll(box, margin, ignoreBody, _foundBodies);
    _dynamicBodiesBucket.GetAll(box, margin, ignoreBody, _foundBodies);
    return _foundBodies;
}

void NOXInstance::ClampBodyPositions(Fixed minX, Fixed maxX, Fixed minY, Fixed maxY) {
    for (NOXBody* body : _enabledBodies) {
        const Vector2D position = body->GetPosition();
        body->SetPosition(FixedMath::Clamp(position.X, minX, maxX), FixedMath::Clamp(position.Y, minY, maxY));
    }
}

void NOXInstance::PostFixedUpdate(int offset) {
    // Both bodies get the same normal, from A to B, but each gets its own collider first. B is
    // checked only after A has been told, since A's listener may have changed the record.
    for (const NOXManifold* contact : _fullStepContacts) {
        // A polygon cast, even one that a listener makes, may have taken the record; it names no bodies then.
        if (contact->A) {
            contact->A->Collision(offset, *contact->ColliderA, *contact->ColliderB, contact->Contacts,
                                  contact->ContactCount, contact->Normal);
        }
        if (contact->B) {
            contact->B->Collision(offset, *contact->ColliderB, *contact->ColliderA, contact->Contacts,
                                  contact->ContactCount, contact->Normal);
        }
    }
}

}  // namespace Vantrell::NOX
