// The values of the style guide: the members of the files in data/style, each under a name of its own.
// In scenes, templates, assets, sprites and those files themselves, "$ink" stands for the value named ink, whatever its
// type, and "$ink/25" for that colour at 25 percent opacity. A name begins with a letter, so "$4.99" stays a text.
#pragma once

#include <string>
#include <string_view>

#include "foundation/json/read_json.h"

namespace Vantrell {

// The JSON text with the values put in; its lines keep their numbers.
std::string FillInStyle(std::string_view json);

// Lists each "$name" that is left in a value after that; true when there was one.
bool FindUnknownStyleValues(const Json::Node& filled, JsonMistakes& mistakes);

}  // namespace Vantrell
