/*
 * Bends the pieces of a mesh into world space on the processor and draws the result with each
 * material in turn. Measure and Paint both go through Pose, which keeps its two batches until a
 * bone's version or the detail changes, so several materials share one bending. Pose reads the
 * mesh unchecked, so its callers must first make sure that there is one.
 */
#include "platform/models/skinned_mesh_renderer.h"

#include <algorithm>
#include <cassert>

#include "platform/objects/object_fields.h"

namespace Vantrell {

namespace {

// The determinant of the part that turns and scales. It is 8 for a scale of 2 on each axis,
// negative for a mirroring, and 0 when the matrix flattens everything.
float Volume(const Matrix& matrix) {
    const auto& cells = matrix.Cells;
    return Vector3::Dot({cells[0], cells[1], cells[2]},
                        Vector3::Cross({cells[4], cells[5], cells[6]}, {cells[8], cells[9], cells[10]}));
}

Vertex Bend(const SkinnedVertex& vertex, std::span<const Matrix> bones, int slot) {
    std::array<float, 16> cells{};
    // The loop ends at the first weight of zero, so the weights in use have to come first. The
    // matrices are blended before they are applied: with weights 0.75 and 0.25, shifts of 0 and 4
    // give 1.
    for (int i = 0; i < 4 && vertex.Weights[i] > 0; ++i) {
        const auto& bone = bones[vertex.Bones[i]].Cells;
        for (int cell = 0; cell < 16; ++cell) cells[cell] += bone[cell] * vertex.Weights[i];
    }
    const auto turn = [&](Vector3 way) {
        return Vector3(cells[0], cells[1], cells[2]) * way.X + Vector3(cells[4], cells[5], cells[6]) * way.Y +
               Vector3(cells[8], cells[9], cells[10]) * way.Z;
    };
    const Vector3 normal = turn(vertex.Normal);
    return {.Position = turn(vertex.Position) + Vector3(cells[12], cells[13], cells[14]),
            .Uv = vertex.Uv,
            .Place = {float(slot), vertex.Push},
            .Form = {normal.X, normal.Y, normal.Z, 1 - vertex.Ink},
            .Hole = turn(vertex.LitNormal)};
}

void AddBent(Mesh& mesh, const SkinnedGeometry& geometry, std::span<const Matrix> bones, int slot, bool isInsideOut) {
    const auto first = uint32_t(mesh.Vertices.size());
    for (const SkinnedVertex& vertex : geometry.Vertices) mesh.Vertices.push_back(Bend(vertex, bones, slot));
    for (const uint32_t index : geometry.Indices) mesh.Indices.push_back(first + index);
    // Mirroring turns the triangles inside out. Reversing the whole run turns each one back: 0 1 2
    // 3 4 5 becomes 5 4 3 and 2 1 0.
    if (isInsideOut) std::reverse(mesh.Indices.end() - std::ssize(geometry.Indices), mesh.Indices.end());
}

}  // namespace

const ObjectType<SkinnedMeshRenderer> SkinnedMeshRenderer::Type{"SkinnedMeshRenderer", Renderer::Type};

void SkinnedMeshRenderer::SetMesh(std::shared_ptr<const SkinnedMesh> mesh, std::vector<Ref<Transform>> bones) {
    assert(!mesh || mesh->BindPoses.size() == bones.size());
    _mesh = std::move(mesh);
    _bones = std::move(bones);
    // Has the next Pose start afresh; even a mesh without bones, whose versions add up to 0,
    // differs from this.
    _posedVersion = -1;
}

void SkinnedMeshRenderer::SetMaterials(Materials materials) {
    _materials = std::move(materials);
    SetMaterial(_materials.empty() ? nullptr : _materials.front().get());
}

void SkinnedMeshRenderer::Pose() {
    int64_t version = 0;
    for (const Ref<Transform>& bone : _bones) version += bone ? bone->GetVersion() : 0;
    if (version == _posedVersion && Detail == _posedDetail) return;
    _posedVersion = version;
    _posedDetail = Detail;
    for (Posed* posed : {&_inked, &_bare}) posed->InWorld.Clear();

    std::vector<Matrix> matrices;
    for (const auto& [triangles, bones, slot] : _mesh->Pieces) {
        matrices.clear();
        // Vertices count bones within their piece, so the matrices are gathered in the piece's own
        // order. Each leads from the mesh to its bone and on to the world.
        for (const int bone : bones) {
            matrices.push_back(_bones[bone] ? _bones[bone]->GetMatrix() * _mesh->BindPoses[bone] : Matrix{{}});
        }
        const SkinnedGeometry& geometry = triangles->Get(Detail);
        if (geometry.Vertices.empty()) continue;
        const SkinnedVertex& first = geometry.Vertices.front();
        // The first vertex speaks for the whole piece, both on mirroring and on ink. The bones of
        // a piece must therefore agree on mirroring, and inked and bare vertices can't share a
        // piece.
        const float volume = Volume(matrices[first.Bones[0]]);
        if (volume != 0) AddBent(first.Ink > 0 ? _inked.InWorld : _bare.InWorld, geometry, matrices, slot, volume < 0);
    }
    for (Posed* posed : {&_inked, &_bare}) {
        posed->Batch.Clear();
        posed->Batch.Add(posed->InWorld, {}, 1, {});
    }
}

void SkinnedMeshRenderer::Measure(const Matrix& fromWorld, Bounds& bounds) {
    if (!_mesh) return;
    Pose();
    for (const Posed* posed : {&_inked, &_bare}) {
        for (const Vertex& vertex : posed->InWorld.Vertices) bounds.Include(fromWorld.Apply(vertex.Position));
    }
}

void SkinnedMeshRenderer::Paint(Painter& painter) {
    for (const auto& material : _materials) Paint(painter, *material);
}

void SkinnedMeshRenderer::Paint(Painter& painter, const Material& material) {
    if (!_mesh || !material.GetShader()) return;
    Pose();
    DrawState state = GetDrawState();
    state.Material = &material;
    for (Posed* posed : {&_inked, &_bare}) {
        if (posed == &_bare && material.GetShader()->Cull == Shader::Culling::Front) continue;
        posed->Batch.SetState(state);
        painter.Draw(posed->Batch);
    }
}

}  // namespace Vantrell
