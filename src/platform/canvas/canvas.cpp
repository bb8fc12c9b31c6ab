/*
 * Fits the outermost canvas to the screen or a camera's view, and converts between pixels and the
 * coordinates of objects on it. The setters for mode, camera and scaling store their value and
 * call FitToScreen, which takes the scale factor, writes the object's transform and remembers the
 * result in _fitted. Mode, camera and scaling are read from the root canvas, sorting from
 * GetSorter. While enabled, a canvas owns a layer and is listed in Canvases, which the searches at
 * the end ask.
 */
#include "platform/canvas/canvas.h"

#include "platform/canvas/canvas_layer.h"
#include "platform/canvas/canvases.h"
#include "platform/canvas/mirroring.h"
#include "platform/frame/world.h"
#include "platform/objects/object_fields.h"

namespace Vantrell {

namespace {

// Null stands both for no canvas and for one without a camera; the callers then take world
// coordinates as pixels.
const Camera* FindCamera(const Transform& transform) {
    const Canvas* root = Canvas::FindRoot(transform.GetObject());
    return root ? root->GetCamera() : nullptr;
}

}  // namespace

const ObjectType<Canvas> Canvas::Type{
    "Canvas",
    Field<&Canvas::_mode>(),
    Field<&Canvas::_camera>(),
    Field<&Canvas::_planeDistance>(),
    Field<&Canvas::_scaling>(),
    Field<&Canvas::_referenceSize>(),
    Field<&Canvas::_sortingLayer>(),
    Field<&Canvas::_sortingOrder>(),
    Field<&Canvas::_overridesSorting>(),
    Operation<&Canvas::SetSortingOrder>(),
};

// Defined here because unique_ptr needs the whole CanvasLayer to delete it, and the header only
// declares that class.
Canvas::Canvas() = default;
Canvas::~Canvas() = default;

void Canvas::OnEnable() {
    _layer = std::make_unique<CanvasLayer>(*this);
    Current<World>().Get<Canvases>().Add(*this);
    FitToScreen();
}

void Canvas::OnDisable() {
    Current<World>().Get<Canvases>().Remove(*this);
    _layer.reset();
}

Canvas* Canvas::FindRoot(const SceneObject* object) {
    Canvas* root = nullptr;
    for (; object; object = object->GetParent()) {
        if (Canvas* canvas = object->GetComponent<Canvas>()) root = canvas;
    }
    return root;
}

// Climbs until a canvas overrides the sorting or has none around it. A plain canvas inside an
// overriding one with order 5 thus also tells 5.
const Canvas& Canvas::GetSorter() const {
    const SceneObject* parent = GetObject()->GetParent();
    const Canvas* outer =
        parent && !_overridesSorting ? parent->GetComponentInParent<Canvas>(Inactive::Include) : nullptr;
    return outer ? outer->GetSorter() : *this;
}

void Canvas::SetOverridesSorting(bool overrides) {
    _overridesSorting = overrides;
    Canvases::NoteChange();
}

Camera* Canvas::GetCamera() const {
    const Canvas& root = GetRoot();
    if (root._mode == CanvasMode::Overlay) return nullptr;
    // With no camera set, Camera mode yields null and works in pixels, while World falls back to
    // the main camera.
    return root._camera || root._mode == CanvasMode::Camera ? root._camera.Get() : Camera::GetMain();
}

float Canvas::GetScaleFactor() const {
    const Canvas& root = GetRoot();
    if (root._mode == CanvasMode::World || root._scaling == CanvasScaling::Pixels) return 1;
    const Camera* camera = GetCamera();
    const Vector2 pixels = camera ? camera->GetPixelSize() : Current<World>().Screen.GetSize();
    // Both sides are at least 1, so FitToScreen never divides by a factor of 0. 2400 x 1080 pixels
    // over 1920 x 1080 give 1.25 and 1: Whole takes 1, Width 1.25.
    const Vector2 factors = Vector2::Max(pixels, {1, 1}) / Vector2::Max(root._referenceSize, {1, 1});
    if (root._scaling == CanvasScaling::Whole) return std::min(factors.X, factors.Y);
    return root._scaling == CanvasScaling::Width ? factors.X : factors.Y;
}

void Canvas::SetMode(CanvasMode mode) {
    _mode = mode;
    FitToScreen();
}

void Canvas::SetCamera(Camera* camera) {
    _camera = camera;
    FitToScreen();
}

void Canvas::SetScaling(CanvasScaling scaling, Vector2 referenceSize) {
    _scaling = scaling;
    _referenceSize = referenceSize;
    FitToScreen();
}

void Canvas::FitToScreen() {
    if (_mode == CanvasMode::World || !IsRoot()) return;
    const Camera* camera = GetCamera();
    const Vector2 pixels = camera ? camera->GetPixelSize() : Current<World>().Screen.GetSize();
    const float factor = GetScaleFactor();
    // World units for each canvas unit: the height seen at the plane's distance, over pixels.Y, is
    // the size of one pixel there.
    const float unit = camera ? factor * camera->GetHeightAt(_planeDistance) / pixels.Y : factor;
    const Vector3 scale{IsMirrored(*this) ? -unit : unit, unit, unit};
    Matrix place = Matrix::FromPlace(pixels * 0.5f, {}, scale);
    Quaternion rotation;
    if (camera) {
        rotation = camera->GetTransform().GetRotation();
        place = Matrix::FromPlace(camera->ViewportToWorld({0.5f, 0.5f, _planeDistance}), rotation, scale);
    }

    // Setting what is there already would have everything on the canvas drawn anew.
    Transform& transform = GetTransform();
    const Vector2 size = pixels * (1 / factor);
    if (transform.GetVersion() == _fitted.version && place.Cells == _fitted.place.Cells && size == transform.GetSize())
        return;
    const SceneObject* parent = GetObject()->GetParent();
    const Vector3 outer = parent ? parent->GetTransform().GetScale() : Vector3(1, 1, 1);
    transform.SetLayout({.AnchoredPosition = transform.GetLayout().AnchoredPosition, .SizeDelta = size});
    // The parent's scale is divided out, as it is multiplied in again on the way to the world.
    transform.SetLocalScale({scale.X / outer.X, scale.Y / outer.Y, scale.Z / outer.Z});
    transform.SetRotation(rotation);
    transform.SetPosition(place.Apply({}));
    // The version is read after the writes above, or the next call would take them for someone
    // else's change and fit again.
    _fitted = {transform.GetVersion(), place};
}

std::optional<Vector2> ScreenToLocal(const Transform& transform, Vector2 screenPoint) {
    return IntersectPlane(transform, GetTouchRay(FindCamera(transform), screenPoint));
}

Vector2 LocalToScreen(const Transform& transform, Vector2 localPoint) {
    const Vector3 point = transform.ToWorld(localPoint);
    const Camera* camera = FindCamera(transform);
    return (camera ? camera->WorldToScreen(point) : point).XY();
}

Rect GetScreenRect(const Transform& transform) { return GetScreenRect(transform, transform.GetRect()); }

// All four corners are needed, since the object may be turned: a 2 x 2 square at 45 degrees covers
// about 2.83 x 2.83.
Rect GetScreenRect(const Transform& transform, Rect rect) {
    Vector2 low = LocalToScreen(transform, rect.Min), high = low;
    for (const Vector2 corner : {Vector2(1, 0), Vector2(1, 1), Vector2(0, 1)}) {
        const Vector2 pixel = LocalToScreen(transform, rect.Min + rect.Size * corner);
        low = Vector2::Min(low, pixel);
        high = Vector2::Max(high, pixel);
    }
    return {low, high - low};
}

std::vector<Graphic*> FindGraphicsAt(Vector2 screenPoint) {
    return Current<World>().Get<Canvases>().FindAt(screenPoint);
}

std::vector<Graphic*> GetGraphicsInOrder() {
    std::vector<Graphic*> graphics;
    for (const auto& [layer, camera] : Current<World>().Get<Canvases>().GetLayersInOrder()) layer->AddTo(graphics);
    return graphics;
}

}  // namespace Vantrell
