// The source in front of a soft halo that reaches so many texels.
#pragma blend Replace
#pragma depth Ignore
uniform vec4 _GlowColor = vec4(1, 1, 1, 1);
uniform float _GlowDist = 8.0;
uniform float _GlowStrength = 2.0;

#ifdef FRAGMENT
vec4 Shade() {
    const int samples = 64;
    const float goldenAngle = 2.39996;
    vec2 reach = _GlowDist / vec2(textureSize(_MainTex, 0));
    float around = 0.0;
    for (int i = 0; i < samples; ++i) {
        float angle = float(i) * goldenAngle, share = (float(i) + 0.5) / float(samples);
        around += texture(_MainTex, uv + vec2(cos(angle), sin(angle)) * reach * share).a;
    }
    vec4 source = texture(_MainTex, uv);
    float halo = min(around / float(samples) * _GlowStrength, 1.0);
    return (source + TimesAlpha(_GlowColor) * halo * (1.0 - source.a)) * TimesAlpha(_Color);
}
#endif
