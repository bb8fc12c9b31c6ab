// What may follow the program's name.
#pragma once

#include <string>
#include <string_view>

#include "foundation/command_line.h"

namespace Vantrell::Game {

struct GameOptions {
    static constexpr std::string_view Usage = R"(Usage: vantrell [OPTION]...
  --profile NAME   play as another player of this machine (letters, digits, - and _)
  --link ADDRESS   open a link, such as a friend's invitation
  --tester         with the testers' tools
  --help           this text
)";

    // Throws std::invalid_argument, with Usage as its message, for a profile name that is empty or
    // has a letter such as / or a dot in it.
    static GameOptions Read(CommandLine words);

    // Empty only without --profile, since Read refuses an empty name.
    std::string Profile;
    std::string Link;
    bool ForTesters = false;
    bool WantsHelp = false;
};

}  // namespace Vantrell::Game
