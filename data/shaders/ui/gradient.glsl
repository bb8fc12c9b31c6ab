// Three colours from top to bottom, for backgrounds and skies that change while they are shown.
uniform vec4 _ColorTop = vec4(1, 1, 1, 1);
uniform vec4 _ColorMid = vec4(1, 1, 1, 1);
uniform vec4 _ColorBot = vec4(1, 1, 1, 1);
uniform float _Middle = 0.5;

#ifdef FRAGMENT
vec4 Shade() {
    vec4 color = mix(_ColorBot, _ColorMid, clamp(place.y / max(_Middle, 1e-4), 0.0, 1.0));
    color = mix(color, _ColorTop, clamp((place.y - _Middle) / max(1.0 - _Middle, 1e-4), 0.0, 1.0));
    return Look() * TimesAlpha(color * _Color);
}
#endif
