// What follows from an animal's product and its recipe: texts for its portraits, the assets of its looks, an animator
// for the menus. Each is made once, and people may then change it; only the list of its skins always follows the
// catalogue.
#pragma once

#include <vector>

#include "authoring/generated_files.h"

namespace Vantrell::Authoring {

// The one that comes with its levels; "" when there is none.
std::string FindSkinToEarn(const Json::Node& store, const std::string& animal);

// Reports what the animals and skins of this catalogue still need from a person.
void CheckAnimalsAreComplete(AuthoredData& data, const Json::Node& store);

// A language's texts of all products, with those that are the same for each animal but for its name.
Json::Node CompleteProductTexts(const Json::Node& store, Json::Node texts);

std::vector<GeneratedFile> CompleteAnimalFiles(AuthoredData& data, const Json::Node& store, const Json::Node& texts);

}  // namespace Vantrell::Authoring
