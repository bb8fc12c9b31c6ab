// A line around a model: its back, blown up along the normals. model.glsl tells what else its vertices may say.
#pragma depth Write
#pragma cull Front
uniform vec4 _OutlineColor = vec4(0, 0, 0, 1);
uniform float _Thickness = 0.02;
uniform float _DepthOffset = 0.0;
uniform float _Alpha = 1.0;

#ifdef VERTEX
void PlaceHull() {
    vec3 normal = mat3(toWorld) * vertexForm.xyz;
    float push = _DepthOffset + vertexUvAndPlace.w * length(normal);
#ifdef VANTRELL_NORMALIZE_NORMALS
    normal = normalize(normal);
#endif
    gl_Position = toClipSpace * vec4(WorldPoint() + normal * _Thickness * (1.0 - vertexForm.w), 1);
    gl_Position.z += push * length(vec3(toClipSpace[0].z, toClipSpace[1].z, toClipSpace[2].z));
    if (vertexForm.w >= 1.0) gl_Position = vec4(2, 2, 2, 1);
}
#undef MAIN
#define MAIN PlaceHull()
#endif

#ifdef FRAGMENT
#undef MAIN
#define MAIN pixel = TimesAlpha(_OutlineColor) * _Alpha
#endif
