/*
 * Draws the renderers of an animal into a picture as large as the target image, and gives that
 * picture to the image. SetupRenderImage takes the target and places the animal; DrawPicture then
 * does the rest in each frame. GetViewpoint reads the picture's size, so RefreshTextureSize has to
 * come before it.
 */
#include "ui/avatars/render/mesh_to_image.h"

#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<MeshToImage> MeshToImage::Type{
    "MeshToImage",
    Field<&MeshToImage::_lookAt>(),
    Field<&MeshToImage::_offset>(),
    Field<&MeshToImage::_orthoSize>(),
};

void MeshToImage::SetupRenderImage(TextureImage& target) {
    _target = &target;
    if (!_animalMesh) return;
    Transform& animal = _animalMesh->GetTransform();
    // Half the framed height down, times the scale: at a height of 3.5 a scale of 1 gives -1.75,
    // and 2 gives -3.5.
    animal.SetLocalPosition({0, -_orthoSize / 2 * animal.GetLocalScale().Y, 0});
    TakeRenderersBelow(*_animalMesh->GetObject());
}

void MeshToImage::RefreshTextureSize() {
    const Vector2 size = _target->GetTransform().GetSize();
    _picture.Resize(static_cast<int>(size.X), static_cast<int>(size.Y), ModelPicture::SmoothSamples);
    _target->SetTexture(_picture.GetFinished());
}

Viewpoint MeshToImage::GetViewpoint() const {
    // At least one pixel each way, so that a picture without height doesn't divide by zero below.
    const Vector2 texture = Vector2::Max(_picture.GetSize(), {1, 1});
    // The height is fixed and the width follows the shape: 400 by 200 pixels at 3.5 show 7 by 3.5
    // units.
    Viewpoint viewpoint{.Position = GetTransform().GetPosition() + _offset, .Size = texture * (_orthoSize / texture.Y)};
    return viewpoint.LookAlong(_lookAt - _offset);
}

void MeshToImage::DrawPicture() {
    if (!_target || !_animalMesh) return;
    const std::vector<Renderer*> renderers = TakeRenderersBelow(*_animalMesh->GetObject());
    if (!_target->IsWorking() || !IsInSight(*_target->GetObject())) return;
    RefreshTextureSize();
    const Matrix toClipSpace = GetViewpoint().ToClipSpace();
    if (PrepareMeshes(renderers, toClipSpace, 2 * _picture.GetSize().Y)) _picture.Draw(renderers, toClipSpace);
}

}  // namespace Vantrell::Game
