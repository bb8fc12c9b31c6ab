#include "simulation/session/state_sync.h"

#include <optional>

namespace Vantrell::Qelm {

void StateSyncResult::Reset() {
    HighestFrameWithNoInputDifferences.clear();
    PlayersWithBrokenChain.clear();
    PlayerInputUpdated.clear();
    FullResyncFrame = 0;
    _entitiesOutOfSync.clear();
    _entitiesUpdated.clear();
}

int StateSyncResult::GetHighestFrameWithNoInputDifferences() const {
    std::optional<int> lowest;
    for (const auto& [id, frame] : HighestFrameWithNoInputDifferences) lowest = std::min(frame, lowest.value_or(frame));
    return lowest.value_or(0);
}

}  // namespace Vantrell::Qelm
