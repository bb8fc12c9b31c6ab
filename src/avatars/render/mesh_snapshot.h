// What the picture of a racer and its portrait share: models seen from a fixed viewpoint, shown on a square in the
// world that has its middle at this object.
#pragma once

#include "avatars/render/model_picture.h"
#include "platform/renderers/mesh_renderer.h"

namespace Vantrell::Game {

class MeshSnapshot : public Component {
public:
    static const ObjectType<MeshSnapshot> Type;

    float SnapshotWorldSize = 4;  // the side of what is seen, and of the quad
    float LineThickness = 1;      // of the outline pass
    Vector3 Offset{0, 1, -5};     // of the viewpoint
    float ProjectionZoom = 1;
    Vector3 ProjectionRotation;      // degrees
    Vector3 ProjectionZoomOverride;  // for each axis, unless it is all 0
    std::vector<Ref<Renderer>> ToOutline;
    Ref<Material> Outline;  // none for models that have a line of their own
    Ref<SceneObject> ToOutlineSkinMeshRendererRoot;

    // Fills ToOutline with what is below it, particles apart, and keeps that from the cameras.
    virtual void SetRoot(SceneObject& root);

    int GetPixelSize() const { return static_cast<int>(SnapshotWorldSize * 32); }
    Vector2 GetFixedTextureSizeFromWorldUnits() const { return _resolution * float(GetPixelSize()); }
    RenderTarget* GetRenderTexture() const { return _picture.GetFinished(); }
    Viewpoint GetViewpoint() const;

    MeshRenderer& GetRenderer();  // of the quad
    Color GetIntensity() const { return _intensity; }
    void SetIntensity(Color intensity);  // added to the picture; its alpha fades the picture
    void SetSortingLayer(int layer) { GetRenderer().SortingLayer = layer; }

protected:
    void OnStart() override;
    void PlaceQuad();
    std::optional<Rect> FindQuadOn(const Camera& camera) const;  // in pixels; nothing when it is out of sight
    std::vector<Renderer*> TakeRenderers() const;
    void ResizePicture(int samples = 1);
    void ReleasePicture();

    ModelPicture _picture;
    Vector2 _resolution{1, 1};  // in multiples of the pixel size

private:
    Ref<MeshRenderer> _quad;
    Color _intensity = Color::Black;
};

}  // namespace Vantrell::Game
