/*
 * Turns a camera's place and lens settings into a view to paint with, and converts points between
 * world, viewport and screen by the same measures. An enabled camera stands in the list of the
 * current world's Drawing, whose frame calls Draw. GetHeightAt and GetAspect feed both the matrix
 * and the conversions, so the two must change together or points will miss the picture.
 */
#include "platform/drawing/camera.h"

#include "platform/drawing/drawing.h"
#include "platform/drawing/render_target.h"
#include "platform/frame/world.h"
#include "platform/objects/object_fields.h"

namespace Vantrell {

namespace {
Drawing& GetDrawing() { return Current<World>().Get<Drawing>(); }
}  // namespace

const ObjectType<Camera> Camera::Type{
    "Camera",
    Field("_isOrthographic", &Camera::IsOrthographic),
    Field("_orthographicSize", &Camera::OrthographicSize),
    Field("_fieldOfView", &Camera::FieldOfView),
    Field("_near", &Camera::Near),
    Field("_far", &Camera::Far),
    Field("_depth", &Camera::Depth),
    Field("_clears", &Camera::Clears),
    Field("_background", &Camera::Background),
    Field("_layerMask", &Camera::LayerMask),
};

// The list keeps the order of enabling, so among several with the tag the one enabled first wins.
Camera* Camera::GetMain() {
    for (Camera* camera : GetDrawing().GetCameras()) {
        if (camera->GetObject()->Tag == "MainCamera") return camera;
    }
    return nullptr;
}

void Camera::OnEnable() { GetDrawing().Add(*this); }
void Camera::OnDisable() { GetDrawing().Remove(*this); }

Vector2 Camera::GetPixelSize() const {
    if (Target) return {float(Target->GetWidth()), float(Target->GetHeight())};
    // An empty screen counts as one pixel, since GetAspect and the conversions divide by this
    // size.
    return Vector2::Max(Current<World>().Screen.GetSize(), {1, 1});
}

float Camera::GetAspect() const { return GetPixelSize().X / GetPixelSize().Y; }

Vector3 Camera::GetForward() const { return GetTransform().GetRotation() * Vector3(0, 0, 1); }

float Camera::GetHeightAt(float distance) const {
    // In perspective the height grows with the distance: 60 degrees see 2 * tan(30°), about 1.15
    // units, at distance 1 and 11.5 at 10.
    return 2 * (IsOrthographic ? OrthographicSize : distance * std::tan(FieldOfView * DegreesToRadians / 2));
}

Vector3 Camera::WorldToViewport(Vector3 point) const {
    const Vector3 seen = GetTransform().GetRotation().Inverse() * (point - GetTransform().GetPosition());
    const float height = GetHeightAt(seen.Z);
    // In perspective the height is zero level with the camera, so the middle is given instead of
    // dividing by it. Behind the camera it is negative and mirrors X and Y; callers must look at
    // the sign of Z.
    if (height == 0) return {0.5f, 0.5f, seen.Z};
    return {0.5f + seen.X / (height * GetAspect()), 0.5f + seen.Y / height, seen.Z};
}

Vector3 Camera::ViewportToWorld(Vector3 point) const {
    const float height = GetHeightAt(point.Z);
    const Vector3 seen{(point.X - 0.5f) * height * GetAspect(), (point.Y - 0.5f) * height, point.Z};
    return GetTransform().GetPosition() + GetTransform().GetRotation() * seen;
}

Vector3 Camera::WorldToScreen(Vector3 point) const { return WorldToViewport(point) * Vector3(GetPixelSize(), 1); }

Vector3 Camera::ScreenToWorld(Vector3 point) const { return ViewportToWorld({point.XY() / GetPixelSize(), point.Z}); }

Ray Camera::ViewportToRay(Vector2 point) const {
    const Vector3 origin = ViewportToWorld({point, Near});
    // In perspective the rays fan out, so the way leads from the point on the near plane to the
    // same point on the far one.
    const Vector3 way = IsOrthographic ? GetForward() : ViewportToWorld({point, Far}) - origin;
    return {origin, way * (1 / way.Length())};
}

Ray Camera::ScreenToRay(Vector2 point) const { return ViewportToRay(point / GetPixelSize()); }

void Camera::Draw() {
    BeforeDraw.Raise();
    // Sought after BeforeDraw, so that changes made by its handlers still count.
    Draw(GetDrawing().FindSeenBy(this));
    AfterDraw.Raise();
}

void Camera::Draw(std::span<Drawable* const> drawables, const Material* replacement) const {
    GetDrawing().Paint(*this, drawables, replacement);
}

View Camera::GetView() const {
    Matrix lens;
    lens.Cells[5] = 2 / GetHeightAt(1);
    lens.Cells[0] = lens.Cells[5] / GetAspect();
    // These two cells bring Near to -1 and Far to 1. With 1 and 3 they are 1 and -2 when
    // orthographic; in perspective they are 2 and -3, and (2 * 3 - 3) / 3 = 1 after the division
    // by Z.
    lens.Cells[10] = (IsOrthographic ? 2 : Far + Near) / (Far - Near);
    lens.Cells[14] = -(IsOrthographic ? Far + Near : 2 * Far * Near) / (Far - Near);
    // Makes the divisor W the distance in perspective, and 1 otherwise.
    lens.Cells[11] = IsOrthographic ? 0 : 1;
    lens.Cells[15] = IsOrthographic ? 1 : 0;
    const Matrix place = Matrix::FromPlace(GetTransform().GetPosition(), GetTransform().GetRotation(), {1, 1, 1});
    const Vector2 size = GetPixelSize();
    return {Target ? Target->GetSurface().get() : nullptr, int(size.X), int(size.Y), lens * place.Inverse()};
}

}  // namespace Vantrell
