// What the texts in a file refer to. While a file is read, "#id" means an object of that file.
#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>

#include "platform/objects/scene_object.h"

namespace Vantrell {

// "Sequencer[1]" is the second component of that class; without a number it is the first. Null when there is none.
Component* FindNumbered(std::span<Component* const> components, std::string_view text);

// "other/pole" is the object "pole" inside of "other", which is the start itself or inside of it. Null when there is
// none.
SceneObject* FindByIds(SceneObject& start, std::string_view path);

// The end of a message about an asset or template that wasn't found: the file that may have been meant, if any.
std::string HintAtFile(std::string_view name);

class ReferenceScope {
public:
    using Finder = std::function<SceneObject*(std::string_view id)>;  // without the "#"; null when there is none
    explicit ReferenceScope(Finder find);
    ~ReferenceScope();
    ReferenceScope(const ReferenceScope&) = delete;
    ReferenceScope& operator=(const ReferenceScope&) = delete;

    static SceneObject* Find(std::string_view id);

private:
    Finder _find;
    ReferenceScope* _before;
};

}  // namespace Vantrell
