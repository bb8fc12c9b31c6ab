/*
 * Keeps one copy of an asset and one use count for each pair of object type and id, both held by a
 * system of the current world. Registering and unregistering go through Count, which in Automatic
 * mode sweeps after a decrease. The sweep moves unused copies to a waiting list, and the Destroy
 * stage empties that list, so a pointer handed out earlier in the frame stays valid until then.
 */
#include "avatars/catalogue/resource_cache.h"

#include <map>

#include "foundation/log.h"
#include "platform/frame/world.h"
#include "platform/objects/object_fields.h"
#include "platform/scenes/asset_list.h"

namespace Vantrell::Game {

namespace {

class LoadedResources final : public FrameSystem {
public:
    static const FrameSystemType<LoadedResources> Type;
    static LoadedResources& Get() { return Current<World>().Get<LoadedResources>(); }
    void Run(FrameStage) override { Unloaded.clear(); }

    std::map<std::pair<const AnyObjectType*, int>, ResourceAllocationTracker::ReferenceTracker> Trackers;
    std::vector<std::unique_ptr<Asset>> Unloaded;
    ResourceAllocationTracker::CleanUpMode Mode{};
};
const FrameSystemType<LoadedResources> LoadedResources::Type({FrameStage::Destroy});

// Copies just the fields that the object's type declares. A member outside that list keeps what
// Make gave it.
std::unique_ptr<Asset> CopyOf(const Asset& original) {
    struct : CopiedObjects {
        Referable* FindCopy(const Referable*) const override { return nullptr; }
    } nothingElse;
    auto copy = AssetList::Make(original.GetType());
    for (const FieldEntry* field : original.GetType().GetFields()) {
        field->operations->copy(original, *copy, field->place, nothingElse);
    }
    return copy;
}

}  // namespace

ResourceAllocationTracker::CleanUpMode& ResourceAllocationTracker::ResourceCleanUpMode() {
    return LoadedResources::Get().Mode;
}

ResourceAllocationTracker::ReferenceTracker& ResourceAllocationTracker::GetTracker(const AnyObjectType& type, int id) {
    return LoadedResources::Get().Trackers[{&type, id}];
}

Asset* ResourceAllocationTracker::GetOrLoad(const AnyObjectType& type, int id, const std::string& resourcePath) {
    ReferenceTracker& tracker = GetTracker(type, id);
    // A skin is kept by its own id alone, yet exists only in the folder of its animal.
    const Asset* original = FindAnyAsset(resourcePath, &type);
    // The type must match exactly, because GetOrLoadAsset casts the result to it without a check.
    // This comes before the look at the cached copy, so a wrong path gives null even for an id
    // that is already loaded.
    if (!original || &original->GetType() != &type) {
        Core::Log::Loggers::System.Info("Failed to load resource at path: {0}", resourcePath);
        return nullptr;
    }
    if (!tracker.Asset) tracker.Asset = CopyOf(*original);
    return tracker.Asset.get();
}

int ResourceAllocationTracker::Count(const AnyObjectType& type, int id, int change) {
    // The change comes before the sweep, which thus sees the new count and can unload this very
    // object. A change of 0 only reads the count.
    const int count = GetTracker(type, id).ReferenceCount += change;
    if (change < 0 && ResourceCleanUpMode() == CleanUpMode::Automatic) UnloadUnusedAssets();
    return count;
}

int ResourceAllocationTracker::UnloadUnusedAssets(const AnyObjectType* onlyOfType) {
    LoadedResources& resources = LoadedResources::Get();
    int count = 0;
    for (auto& [key, tracker] : resources.Trackers) {
        // A count of -1 is as unused as 0. The tracker stays in the map without its asset, and the
        // next GetOrLoad fills it again.
        if (tracker.ReferenceCount > 0 || !tracker.Asset || (onlyOfType && key.first != onlyOfType)) continue;
        resources.Unloaded.push_back(std::move(tracker.Asset));
        ++count;
    }
    return count;
}

void ResourceAllocationTracker::Reset() {
    LoadedResources& resources = LoadedResources::Get();
    // The counts go too: a rig registered before this and unregistered after it leaves its new
    // tracker at -1.
    for (auto& [key, tracker] : std::exchange(resources.Trackers, {})) {
        resources.Unloaded.push_back(std::move(tracker.Asset));
    }
}

}  // namespace Vantrell::Game
