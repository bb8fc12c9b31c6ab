// Copies of one object that are used again: rows, effects, messages. They come active and wait deactivated.
#pragma once

#include <vector>

#include "platform/objects/scene_object.h"

namespace Vantrell {

class ClonePool {
public:
    // New copies become children of the parent, or roots of the active scene.
    explicit ClonePool(SceneObject* original, SceneObject* parent = nullptr) : _original(original), _parent(parent) {}

    SceneObject* Take() {
        while (!_waiting.empty()) {
            const Ref<SceneObject> object = _waiting.back();
            _waiting.pop_back();
            if (!object) continue;  // its scene was closed meanwhile
            object->SetActive(true);
            return object;
        }
        SceneObject* object = _original->Clone(_parent);
        object->SetActive(true);
        return object;
    }

    void Return(SceneObject* object) {
        object->SetActive(false);
        _waiting.emplace_back(object);
    }

private:
    Ref<SceneObject> _original;
    Ref<SceneObject> _parent;
    std::vector<Ref<SceneObject>> _waiting;
};

}  // namespace Vantrell
