// Where a server listens for each of its purposes. One on the player's own machine takes others where these are in use,
// and says which (server_notice.h).
#pragma once

#include <array>
#include <string_view>
#include <utility>

#include "foundation/json/fields.h"

namespace Vantrell::Game {

struct ServerPorts {
    static constexpr ServerPorts Any() { return {0, 0, 0, 0, 0}; }
    bool operator==(const ServerPorts&) const = default;

    int Entry = 6689, Http = 6389, Party = 6788;
    int Udp = 9991, Tcp = 6789;  // of races

    static constexpr auto Fields() {
        return FieldList(Field<&ServerPorts::Entry>(), Field<&ServerPorts::Http>(), Field<&ServerPorts::Party>(),
                         Field<&ServerPorts::Udp>(), Field<&ServerPorts::Tcp>());
    }

    // As programs and people write them.
    static constexpr auto Names() {
        return std::array{std::pair(std::string_view("entry"), &ServerPorts::Entry),
                          std::pair(std::string_view("http"), &ServerPorts::Http),
                          std::pair(std::string_view("party"), &ServerPorts::Party),
                          std::pair(std::string_view("udp"), &ServerPorts::Udp),
                          std::pair(std::string_view("tcp"), &ServerPorts::Tcp)};
    }
};

}  // namespace Vantrell::Game
