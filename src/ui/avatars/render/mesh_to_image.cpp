#include "ui/avatars/render/mesh_to_image.h"

#include "platform/animation/animator.h"
#include "platform/frame/world.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<ImageCamera> ImageCamera::Type{"ImageCamera", Field<&ImageCamera::Target>(),
                                                Field<&ImageCamera::_outlineMaterial>()};

void ImageCamera::SetUp() {
    constexpr float referenceAspect = 2436 / 1125.0f;  // of the screen that outline distances are meant for
    if (_outlineMaterial) {
        const Vector2 screen = Current<World>().Screen.GetSize();
        _picture.Outline = _outlineMaterial->Copy();
        _picture.Outline->SetFloat("_OutlineDist",
                                   _outlineMaterial->GetFloat("_OutlineDist") * referenceAspect * screen.Y / screen.X);
    }
    _isSetUp = true;
    RefreshTextureSize();
    if (GetSubject()) TakeRenderersBelow(*GetSubject());
}

void ImageCamera::SetOutlineColor(Color color) {
    if (_picture.Outline) _picture.Outline->SetColor("_OutlineColor", color);
}

void ImageCamera::RefreshTextureSize() {
    _needsResize = false;
    if (!Target) return;
    const Vector2 size = Target->GetTransform().GetSize();
    _picture.Resize(static_cast<int>(size.X), static_cast<int>(size.Y), ModelPicture::SmoothSamples);
    Target->SetTexture(_picture.GetFinished());
}

Viewpoint ImageCamera::LookFrom(Vector3 offset, Vector3 lookAt, float height) const {
    const Vector2 texture = Vector2::Max(TextureSize(), {1, 1});
    Viewpoint viewpoint{.Position = GetTransform().GetPosition() + offset, .Size = texture * (height / texture.Y)};
    return viewpoint.LookAlong(lookAt - offset);
}

void ImageCamera::DrawPicture() {
    if (!_isSetUp || !GetSubject()) return;
    const std::vector<Renderer*> renderers = TakeRenderersBelow(*GetSubject());
    if (!Target || !Target->IsWorking() || !IsInSight(*Target->GetObject())) return;
    if (_needsResize) RefreshTextureSize();
    const Matrix toClipSpace = GetViewpoint().ToClipSpace();
    if (PrepareMeshes(renderers, toClipSpace, 2 * TextureSize().Y)) _picture.Draw(renderers, toClipSpace);
}

const ObjectType<MeshToImage> MeshToImage::Type{"MeshToImage", ImageCamera::Type};

void MeshToImage::SetupRenderImage(const Qelm::AnimalState& outfit) {
    _outfit = outfit;
    SetUp();
    if (_animalMesh) SetOutlineColor(_animalMesh->RenderingParams.OutlineColor);
}

void MeshToImage::PlayAnimation(const std::string& animationName) {
    if (_animalMesh) _animalMesh->GetComponent<Animator>()->Play(animationName);
}

Viewpoint MeshToImage::GetViewpoint() const {
    const float middle = GetOrthoSize() / 2 - 0.1f;
    return LookFrom({0, middle, 5}, {0, middle, 0}, GetOrthoSize());
}

const ObjectType<MeshToImageFreeCam> MeshToImageFreeCam::Type{
    "MeshToImageFreeCam",
    MeshToImage::Type,
    Field<&MeshToImageFreeCam::_lookAt>(),
    Field<&MeshToImageFreeCam::_offset>(),
    Field<&MeshToImageFreeCam::_autoDetectOrthoSize>(),
    Field<&MeshToImageFreeCam::_extraPadding>(),
    Field<&MeshToImageFreeCam::_fixedOrthoSize>(),
    Field<&MeshToImageFreeCam::_boneRotations>(),
};

void MeshToImageFreeCam::OnEnable() {
    MeshToImage::OnEnable();
    UpdateCalculatedSize();
}

void MeshToImageFreeCam::SetupRenderImage(const Qelm::AnimalState& outfit) {
    MeshToImage::SetupRenderImage(outfit);
    UpdateCalculatedSize();
}

void MeshToImageFreeCam::UpdateCalculatedSize() {
    if (!GetMesh()) return;
    _calculatedOrthoSize = GetMesh()->RenderingParams.Height + _extraPadding;
    Transform& rig = GetMesh()->GetTransform();
    rig.SetLocalPosition({0, -GetOrthoSize() / 2 * rig.GetLocalScale().Y, 0});
}

void MeshToImageFreeCam::SetAutoDetectOrthographicSize(bool detects) {
    _autoDetectOrthoSize = detects;
    UpdateCalculatedSize();
}

void MeshToImageFreeCam::DrawPicture() {
    for (const auto& [name, rotation] : _boneRotations) {
        SceneObject* bone = GetMesh() ? GetMesh()->GetObject()->FindByName(name) : nullptr;
        if (bone) bone->GetTransform().SetLocalRotation(Quaternion::FromEuler(rotation));
    }
    MeshToImage::DrawPicture();
}

Routine MeshToImageFreeCam::MoveViewport(float delay, Vector3 targetOffset) {
    constexpr float seconds = 0.75f;
    co_await Seconds(delay);
    const Vector3 start = _offset;
    for (float passed = 0; passed < seconds; passed += FrameTime::Now().Step) {
        _offset = Mix(start, targetOffset, passed / seconds);
        co_await NextFrame();
    }
    _offset = targetOffset;
}

const ObjectType<ScaleRendererOrthoSizeByScreenHeight> ScaleRendererOrthoSizeByScreenHeight::Type{
    "ScaleRendererOrthoSizeByScreenHeight", Field<&ScaleRendererOrthoSizeByScreenHeight::_allowNegativeScaling>()};

void ScaleRendererOrthoSizeByScreenHeight::OnCreate() {
    const float factor = float(Current<World>().Screen.Height) / 1080;
    auto* camera = GetComponent<MeshToImageFreeCam>();
    if (camera && factor > 0 && (factor >= 1 || _allowNegativeScaling)) camera->_fixedOrthoSize /= factor;
}

const ObjectType<AnyMeshToRawImage> AnyMeshToRawImage::Type{
    "AnyMeshToRawImage",
    ImageCamera::Type,
    Required<&AnyMeshToRawImage::_mesh>(),
    Field<&AnyMeshToRawImage::_outlineColor>(),
    Field<&AnyMeshToRawImage::_orthographicSize>(),
    Field<&AnyMeshToRawImage::_lookAt>(),
    Field<&AnyMeshToRawImage::_offset>(),
};

void AnyMeshToRawImage::OnEnable() {
    ImageCamera::OnEnable();
    SetUp();
    SetOutlineColor(_outlineColor);
    UpdateSize();  // once its rectangle is laid out
}

}  // namespace Vantrell::Game
