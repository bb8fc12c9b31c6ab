#include "platform/gpu/batch.h"

#include "platform/drawing/material.h"

namespace Vantrell {

namespace {

constexpr size_t mostMendsWorthListing = 64;

bool AreSame(const DrawState& a, const DrawState& b) {
    return a.Material.Get() == b.Material.Get() && a.Overrides == b.Overrides && a.Clip == b.Clip &&
           a.OnlyBrush == b.OnlyBrush;
}

// Takes the part's surfaces into the call, if it can have them beside its own.
bool Join(Batch::Call& call, const Mesh::Part& part, const DrawState& state) {
    const auto agree = [](const auto& a, const auto& b) { return !a || !b || a == b; };
    if (!AreSame(call.State, state)) return false;
    if (!agree(call.Part.Picture, part.Picture) || !agree(call.Part.Distances, part.Distances)) return false;
    // With a material, no picture means the material's own.
    if (state.Material && call.Part.Picture != part.Picture) return false;
    if (!call.Part.Picture) call.Part.Picture = part.Picture;
    if (!call.Part.Distances) call.Part.Distances = part.Distances;
    return true;
}

}  // namespace

void Batch::Clear() {
    _vertices.clear();
    _indices.clear();
    _calls.clear();
    _mended.clear();
    _isNew = true;
}

Batch::Slot Batch::Add(const Mesh& mesh, const Matrix& matrix, float alpha, const DrawState& state) {
    Slot slot{uint32_t(_vertices.size()), uint32_t(mesh.Vertices.size()), uint32_t(_indices.size()),
              uint32_t(mesh.Indices.size())};
    const Mesh::Part whole{slot.IndexCount};
    uint32_t next = slot.FirstIndex;
    for (const Mesh::Part& part : mesh.Parts.empty() ? std::span(&whole, 1) : std::span(mesh.Parts)) {
        if (part.IndexCount == 0) continue;
        if (!_calls.empty() && Join(_calls.back(), part, state)) {
            _calls.back().Part.IndexCount += part.IndexCount;
        } else {
            _calls.push_back({state, part, next});
        }
        next += part.IndexCount;
    }
    slot.Call = mesh.Parts.size() > 1 ? SIZE_MAX : _calls.size() - 1;
    _vertices.insert(_vertices.end(), mesh.Vertices.begin(), mesh.Vertices.end());
    _indices.resize(_indices.size() + slot.IndexCount);
    Write(slot, mesh, matrix, alpha);
    _isNew = true;
    return slot;
}

bool Batch::Replace(const Slot& slot, const Mesh& mesh, const Matrix& matrix, float alpha, const DrawState& state) {
    if (mesh.Vertices.size() > slot.VertexCount || mesh.Indices.size() > slot.IndexCount) return false;
    if (slot.IndexCount == 0) return true;
    if (mesh.Parts.size() > 1 || slot.Call >= _calls.size()) return false;
    if (!Join(_calls[slot.Call], mesh.Parts.empty() ? Mesh::Part() : mesh.Parts[0], state)) return false;
    std::copy(mesh.Vertices.begin(), mesh.Vertices.end(), _vertices.begin() + slot.FirstVertex);
    Write(slot, mesh, matrix, alpha);
    _isNew |= _mended.size() == mostMendsWorthListing;
    if (!_isNew) _mended.push_back(slot);
    return true;
}

void Batch::SetState(const DrawState& state) {
    for (Call& call : _calls) call.State = state;
}

void Batch::Write(const Slot& slot, const Mesh& mesh, const Matrix& matrix, float alpha) {
    const auto cells = matrix.Cells;
    for (Vertex& vertex : std::span(_vertices).subspan(slot.FirstVertex, mesh.Vertices.size())) {
        const auto [x, y, z] = vertex.Position;
        vertex.Position = {cells[0] * x + cells[4] * y + cells[8] * z + cells[12],
                           cells[1] * x + cells[5] * y + cells[9] * z + cells[13],
                           cells[2] * x + cells[6] * y + cells[10] * z + cells[14]};
        if (alpha >= 1) continue;
        vertex.Tint[3] = static_cast<uint8_t>(vertex.Tint[3] * alpha + 0.5f);
        vertex.BorderTint[3] = static_cast<uint8_t>(vertex.BorderTint[3] * alpha + 0.5f);
    }
    // What a smaller mesh leaves of the slot becomes triangles without an area.
    for (uint32_t i = 0; i < slot.IndexCount; ++i) {
        _indices[slot.FirstIndex + i] = slot.FirstVertex + (i < mesh.Indices.size() ? mesh.Indices[i] : 0);
    }
}

}  // namespace Vantrell
