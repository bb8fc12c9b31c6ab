// In a language that is read from right to left, every canvas over the screen is mirrored: what is on its left stands
// on the right, rows and lists begin there, and drawings look the other way. Scenes and code go on as if nothing had
// happened. Only what can't be read from behind is turned back: texts, textures, and the sprites that
// data/assets/text/signs.json names.
#pragma once

#include <optional>

#include "platform/canvas/canvas.h"

namespace Vantrell {

class Graphic;

// Stands beside the outermost canvas of what hands know by heart, such as the controls of a race.
class KeepsSides final : public Component {
public:
    static const ObjectType<KeepsSides> Type;
};

bool IsMirrored(const Canvas& root);
bool IsInMirroredCanvas(const SceneObject* object);

// A look can fill this in to be turned back, too, around a line in its own coordinates.
class StaysUpright {
public:
    virtual ~StaysUpright() = default;
    virtual float GetMirrorLine() const = 0;
};
std::optional<float> FindMirrorLine(const Graphic& graphic);  // none: it may be mirrored

// Between what is turned back and the object's coordinates; the way is the same in both directions.
Rect TurnBack(const Graphic& graphic, Rect rect);

}  // namespace Vantrell
