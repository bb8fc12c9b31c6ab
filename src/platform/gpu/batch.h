// The meshes of many looks in one list of triangles, in the order in which they are painted. Neighbours with the same
// material, surfaces and clip share a draw call. A batch can be kept from frame to frame and mended where a look
// changed; the graphics card then gets only that.
#pragma once

#include <optional>

#include "platform/gpu/fingerprint.h"
#include "platform/gpu/mesh.h"
#include "platform/objects/ref.h"

namespace Vantrell {

class Material;
struct MaterialValues;

// Pixels outside are not drawn.
struct ClipArea {
    Matrix FromWorld;  // to coordinates in which the area's middle is the origin
    Vector2 HalfSize;
    float Radius = 0;
    float Softness = 0;
    int Outer = -1;  // the clip around this one, of which only the upright bounds count
};

// How it stands to the sprite masks that its camera sees.
enum class Masking : uint8_t { None, Inside, Outside, IsMask };
constexpr auto DeclaredNames(Masking) {
    using enum Masking;
    return std::array{std::pair{None, "None"}, std::pair{Inside, "Inside"}, std::pair{Outside, "Outside"}};
}

struct DrawState {
    Ref<const Vantrell::Material> Material{};   // none: the standard one
    const MaterialValues* Overrides = nullptr;  // must stay until the batch is drawn
    int Clip = -1;
    // That of all vertices. The shader then leaves out the others, which is worth a call where many pixels are filled.
    std::optional<Brush> OnlyBrush{};
    Vantrell::Masking Masking = Masking::None;
};

class Batch {
public:
    struct Call {
        DrawState State;
        Mesh::Part Part;
        uint32_t FirstIndex;
    };
    // Where a mesh has gone.
    struct Slot {
        uint32_t FirstVertex = 0, VertexCount = 0, FirstIndex = 0, IndexCount = 0;
        size_t Call = 0;
    };

    // Triangles of one mesh that follow each other and have one brush.
    struct Piece {
        uint32_t FirstIndex = 0, IndexCount = 0;
        Vantrell::Brush Brush = Brush::Plain;
        bool IsOpaque = false, FillsItsBounds = false;  // the second only if it is opaque
        Vector3 Low{}, High{};
        Fingerprint Print{};
    };

    void Clear();
    Slot Add(const Mesh& mesh, const Matrix& matrix, float alpha, const DrawState& state);
    // False when the mesh doesn't fit into the slot; the batch must then be made anew.
    bool Replace(const Slot& slot, const Mesh& mesh, const Matrix& matrix, float alpha, const DrawState& state);
    void SetState(const DrawState& state);  // of all that it holds

    const std::vector<Call>& GetCalls() const { return _calls; }
    std::span<const Piece> GetPieces(const Call& call) const;
    std::vector<ClipArea> Clips;

private:
    friend class Gpu;
    void Write(const Slot& slot, const Mesh& mesh, const Matrix& matrix, float alpha);
    void FindPieces(const Slot& slot, const Mesh& mesh);
    Piece MakePiece(uint32_t begin, uint32_t end) const;

    std::vector<Vertex> _vertices;
    std::vector<uint32_t> _indices;
    std::vector<Call> _calls;
    std::vector<Piece> _pieces;
    bool _isNew = true;         // to the graphics card
    std::vector<Slot> _mended;  // since it was last drawn
    std::shared_ptr<GpuObjects> _onGpu;
};

}  // namespace Vantrell
