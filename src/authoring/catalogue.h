// The shop's catalogue holds about 430 products, and half of them follow from the others: a title from the texts, an
// icon from an animal, a price in coins and one in gems from a powerup. People write the first half; this adds the
// rest, what an animal needs beside the catalogue (animal_files.h), and the race's copy of each season.
#pragma once

#include <vector>

#include "authoring/generated_files.h"

namespace Vantrell::Authoring {

// Nothing when something is missing that a person has to write, which is reported.
std::vector<GeneratedFile> CompleteCatalogue(AuthoredData& data);

}  // namespace Vantrell::Authoring
