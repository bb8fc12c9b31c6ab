#include "avatars/render/model_image.h"

#include <algorithm>

#include "platform/art/mesh_builder.h"
#include "platform/canvas/mirroring.h"
#include "platform/models/skinned_mesh_renderer.h"
#include "platform/objects/object_fields.h"
#include "platform/particles/particle_system.h"

namespace Vantrell::Game {

namespace {
constexpr float imageTexelsPerPixel = 2;  // which smooths the edges
constexpr float closerLook = 1.6f;        // what stands still gets its fine mesh at a smaller size than a racer
constexpr float largestImageSide = 2048;  // texels
constexpr float inkMargin = 0.04f, roomToMove = 0.06f;  // of the models' size

void MeasureParticles(ParticleSystem& system, const Matrix& fromWorld, Bounds& bounds) {
    const Matrix toImage = system.IsInWorld ? fromWorld : fromWorld * system.GetTransform().GetMatrix();
    const float scale = toImage.ApplyToDirection({0, 1, 0}).Length();
    for (const Particle& one : system.GetParticles()) bounds.Include(toImage.Apply(one.Position), one.Size * scale);
}

}  // namespace

const ObjectType<ModelImage> ModelImage::Type{"ModelImage", Graphic::Type};

void ModelImage::OnEnable() {
    Graphic::OnEnable();
    StartDrawing();
}

void ModelImage::OnDisable() {
    Graphic::OnDisable();
    StopDrawing();
    Clear();
}

void ModelImage::Clear() {
    if (!_picture.GetFinished()) return;
    _picture.Release();
    _fitsAnew = true;
    MarkLookChanged();
}

void ModelImage::Build(MeshBuilder& builder) {
    const Rect uv = _isMirrored ? Rect{{1, 0}, {-1, 1}} : Rect{{}, {1, 1}};
    if (const Texture* texture = _picture.GetFinished())
        builder.AddQuad(_area, {texture->GetSurface(), uv}, {}, Color::White);
}

void ModelImage::DrawPicture() {
    const std::vector<Renderer*> renderers = TakeRenderersBelow(*GetObject());
    if (renderers.empty()) return Clear();
    Transform& place = GetTransform();
    const Vector3 scale = place.GetScale();
    if (!IsInSight(*GetObject()) || scale.X * scale.Y * scale.Z == 0) return;
    if (!IsItsTurn() && !_fitsAnew) return;
    // Animations of a canvas may leave Z unscaled, which would flatten the light.
    if (const float depthFactor = std::abs(scale.Y / scale.Z); std::abs(depthFactor - 1) > 0.01f) {
        place.SetLocalScale(place.GetLocalScale() * Vector3(1, 1, depthFactor));
    }

    // An image that pops in is drawn as it will be, so that it keeps its texture.
    const float pixelsPerUnit = (LocalToScreen(place, {0, 1}) - LocalToScreen(place)).Length();
    const float atRest = Canvas::FindRoot(GetObject())->GetScaleFactor();
    const float texelsPerUnit = imageTexelsPerPixel * atRest * std::max(1.0f, std::round(pixelsPerUnit / atRest));
    const Matrix fromWorld = place.GetMatrix().Inverse();
    if (!PrepareMeshes(renderers, fromWorld, 2 * texelsPerUnit * closerLook)) return;

    Bounds bounds;
    for (Renderer* renderer : renderers) {
        if (auto* skinned = dynamic_cast<SkinnedMeshRenderer*>(renderer)) skinned->Measure(fromWorld, bounds);
        if (auto* system = dynamic_cast<ParticleSystem*>(renderer)) MeasureParticles(*system, fromWorld, bounds);
    }
    if (bounds.IsEmpty()) return Clear();
    const Vector3 extent = bounds.Max - bounds.Min;
    Cover(Rect{bounds.Min.XY(), extent.XY()}.Grown(std::max(extent.X, extent.Y) * inkMargin), texelsPerUnit);
    SnapToPixels();

    const float depth = extent.Length();
    // In a mirrored canvas the models are mirrored, too, and must be seen so to show their outer sides. The picture is
    // then turned round.
    Change(_isMirrored, IsInMirroredCanvas(GetObject()));
    const Vector3 side(_isMirrored ? -1 : 1, 1, 1);
    const Viewpoint front{
        Vector3(_area.Center(), bounds.Min.Z - depth) * side, {}, _area.Size, {1, 1, 1}, 0, 3 * depth};
    _picture.Draw(renderers, front.ToClipSpace() * Matrix::FromPlace({}, {}, side) * fromWorld);
}

// Each pixel then lies between four texels, and gets their mean.
void ModelImage::SnapToPixels() {
    const Vector2 corner = LocalToScreen(GetTransform(), _area.Min);
    const Vector2 whole{std::round(corner.X), std::round(corner.Y)};
    if ((corner - whole).Length() < 0.02f) return;
    const auto snapped = ScreenToLocal(GetTransform(), whole);
    if (snapped && (*snapped - _area.Min).Length() * _texelsPerUnit < imageTexelsPerPixel) Change(_area.Min, *snapped);
}

// The area only grows while the same models move about, and shrinks when most of it is empty.
void ModelImage::Cover(Rect needed, float texelsPerUnit) {
    const bool isTooLarge = _area.Size.X * _area.Size.Y > 3 * needed.Size.X * needed.Size.Y;
    const bool startsAnew = std::exchange(_fitsAnew, false) || isTooLarge || texelsPerUnit != _texelsPerUnit;
    if (!startsAnew && _area.Contains(needed.Min) && _area.Contains(needed.Max())) return;

    const Rect wanted = needed.Grown(needed.Size.Y * (startsAnew ? roomToMove / 3 : roomToMove));
    const Vector2 low = startsAnew ? wanted.Min : Vector2::Min(wanted.Min, _area.Min);
    const Vector2 size = (startsAnew ? wanted.Max() : Vector2::Max(wanted.Max(), _area.Max())) - low;
    const float density = std::min(texelsPerUnit, largestImageSide / std::max(size.X, size.Y));
    _picture.Resize(static_cast<int>(size.X * density) + 2, static_cast<int>(size.Y * density) + 2);
    _area = {low, _picture.GetSize() * (1 / density)};
    _texelsPerUnit = texelsPerUnit;
    MarkLookChanged();
}

}  // namespace Vantrell::Game
