#include "simulation/session/engine_version.h"

#include <algorithm>

#include "foundation/log.h"
#include "foundation/text/numbers.h"

namespace Vantrell::Qelm {

bool EngineVersion::ValidEngineVersion(std::string_view text) {
    if (std::ranges::count(text, '.') != VersionComponentCount - 1) return false;
    for (int i = 0; i < VersionComponentCount; ++i) {
        const std::string_view part = text.substr(0, text.find('.'));
        const auto number = ParseNumber<int>(part);
        if (!number) {
            Core::Log::Loggers::Game.Error("This part of an engine version is no number: {0}", part);
            return false;
        }
        if (*number < 0) return false;
        text.remove_prefix(std::min(part.size() + 1, text.size()));
    }
    return true;
}

}  // namespace Vantrell::Qelm
