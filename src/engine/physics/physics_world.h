// The physics world of one race. A frame is two half steps, each: find contacts, integrate, part the touching bodies.
// Client and server compare hashes of its results, so every order in here is binding: bodies as they joined, buckets
// from left to right, colliders as added, no pair left out as a double, one pass of impulses.
#pragma once

#include <deque>
#include <span>
#include <vector>

#include "engine/physics/broadphase.h"
#include "engine/physics/collision_layers.h"
#include "engine/physics/pair_tests.h"
#include "engine/physics/ray_cast.h"

namespace Vantrell::Qelm {
class QelmSession;
}

namespace Vantrell::NOX {

class NOXInstance {
public:
    static constexpr int NumberOfMultiPhysicsSteps = 2;
    static constexpr Fixed SingleFramePhysicsStep = 1966_raw;  // about 0.03, the time of a frame
    static constexpr Fixed MultiFramePhysicsStep = SingleFramePhysicsStep / 2;
    static constexpr int MaxHits = 32;

    // Works without a session too.
    explicit NOXInstance(Qelm::QelmSession* session = nullptr);
    NOXInstance(const NOXInstance&) = delete;
    NOXInstance& operator=(const NOXInstance&) = delete;

    Qelm::QelmSession* GetSession() const { return _session; }

    // Bodies live as long as their world, and so must their owners: contacts, buckets and casts may still name a body
    // after DestroyBody.
    NOXBody& CreateBody();
    // The body joins at the start of the next frame. Standing bodies must be queued before CreateBucketContainers.
    void AddPendingBody(NOXBody* body) { _bodiesToAdd.push_back(body); }
    void CreateBucketContainers(Fixed minX, Fixed maxX);
    void DestroyBody(NOXBody* body);  // a standing body can still be hit afterwards

    // The frame: FixedUpdate, ClampBodyPositions, then PostFixedUpdate delivers the collisions.
    void FixedUpdate(int offset, int currentFrame, bool inRewind);
    void ClampBodyPositions(Fixed minX, Fixed maxX, Fixed minY, Fixed maxY);
    void PostFixedUpdate(int offset);

    bool InRewind() const { return _inRewind; }
    const std::vector<NOXManifold*>& GetActiveContacts() const { return _fullStepContacts; }
    const std::vector<NOXBody*>& GetAllBodies() const { return _bodies; }

    // Casts. Their results are valid until the next one. Rays pass through sensors; polygons see moving bodies only.
    const std::vector<RayCastQuery*>& RaycastAllBodies(Vector2D start, Vector2D end, int layerMask,
                                                       const NOXBody* ignoreBody);
    bool RaycastAllBodiesFast(Vector2D start, Vector2D end, int layerMask, const NOXBody* ignoreBody, bool checkSensor);
    const std::vector<RayCastQuery*>& PolygonCastAllBodies(Vector2D position, const Matrix2D& rotation,
                                                           const NOXPolygon& polygon, int layerMask,
                                                           const NOXBody* ignoreBody);

    // For colliders and bodies that take part in a contact search or a cast.
    RayCastQuery& GetRayCastQueryPooled();
    NOXManifold& GetManifoldPooled(NOXBody* a, NOXBody* b, NOXCollider* colliderA, NOXCollider* colliderB);

private:
    void SimulateHalfStep();
    void FindAllContacts();
    void CompareAllColliders(NOXBody& a, NOXBody& b);
    void AddManifoldIfColliding(NOXBody& a, NOXBody& b, NOXCollider& colliderA, NOXCollider& colliderB);
    void AddGroundManifolds(NOXBody& ground, NOXLineCollider& line, NOXBody& body, NOXCollider& collider);
    void AddIfTouching(NOXManifold& manifold);
    // All bodies whose box meets this one, the standing ones first; valid until the next call.
    std::span<NOXBody* const> FindBodies(const BoundingBox2D& box, Fixed margin, const NOXBody* ignoreBody);
    void ClearRayCastHits();

    Qelm::QelmSession* _session;
    bool _inRewind = false;
    std::deque<NOXBody> _ownedBodies;
    std::vector<NOXBody*> _bodies;         // in the order in which they joined
    std::vector<NOXBody*> _enabledBodies;  // those that move in this frame
    std::vector<NOXBody*> _bodiesToAdd;
    NOXBucketContainer _staticBodiesBucket{0, 0};   // filled once
    NOXBucketContainer _dynamicBodiesBucket{0, 0};  // filled with the enabled bodies in every frame

    // Both half steps use the contact records from the first one on. So what the first one found may read differently
    // when it is delivered; the server delivers the same.
    std::deque<NOXManifold> _manifolds;
    int _contactCount = 0;
    std::vector<NOXManifold*> _fullStepContacts;

    std::deque<RayCastQuery> _rayCastQueryPool;
    int _rayCastQueryCount = 0;
    std::vector<RayCastQuery*> _rayCastHits;

    // Scratch space.
    std::vector<NOXBody*> _foundBodies;
    std::vector<LineSegment> _lineSegmentList;
};

}  // namespace Vantrell::NOX
