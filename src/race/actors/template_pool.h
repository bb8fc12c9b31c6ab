// Copies of templates that wait, inactive, to be used again, so that a race clones nothing once it is under way.
// They lie below one parent and end with it.
#pragma once

#include <unordered_map>
#include <vector>

#include "platform/objects/scene_object.h"

namespace Vantrell::Game {

class TemplatePool {
public:
    explicit TemplatePool(SceneObject& parent) : _parent(parent) {}

    // One that waits, or else a new one; inactive in either case. Its user sets anew whatever the last one changed.
    SceneObject& Get(SceneObject& original);
    void Release(SceneObject& instance);  // twice is as once
    void Fill(SceneObject& original, int waiting);

    int GetPooledCount(const SceneObject& original) const;

private:
    SceneObject& _parent;
    std::unordered_map<const SceneObject*, std::vector<SceneObject*>> _waiting;  // by template
    std::unordered_map<const SceneObject*, const SceneObject*> _originals;       // by copy
};

}  // namespace Vantrell::Game
