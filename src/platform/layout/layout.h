// Rectangles that find their own places and sizes. Groups arrange their children by what these want (layout_element.h);
// FitToContent gives an object the size that it wants itself. Only what changed is worked out again, once a frame,
// just before the picture: first all widths from the outside in, then all heights.
#pragma once

#include "platform/layout/layout_element.h"

namespace Vantrell {

// What the object's working components want together. No size is negative, and Preferred is at least Minimum.
LayoutSizes GetWantedSizes(const SceneObject& object, Axis axis);

// For those who need the sizes before the frame ends: settles this object and whatever else is waiting.
void RebuildLayoutNow(SceneObject& object);

}  // namespace Vantrell
