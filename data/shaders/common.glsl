// What every shader begins with. A shader's own file adds its properties and
//   vec4 Shade()      the pixel's colour, multiplied by its alpha; between #ifdef FRAGMENT and #endif
// and, if it moves vertices, defines MAIN as Place(point) with a point of its own, between #ifdef VERTEX and #endif.
precision highp float;

uniform sampler2D _MainTex;
uniform vec4 _Color = vec4(1, 1, 1, 1);

#ifdef VERTEX
#define PASSED out
#else
#define PASSED in
#endif

// The parts of Vertex in gpu/mesh.h.
PASSED vec2 uv;
PASSED vec2 place;
PASSED vec4 tint;
PASSED vec4 borderTint;
PASSED vec4 form;
PASSED vec2 clipPoint;
flat PASSED vec4 edge;  // half size, border width, softness
flat PASSED vec4 hole;  // W is 1 when there is one
flat PASSED float brush;

#ifdef VERTEX
layout(location = 0) in vec3 vertexPosition;
layout(location = 1) in vec4 vertexUvAndPlace;
layout(location = 2) in vec4 vertexTint;
layout(location = 3) in vec4 vertexBorderTint;
layout(location = 4) in vec4 vertexForm;
layout(location = 5) in vec4 vertexEdge;
layout(location = 6) in vec3 vertexHole;
layout(location = 7) in vec2 vertexBrushAndHasHole;
uniform mat4 toWorld;
uniform mat4 toClipSpace;
uniform mat4 clipFromWorld;

vec3 WorldPoint() { return (toWorld * vec4(vertexPosition, 1)).xyz; }

void Place(vec3 worldPoint) {
    uv = vertexUvAndPlace.xy;
    place = vertexUvAndPlace.zw;
    tint = vertexTint;
    borderTint = vertexBorderTint;
    form = vertexForm;
    edge = vertexEdge;
    hole = vec4(vertexHole, vertexBrushAndHasHole.y);
    brush = vertexBrushAndHasHole.x;
    clipPoint = (clipFromWorld * vec4(worldPoint, 1)).xy;
    gl_Position = toClipSpace * vec4(worldPoint, 1);
}
#define MAIN Place(WorldPoint())
#endif

#ifdef FRAGMENT
uniform highp sampler2D distances;
uniform vec4 clipBox;  // half size, radius, softness
out vec4 pixel;

#ifdef ONLY_BRUSH
#define brush ONLY_BRUSH
#endif

const float PlainBrush = 0.0, PictureBrush = 1.0, BoxBrush = 2.0, EllipseBrush = 3.0, FieldBrush = 4.0;

vec4 TimesAlpha(vec4 color) { return vec4(color.rgb * color.a, color.a); }

float PixelSize(vec2 point) { return max(0.7071 * length(vec4(dFdx(point), dFdy(point))), 1e-6); }

float ToBox(vec2 point, vec2 halfSize, float radius) {
    vec2 past = abs(point) - halfSize + radius;
    return length(max(past, 0.0)) + min(max(past.x, past.y), 0.0) - radius;
}

float ToEllipse(vec2 point, vec2 radii) {
    float scaled = length(point / radii), slope = length(point / (radii * radii));
    return slope > 0.0 ? scaled * (scaled - 1.0) / slope : -min(radii.x, radii.y);
}

float ToFigure(vec2 point) {
    if (brush == FieldBrush) return textureLod(distances, point, 0.0).r - form.x;
    if (brush == EllipseBrush) return ToEllipse(point, edge.xy);
    vec2 radii = point.y > 0.0 ? form.xy : form.wz;
    return ToBox(point, edge.xy, point.x > 0.0 ? radii.y : radii.x);
}

// The look as its vertices describe it: picture, box, ellipse or letter, with its tint and border.
vec4 Look() {
    // Both need the neighbouring pixels, which is allowed only before the brushes part ways.
    vec4 picture = texture(_MainTex, uv);
    float pixelSize = PixelSize(brush == FieldBrush ? uv * vec2(textureSize(distances, 0)) : uv);

    vec4 fill = TimesAlpha(tint);
    if (brush == PlainBrush) return fill;
    if (brush == PictureBrush) return fill * picture;

    float outside = ToFigure(uv);
    // A hole keeps a pixel away from the edge in front, so that the two leave no gap.
    if (hole.w > 0.0) fill *= clamp(1.5 + (ToFigure(uv + hole.xy) + hole.z) / pixelSize, 0.0, 1.0);
    if (edge.z > 0.0) fill = mix(fill, TimesAlpha(borderTint), clamp(0.5 + (outside + edge.z) / pixelSize, 0.0, 1.0));
    if (edge.w > pixelSize) return fill * smoothstep(0.0, 1.0, 0.5 - outside / edge.w);
    return fill * clamp(0.5 - outside / pixelSize, 0.0, 1.0);
}

float Unclipped() {
#ifdef CLIPPED
    float pixelSize = PixelSize(clipPoint);
    float inside = 0.5 * pixelSize - ToBox(clipPoint, clipBox.xy, clipBox.z);
    return clamp(inside / max(clipBox.w, pixelSize), 0.0, 1.0);
#else
    return 1.0;
#endif
}
#define MAIN pixel = Shade() * Unclipped()
#endif
