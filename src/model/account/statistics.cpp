/*
 * Counts finished races by game mode and reports milestones as the counts grow. GamesOf maps a
 * mode to one of the private Games members, so that reading and setting go through the same code
 * whatever the mode. A new value is stored first, then the total is checked against the
 * milestones, and the event is raised last, so a listener that asks back gets the new count.
 */
#include "model/account/statistics.h"

#include "model/hooks.h"

namespace Vantrell::Game {

namespace {

constexpr int milestones[] = {20, 10, 5, 3};

void CheckGamesPlayedThisSessionAnalytics(int games) {
    for (const int milestone : milestones) {
        // With 5 races this asks for the events of 5 and of 3, so it relies on LogEventOnce to
        // drop repeats.
        if (games >= milestone) Current<Hooks>().LogEventOnce(Format("played_{0}_games_this_session", milestone));
    }
}

void CheckGamesPlayedTotalAnalytics(int games) {
    for (const int milestone : milestones) {
        // Equality, unlike the session's check: a total that goes from 4 to 6 logs nothing for 5.
        if (games == milestone) Current<Hooks>().LogEventOnce(Format("played_{0}_games_total", milestone));
    }
}

}  // namespace

Statistics::Games Statistics::*Statistics::GamesOf(Qelm::GameMode gameMode) {
    switch (gameMode) {
        case Qelm::GameMode::QuickPlay:
            return &Statistics::_quickPlay;
        case Qelm::GameMode::TwoVsTwo:
            return &Statistics::_twoVsTwo;
        case Qelm::GameMode::Elites:
            return &Statistics::_elites;
        default:
            return nullptr;
    }
}

int Statistics::GetGamesPlayed(Qelm::GameMode gameMode, bool thisSession) const {
    if (!GamesOf(gameMode)) {
        Core::Log::Loggers::System.Error("Asked for games played with gamemode {0}, not implemented yet", gameMode);
        return 0;
    }
    const Games& games = this->*GamesOf(gameMode);
    return thisSession ? games.thisSession : games.allTime.Value();
}

void Statistics::SetGamesPlayed(Qelm::GameMode gameMode, int newValue, bool thisSession) {
    // A mode that isn't counted is ignored without a log entry.
    if (!GamesOf(gameMode)) return;
    Games& games = this->*GamesOf(gameMode);
    if (thisSession) {
        games.thisSession = newValue;
        CheckGamesPlayedThisSessionAnalytics(GetTotalGamesPlayedThisSession());
        games.onThisSessionChanged.Raise(newValue);
    } else {
        games.allTime.Set(newValue);
        CheckGamesPlayedTotalAnalytics(GetTotalGamesPlayed());
        games.onAllTimeChanged.Raise(newValue);
    }
}

void Statistics::ClearSessionStatistics() {
    _quickPlay.thisSession = 0;
    _twoVsTwo.thisSession = 0;
    _videoAdsWatchedThisSession = 0;
}

}  // namespace Vantrell::Game
