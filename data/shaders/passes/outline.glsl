// The source with a line around all that isn't empty, so many texels wide.
#pragma blend Replace
#pragma depth Ignore
uniform vec4 _OutlineColor = vec4(0, 0, 0, 1);
uniform float _OutlineDist = 2.0;

#ifdef FRAGMENT
vec4 Shade() {
    vec2 reach = _OutlineDist / vec2(textureSize(_MainTex, 0));
    vec4 source = texture(_MainTex, uv);
    float around = source.a;
    for (int i = 0; i < 32; ++i) {
        float angle = float(i) * 0.19635, share = i % 4 == 3 ? 0.5 : 1.0;
        around = max(around, texture(_MainTex, uv + vec2(cos(angle), sin(angle)) * reach * share).a);
    }
    return (source + TimesAlpha(_OutlineColor) * around * (1.0 - source.a)) * TimesAlpha(_Color);
}
#endif
