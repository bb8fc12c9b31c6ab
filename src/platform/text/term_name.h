// The type of a field that holds a term, so that the check of all files finds one that has no text.
#pragma once

#include "platform/objects/checked_name.h"

namespace Vantrell {

void CheckTermName(const std::string& term);
using TermName = CheckedName<CheckTermName>;

}  // namespace Vantrell
