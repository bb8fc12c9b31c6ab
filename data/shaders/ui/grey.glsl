// For what is locked or switched off.
uniform float _Saturation = 0.0;

#ifdef FRAGMENT
vec4 Shade() {
    vec4 look = Look();
    vec3 grey = vec3(dot(look.rgb, vec3(0.3, 0.59, 0.11)));
    return vec4(mix(grey, look.rgb, _Saturation), look.a) * TimesAlpha(_Color);
}
#endif
