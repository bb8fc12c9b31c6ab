// Clothes bring a skeleton of their own: the animal's, with perhaps a few more bones for a cape. Merging the two goes
// by names: what the animal lacks is copied in, and components that follow bones are made again on the animal's.
#pragma once

#include <map>
#include <optional>

#include "platform/objects/component.h"

namespace Vantrell::Game {

using BoneMap = std::map<std::string, Ref<Transform>, std::less<>>;

class IRigMergeable {
public:
    virtual ~IRigMergeable() = default;
    virtual void MergeTo(SceneObject& target) = 0;
};

// On the top of each tree of bones that a merge has copied in.
class DynamicallyMergedBone final : public Component {
public:
    static const ObjectType<DynamicallyMergedBone> Type;
};

struct RigMerge {
    // The bones that were added. Nothing, and an error, when no child of `toMergeRoot` is named like `targetRoot`.
    static std::optional<std::vector<SceneObject*>> Merge(SceneObject& targetRoot, const SceneObject& toMergeRoot);
    // Also lists them, where their names are new.
    static void Merge(SceneObject& targetRoot, const SceneObject& toMergeRoot, BoneMap& boneCache);

    static SceneObject* TryFindChild(const SceneObject& parent, std::string_view name);
};

}  // namespace Vantrell::Game
