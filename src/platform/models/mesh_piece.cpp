/*
 * Keeps shells and sets of decals in a table under the bytes of their description, so that equal
 * ones share a piece and are meshed once for each detail. MeshPiece::Of finds or adds a piece
 * without meshing it. Get meshes it on the calling thread, and MakeInBackground leaves the same
 * call to two workers. Get may run on several threads at once, but the table and the isOrdered
 * flags have no lock, so Of, CountKept and MakeInBackground belong on one thread.
 */
#include "platform/models/mesh_piece.h"

#include <condition_variable>
#include <deque>
#include <functional>
#include <thread>
#include <unordered_map>
#include <utility>

namespace Vantrell {

namespace {

// Runs jobs in the order they came. At its end a job that has begun is finished, while those still
// waiting are dropped.
class MeshWorkers {
public:
    void Add(std::function<void()> job) {
        std::lock_guard lock(_mutex);
        _jobs.push_back(std::move(job));
        _hasJobs.notify_one();
    }

private:
    std::jthread Start() {
        return std::jthread([this](std::stop_token stop) {
            std::unique_lock lock(_mutex);
            while (_hasJobs.wait(lock, stop, [&] { return !_jobs.empty(); }) && !stop.stop_requested()) {
                // The job is moved out before the lock is released, so that others can add jobs
                // while it runs.
                const auto job = std::move(_jobs.front());
                _jobs.pop_front();
                lock.unlock();
                job();
                lock.lock();
            }
        });
    }

    std::mutex _mutex;
    std::condition_variable_any _hasJobs;
    std::deque<std::function<void()>> _jobs;
    // Last, because Start uses the members above at once, and because the threads must have ended
    // before those members go.
    std::array<std::jthread, 2> _threads{Start(), Start()};
};

// All that decides what a piece looks like.
struct PieceKey {
    std::string bytes;

    // Takes the raw bytes, so it suits only values without pointers; strings are appended by
    // themselves.
    template <class... Plain>
    void Add(const Plain&... values) {
        (bytes.append(reinterpret_cast<const char*>(&values), sizeof values), ...);
    }
    void AddField(const DistanceField& field) {
        // The count keeps neighbouring fields apart: two solids and then one must not read like
        // one and then two.
        Add(field.Solids.size());
        for (const Solid& solid : field.Solids) {
            Add(solid.Is, solid.Joins, solid.Center, solid.Axes, solid.Size, solid.Radius, solid.OtherRadius,
                solid.Squash, solid.Repeat, solid.Blend, solid.Grow, solid.IsMirrored);
            bytes += solid.Bone + ';';
        }
    }
    void AddSurface(const Shell& shell) {
        Add(shell.Color, shell.HostColor, shell.Ink, shell.Push, shell.PushBelow, shell.Fine, shell.Rough);
        AddField(shell.Host);
        Add(shell.Covers.size());
        for (const DistanceField& cover : shell.Covers) AddField(cover);
        // Markings need no count, as nothing follows them in a key.
        for (const auto& [color, where] : shell.Markings) {
            Add(color);
            AddField(where);
        }
    }
    void AddDecal(const Decal& decal) {
        Add(decal.Is, decal.Color, decal.Origin, decal.Aim, decal.Size, decal.Shift, decal.Turn, decal.Layer,
            decal.IsMirrored, decal.Points.size());
        for (const Vector2 point : decal.Points) Add(point);
        bytes += decal.Bone + ';';
    }
};

struct KeptPiece {
    std::shared_ptr<MeshPiece> piece;
    uint64_t lastAskedFor = 0;
};
std::unordered_map<std::string, KeptPiece> keptPieces;

// All rivals of an evening wear something else, so the pieces that no mesh needs any more go in time.
void MakeRoomForPiece() {
    constexpr size_t mostKept = 400;  // some 12 MB; the animals of all screens together need 300
    while (keptPieces.size() >= mostKept) {
        auto oldest = keptPieces.end();
        for (auto i = keptPieces.begin(); i != keptPieces.end(); ++i) {
            // Only the table holds it. A queued job holds its piece too, so that one stays.
            const bool isUnused = i->second.piece.use_count() == 1;
            const bool isOlder = oldest == keptPieces.end() || i->second.lastAskedFor < oldest->second.lastAskedFor;
            if (isUnused && isOlder) oldest = i;
        }
        // With all of them in use the table grows beyond its limit, and later calls shrink it
        // again.
        if (oldest == keptPieces.end()) return;
        keptPieces.erase(oldest);
    }
}

}  // namespace

std::shared_ptr<MeshPiece> MeshPiece::Of(const Shell& shell, std::span<const Decal> decals) {
    PieceKey key;
    key.Add(decals.size(), shell.IsMirrored, shell.Round);
    key.AddField(shell.Body);
    // Decals take only the body from their shell, so a shell of another colour can share them.
    if (decals.empty()) key.AddSurface(shell);
    for (const Decal& decal : decals) key.AddDecal(decal);
    // Before the new piece goes in, which nobody holds yet and which could be thrown out itself.
    if (!keptPieces.contains(key.bytes)) MakeRoomForPiece();
    auto& [piece, lastAskedFor] = keptPieces[std::move(key.bytes)];
    if (!piece) piece = std::make_shared<MeshPiece>(shell, std::vector(decals.begin(), decals.end()));
    static uint64_t questions = 0;
    lastAskedFor = ++questions;
    return piece;
}

size_t MeshPiece::CountKept() { return keptPieces.size(); }

MeshPiece::MeshPiece(Shell shell, std::vector<Decal> decals)
    : _shell(std::move(shell)), _decals(std::move(decals)), _bones(ListBones(_shell, _decals)) {}

void MeshPiece::MakeInBackground(MeshDetail detail) {
    if (IsMade(detail) || std::exchange(_levels[size_t(detail)].isOrdered, true)) return;
    static MeshWorkers workers;
    // The job shares ownership, so the piece outlives its last user until it is meshed.
    workers.Add([piece = shared_from_this(), detail] { piece->Get(detail); });
}

const SkinnedGeometry& MeshPiece::Get(MeshDetail detail) {
    Level& level = _levels[size_t(detail)];
    if (level.isMade) return level.geometry;
    std::call_once(level.making, [&] {
        level.geometry = _decals.empty() ? MeshShell(_shell, detail) : MeshDecals(_shell, _decals, detail);
        // Set last: whoever sees it true may read the geometry without waiting for call_once.
        level.isMade = true;
    });
    return level.geometry;
}

}  // namespace Vantrell
