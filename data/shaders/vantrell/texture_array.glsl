// A model of many parts, each with a slot of the texture array.
#pragma blend Replace
#pragma depth Write
#pragma cull Back
#define TEXTURE_ARRAY
#include "model.glsl"
