/*
 * Draws an animal into a TextureImage whenever the image is in sight. DrawPicture fits the texture
 * to the image, cancels the canvas's scale on the animal, turns its bones and then draws. SetMesh
 * has to come before SetupRenderImage, which otherwise returns before it can start the camera's
 * opening move.
 */
#include "avatars/render/mesh_to_image.h"

#include <algorithm>

#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<MeshToImage> MeshToImage::Type{
    "MeshToImage",
    Field<&MeshToImage::_lookAt>(),
    Field<&MeshToImage::_offset>(),
    Field<&MeshToImage::_orthoSize>(),
    Field<&MeshToImage::_extraPadding>(),
    Field<&MeshToImage::_startOffset>(),
    Field<&MeshToImage::_boneRotations>(),
};

void MeshToImage::OnDisable() {
    StopDrawing();
    if (_movingCamera.IsRunning()) _offset = _targetOffset;  // its routine ends here
}

void MeshToImage::SetupRenderImage(TextureImage& target) {
    _target = &target;
    if (!_animalMesh) return;
    TakeRenderersBelow(*_animalMesh->GetObject());
    if (!_startOffset) return;
    const Vector3 rest = _offset;
    // Emptying the start offset makes the opening move happen once; later setups leave the camera
    // where it is.
    _offset = *std::exchange(_startOffset, std::nullopt);
    AnimateViewport(0, rest);
}

void MeshToImage::AnimateViewport(float delay, Vector3 targetOffset) {
    // Two routines at once would both write the offset.
    _movingCamera.Stop();
    _targetOffset = targetOffset;
    _movingCamera = StartRoutine(MoveCamera(delay));
}

Routine MeshToImage::MoveCamera(float delay) {
    constexpr float seconds = 0.75f;
    co_await Seconds(delay);
    // Read after the delay, so the move starts from where the camera is by then.
    const Vector3 start = _offset;
    for (float passed = 0; passed < seconds; passed += FrameTime::Now().Step) {
        _offset = start + (_targetOffset - start) * (passed / seconds);
        co_await NextFrame();
    }
    // The last step in the loop falls short of the goal, so it is set exactly.
    _offset = _targetOffset;
}

float MeshToImage::GetOrthoSize() const {
    if (!_animalMesh || _animalMesh->RenderingParams.HatHeight == 0) return _orthoSize;
    // A hat that reaches 3.5 needs 3.8 with the default padding, while one that reaches 3 fits
    // into the usual 3.5.
    return std::max(_orthoSize, _animalMesh->RenderingParams.GetTop() + _extraPadding);
}

void MeshToImage::RotateBones() const {
    for (const CustomBoneRotation& turned : _boneRotations) {
        // The names are looked up for each picture, and one that the animal doesn't have is
        // skipped.
        SceneObject* bone = _animalMesh->GetObject()->FindByName(turned.Bone);
        if (bone) bone->GetTransform().SetLocalRotation(Quaternion::FromEuler(turned.Rotation));
    }
}

void MeshToImage::RefreshTextureSize() {
    const Vector2 size = _target->GetTransform().GetSize();
    _picture.Resize(static_cast<int>(size.X), static_cast<int>(size.Y), ModelPicture::SmoothSamples);
    _target->SetTexture(_picture.GetFinished());
}

Viewpoint MeshToImage::GetViewpoint() const {
    // The picture may have no size yet, and the height is a divisor below. A texture of 500 by 250
    // sees 7 by 3.5 units.
    const Vector2 texture = Vector2::Max(_picture.GetSize(), {1, 1});
    Viewpoint viewpoint{.Position = GetTransform().GetPosition() + _offset,
                        .Size = texture * (GetOrthoSize() / texture.Y)};
    return viewpoint.LookAlong(_lookAt - _offset);
}

// The camera measures in units of the world, while the canvas follows the window, and popups grow as they open.
void MeshToImage::KeepSizeInWorld() const {
    const Vector3 scale = GetTransform().GetScale();
    // A scale of 0.5 is answered with 2. The bound keeps a popup that opens from 0 from causing a
    // division by zero.
    const auto undo = [](float axis) { return 1 / std::max(std::abs(axis), 1e-4f); };
    Transform& animal = _animalMesh->GetTransform();
    animal.SetLocalScale({undo(scale.X), undo(scale.Y), undo(scale.Z)});
    // Half the visible height down, so that the animal stands at the lower edge of a view centred
    // on this object.
    animal.SetLocalPosition({0, -GetOrthoSize() / 2 * undo(scale.Y), 0});
}

void MeshToImage::DrawPicture() {
    if (!_target || !_animalMesh) return;
    // Taken before the check for sight, so this happens even in frames that draw nothing.
    const std::vector<Renderer*> renderers = TakeRenderersBelow(*_animalMesh->GetObject());
    if (!_target->IsWorking() || !IsInSight(*_target->GetObject())) return;
    RefreshTextureSize();
    KeepSizeInWorld();
    RotateBones();
    // The viewpoint depends on the picture's size, so it comes after RefreshTextureSize.
    const Matrix toClipSpace = GetViewpoint().ToClipSpace();
    if (PrepareMeshes(renderers, toClipSpace, 2 * _picture.GetSize().Y)) _picture.Draw(renderers, toClipSpace);
}

}  // namespace Vantrell::Game
