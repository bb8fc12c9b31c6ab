// Writes what a tool has changed in an object back into the text of its file. All else stays as it was written, to the
// last space: order, unknown keys, line breaks.
#pragma once

#include <string>
#include <string_view>

#include "platform/objects/component.h"

namespace Vantrell {

// The file's text with the component's fields as they are now. Only those that differ from what the text says change;
// one that the text lacks is added when it differs from the class's own default.
// The object needs an id, and the file has to list the component. Throws std::runtime_error otherwise.
std::string WriteFields(std::string_view file, const Component& component);

}  // namespace Vantrell
