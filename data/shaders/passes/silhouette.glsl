// All of the source that isn't empty, in one colour.
#pragma blend Replace
#pragma depth Ignore

#ifdef FRAGMENT
vec4 Shade() { return TimesAlpha(_Color) * texture(_MainTex, uv).a; }
#endif
