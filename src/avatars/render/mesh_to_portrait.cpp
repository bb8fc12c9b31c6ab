/*
 * Takes a portrait of an animal's head once the main camera can see its quad, then marks it ready
 * and switches its own object off. While the onboarding scene is loaded it draws in every late
 * frame instead, in sight or not. The viewpoint and the drawing can also be used by themselves,
 * through the two static methods.
 */
#include "avatars/render/mesh_to_portrait.h"

#include "app/screens/scene_manager.h"
#include "platform/drawing/camera.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<MeshToPortrait> MeshToPortrait::Type{"MeshToPortrait", MeshSnapshot::Type};

Viewpoint MeshToPortrait::GetAnimalMeshPortraitMatrices(const AnimalMesh& mesh, float snapshotSize, Vector3 offset,
                                                        float projectionZoom) {
    const Vector3 head = mesh.Bones.Head.Root->GetPosition();
    // The camera stands two offsets above the head and aims one above it. With the head at 2 and
    // an offset of 1, it looks from 4 towards 3.
    Viewpoint viewpoint{.Position = {offset.X, head.Y + 2 * offset.Y, offset.Z},
                        .Size = {snapshotSize, snapshotSize},
                        .Zoom = Vector3(1, 1, 1) * projectionZoom,
                        .Near = 0.3f};
    return viewpoint.LookAlong({head.X - offset.X, -offset.Y, head.Z - offset.Z});
}

std::unique_ptr<RenderTarget> MeshToPortrait::RenderPortrait(int width, int height, RendererList renderers,
                                                             const Viewpoint& viewpoint) {
    ModelPicture picture;
    picture.Resize(width, height, ModelPicture::SmoothSamples);
    picture.Draw(renderers, viewpoint.ToClipSpace());
    // The picture ends with this method, so its result is taken out and belongs to the caller.
    return picture.TakePlain();
}

void MeshToPortrait::OnLateFrame() {
    const bool isTutorial = SceneManager::IsSceneLoaded(Scene::InGame_Onboarding);
    const Camera* camera = Camera::GetMain();
    if (!isTutorial && !(camera && FindQuadOn(*camera))) return;

    _resolution = {2.3f, 2.3f};
    // At a size of 4 this makes 294 pixels a side, from 2.3 times 128.
    ResizePicture(ModelPicture::SmoothSamples);
    PlaceQuad();
    const SceneObject* root = ToOutlineSkinMeshRendererRoot;
    const auto* animal = root ? root->GetComponentInChildren<AnimalMesh>() : nullptr;
    // The object's own height is dropped, because the portrait measures upwards from the head; X
    // and Z stay places in the world.
    const Vector3 offset = GetTransform().GetPosition() * Vector3(1, 0, 1) + Offset;
    const Viewpoint viewpoint =
        animal ? GetAnimalMeshPortraitMatrices(*animal, SnapshotWorldSize, offset, ProjectionZoom) : GetViewpoint();
    const std::vector<Renderer*> renderers = TakeRenderers();
    // Returning here leaves IsReady and the object as they are, so the next frame tries again.
    if (!PrepareMeshes(renderers, viewpoint.ToClipSpace(), _picture.GetSize().Y)) return;
    if (_picture.Outline) _picture.Outline->SetFloat("_OutlineDist", LineThickness);
    _picture.Draw(renderers, viewpoint.ToClipSpace());
    IsReady = true;
    // Being switched off ends the drawing; if the object is activated again, it takes one more
    // portrait.
    if (!isTutorial) GetObject()->SetActive(false);
}

}  // namespace Vantrell::Game
