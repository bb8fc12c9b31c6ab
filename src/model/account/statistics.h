// How many races the player has finished, in all and in this session, which lasts until the app is paused.
// Custom races aren't counted, and the totals leave out Elites.
#pragma once

#include "foundation/event.h"
#include "foundation/within_int.h"
#include "model/preference.h"
#include "simulation/config/game_mode.h"

namespace Vantrell::Game {

class Statistics {
public:
    int GetGamesPlayed(Qelm::GameMode gameMode, bool thisSession) const;
    void SetGamesPlayed(Qelm::GameMode gameMode, int newValue, bool thisSession);
    void IncGamesPlayed(Qelm::GameMode gameMode, bool thisSession) {
        SetGamesPlayed(gameMode, SumWithinInt(GetGamesPlayed(gameMode, thisSession), 1), thisSession);
    }
    int GetTotalGamesPlayed() const { return SumWithinInt(_quickPlay.allTime, _twoVsTwo.allTime); }
    int GetTotalGamesPlayedThisSession() const { return SumWithinInt(_quickPlay.thisSession, _twoVsTwo.thisSession); }

    void IncVideoAdsWatchedThisSession() { ++_videoAdsWatchedThisSession; }
    int GetVideoAdsWatchedThisSession() const { return _videoAdsWatchedThisSession; }

    void ClearSessionStatistics();

    // Each with the new count.
    Event<int> OnGamesPlayedChangedEvent;
    Event<int> OnGamesPlayed2V2ChangedEvent;
    Event<int> OnGamesPlayedElitesChangedEvent;
    Event<int> OnGamesPlayedThisSessionChangedEvent;
    Event<int> OnGamesPlayed2V2ThisSessionChangedEvent;
    Event<int> OnGamesPlayedElitesThisSessionChangedEvent;

    // Of all of the player's teams.
    Preference<int> SumMedalsCached{"sumMedalsCached"};
    Preference<int> BestMedalsCached{"bestMedalsCached"};

private:
    struct Games {
        Preference<int> allTime;
        Event<int>& onAllTimeChanged;
        Event<int>& onThisSessionChanged;
        int thisSession = 0;
    };
    static Games Statistics::*GamesOf(Qelm::GameMode gameMode);  // null for a mode that isn't counted

    Games _quickPlay{Preference<int>("gamesPlayed", 0, Unread::BelowZero), OnGamesPlayedChangedEvent,
                     OnGamesPlayedThisSessionChangedEvent};
    Games _twoVsTwo{Preference<int>("gamesPlayed2v2", 0, Unread::BelowZero), OnGamesPlayed2V2ChangedEvent,
                    OnGamesPlayed2V2ThisSessionChangedEvent};
    Games _elites{Preference<int>("gamesPlayedElites", 0, Unread::BelowZero), OnGamesPlayedElitesChangedEvent,
                  OnGamesPlayedElitesThisSessionChangedEvent};
    int _videoAdsWatchedThisSession = 0;
};

}  // namespace Vantrell::Game
