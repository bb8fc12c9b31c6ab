// The line of ink around a solid model.
#pragma queue 2000
#pragma blend Replace
#include "hull.glsl"
