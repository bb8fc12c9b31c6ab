// Clothes, which have colours of their own beside those of their wearer.
#pragma depth Write
#pragma cull Back
uniform sampler2D _ArmorTex;
#define TWO_TEXTURES
#include "model.glsl"
