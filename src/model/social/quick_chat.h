// The faces of the quick chat in a race. The race server has no message for them, so they travel as lines of the
// party's chat, which keeps them out of its own list.
#pragma once

#include <charconv>
#include <optional>
#include <string>
#include <string_view>

namespace Vantrell::Game::QuickChat {

inline constexpr std::string_view Mark = ":face";

inline std::string Write(int messageId) { return std::string(Mark) + std::to_string(messageId) + ":"; }

inline std::optional<int> Read(std::string_view line) {
    if (!line.starts_with(Mark) || !line.ends_with(':')) return {};
    line = line.substr(Mark.size(), line.size() - Mark.size() - 1);
    int messageId = 0;
    const auto [end, error] = std::from_chars(line.data(), line.data() + line.size(), messageId);
    const bool isNumber = error == std::errc() && end == line.data() + line.size();
    return isNumber && messageId > 0 ? std::optional(messageId) : std::nullopt;
}

}  // namespace Vantrell::Game::QuickChat
