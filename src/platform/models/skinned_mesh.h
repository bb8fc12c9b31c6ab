// A mesh that bones bend. It only lists its pieces, so making and combining meshes costs next to nothing.
#pragma once

#include <memory>

#include "platform/models/mesh_piece.h"

namespace Vantrell {

// Which shells and decals of a blueprint go into a mesh.
struct MeshChoice {
    std::string_view Part;  // all of this part, and all that is worn
    bool HasHat = false;
};

struct SkinnedMesh {
    struct Piece {
        std::shared_ptr<MeshPiece> Triangles;
        std::vector<int> Bones;  // for each of its own, the index in the mesh
        int Slot = 0;            // of the texture array
    };

    static std::shared_ptr<const SkinnedMesh> Of(const Blueprint& blueprint, const MeshChoice& choice);

    void Append(const SkinnedMesh& other, int slot);

    // Whether all pieces are made; those that aren't are made in the background from now on.
    bool Prepare(MeshDetail detail) const;
    bool IsMade(MeshDetail detail) const;

    std::string Name;
    std::vector<Piece> Pieces;
    std::vector<std::string> BoneNames;
    std::vector<Matrix> BindPoses;  // from the mesh to each bone
};

}  // namespace Vantrell
