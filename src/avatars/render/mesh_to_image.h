// Fills a TextureImage with an animal in each frame, at the size of its rectangle. Unlike a ModelImage this frames the
// animal itself, wherever it stands: with its middle at this object.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "avatars/builder/animal_mesh.h"
#include "avatars/render/model_picture.h"
#include "platform/canvas/image.h"
#include "platform/frame/routine.h"

namespace Vantrell::Game {

class MeshToImage final : public Component, private LivePicture {
public:
    static const ObjectType<MeshToImage> Type;

    void SetMesh(AnimalMesh* mesh) { _animalMesh = mesh; }
    AnimalMesh* GetMesh() const { return _animalMesh; }
    void SetupRenderImage(TextureImage& target);

    // Moves the camera, so that the animal is seen from another side. What runs already ends; being hidden brings the
    // camera there at once.
    void AnimateViewport(float delay, Vector3 targetOffset);

private:
    struct CustomBoneRotation {
        std::string Bone;
        Vector3 Rotation;  // degrees, whatever the animation says
        static constexpr auto Fields() {
            return FieldList(Field<&CustomBoneRotation::Bone>(), Field<&CustomBoneRotation::Rotation>());
        }
    };

    void OnEnable() override { StartDrawing(); }
    void OnDisable() override;
    void DrawPicture() override;
    void RefreshTextureSize();
    Viewpoint GetViewpoint() const;
    float GetOrthoSize() const;
    void KeepSizeInWorld() const;
    void RotateBones() const;
    Routine MoveCamera(float delay);

    Ref<TextureImage> _target;
    Ref<AnimalMesh> _animalMesh;
    Vector3 _lookAt, _offset{0, 0, 5};    // of the camera, from here
    Vector3 _targetOffset;                // to which it moves
    float _orthoSize = 3.5f;              // what the image is high, in the world; more where a tall hat needs it
    float _extraPadding = 0.3f;           // above such a hat
    std::optional<Vector3> _startOffset;  // from which the camera comes when the animal appears
    std::vector<CustomBoneRotation> _boneRotations;
    RoutineHandle _movingCamera;
    ModelPicture _picture;
};

}  // namespace Vantrell::Game
