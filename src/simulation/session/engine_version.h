// The version of the race's rules. Client and game server race together only when theirs are the same.
#pragma once

#include <string_view>

namespace Vantrell::Qelm {

struct EngineVersion {
    static constexpr const char* Version = "2.4.2";
    static constexpr int VersionComponentCount = 3;

    // Whether it is so many numbers from 0 on, with points between them. A part that is no number is logged.
    static bool ValidEngineVersion(std::string_view text);
};

}  // namespace Vantrell::Qelm
