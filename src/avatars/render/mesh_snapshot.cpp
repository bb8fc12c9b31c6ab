/*
 * Holds the groundwork for showing models as a flat picture in the world: it hides their renderers
 * from the cameras, works out the viewpoint and manages the quad that shows the result. Nothing is
 * drawn here; a derived class does that. It calls ResizePicture before it draws, which also gives
 * the quad its texture, and PlaceQuad to line the quad up with this object.
 */
#include "avatars/render/mesh_snapshot.h"

#include "avatars/builder/animal_mesh.h"
#include "platform/art/mesh_builder.h"
#include "platform/drawing/camera.h"
#include "platform/objects/object_fields.h"
#include "platform/particles/particle_system.h"

namespace Vantrell::Game {

const ObjectType<MeshSnapshot> MeshSnapshot::Type{
    "MeshSnapshot",
    Field<&MeshSnapshot::SnapshotWorldSize>(),
    Field<&MeshSnapshot::LineThickness>(),
    Field<&MeshSnapshot::Offset>(),
    Field<&MeshSnapshot::ProjectionZoom>(),
    Field<&MeshSnapshot::ProjectionRotation>(),
    Field<&MeshSnapshot::ProjectionZoomOverride>(),
    Field<&MeshSnapshot::ToOutline>(),
    Field<&MeshSnapshot::Outline>(),
    Field<&MeshSnapshot::ToOutlineSkinMeshRendererRoot>(),
};

void MeshSnapshot::OnStart() {
    // A copy, so that a line thickness set on it doesn't change the shared material.
    if (Outline) _picture.Outline = Outline->Copy();
    // Renderers that were listed by hand take precedence over the root.
    if (ToOutlineSkinMeshRendererRoot && ToOutline.empty()) SetRoot(*ToOutlineSkinMeshRendererRoot);
    TakeRenderers();
}

void MeshSnapshot::SetRoot(SceneObject& root) {
    ToOutlineSkinMeshRendererRoot = &root;
    ToOutline.clear();
    for (Renderer* renderer : root.GetComponentsInChildren<Renderer>(Inactive::Include)) {
        const bool staysInWorld =
            renderer->GetComponent<ExcludeFromOutline>() || renderer->GetComponent<ParticleSystem>();
        // The quad may lie below the root as well, and without this check the picture would
        // contain itself.
        if (renderer != _quad && !staysInWorld) ToOutline.emplace_back(renderer);
    }
    TakeRenderers();
}

std::vector<Renderer*> MeshSnapshot::TakeRenderers() const {
    std::vector<Renderer*> working;
    for (Renderer* renderer : ToOutline) {
        if (!renderer) continue;
        // Renderers that don't work now are hidden too, so that they don't show up in the world
        // when they are switched on later.
        renderer->IsHiddenFromCameras = true;
        if (renderer->IsWorking()) working.push_back(renderer);
    }
    return working;
}

Viewpoint MeshSnapshot::GetViewpoint() const {
    const Vector3 zoom = Vector3(1, 1, 1) * ProjectionZoom;
    return {GetTransform().GetPosition() + Offset,
            Quaternion::FromEuler(ProjectionRotation),
            {SnapshotWorldSize, SnapshotWorldSize},
            ProjectionZoomOverride.Length() < 1e-5f ? zoom : ProjectionZoomOverride,
            0.3f};
}

MeshRenderer& MeshSnapshot::GetRenderer() {
    if (_quad) return *_quad;
    // The quad reaches from 0 to 1, so its origin is a corner; PlaceQuad makes up for that.
    const Rect unit{{0, 0}, {1, 1}};
    const auto mesh = std::make_shared<Mesh>();
    MeshBuilder(*mesh, unit, 1).AddQuad(unit, {}, {}, Color::White);
    _quad = SceneObject::Create("GeneratedQuad", GetObject())->AddComponent<MeshRenderer>();
    _quad->GetObject()->Layer = GetObject()->Layer;
    _quad->SetMesh(mesh);
    _quad->SetMaterial(FindAsset<Material>("Materials/Snapshot"));
    _quad->IsHiddenFromCameras = true;  // while it has no picture
    return *_quad;
}

void MeshSnapshot::SetIntensity(Color intensity) {
    // This creates the quad if there is none, so a colour set early isn't lost.
    GetRenderer().Overrides.Colors["_Intensity"] = _intensity = intensity;
}

// Upright and of its own size, however the object is turned and scaled.
void MeshSnapshot::PlaceQuad() {
    Transform& quad = GetRenderer().GetTransform();
    quad.SetRotation({});
    quad.SetLocalScale({1, 1, 1});
    // With its own turn and scale reset, the matrix shows what the parents do. If they double the
    // width, right.X is 2, and a size of 4 needs a local scale of 2.
    const Vector3 right = quad.GetMatrix().ApplyToDirection({1, 0, 0}),
                  up = quad.GetMatrix().ApplyToDirection({0, 1, 0});
    // A parent scaled to 0 can't be undone, and dividing by it would give no usable scale.
    if (right.X == 0 || up.Y == 0) return;
    quad.SetLocalScale({SnapshotWorldSize / right.X, SnapshotWorldSize / up.Y, 1});
    quad.SetPosition(GetTransform().GetPosition() - Vector3(0.5f, 0.5f, 0) * SnapshotWorldSize);
}

std::optional<Rect> MeshSnapshot::FindQuadOn(const Camera& camera) const {
    const Vector3 middle = camera.WorldToScreen(GetTransform().GetPosition());
    const Vector2 screen = camera.GetPixelSize();
    // Where the camera sees 10 units over 1000 pixels, a size of 4 takes 400 pixels.
    const float side = SnapshotWorldSize * screen.Y / camera.GetHeightAt(middle.Z);
    // A quad that isn't made yet counts as shown, or the first picture would never be drawn.
    const bool isShown = middle.Z > 0 && (!_quad || _quad->IsWorking()) && camera.SeesLayer(GetObject()->Layer);
    // The screen is grown by half a side, so a quad counts while its edge still reaches in.
    if (!isShown || !Rect{{}, screen}.Grown(side / 2).Contains(middle.XY())) return {};
    return Rect{middle.XY(), {}}.Grown(side / 2);
}

void MeshSnapshot::ResizePicture(int samples) {
    constexpr float largestSide = 2048;
    // At a size of 4 a multiple of 1 is 128 pixels, so multiples above 16 are cut to 2048.
    const Vector2 size = Vector2::Min(GetFixedTextureSizeFromWorldUnits(), {largestSide, largestSide});
    _picture.Resize(static_cast<int>(size.X), static_cast<int>(size.Y), samples);
    GetRenderer().Overrides.Textures["_MainTex"] = _picture.GetFinished();
    _quad->IsHiddenFromCameras = !_picture.GetFinished();
}

void MeshSnapshot::ReleasePicture() {
    _picture.Release();
    if (_quad) _quad->IsHiddenFromCameras = true;
}

}  // namespace Vantrell::Game
