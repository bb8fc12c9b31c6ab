/*
 * Turns the shells and decals of a blueprint that a choice lets in into a mesh that bones move,
 * and joins such meshes. Of passes each piece to AddPiece, which adds to BoneNames and BindPoses
 * together, so that one index serves both. The triangles are shared by pointer and may still be
 * unmade: Prepare starts that work, and IsMade asks how it stands.
 */
#include "platform/models/skinned_mesh.h"

#include <algorithm>
#include <map>

namespace Vantrell {

namespace {

void AddPiece(SkinnedMesh& mesh, std::shared_ptr<MeshPiece> triangles, const Blueprint& blueprint) {
    SkinnedMesh::Piece& piece = mesh.Pieces.emplace_back(SkinnedMesh::Piece{std::move(triangles)});
    for (const std::string& name : piece.Triangles->GetBones()) {
        const auto known = std::ranges::find(mesh.BoneNames, name);
        // For an unknown bone the search ends at the length of the list, which is the index its
        // name gets below. With three names listed, a new one becomes 3.
        piece.Bones.push_back(static_cast<int>(known - mesh.BoneNames.begin()));
        if (known != mesh.BoneNames.end()) continue;
        const int bone = blueprint.FindBone(name);
        const float size = blueprint.Bones[bone].IsSocket ? blueprint.GetSize(bone) : 1;
        mesh.BoneNames.push_back(name);
        mesh.BindPoses.push_back(
            Matrix::FromPlace(blueprint.GetPlace(bone) * RecipeUnit, {}, {size, size, size}).Inverse());
    }
}

}  // namespace

std::shared_ptr<const SkinnedMesh> SkinnedMesh::Of(const Blueprint& blueprint, const MeshChoice& choice) {
    auto mesh = std::make_shared<SkinnedMesh>();
    mesh->Name = choice.Part;
    const auto isChosen = [&](const auto& item) { return item.IsWorn || item.Part == choice.Part; };
    for (const Shell& shell : blueprint.Shells) {
        if (shell.Body.GetBounds().IsEmpty() || (shell.IsHatless && choice.HasHat)) continue;
        if (isChosen(shell)) {
            Shell visible = shell;
            for (const Shell& other : blueprint.Shells) {
                // Hatless shells never count as covers, so a shell has the same covers with a hat
                // and without.
                const bool isSolid = isChosen(other) && !other.IsHatless && !other.IsSeeThrough;
                const bool fits = other.Wraps == shell.Name && other.IsMirrored == shell.IsMirrored;
                if (isSolid && fits) visible.Covers.push_back(other.Body);
            }
            AddPiece(*mesh, MeshPiece::Of(visible), blueprint);
        }
        // A piece for each bone, so that what is hidden by its bone costs nothing.
        std::map<std::string_view, std::vector<Decal>> byBone;
        for (const Decal& decal : blueprint.Decals) {
            // Decals are chosen on their own account, so a worn one is added even where its shell
            // is not.
            if (decal.Shell == shell.Name && isChosen(decal)) byBone[decal.Bone].push_back(decal);
        }
        for (const auto& [bone, decals] : byBone) AddPiece(*mesh, MeshPiece::Of(shell, decals), blueprint);
    }
    return mesh;
}

void SkinnedMesh::Append(const SkinnedMesh& other, int slot) {
    for (Piece piece : other.Pieces) {
        // BoneNames must still have its old length here: after 5 bones, the other mesh's bone 2
        // becomes 7. Names that both meshes have are listed twice.
        for (int& bone : piece.Bones) bone += static_cast<int>(BoneNames.size());
        piece.Slot = slot;
        Pieces.push_back(std::move(piece));
    }
    BoneNames.insert(BoneNames.end(), other.BoneNames.begin(), other.BoneNames.end());
    BindPoses.insert(BindPoses.end(), other.BindPoses.begin(), other.BindPoses.end());
}

bool SkinnedMesh::Prepare(MeshDetail detail) const {
    // Asks all pieces first, because IsMade stops at the first unmade one.
    for (const Piece& piece : Pieces) piece.Triangles->MakeInBackground(detail);
    return IsMade(detail);
}

bool SkinnedMesh::IsMade(MeshDetail detail) const {
    return std::ranges::all_of(Pieces, [&](const Piece& piece) { return piece.Triangles->IsMade(detail); });
}

}  // namespace Vantrell
