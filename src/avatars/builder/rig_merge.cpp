/*
 * Merges one skeleton into another by the names of its nodes. A walk down both trees copies in
 * what the target lacks and notes the mergeable components of nodes that match; only after it do
 * these components merge, when all the copied bones are in place. The new bones are handed back,
 * and one overload enters them in a name map so that meshes can be bound to them.
 */
#include "avatars/builder/rig_merge.h"

#include <algorithm>

#include "avatars/motion/spring_bone.h"
#include "foundation/log.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<DynamicallyMergedBone> DynamicallyMergedBone::Type{"DynamicallyMergedBone"};

namespace {

struct Merging {
    struct Copy {
        SceneObject* target;
        IRigMergeable* component;
    };

    void AddHierarchy(SceneObject& bone) {
        added.push_back(&bone);
        // Lists the whole copied tree, each node before its children and the last child first.
        for (int i = bone.GetChildCount() - 1; i >= 0; --i) AddHierarchy(*bone.GetChild(i));
    }

    // A tree that is copied has its components with it, so it isn't matched again.
    void MatchChildren(SceneObject& target, const SceneObject& source) {
        std::vector<std::pair<SceneObject*, SceneObject*>> matches;
        for (SceneObject* from : source.GetChildren()) {
            // Copies made in this loop are children of the target too, so a second source child of
            // the same name is matched to the first one's copy.
            if (SceneObject* own = RigMerge::TryFindChild(target, from->Name)) {
                for (IRigMergeable* component : from->GetComponents<IRigMergeable>())
                    copies.push_back({own, component});
                matches.emplace_back(own, from);
                continue;
            }
            SceneObject* copy = from->Clone(&target);
            // Later lookups go by name, so the copy must carry exactly that of its source.
            copy->Name = from->Name;
            copy->AddComponent<DynamicallyMergedBone>();
            AddHierarchy(*copy);
        }
        for (const auto& [own, from] : matches) MatchChildren(*own, *from);
    }

    std::vector<SceneObject*> added;
    std::vector<Copy> copies;
};

}  // namespace

std::optional<std::vector<SceneObject*>> RigMerge::Merge(SceneObject& targetRoot, const SceneObject& toMergeRoot) {
    // Only a direct child will do. Components on this root itself aren't merged, just those on
    // nodes below it.
    const SceneObject* root = TryFindChild(toMergeRoot, targetRoot.Name);
    if (!root) {
        Core::Log::Loggers::Engine.Error("The root {0} of the accessory {1} is missing.", targetRoot.Name,
                                         toMergeRoot.Name);
        return {};
    }
    Merging merging;
    merging.MatchChildren(targetRoot, *root);
    // Springs first, and each kind in the reverse order of its finding.
    std::stable_partition(merging.copies.begin(), merging.copies.end(),
                          [](auto& copy) { return !dynamic_cast<SpringBone*>(copy.component); });
    // The partition has put springs last, so turning the list round puts them first. Spring A,
    // other B, spring C, other D become B, D, A, C and then C, A, D, B.
    std::ranges::reverse(merging.copies);
    for (const auto& [target, component] : merging.copies) component->MergeTo(*target);
    return std::move(merging.added);
}

void RigMerge::Merge(SceneObject& targetRoot, const SceneObject& toMergeRoot, BoneMap& boneCache) {
    const auto added = Merge(targetRoot, toMergeRoot);
    if (!added) return;
    // An entry that exists is kept, so a copied bone can't take the place of the animal's own.
    for (SceneObject* bone : *added) boneCache.try_emplace(bone->Name, &bone->GetTransform());
}

// Looks at direct children only; the first match counts.
SceneObject* RigMerge::TryFindChild(const SceneObject& parent, std::string_view name) {
    for (int i = 0; i < parent.GetChildCount(); ++i) {
        if (parent.GetChild(i)->Name == name) return parent.GetChild(i);
    }
    return nullptr;
}

}  // namespace Vantrell::Game
