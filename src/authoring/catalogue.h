// The shop's catalogue holds about 430 products, and half of them follow from the others: a title from the texts, an
// icon from an animal, a price in coins and one in gems from a powerup. People write the first half; this adds the
// rest.
#pragma once

#include <string>
#include <string_view>

namespace Vantrell::Authoring {

// Both as in their files, Config/Dynamic/storeConfig.json and texts/en/products.json. Throws JsonError.
std::string CompleteCatalogue(std::string_view store, std::string_view texts);

}  // namespace Vantrell::Authoring
