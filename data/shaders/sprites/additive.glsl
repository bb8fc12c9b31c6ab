// Light: it only brightens what is behind it.
#pragma blend Add

#ifdef FRAGMENT
vec4 Shade() { return Look() * TimesAlpha(_Color); }
#endif
