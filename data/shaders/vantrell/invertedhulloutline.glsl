// A line around a model: its back, blown up along the normals.
#pragma depth Write
#pragma cull Front
#pragma queue 2000
uniform vec4 _OutlineColor = vec4(0, 0, 0, 1);
uniform float _Thickness = 0.02;
uniform float _DepthOffset = 0.0;
uniform float _Alpha = 1.0;

#ifdef VERTEX
void PlaceHull() {
    vec3 normal = mat3(toWorld) * vertexForm.xyz;
#ifdef VANTRELL_NORMALIZE_NORMALS
    normal = normalize(normal);
#endif
    Place(WorldPoint() + normal * _Thickness);
    gl_Position.z += _DepthOffset * length(vec3(toClipSpace[0].z, toClipSpace[1].z, toClipSpace[2].z));
}
#undef MAIN
#define MAIN PlaceHull()
#endif

#ifdef FRAGMENT
vec4 Shade() { return TimesAlpha(_OutlineColor) * _Alpha; }
#endif
