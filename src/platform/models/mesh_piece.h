// One shell, or the decals on one, as triangles. They are made when they are first wanted, and some are kept for when
// they are wanted again; equal shells share them, whichever recipes they stand in.
#pragma once

#include <atomic>
#include <memory>
#include <mutex>

#include "platform/models/mesher.h"

namespace Vantrell {

class MeshPiece : public std::enable_shared_from_this<MeshPiece> {
public:
    // Without decals it is the shell itself.
    static std::shared_ptr<MeshPiece> Of(const Shell& shell, std::span<const Decal> decals = {});
    static size_t CountKept();

    MeshPiece(Shell shell, std::vector<Decal> decals);

    const std::vector<std::string>& GetBones() const { return _bones; }
    bool IsMade(MeshDetail detail) const { return _levels[size_t(detail)].isMade; }
    void MakeInBackground(MeshDetail detail);
    const SkinnedGeometry& Get(MeshDetail detail);  // makes it, or waits for it

private:
    struct Level {
        bool isOrdered = false;
        std::once_flag making;
        std::atomic<bool> isMade = false;
        SkinnedGeometry geometry;
    };

    Shell _shell;
    std::vector<Decal> _decals;
    std::vector<std::string> _bones;
    std::array<Level, 2> _levels;
};

}  // namespace Vantrell
