// The terms and texts by which players know modes, states and times.
#pragma once

#include <string>
#include <string_view>

#include "foundation/text/durations.h"
#include "model/social/online_state.h"
#include "simulation/config/game_mode.h"

namespace Vantrell::Utils::Extensions {

std::string_view ToLocalizationTerm(Qelm::GameMode gameMode);
std::string_view ToLocalizationTerm(Game::PlayerOnlineState playerOnlineState);

inline std::string ToFormattedTime(int64_t seconds, bool truncated = true) {
    return StringUtils::FormatTime(seconds, truncated);
}
inline std::string ToFormattedChatTime(int64_t seconds) { return StringUtils::FormatChatTime(seconds); }

}  // namespace Vantrell::Utils::Extensions

namespace Vantrell::Utils::Attributes {

// What authors write where they mean no term, or no style of text.
struct LocalizationTermSelectorAttribute {
    static constexpr std::string_view None = "<none>";
    static bool IsValid(std::string_view term);  // neither that nor blank
};
struct TextStyleAttribute {
    static constexpr std::string_view NoStyle = "< None >";
    static bool IsValid(std::string_view style);
};

}  // namespace Vantrell::Utils::Attributes
