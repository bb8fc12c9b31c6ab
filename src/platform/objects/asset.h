// Data that is written by people and shared by whoever names it: colours by id, sounds, configuration of the screens.
// An asset named "Objects/Colors" lies in data/assets/objects/colors.json: {"asset": "IntColorMapper", "_list": [...]}.
// It is loaded when it is first asked for, and exists once, however many screens name it.
// Such a class declares its type like a component does.
#pragma once

#include <string>
#include <string_view>

#include "platform/objects/object_type.h"
#include "platform/objects/ref.h"

namespace Vantrell {

class SceneObject;

class Asset : public Referable {
public:
    const std::string& GetName() const { return _name; }
    const AnyObjectType& GetType() const { return *_type; }

protected:
    virtual void OnLoad() {}  // its fields are read

private:
    friend class AssetList;
    std::string _name;
    const AnyObjectType* _type = nullptr;
};

// Null when there is no such asset, or when it is of another type.
Asset* FindAnyAsset(std::string_view name, const AnyObjectType* type);
template <class T>
T* FindAsset(std::string_view name) {
    return dynamic_cast<T*>(FindAnyAsset(name, &T::Type));
}

// The tree of data/templates/NAME.json, to be cloned; null when there is none. It is in no scene, and none of its
// hooks ever runs.
SceneObject* FindTemplate(std::string_view name);

}  // namespace Vantrell
