// Land and ground, which fill most of a race's picture: no blending, no depth, no clip, and one brush a draw call.
#pragma blend Replace
#pragma depth Ignore
#pragma queue 2000

#ifdef FRAGMENT
vec4 Shade() { return brush == PlainBrush ? tint : tint * texture(_MainTex, uv); }
#undef MAIN
#define MAIN pixel = Shade()
#endif
