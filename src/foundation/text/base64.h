// Bytes as text: base64 with the standard alphabet and padding.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Vantrell {

std::string ToBase64(std::span<const uint8_t> bytes);
std::optional<std::vector<uint8_t>> FromBase64(std::string_view text);  // nothing for a text that is none

}  // namespace Vantrell
