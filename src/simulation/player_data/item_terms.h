// The terms of the texts about an item; its id (item_ids.h) is all that they need.
#pragma once

#include <string>

#include "foundation/format.h"

namespace Vantrell {

inline std::string NameTermOf(int itemId) { return Format("PRODUCTS/{0}", itemId); }
inline std::string DescriptionTermOf(int itemId) { return Format("PRODUCTS/{0}_DESC", itemId); }

}  // namespace Vantrell
