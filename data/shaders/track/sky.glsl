// Three colours from top to bottom, behind everything and as cheap as can be.
#pragma blend Replace
#pragma depth Ignore
#pragma queue 1000
uniform vec4 _ColorTop = vec4(1, 1, 1, 1);
uniform vec4 _ColorMid = vec4(1, 1, 1, 1);
uniform vec4 _ColorBot = vec4(1, 1, 1, 1);
uniform float _Middle = 0.5;

#ifdef FRAGMENT
vec4 Shade() {
    vec4 color = mix(_ColorBot, _ColorMid, min(place.y / max(_Middle, 1e-4), 1.0));
    return mix(color, _ColorTop, max(place.y - _Middle, 0.0) / max(1.0 - _Middle, 1e-4));
}
#undef MAIN
#define MAIN pixel = Shade()
#endif
