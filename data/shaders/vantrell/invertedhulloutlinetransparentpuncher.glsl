// Keeps free the place where the line around a see-through model will be.
#pragma blend Nothing
#include "hull.glsl"
