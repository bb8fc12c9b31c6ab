// The source, smeared over so many texels.
#pragma blend Replace
#pragma depth Ignore
uniform float _BlurDist = 4.0;

#ifdef FRAGMENT
vec4 Shade() {
    const int samples = 16;
    const float goldenAngle = 2.39996;
    vec2 reach = _BlurDist / vec2(textureSize(_MainTex, 0));
    vec4 sum = vec4(0);
    for (int i = 0; i < samples; ++i) {
        float angle = float(i) * goldenAngle, share = (float(i) + 0.5) / float(samples);
        sum += textureLod(_MainTex, clamp(uv + vec2(cos(angle), sin(angle)) * reach * share, 0.0, 1.0), 0.0);
    }
    return sum / float(samples);
}
#endif
