// Looks through a whole document, for those who check authored files. Places in it are told as "Steps.2.Target".
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/json/read_json.h"

namespace Vantrell::Json {

// Visits the texts, numbers and flags at such places. In `fields`, * is every entry of a map or list, and # every key
// of a map: "Skins.*.AnimalId".
using FieldVisit = std::function<void(const std::string& place, const std::string& value)>;
void VisitFields(const Node& root, std::string_view fields, const FieldVisit& visit);

// The places of keys that an object has more than once; a reader would keep only one of their values. An element of a
// list that has a "name" is told by that.
std::vector<std::string> FindDoubleKeys(const Node& root);

}  // namespace Vantrell::Json
