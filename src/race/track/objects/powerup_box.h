// A box on the track. It opens for the local runner alone, and is gone once it has nothing more to give to that one.
#pragma once

#include "race/track/objects/gameplay_actor.h"

namespace Vantrell::Game {

class PowerupBox final : public PlacedActor {
public:
    static const ObjectType<PowerupBox> Type;

private:
    Qelm::Entity* FindEntity(const Qelm::QelmSession& session, Qelm::Vector2D place) const override;
    void React() override;
};

}  // namespace Vantrell::Game
