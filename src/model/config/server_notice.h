// What a server on the player's own machine says about itself. It prints this line when it is ready, and keeps it in a
// file beside its world for as long as it lives:
//   listening 127.0.0.1 entry 6689 http 6389 party 6788 udp 9991 tcp 6789 testers
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

#include "model/config/server_ports.h"

namespace Vantrell::Game {

struct ServerNotice {
    static constexpr std::string_view FileName = "listening";

    static std::optional<ServerNotice> Read(std::string_view line);
    static std::optional<ServerNotice> Find(const std::filesystem::path& dataFolder);  // whoever has started the server
    std::string Write() const;

    std::string Address;
    ServerPorts Ports;
    bool ForTesters = false;  // it obeys them
};

}  // namespace Vantrell::Game
