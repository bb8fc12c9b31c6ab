/*
 * Fills its batch when a mesh is set, so that Paint only hands on the draw state and the object's
 * matrix; a null mesh leaves the batch empty.
 */
#include "platform/renderers/mesh_renderer.h"

#include "platform/objects/object_fields.h"

namespace Vantrell {

const ObjectType<MeshRenderer> MeshRenderer::Type{"MeshRenderer", Renderer::Type};

void MeshRenderer::SetMesh(std::shared_ptr<const Mesh> mesh) {
    _mesh = std::move(mesh);
    _batch.Clear();
    if (_mesh) _batch.Add(*_mesh, {}, 1, {});
}

void MeshRenderer::Paint(Painter& painter) {
    _batch.SetState(GetDrawState());
    painter.Draw(_batch, GetTransform().GetMatrix());
}

}  // namespace Vantrell
