// For sprite masks: paints nothing, and lets only the pixels of the sprite count.
#pragma blend Nothing
#pragma depth Ignore

#ifdef FRAGMENT
vec4 Shade() {
    if (Look().a < 0.5) discard;
    return vec4(0);
}
#endif
