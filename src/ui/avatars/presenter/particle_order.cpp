// For scene files: fit the particles that a camera draws, on this object and below it, into the order of their screen.
#include "platform/canvas/canvas.h"
#include "platform/objects/object_fields.h"
#include "platform/particles/particle_system.h"

namespace Vantrell::Game {

class SetParticleSystemLayerRecursively final : public Component {
public:
    static const ObjectType<SetParticleSystemLayerRecursively> Type;

private:
    // Runs once, at the start: particle systems that are put below this object later keep their
    // own layer.
    void OnStart() override {
        for (auto* system : GetObject()->GetComponentsInChildren<ParticleSystem>()) system->SortingLayer = _layer;
    }

    int _layer = 0;
};

const ObjectType<SetParticleSystemLayerRecursively> SetParticleSystemLayerRecursively::Type{
    "SetParticleSystemLayerRecursively", Field<&SetParticleSystemLayerRecursively::_layer>()};

// Lifts the particles by the sorting order of the canvas above them. The order is added to what
// each system already has, so they keep their order among themselves: under a canvas at 100, with
// an offset of 2, systems at 0 and 1 end at 102 and 103.
class SetParticleSystemOrderFromParentCanvas final : public Component {
public:
    static const ObjectType<SetParticleSystemOrderFromParentCanvas> Type;

private:
    void OnStart() override {
        // Read once, so a later change of the canvas's order isn't followed. Without a canvas the
        // systems stay as they are.
        const auto* canvas = GetObject()->GetComponentInParent<Canvas>();
        if (!canvas) return;
        for (auto* system : GetObject()->GetComponentsInChildren<ParticleSystem>()) {
            system->SortingOrder += canvas->GetSortingOrder() + _layerOffset;
        }
    }

    int _layerOffset = 0;
};

const ObjectType<SetParticleSystemOrderFromParentCanvas> SetParticleSystemOrderFromParentCanvas::Type{
    "SetParticleSystemOrderFromParentCanvas", Field<&SetParticleSystemOrderFromParentCanvas::_layerOffset>()};

}  // namespace Vantrell::Game
