/*
 * Keeps one canvas's graphics, groups and clips in flat lists that refer to each other by index,
 * and turns them into a batch of triangles or a list of touched graphics. Outer groups and clips
 * must be added before inner ones, because each list is worked through in a single pass that
 * relies on the outer result being ready. Paint refreshes the lists, then mends the batch where a
 * graphic changed or rebuilds it whole. FindHits runs a ray through the same lists.
 */
#include "platform/canvas/canvas_layer.h"

#include <algorithm>

#include "platform/canvas/canvas.h"
#include "platform/canvas/canvas_group.h"
#include "platform/canvas/canvases.h"
#include "platform/canvas/clip.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/mirroring.h"
#include "platform/frame/world.h"

namespace Vantrell {

// Without a camera the world is the screen in pixels, so the ray starts at the pixel itself and
// runs along z.
Ray GetTouchRay(const Camera* camera, Vector2 screenPoint) {
    return camera ? camera->ScreenToRay(screenPoint) : Ray{screenPoint, {0, 0, 1}};
}

// Solves offset + t * direction = x * right + y * up. Each cross product is perpendicular to the
// ray and one axis, so the dot product leaves only the other axis. With right (2, 0, 0), up (0, 2,
// 0), a ray along z and offset (6, 4, 0), volume is 4 and the point is (12 / 4, 8 / 4) = (3, 2).
std::optional<Vector2> IntersectPlane(const Transform& transform, const Ray& ray) {
    const Matrix& matrix = transform.GetMatrix();
    const Vector3 right = matrix.ApplyToDirection({1, 0, 0}), up = matrix.ApplyToDirection({0, 1, 0});
    const Vector3 acrossUp = Vector3::Cross(up, ray.Direction), acrossRight = Vector3::Cross(ray.Direction, right);
    const float volume = Vector3::Dot(right, acrossUp);
    if (volume == 0) return {};
    const Vector3 offset = ray.Origin - matrix.Apply({});
    return Vector2(Vector3::Dot(offset, acrossUp) / volume, Vector3::Dot(offset, acrossRight) / volume);
}

// What is in the layer

void CanvasLayer::Clear() {
    _groups.clear();
    _clips.clear();
    _entries.clear();
    // New entries have no slots in the batch yet, so the next Paint must not try to mend it.
    _pixelsPerUnit = 0;
}

// The recursion reaches the top before it adds anything, which puts outer groups ahead of inner
// ones. The object's own group is not added; the result is the innermost group above it.
int CanvasLayer::AddGroupsAround(const SceneObject& object) {
    const SceneObject* parent = object.GetParent();
    if (!parent) return -1;
    const int outer = AddGroupsAround(*parent);
    const auto* group = parent->GetComponent<CanvasGroup>();
    return group && group->IsWorking() ? Add(*group, outer) : outer;
}

int CanvasLayer::Add(const CanvasGroup& group, int outer) {
    _groups.push_back({&group, outer});
    return static_cast<int>(_groups.size()) - 1;
}

int CanvasLayer::Add(const Clip& clip, int outer) {
    _clips.push_back({&clip, outer});
    return static_cast<int>(_clips.size()) - 1;
}

void CanvasLayer::Add(Graphic& graphic, int group, int clip) {
    _entries.push_back({&graphic, &graphic.GetTransform(), group, clip});
}

void CanvasLayer::AddTo(std::vector<Graphic*>& graphics) const {
    for (const Entry& entry : _entries) graphics.push_back(entry.graphic);
}

void CanvasLayer::UpdateGroups() {
    for (GroupEntry& entry : _groups) {
        entry.alpha = entry.group->GetAlpha();
        entry.takesTouches = entry.group->TakesTouches();
        // A group that stands alone keeps its own values; otherwise 0.5 inside 0.5 becomes 0.25,
        // and one refusal of touches on the way up is enough.
        if (entry.outer < 0 || entry.group->IgnoresParentGroups()) continue;
        entry.alpha *= _groups[entry.outer].alpha;
        entry.takesTouches &= _groups[entry.outer].takesTouches;
    }
}

// Touches

void CanvasLayer::FindHits(const Ray& ray, std::vector<Graphic*>& found) {
    // Touches can be asked for between two paintings, when the group values may be out of date.
    UpdateGroups();
    std::vector<bool> isWithin;
    for (const auto& [clip, outer] : _clips) {
        const auto point = IntersectPlane(clip->GetTransform(), ray);
        // A point counts as within a clip only if it is also within the clips around it, whose
        // answers are already in the list.
        isWithin.push_back(point && clip->Contains(*point) && (outer < 0 || isWithin[outer]));
    }
    for (const Entry& entry : _entries) {
        if (!entry.graphic->TakesTouches() || (entry.group >= 0 && !_groups[entry.group].takesTouches)) continue;
        if (entry.clip >= 0 && !isWithin[entry.clip]) continue;
        const auto point = IntersectPlane(*entry.transform, ray);
        if (point && entry.graphic->IsHitAt(*point)) found.push_back(entry.graphic);
    }
}

// Pictures

bool CanvasLayer::IsSeenBy(const Camera* camera) const {
    // An overlay's camera is null, so it matches only when the caller passes null too.
    if (_canvas.GetMode() != CanvasMode::World) return camera == _canvas.GetCamera();
    return camera && camera->SeesLayer(_canvas.GetObject()->Layer);
}

DrawOrder CanvasLayer::GetDrawOrder() const {
    return {_canvas.GetSortingLayer(), _canvas.GetSortingOrder(), RenderQueue::Transparent};
}

Vector3 CanvasLayer::GetWorldPosition() const { return _canvas.GetTransform().GetPosition(); }

// The lists are brought up to date first, since everything after reads them, and the group alphas
// must be ready before Mend compares states.
void CanvasLayer::Paint(Painter& painter) {
    Current<World>().Get<Canvases>().UpdateLayers();
    UpdateGroups();
    UpdateClips();
    _isMirrored = IsMirrored(_canvas.GetRoot());
    const float pixelsPerUnit = painter.GetPixelsPerUnit(_canvas.GetTransform().GetMatrix());
    // The exchange stores the new scale in either case. A changed scale skips Mend, as the meshes
    // were made for the old one.
    if (std::exchange(_pixelsPerUnit, pixelsPerUnit) != pixelsPerUnit || !Mend(painter)) Rebuild(painter);
    painter.Draw(_batch);
}

void CanvasLayer::UpdateClips() {
    _batch.Clips.clear();
    for (const auto& [clip, outer] : _clips) {
        const Rect area = clip->GetArea();
        // Moves the origin to the rectangle's middle, to go with the half size: an area from (10,
        // 0) sized 40 x 20 has its middle at (30, 10) and half size (20, 10).
        const Matrix toWorld = clip->GetTransform().GetMatrix() * Matrix::FromPlace(area.Center(), {}, {1, 1, 1});
        _batch.Clips.push_back({toWorld.Inverse(), area.Size * 0.5f, clip->GetRadius(), clip->Softness, outer});
    }
}

CanvasLayer::Painted CanvasLayer::GetState(const Entry& entry) const {
    const float alpha = entry.group < 0 ? 1 : _groups[entry.group].alpha;
    // Hidden graphics all share the empty state, so changes to their look or place cause no work
    // until they show again.
    return alpha > 0 ? Painted{entry.graphic->GetLookVersion(), entry.transform->GetVersion(), alpha} : Painted();
}

// What was mirrored with its canvas and must not be is mirrored once more.
Matrix CanvasLayer::GetPlace(const Entry& entry) const {
    const Matrix& matrix = entry.transform->GetMatrix();
    const std::optional<float> line = _isMirrored ? FindMirrorLine(*entry.graphic) : std::nullopt;
    // Flips around the line in the graphic's own coordinates, x to 2 * line - x: with the line at
    // 30, 10 goes to 50.
    return line ? matrix * Matrix::FromPlace({2 * *line, 0, 0}, {}, {-1, 1, 1}) : matrix;
}

DrawState CanvasLayer::GetDrawState(const Entry& entry) {
    return {entry.graphic->GetMeshMaterial(), nullptr, entry.clip};
}

bool CanvasLayer::Mend(const Painter& painter) {
    for (Entry& entry : _entries) {
        const Painted state = GetState(entry);
        if (state == entry.painted) continue;
        // A graphic that has just vanished must leave the batch, which takes a rebuild. Entries
        // already replaced by then do no harm, as Rebuild makes them all again.
        if (state.alpha == 0) return false;
        const Matrix matrix = GetPlace(entry);
        const Mesh& mesh = entry.graphic->GetMesh(painter.GetPixelsPerUnit(matrix));
        if (!_batch.Replace(entry.slot, mesh, matrix, state.alpha, GetDrawState(entry))) return false;
        entry.painted = state;
    }
    return true;
}

void CanvasLayer::Rebuild(const Painter& painter) {
    _batch.Clear();
    for (Entry& entry : _entries) {
        entry.painted = GetState(entry);
        entry.slot = {};
        // It gets no slot, but its empty state is recorded, so Mend passes over it while it stays
        // hidden.
        if (entry.painted.alpha == 0) continue;
        const Matrix matrix = GetPlace(entry);
        const Mesh& mesh = entry.graphic->GetMesh(painter.GetPixelsPerUnit(matrix));
        entry.slot = _batch.Add(mesh, matrix, entry.painted.alpha, GetDrawState(entry));
    }
}

}  // namespace Vantrell
