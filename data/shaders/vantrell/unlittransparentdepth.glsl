// Models with holes or glass, which still hide what is behind them.
#pragma depth Write
#pragma cull Back

#ifdef SKINNED_MODEL
#include "model.glsl"
#else
uniform float _Alpha = 1.0;

#ifdef FRAGMENT
vec4 Shade() {
    vec4 color = Look() * TimesAlpha(_Color) * _Alpha;
    if (color.a < 0.004) discard;
    return color;
}
#endif
#endif
