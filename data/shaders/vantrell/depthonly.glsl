// Shows nothing, and hides what is drawn behind it later.
#pragma blend Nothing
#pragma depth Write
#pragma cull Back
#pragma queue 2000

#ifdef FRAGMENT
vec4 Shade() { return vec4(0); }
#endif
