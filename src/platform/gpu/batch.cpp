/*
 * Gathers meshes into one list of vertices and one of indices, cut into calls that share a state
 * and pictures. Add appends a mesh and returns its slot; Replace writes another mesh into that
 * slot, or returns false and changes nothing. Both use Write, which transforms the vertices and
 * then has the slot's pieces found anew: runs of triangles with one brush, and their bounds.
 * Replaced slots are listed in _mended until there are too many; then, as after Add, _isNew is
 * set.
 */
#include "platform/gpu/batch.h"

#include <algorithm>

#include "platform/drawing/material.h"

namespace Vantrell {

namespace {

constexpr size_t mostMendsWorthListing = 64;

bool AreSame(const DrawState& a, const DrawState& b) {
    return a.Material.Get() == b.Material.Get() && a.Overrides == b.Overrides && a.Clip == b.Clip &&
           a.OnlyBrush == b.OnlyBrush && a.Masking == b.Masking;
}

// Takes the part's surfaces into the call, if it can have them beside its own.
bool Join(Batch::Call& call, const Mesh::Part& part, const DrawState& state) {
    // A missing picture agrees with any. Without a material, parts with none, A, none and B make
    // two calls, the first three sharing A. Both checks come before either assignment, so a
    // refused part leaves the call as it was.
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
    _pieces.clear();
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
        // Only the last call is tried: joining an earlier one would change the drawing order, and
        // a call's indices must lie in one stretch.
        if (!_calls.empty() && Join(_calls.back(), part, state)) {
            _calls.back().Part.IndexCount += part.IndexCount;
        } else {
            _calls.push_back({state, part, next});
        }
        next += part.IndexCount;
    }
    // A mesh of several parts may spread over several calls, so it gets an index that Replace
    // turns down.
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
    // Up to 64 replacements are listed, and a slot counts each time. The next one sets _isNew, and
    // while that is set none is listed.
    _isNew |= _mended.size() == mostMendsWorthListing;
    if (!_isNew) _mended.push_back(slot);
    return true;
}

void Batch::SetState(const DrawState& state) {
    for (Call& call : _calls) call.State = state;
}

// Works in place, so the mesh's own vertices must have been copied in just before; otherwise the
// matrix and alpha would apply twice. An alpha of 0.5 turns 255 into 128.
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
    FindPieces(slot, mesh);
}

std::span<const Batch::Piece> Batch::GetPieces(const Call& call) const {
    // Calls and pieces both begin where a part does, so no piece crosses a call's ends. A call of
    // 12 indices from 30 gets the pieces that begin from 30 to 41.
    const auto at = [&](uint32_t index) { return std::ranges::lower_bound(_pieces, index, {}, &Piece::FirstIndex); };
    return {at(call.FirstIndex), at(call.FirstIndex + call.Part.IndexCount)};
}

void Batch::FindPieces(const Slot& slot, const Mesh& mesh) {
    const auto at = [&](uint32_t index) { return std::ranges::lower_bound(_pieces, index, {}, &Piece::FirstIndex); };
    // The slot's old pieces are overwritten one by one. If more are needed they go in at the same
    // place, which keeps the list sorted for the searches; what is left over is erased at the end.
    auto old = at(slot.FirstIndex);
    const auto brushAt = [&](uint32_t index) { return _vertices[_indices[index]].Brush; };
    const Mesh::Part whole{uint32_t(mesh.Indices.size())};
    uint32_t begin = slot.FirstIndex;
    for (const Mesh::Part& part : mesh.Parts.empty() ? std::span(&whole, 1) : std::span(mesh.Parts)) {
        for (const uint32_t partEnd = begin + part.IndexCount; begin < partEnd;) {
            uint32_t end = begin;
            while (end < partEnd && brushAt(end) == brushAt(begin)) end += 3;
            const Piece piece = MakePiece(std::exchange(begin, end), end);
            if (old == _pieces.end() || old->FirstIndex >= slot.FirstIndex + slot.IndexCount)
                old = _pieces.emplace(old);
            *old++ = piece;
        }
    }
    _pieces.erase(old, std::find_if(old, _pieces.end(), [&](const Piece& piece) {
                      return piece.FirstIndex >= slot.FirstIndex + slot.IndexCount;
                  }));
}

Batch::Piece Batch::MakePiece(uint32_t begin, uint32_t end) const {
    const auto indices = std::span(_indices).subspan(begin, end - begin);
    // Vertices between the lowest and the highest index count even if no triangle here uses them,
    // which can widen the bounds but not narrow them.
    const auto [first, last] = std::ranges::minmax(indices);
    Piece piece{begin, end - begin, _vertices[indices[0]].Brush};
    piece.IsOpaque = piece.Brush == Brush::Plain;
    piece.Low = piece.High = _vertices[first].Position;
    for (const Vertex& vertex : std::span(_vertices).subspan(first, last - first + 1)) {
        const Vector3 point = vertex.Position;
        piece.Low = {Vector2::Min(piece.Low.XY(), point.XY()), std::min(piece.Low.Z, point.Z)};
        piece.High = {Vector2::Max(piece.High.XY(), point.XY()), std::max(piece.High.Z, point.Z)};
        piece.IsOpaque &= vertex.Tint[3] == 255;
        piece.Print.Add<Vertex, offsetof(Vertex, HasHole) + 1>(vertex);
    }
    double area = 0;
    for (size_t i = 0; i < indices.size(); i += 3) {
        // Indices count from the lowest one, so 40, 41, 42 and 90, 91, 92 add the same to Print.
        piece.Print.Add(std::array{indices[i] - first, indices[i + 1] - first, indices[i + 2] - first});
        if (!piece.IsOpaque) continue;
        const Vector3 corner = _vertices[indices[i]].Position;
        area +=
            Vector3::Cross(_vertices[indices[i + 1]].Position - corner, _vertices[indices[i + 2]].Position - corner).Z /
            2;
    }
    const Vector3 size = piece.High - piece.Low;
    // Two triangles that form a rectangle of 100 by 50 add up to 5000, the area of the bounds; one
    // alone reaches half. A piece without width or height divides by zero, and the comparison
    // fails.
    piece.FillsItsBounds = piece.IsOpaque && size.Z == 0 && std::abs(std::abs(area) / (size.X * size.Y) - 1) < 1e-5;
    return piece;
}

}  // namespace Vantrell
