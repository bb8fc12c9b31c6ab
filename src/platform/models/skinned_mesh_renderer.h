// Draws a mesh where its bones are, once with each of its materials; the place of its own object plays no part.
// The processor moves the vertices, once for each pose. data/shaders/model.glsl tells what shaders find in them.
#pragma once

#include "platform/models/skinned_mesh.h"
#include "platform/renderers/renderer.h"

namespace Vantrell {

using Materials = std::vector<std::shared_ptr<Material>>;

class SkinnedMeshRenderer final : public Renderer {
public:
    static const ObjectType<SkinnedMeshRenderer> Type;

    const std::shared_ptr<const SkinnedMesh>& GetMesh() const { return _mesh; }
    const std::vector<Ref<Transform>>& GetBones() const { return _bones; }
    void SetMesh(std::shared_ptr<const SkinnedMesh> mesh, std::vector<Ref<Transform>> bones);

    // The first is what GetMaterial gives.
    const Materials& GetMaterials() const { return _materials; }
    void SetMaterials(Materials materials);

    MeshDetail Detail = MeshDetail::Fine;

    // These wait for the mesh to be made.
    void Measure(const Matrix& fromWorld, Bounds& bounds);
    void Paint(Painter& painter) override;
    void Paint(Painter& painter, const Material& material);

private:
    struct Posed {
        Mesh InWorld;
        Vantrell::Batch Batch;
    };

    void Pose();

    std::shared_ptr<const SkinnedMesh> _mesh;
    std::vector<Ref<Transform>> _bones;
    Materials _materials;

    int64_t _posedVersion = -1;
    MeshDetail _posedDetail = MeshDetail::Fine;
    Posed _inked, _bare;  // the second has decals and the like, which the passes for the line leave out
};

}  // namespace Vantrell
