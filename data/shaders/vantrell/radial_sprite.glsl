// A share of a sprite, swept around its middle from the top; the rotation is in radians.
uniform float _Fill = 1.0;
uniform float _Clockwise = 1.0;
uniform float _Invert = 0.0;
uniform float _Rotation = 0.0;

#ifdef FRAGMENT
vec4 Shade() {
    const float fullTurn = 6.2831853;
    vec2 point = place - 0.5;
    float turns = (atan(point.x, point.y) + _Rotation) / fullTurn;
    turns = fract(_Clockwise > 0.5 ? turns : -turns);
    float pixelsAhead = (_Fill - turns) * fullTurn * length(point) / PixelSize(place);
    float shown = _Fill >= 1.0 ? 1.0 : clamp(pixelsAhead, 0.0, 1.0);
    return Look() * TimesAlpha(_Color) * (_Invert > 0.5 ? 1.0 - shown : shown);
}
#endif
