// What glows of a model with a texture array.
#pragma blend Replace
#pragma depth Write
#pragma cull Back
#define TEXTURE_ARRAY
#define UNLIT
#include "model.glsl"
