// For sprites and lines. It can flash in one colour, as when something is hit.
uniform vec4 _FlashColor = vec4(1, 1, 1, 1);
uniform float _FlashAmount = 0.0;

#ifdef FRAGMENT
vec4 Shade() {
    vec4 look = Look() * TimesAlpha(_Color);
    return vec4(mix(look.rgb, _FlashColor.rgb * look.a, _FlashAmount), look.a);
}
#endif
