// What the player races and how the client gets there: the chosen mode, whether UDP gets through, and the region whose
// servers answer fastest. The region may be set and read from any thread.
#pragma once

#include <mutex>
#include <optional>
#include <string>

#include "foundation/event.h"
#include "model/match/match.h"
#include "model/preference.h"

namespace Vantrell::Game {

class GameSettings {
public:
    static constexpr std::string_view HasHadElitesSelectedKey = "HAS_HAD_ELITES_SELECTED_THIS_WINDOW";

    Qelm::GameMode GameMode() const { return _gameMode; }
    void SetGameMode(Qelm::GameMode gameMode);  // a party's leader chooses for all
    bool IsTeamGameMode() const { return IsTeamGameMode(GameMode()); }
    static bool IsTeamGameMode(Qelm::GameMode gameMode) { return gameMode == Qelm::GameMode::TwoVsTwo; }

    bool ForceTcpConnection() const { return _forceTcpConnection; }
    void SetForceTcpConnection(bool force) { _forceTcpConnection.Set(force); }

    // A round of probes begins with a reset, and each reports its round trip in milliseconds. The fastest one wins;
    // where none answers, the region of the round before stays.
    void ResetPreferredRegion();
    bool TrySetPreferredRegion(std::string region, int rtt);
    std::string PreferredRegion() const;  // empty until a probe has answered
    int PreferredRegionRtt() const;       // the largest int until then
    static int PreferredRegionRttThreshold();

    // What a ticket asks for: the player's own choice where there may be one, else the fastest; empty for any.
    std::string GetMatchmakingRegion() const;

    Event<Qelm::GameMode> OnGameModeChanged;

    // Of a custom race.
    int CurrentLevel = -1;  // the map
    bool UseBots = false;
    bool UsePowerUps = true;

    bool LastUdpProbeSuccessful = false;
    std::optional<Game::MatchmakingDeveloperOptions> MatchmakingDeveloperOptions;

private:
    void TellParty(Qelm::GameMode gameMode) const;

    Preference<Qelm::GameMode> _gameMode{"GAME_MODE"};
    Preference<bool, OneOrZero> _forceTcpConnection{"FORCE_TCP"};

    mutable std::mutex _regionLock;
    std::string _preferredRegion;
    int _preferredRegionRtt = std::numeric_limits<int>::max();
};

}  // namespace Vantrell::Game
