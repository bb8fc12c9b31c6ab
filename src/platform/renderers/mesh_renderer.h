// Triangles that code has made, such as a model or a stretch of ground. They stay on the graphics card, so moving the
// object costs nothing. Its texture is the material's "_MainTex".
#pragma once

#include "platform/renderers/renderer.h"

namespace Vantrell {

class MeshRenderer final : public Renderer {
public:
    static const ObjectType<MeshRenderer> Type;

    const std::shared_ptr<const Mesh>& GetMesh() const { return _mesh; }
    void SetMesh(std::shared_ptr<const Mesh> mesh);

    void Paint(Painter& painter) override;

private:
    std::shared_ptr<const Mesh> _mesh;
    Batch _batch;
};

}  // namespace Vantrell
