// The sprites of a track, painted before all that races on it. The border's tint is haze, in which far things fade.
#pragma depth Ignore
#pragma queue 2000

#ifdef FRAGMENT
vec4 Shade() {
    if (brush == PlainBrush) return TimesAlpha(tint);
    vec4 look = TimesAlpha(tint) * texture(_MainTex, uv);
    return vec4(mix(look.rgb, borderTint.rgb * look.a, borderTint.a), look.a);
}
#undef MAIN
#define MAIN pixel = Shade()
#endif
