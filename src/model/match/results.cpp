#include "model/match/results.h"

#include "model/account/player_account.h"
#include "model/storage.h"

namespace Vantrell::Game {

const Results::Result* Results::GetLocalPlayerResult() const {
    for (const Result& result : RaceResults) {
        const std::string& playerId = result.Player.PlayerId;
        if (!playerId.empty() && playerId == Storage::Account->PlayerId()) return &result;
    }
    return nullptr;
}

}  // namespace Vantrell::Game
