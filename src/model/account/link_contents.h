// What a link that opened the game says. Anybody can make one, so nothing in it is trusted.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "foundation/collections/ordered_map.h"

namespace Vantrell::Game {

class LinkContents {
public:
    static constexpr std::string_view RecoveryCode = "recoveryCode";  // a secret
    static constexpr std::string_view OpenScene = "kv9_os";
    static constexpr std::string_view Inviter = "kv9_i";
    static constexpr std::string_view Referral = "kv9_r";  // 1 for an invitation that earns rewards
    static constexpr std::string_view ShareTextVersion = "kv9_stv";

    // Values stay as they stand, percent signs and all. Of a key that is repeated the first counts.
    static LinkContents ParseQueryString(std::string_view link);

    std::optional<std::string> GetText(std::string_view key) const;
    std::optional<int> GetNumber(std::string_view key) const;  // what is no number is logged, and absent
    std::string ToString() const;                              // as JSON, without the secret

private:
    OrderedMap<std::string, std::string> _parameters;
};

}  // namespace Vantrell::Game
