// Makes a controller out of a file below data/animations. A mistake is reported with its line, and the rest is read.
#pragma once

#include "platform/objects/asset.h"

namespace Vantrell {

// Null when there is no such file.
std::unique_ptr<Asset> ReadController(const std::string& name);

}  // namespace Vantrell
