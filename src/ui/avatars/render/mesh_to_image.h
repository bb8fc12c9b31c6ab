// Cameras that fill a TextureImage with a model in each frame, at the size of its rectangle. Unlike a ModelImage they
// frame the model themselves, wherever it stands.
#pragma once

#include "platform/canvas/image.h"
#include "platform/frame/routine.h"
#include "ui/avatars/builder/animal_mesh.h"
#include "ui/avatars/render/model_picture.h"

namespace Vantrell::Game {

class ImageCamera : public Component, private LivePicture {
public:
    static const ObjectType<ImageCamera> Type;

    Ref<TextureImage> Target;

    void UpdateSize() { _needsResize = true; }
    Vector2 TextureSize() const { return _picture.GetSize(); }
    RenderTarget* GetRenderTexture() const { return _picture.GetFinished(); }
    void SetOutlineColor(Color color);
    virtual Viewpoint GetViewpoint() const = 0;

protected:
    void OnEnable() override { StartDrawing(); }
    void OnDisable() override { StopDrawing(); }
    void DrawPicture() override;

    void SetUp();
    virtual const SceneObject* GetSubject() const = 0;
    Viewpoint LookFrom(Vector3 offset, Vector3 lookAt, float height) const;

private:
    void RefreshTextureSize();

    Ref<Material> _outlineMaterial;  // none for models that have a line of their own
    ModelPicture _picture;
    bool _isSetUp = false, _needsResize = false;
};

// An animal from the front.
class MeshToImage : public ImageCamera {
public:
    static const ObjectType<MeshToImage> Type;

    void SetMesh(AnimalMesh* mesh) { _animalMesh = mesh; }
    AnimalMesh* GetMesh() const { return _animalMesh; }
    virtual void SetupRenderImage(const Qelm::AnimalState& outfit);
    void Refresh() { SetupRenderImage(_outfit); }
    const Qelm::AnimalState& GetOutfit() const { return _outfit; }
    void PlayAnimation(const std::string& animationName);

    virtual float GetOrthoSize() const { return 2.8f; }
    Viewpoint GetViewpoint() const override;

private:
    const SceneObject* GetSubject() const override { return _animalMesh ? _animalMesh->GetObject() : nullptr; }

    Ref<AnimalMesh> _animalMesh;
    Qelm::AnimalState _outfit;
};

struct CustomBoneRotation {
    std::string Bone;
    Vector3 Rotation;  // degrees

    static constexpr auto Fields() {
        return FieldList(Field<&CustomBoneRotation::Bone>(), Field<&CustomBoneRotation::Rotation>());
    }
};

// An animal from anywhere, with its middle at this object.
class MeshToImageFreeCam final : public MeshToImage {
public:
    static const ObjectType<MeshToImageFreeCam> Type;

    void SetupRenderImage(const Qelm::AnimalState& outfit) override;
    void UpdateCalculatedSize();
    void SetAutoDetectOrthographicSize(bool detects);
    void AnimateViewport(float delay, Vector3 targetOffset) { StartRoutine(MoveViewport(delay, targetOffset)); }

    float GetOrthoSize() const override { return _autoDetectOrthoSize ? _calculatedOrthoSize : _fixedOrthoSize; }
    Viewpoint GetViewpoint() const override { return LookFrom(_offset, _lookAt, GetOrthoSize()); }

private:
    friend class ScaleRendererOrthoSizeByScreenHeight;
    void OnEnable() override;
    void DrawPicture() override;
    Routine MoveViewport(float delay, Vector3 targetOffset);

    Vector3 _lookAt, _offset{0, 0, 5};
    bool _autoDetectOrthoSize = false;
    float _extraPadding = 1, _fixedOrthoSize = 3.5f, _calculatedOrthoSize = 3.5f;
    std::vector<CustomBoneRotation> _boneRotations;
};

// Beside a free camera: screens higher than 1080 pixels see the animal larger.
class ScaleRendererOrthoSizeByScreenHeight final : public Component {
public:
    static const ObjectType<ScaleRendererOrthoSizeByScreenHeight> Type;

private:
    void OnCreate() override;

    bool _allowNegativeScaling = false;
};

// Anything that has renderers, particles too.
class AnyMeshToRawImage final : public ImageCamera {
public:
    static const ObjectType<AnyMeshToRawImage> Type;

    Viewpoint GetViewpoint() const override { return LookFrom(_offset, _lookAt, _orthographicSize); }

private:
    void OnEnable() override;
    const SceneObject* GetSubject() const override { return _mesh; }

    Ref<SceneObject> _mesh;
    Color _outlineColor = Color::White;
    float _orthographicSize = 4;
    Vector3 _lookAt, _offset{0, 0, -5};
};

}  // namespace Vantrell::Game
