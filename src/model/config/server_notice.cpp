#include "model/config/server_notice.h"

#include <sstream>

#include "foundation/format.h"
#include "foundation/living_file.h"

namespace Vantrell::Game {

std::optional<ServerNotice> ServerNotice::Read(std::string_view line) {
    std::istringstream words{std::string(line)};
    std::string word;
    ServerNotice notice;
    if (!(words >> word >> notice.Address) || word != "listening") return {};
    while (words >> word) {
        notice.ForTesters |= word == "testers";
        for (const auto& [name, port] : ServerPorts::Names()) {
            if (word == name) words >> notice.Ports.*port;
        }
    }
    return notice;
}

std::optional<ServerNotice> ServerNotice::Find(const std::filesystem::path& dataFolder) {
    const auto line = LivingFile::Read(dataFolder / FileName);
    return line ? Read(*line) : std::nullopt;
}

std::string ServerNotice::Write() const {
    std::string line = "listening " + Address;
    for (const auto& [name, port] : ServerPorts::Names()) line += Format(" {0} {1}", name, Ports.*port);
    return ForTesters ? line + " testers" : line;
}

}  // namespace Vantrell::Game
