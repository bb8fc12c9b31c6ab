// Fills a TextureImage with an animal in each frame, at the size of its rectangle. Unlike a ModelImage this frames the
// animal itself, wherever it stands: with its middle at this object.
#pragma once

#include "platform/canvas/image.h"
#include "ui/avatars/builder/animal_mesh.h"
#include "ui/avatars/render/model_picture.h"

namespace Vantrell::Game {

class MeshToImage final : public Component, private LivePicture {
public:
    static const ObjectType<MeshToImage> Type;

    void SetMesh(AnimalMesh* mesh) { _animalMesh = mesh; }
    AnimalMesh* GetMesh() const { return _animalMesh; }
    void SetupRenderImage(TextureImage& target);  // once the animal has its scale

private:
    void OnEnable() override { StartDrawing(); }
    void OnDisable() override { StopDrawing(); }
    void DrawPicture() override;
    void RefreshTextureSize();
    Viewpoint GetViewpoint() const;

    Ref<TextureImage> _target;
    Ref<AnimalMesh> _animalMesh;
    Vector3 _lookAt, _offset{0, 0, 5};  // of the camera, from here
    float _orthoSize = 3.5f;            // what the image is high, in the world
    ModelPicture _picture;
};

}  // namespace Vantrell::Game
