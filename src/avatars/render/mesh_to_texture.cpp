/*
 * Keeps a flat picture of an animal in step with the main camera. OnLateFrame only finds the
 * camera and subscribes; CameraOnPreRender does the drawing. It measures the quad on the screen,
 * makes the texture anew if the size calls for it, and draws the model and its outline.
 * UpdateTextureRatio has to run before SetOutlineValues, which reads the _resolution it sets.
 */
#include "avatars/render/mesh_to_texture.h"

#include <algorithm>

#include "avatars/builder/animal_mesh.h"
#include "model/tables/animal_effects.h"
#include "platform/drawing/camera.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<MeshToTexture> MeshToTexture::Type{
    "MeshToTexture",
    MeshSnapshot::Type,
    Field<&MeshToTexture::TexturePixelRatio>(),
    Field<&MeshToTexture::SortingOffset>(),
    Field<&MeshToTexture::SilhouetteColor>(),
    Field<&MeshToTexture::_outlineColor>(),
};

namespace {
struct CameraZoom {
    bool isUnderWay = false;
};
}  // namespace

bool& MeshToTexture::IsCameraZooming() { return InWorld<CameraZoom>().isUnderWay; }

void MeshToTexture::SetRoot(SceneObject& root) {
    MeshSnapshot::SetRoot(root);
    auto* animal = root.GetComponentInChildren<AnimalMesh>(Inactive::Include);
    if (!animal) return;
    SetOutlineColor(animal->RenderingParams.OutlineColor);
    for (const MaterialSwapper& swapper : animal->GetMaterialSwappers()) {
        for (const auto& [group, materials] : swapper.GetGroupMaterials()) {
            for (const auto& one : materials)
                one->SetFloat("_Thickness", AnimalEffectsConfig::Get().IngameOutlineThickness);
        }
    }
}

void MeshToTexture::OnLateFrame() {
    if (_cam && _cam->IsWorking()) return;
    _cam = Camera::GetMain();
    _preRender = _cam ? _cam->BeforeDraw.Subscribe([this] { CameraOnPreRender(); }) : Subscription();
}

void MeshToTexture::OnDisable() {
    // Otherwise OnLateFrame would find the camera still working after the next enabling, and
    // return before it subscribes again.
    _cam = nullptr;
    _preRender = {};
    ReleasePicture();
}

void MeshToTexture::CameraOnPreRender() {
    // Taken out at once, so that no later call finds the same wish again.
    const Override wish = std::exchange(_override, {});
    const std::vector<Renderer*> renderers = TakeRenderers();
    const auto onScreen = FindQuadOn(*_cam);
    if (!onScreen || GetPixelSize() <= 0) return ReleasePicture();
    // The ratio is asked first, as it has to note size and zoom even when there is no texture.
    if (UpdateTextureRatio(onScreen->Size) || !GetRenderTexture()) ResizePicture();
    PlaceQuad();
    GetRenderer().SortingOrder = SortingOffset + 50;

    const Matrix toClipSpace = GetViewpoint().ToClipSpace();
    if (!GetRenderTexture() || !PrepareMeshes(renderers, toClipSpace, _picture.GetSize().Y)) return;
    if (_picture.Outline) SetOutlineValues(*onScreen);
    _picture.Draw(renderers, toClipSpace);
    if (wish.target) DrawOverride(wish);
}

// Whether the texture is to be made anew.
bool MeshToTexture::UpdateTextureRatio(Vector2 sizeOnScreen) {
    constexpr float toleratedChange = 0.05f;
    // This compares with the call before, not with the last resizing: from 1.00 to 1.04 the
    // texture stays, from 1.00 to 1.06 it is made anew.
    const Vector2 last = std::exchange(_resolution, sizeOnScreen * (TexturePixelRatio / float(GetPixelSize())));
    // The exchange yields the old state and the right side reads the new one, so this holds for
    // one call after a zoom.
    const bool hasZoomEnded = std::exchange(_wasZooming, IsCameraZooming()) && !_wasZooming;
    return hasZoomEnded ||
           std::max(std::abs(_resolution.X - last.X), std::abs(_resolution.Y - last.Y)) > toleratedChange;
}

void MeshToTexture::SetOutlineValues(Rect onScreen) const {
    Material& outline = *_picture.Outline;
    outline.SetColor("_OutlineColor", _outlineColor.WithAlpha(1));
    outline.SetFloat("_OutlineDist", SnapshotWorldSize * LineThickness * _cam->FieldOfView * 0.1f * _resolution.X);
    // A centre at 270 of 1080 pixels gives 0.75.
    outline.SetFloat("_YStrength", 1 - std::clamp(onScreen.Center().Y / _cam->GetPixelSize().Y, 0.0f, 1.0f));
    outline.SetFloat("_SilhouetteColor", SilhouetteColor);
}

void MeshToTexture::DrawOverride(const Override& wish) const {
    // A copy, or the values set below would stay in the outline's own material or in the asset.
    const auto material = (Outline ? Outline.Get() : FindAsset<Material>("Materials/Snapshot"))->Copy();
    material->SetFloat("_OutlineDist", wish.outlineSize);
    material->SetColor("_Intensity", {0, 0, 0, wish.alpha});
    wish.target->Clear();
    DrawPass(*_picture.GetPlain(), wish.target, *material);
}

}  // namespace Vantrell::Game
