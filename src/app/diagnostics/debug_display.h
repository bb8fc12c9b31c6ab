// The testers' board: a table of values that any code may write to, such as round trips and frame rates.
#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "foundation/format.h"

namespace Vantrell::Game {

class DebugDisplay {
public:
    using Entries = std::vector<std::pair<std::string, std::string>>;  // in the order of their first writing

    static void DisplayData(std::string_view id, const auto& value) { Store(id, Format("{0}", value)); }

    static bool HasChanged();  // since the last FetchData
    static const Entries& FetchData();

private:
    static void Store(std::string_view id, std::string text);
};

}  // namespace Vantrell::Game
