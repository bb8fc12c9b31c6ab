// Solid models.
#pragma blend Replace
#pragma depth Write
#pragma cull Back
#pragma queue 2000

#ifdef FRAGMENT
vec4 Shade() { return vec4(Look().rgb * _Color.rgb, 1); }
#endif
