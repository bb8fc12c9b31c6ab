// The look that shows the particle system of its object in a canvas: in its order, faded and clipped like any other.
//   {"rectangle": {}, "look": {"component": "ParticleImage"}, "components": [{"component": "ParticleSystem", ...}]}
// Lengths are then the canvas's units, and the object's pivot is the origin.
#pragma once

#include "platform/canvas/graphic.h"

namespace Vantrell {

class ParticleImage final : public Graphic {
public:
    static const ObjectType<ParticleImage> Type;
    ParticleImage() { SetTakesTouches(false); }

private:
    friend class ParticleSystem;
    void Build(MeshBuilder& builder) override;
    void Check(JsonMistakes& mistakes) const;
};

}  // namespace Vantrell
