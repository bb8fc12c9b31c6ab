// One hit of a cast through the physics world. The world owns it; it is valid until the next cast.
#pragma once

#include "engine/physics/body.h"

namespace Vantrell::NOX {

struct RayCastQuery {
    bool Hit = false;
    Vector2D CollisionPoint;
    Vector2D Normal;  // not always of length 1.0
    int EntityHitType = 0;
    Qelm::Entity* Entity = nullptr;
    Qelm::PlayerEntity* PlayerEntity = nullptr;
    Qelm::PowerupEntity* PowerupEntity = nullptr;
    Qelm::QelmTerrain* Terrain = nullptr;

    void SetEntityHit(const NOXBody& body) {
        EntityHitType = body.GetEntityType();
        Entity = body.GetEntity();
        PlayerEntity = body.GetPlayer();
        PowerupEntity = body.GetPowerup();
        Terrain = body.GetTerrain();
    }
};

}  // namespace Vantrell::NOX
