// Lays the source over the target as light: it adds more than it covers.
#pragma depth Ignore
uniform float _Boost = 1.0;

#ifdef FRAGMENT
vec4 Shade() { return texture(_MainTex, uv) * vec4(0.5, 0.5, 0.5, 0.35) * _Boost; }
#endif
