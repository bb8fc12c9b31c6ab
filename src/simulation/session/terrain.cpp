#include "simulation/session/terrain.h"

#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

using namespace NOX;

namespace {

void PlaceAsGround(NOXBody& body, Vector2D position) {
    body.SetPosition(position);
    body.SetStaticFriction(0);
    body.SetDynamicFriction(0);
    body.SetGravityScale(0);
    body.SetRestitution(FixedMath::One);
}

}  // namespace

QelmTerrain::QelmTerrain(Vector2D center, std::span<const Vector2D> points, bool twoSided, bool closed)
    : _closed(closed), _points(points.begin(), points.end()) {
    if (closed && !points.empty()) _points.push_back(points.front());
    _body.AddCollider(std::make_unique<NOXLineCollider>(&_body, false, NOXLayer::TerrainLayer, NOXLayer::TerrainHitMask,
                                                        _points, twoSided, center));
    PlaceAsGround(_body, center);
    _body.AttachTerrain(this);
    _body.SetMass(0);
    _body.SetInertia(0);
    _body.Static = _body.Kinematic = true;
}

QelmPlatform::QelmPlatform(QelmSession& session, Vector2D position, Vector2D halfSize)
    : _body(session.GetPhysicsInstance().CreateBody()), _size(halfSize) {
    _body.AddCollider(std::make_unique<NOXPolygonCollider>(&_body, false, NOXLayer::TerrainLayer, NOXLayer::PlayerLayer,
                                                           halfSize.X, halfSize.Y));
    PlaceAsGround(_body, position);
    session.GetPhysicsInstance().AddPendingBody(&_body);
}

}  // namespace Vantrell::Qelm
