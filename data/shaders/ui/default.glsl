// What draws everything that has no material.

#ifdef FRAGMENT
vec4 Shade() { return Look() * TimesAlpha(_Color); }
#endif
