// Like an old print, in two colours: for what can't be used just now.
uniform vec4 _Ink = vec4(0, 0, 0, 1);
uniform vec4 _Paper = vec4(1, 1, 1, 1);

#ifdef FRAGMENT
vec4 Shade() {
    vec4 look = Look();
    float light = dot(look.rgb, vec3(0.3, 0.59, 0.11));
    return vec4(_Ink.rgb * (look.a - light) + _Paper.rgb * light, look.a) * TimesAlpha(_Color);
}
#endif
