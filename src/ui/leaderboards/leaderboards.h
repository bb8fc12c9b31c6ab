// The screen of the boards. Three tabs name the one that is shown: mode, context and period. A tap on a row shows that
// player's or team's animals. Answers go into the cache, and onto the screen only if their board is still the shown
// one.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/online/question.h"
#include "app/screens/base_scene.h"
#include "app/screens/open_screen.h"
#include "ui/elites/league_info.h"
#include "ui/leaderboards/leaderboard_cache.h"

namespace Vantrell {
class LocalizedText;
}

namespace Vantrell::Game {

class DuosLeaderboardElement;
class LeaderboardDisplayStats;
class LeaderboardScrollList;
class LocalizationTimeManager;
class PlayerLeaderboardElement;
class UIAnimal;

struct LeaderboardsArguments {
    static constexpr Scene Screen = Scene::Leaderboards;
    LeaderboardTuple Start;  // for one opening; after that, the screen's own default
};

class Leaderboards final : public BaseScene {
public:
    static const ObjectType<Leaderboards> Type;

    static void SetLeaderboardStartDisplayValues(Qelm::GameMode mode, LeaderboardTime time, LeaderboardContext context);
    static void Load(bool additive) { SceneManager::Load(Scene::Leaderboards, additive, false); }

    const LeaderboardTuple& GetActiveLeaderboardTuple() const { return _active; }
    LeaderboardContext GetCurrentContext() const { return _active.Context; }
    // Whether there is such a tab just now.
    bool IsGameModeTabActive(Qelm::GameMode mode) const;
    bool IsContextTabActive(LeaderboardContext context) const;
    void SetGameModeTab(Qelm::GameMode mode);
    void SetContextTab(LeaderboardContext context);
    void SetTimeTab(LeaderboardTime time);

    const std::string& LastSelectedId() const { return _lastSelectedId; }  // empty for nobody
    void HighlightPlayer(const std::string& playerId);
    void HighlightTeam(const std::string& teamId);
    void ViewProfile(int index);  // which of a team's two
    void OpenLeagueInfoPopup() { LeagueInfo::Load(_active.GameMode); }

    Event<const LeaderboardTuple&> OnTabsChanged;  // also once at the start

private:
    void OnStart() override;
    void SuccessCallback(const Request* request, const Response& response) override;
    void ErrorCallback(const Request* request, const Response& response) override;

    void ShowTabs(const LeaderboardTuple& tuple);
    void Renew();
    void UpdateDisplayedListAndRequest();
    void ShowWithoutBoard(const std::string& noticeTerm);
    void ShowNotice(const std::string& term);
    void ApplyResponseToUI(const LeaderboardPlayerResponse& board);
    void ApplyResponseToUI(const GetDuosLeaderboardResponse& board);
    void ShowFrame(const LeaderboardResponse& board, bool isEmpty);
    bool ShowSelectedPlayer();
    bool ShowSelectedTeam();
    void HideSelected();

    std::vector<Qelm::GameMode> _gameModeTabs;
    std::vector<LeaderboardContext> _contexts;
    Qelm::GameMode _defaultStartGameMode = Qelm::GameMode::QuickPlay;
    LeaderboardTime _defaultStartTime = LeaderboardTime::Current;
    LeaderboardContext _defaultStartContext = LeaderboardContext::Friends;
    Ref<LeaderboardScrollList> _list;
    Ref<PlayerLeaderboardElement> _localPlayerStats, _localEliteStats;
    Ref<DuosLeaderboardElement> _localTeamStats;
    Ref<LeaderboardDisplayStats> _playerStats, _teamStats;
    Ref<LocalizationTimeManager> _timeManager;
    Ref<UIAnimal> _oneRenderer, _twoRenderer;
    Ref<SceneObject> _cup;  // stands on the podium until an animal does
    Ref<LocalizedText> _globalTabText;
    Ref<LocalizedText> _notice;  // in the place of the rows
    Ref<SceneObject> _waiting;
    std::vector<Ref<SceneObject>> _shownWithBoard;

    LeaderboardTuple _active;
    std::string _lastSelectedId;
    LeaderboardCache _cache;
    Question _board, _details;
    std::vector<Subscription> _changes;
};

}  // namespace Vantrell::Game
