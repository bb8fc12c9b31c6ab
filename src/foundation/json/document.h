// A whole JSON text as a tree of values. Only sources include this: the library behind it is large.
#pragma once

#include <nlohmann/json.hpp>
#include <string>
#include <string_view>

#include "foundation/json/read_json.h"

namespace Vantrell::Json {

// The source is what errors name. Throws JsonError.
Node ParseDocument(std::string_view json, std::string_view source);

std::string ToJson(const Node& node, int indent = -1);

}  // namespace Vantrell::Json
