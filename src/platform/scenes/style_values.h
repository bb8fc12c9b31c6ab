// The values of the style guide: the members of the files in data/style, each under a name of its own.
// In scenes, templates, assets, sprites and those files themselves, "$ink" stands for the value named ink, whatever its
// type, and "$ink/25" for that colour at 25 percent opacity. A text that names no value, such as "$4.99", stays a text.
#pragma once

#include <string>
#include <string_view>

namespace Vantrell {

// The JSON text with the values put in; its lines keep their numbers.
std::string FillInStyle(std::string_view json);

}  // namespace Vantrell
