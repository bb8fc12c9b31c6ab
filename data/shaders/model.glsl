// What the shaders of skinned models share: flat colours from a palette, in two tones of light. Of a vertex,
//   Uv is its place on the palette, beyond 1 on that of the layer     Place.x is its slot of a texture array
//   Form is its normal, and what its line of ink lacks of full width  Place.y is how far behind it that line lies
//   Hole is the normal by which it is lit
// Who includes this may first define TEXTURE_ARRAY, TWO_TEXTURES or UNLIT.
uniform vec4 _ReplacementColor = vec4(1, 1, 1, 1);  // for what is pure magenta
uniform float _Alpha = 1.0;

PASSED vec4 paint;
PASSED float light;

#ifdef VERTEX
vec4 PaletteColor(vec2 at) {
#if defined(TEXTURE_ARRAY)
    float slots = float(textureSize(_MainTex, 0).y) / 2.0;
    return textureLod(_MainTex, vec2(at.x / 2.0, (vertexUvAndPlace.z + at.y) / slots), 0.0);
#elif defined(TWO_TEXTURES)
    return at.x > 1.0 ? textureLod(_ArmorTex, at, 0.0) : textureLod(_MainTex, at, 0.0);
#else
    return textureLod(_MainTex, at, 0.0);
#endif
}

void PlaceModel() {
    paint = PaletteColor(vertexUvAndPlace.xy);
    if (distance(paint, vec4(1, 0, 1, 1)) < 0.01) paint = _ReplacementColor;
    // A dark tint leads into dusk, since nothing in this game is black.
    float darkness = 1.0 - max(_Color.r, max(_Color.g, _Color.b));
    paint.rgb = paint.rgb * _Color.rgb + vec3(0.58, 0.37, 0.58) * darkness * paint.a;
    paint *= _Color.a * _Alpha;
    // The sun stands above the viewer's right shoulder, however the model is seen.
    mat3 view = transpose(mat3(toClipSpace));
    vec3 toSun = 0.36 * normalize(view[0]) + 0.58 * normalize(view[1]) - 0.73 * normalize(view[2]);
    light = dot(vertexHole, toSun) / max(length(vertexHole), 1e-6);
    gl_Position = toClipSpace * vec4(vertexPosition, 1);
}
#undef MAIN
#define MAIN PlaceModel()
#endif

#ifdef FRAGMENT
#undef MAIN
#ifdef UNLIT
#define MAIN pixel = paint
#else
#define MAIN pixel = paint * (light < 0.12 ? vec4(0.91, 0.81, 0.83, 1) : vec4(1))
#endif
#endif
