// A model with a texture array that can be seen through.
#pragma depth Write
#pragma cull Back
#define TEXTURE_ARRAY
#include "model.glsl"
