// What a player sees of the screen at this moment, and what a finger would meet. All places are pixels.
#pragma once

#include <optional>
#include <span>
#include <string>
#include <vector>

#include "platform/canvas/graphic.h"

namespace Vantrell {

class Sight {
public:
    Sight();

    // From bottom to top, without those that have faded out.
    std::span<Graphic* const> GetPainted() const { return _painted; }
    bool IsPainted(const Graphic& graphic) const;
    // What is painted over a graphic at this place, from bottom to top. Letters cover nothing.
    std::vector<Graphic*> FindCovers(const Graphic& graphic, Vector2 place) const;

    // Nothing when its labels can be read; else such as "is covered by Shop/Popup/Backdrop".
    std::optional<std::string> WhyUnreadable(const SceneObject& object) const;

private:
    std::vector<Graphic*> _painted;
};

// Nothing when a finger on its middle reaches it, or the control that it belongs to.
std::optional<std::string> WhyUntouchable(const SceneObject& object);

// Neither it nor its canvas is switched off, and it hasn't faded out.
bool IsShown(const SceneObject& object);
// The nearest object, itself or a parent, that hears of presses; null when there is none.
const SceneObject* FindButton(const SceneObject* object);
// The nearest canvas that has a place of its own in the order of painting.
const SceneObject* FindSheet(const SceneObject* object);

Rect GetScreenArea();
Rect Overlap(Rect a, Rect b);  // without a size where there is none
inline bool IsEmpty(Rect rect) { return rect.Size.X <= 0 || rect.Size.Y <= 0; }
Rect CutByClips(Rect rect, const SceneObject& object);

}  // namespace Vantrell
