// A picture in the world, such as that of a racer. It can be tinted, and made to flash by adding a colour.
uniform vec4 _Intensity = vec4(0, 0, 0, 1);  // its alpha is the picture's

#ifdef FRAGMENT
vec4 Shade() {
    // Two samples a texel apart keep edges smooth wherever the pixels fall on a picture that is shown at half its size.
    vec2 aside = 0.25 * (dFdx(uv) + dFdy(uv));
    vec4 own = 0.5 * (textureLod(_MainTex, uv - aside, 0.0) + textureLod(_MainTex, uv + aside, 0.0));
    return vec4(min(own.rgb + _Intensity.rgb * own.a, own.a), own.a) * TimesAlpha(_Color) * _Intensity.a;
}
#undef MAIN
#define MAIN pixel = Shade()
#endif
