// The version of the race's rules. Client and game server race together only when theirs are the same.
#pragma once

namespace Vantrell::Qelm {

struct EngineVersion {
    static constexpr const char* Version = "2.4.2";
};

}  // namespace Vantrell::Qelm
