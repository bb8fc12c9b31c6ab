// Lines that rays, particles and debris hit, seen along Z. They are for what is only shown: the race has its own
// physics.
//   {"layer": 10, "components": [{"component": "SceneCollider", "_outlines": [[[0, 0], [8, 0], [12, 2]]]}]}
//   if (const auto hit = CastRay(position, {0, -1}, 20, MaskOf(TerrainLayer))) shadow.SetPosition(hit->Point);
#pragma once

#include <optional>
#include <vector>

#include "platform/objects/component.h"

class b2Body;

namespace Vantrell {

inline constexpr int TerrainLayer = 10;  // of the objects that are a track's ground
inline constexpr int AllLayers = -1;
constexpr int MaskOf(int layer) { return static_cast<int>(1u << (layer & 31)); }

// It follows its object, from one frame to the next.
class SceneCollider final : public Component {
public:
    static const ObjectType<SceneCollider> Type;
    using Outline = std::vector<Vector2>;  // in the object's coordinates; a closed one ends with its first point

    void SetOutlines(std::vector<Outline> outlines);
    void SetBox(Rect box);
    // A trigger stops nothing; debris only tells that it touched it.
    void SetTrigger(bool isTrigger);

private:
    friend class LooseWorld;
    void OnEnable() override;
    void OnDisable() override;
    void Check(JsonMistakes& mistakes) const;
    void NoteChange();

    std::vector<Outline> _outlines;
    bool _isTrigger = false;

    b2Body* _body = nullptr;
    int64_t _placeVersion = 0;  // for which the body was made
};

struct SceneHit {
    Vector3 Point;   // with the Z of the ray's origin
    Vector3 Normal;  // on the side from which the ray came
    float Distance = 0;
    Ref<SceneObject> Object;
};

// The nearest line on an object of these layers. Of the direction only X and Y count, and not its length.
std::optional<SceneHit> CastRay(Vector3 origin, Vector3 direction, float length, int layerMask = AllLayers);

}  // namespace Vantrell
