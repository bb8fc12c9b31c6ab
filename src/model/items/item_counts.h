// How many of each item: rewards, prices, contents of products, what a player owns. The order is that of the file or
// message, and it counts: the first item of a product stands for it.
#pragma once

#include "foundation/collections/ordered_map.h"

namespace Vantrell::Game {

using ItemCounts = OrderedMap<int, int>;  // by item id

}  // namespace Vantrell::Game
