/*
 * Runs the leaderboard screen, from the chosen tabs through the server's answers to the list and
 * the selected animals. Each change of tabs goes through ShowTabs, which sets _active, tells the
 * followers, and then shows a fresh board from the cache or asks for one. Answers come to
 * SuccessCallback, which stores them under the tuple they were asked for and draws those that
 * still fit. A drawn board selects a row, and its details are asked for in turn if the cache lacks
 * them. _active and _lastSelectedId decide what a late answer may still change.
 */
#include "ui/leaderboards/leaderboards.h"

#include <algorithm>

#include "app/online/social_server.h"
#include "app/services/kv_analytics.h"
#include "avatars/presenter/ui_animal.h"
#include "model/season/game_mode_storage.h"
#include "model/social/clans.h"
#include "model/social/friends_state.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "ui/leaderboards/leaderboard_list.h"
#include "ui/leaderboards/leaderboard_rows.h"
#include "ui/leaderboards/leaderboard_stats.h"
#include "ui/profile/player_profile.h"
#include "widgets/labels/time_labels.h"

namespace Vantrell::Game {

const ObjectType<Leaderboards> Leaderboards::Type{
    "Leaderboards",
    BaseScene::Type,
    Field<&Leaderboards::_gameModeTabs>(),
    Field<&Leaderboards::_contexts>(),
    Field<&Leaderboards::_defaultStartGameMode>(),
    Field<&Leaderboards::_defaultStartTime>(),
    Field<&Leaderboards::_defaultStartContext>(),
    Required<&Leaderboards::_list>(),
    Required<&Leaderboards::_localPlayerStats>(),
    Required<&Leaderboards::_localEliteStats>(),
    Required<&Leaderboards::_localTeamStats>(),
    Required<&Leaderboards::_playerStats>(),
    Required<&Leaderboards::_teamStats>(),
    Required<&Leaderboards::_timeManager>(),
    Required<&Leaderboards::_oneRenderer>(),
    Required<&Leaderboards::_twoRenderer>(),
    Required<&Leaderboards::_cup>(),
    Required<&Leaderboards::_globalTabText>(),
    Required<&Leaderboards::_notice>(),
    Required<&Leaderboards::_waiting>(),
    Field<&Leaderboards::_shownWithBoard>(),
    Operation<&Leaderboards::ViewProfile>(),
    Operation<&Leaderboards::OpenLeagueInfoPopup>(),
};

namespace {

void LogBoardTab(Qelm::GameMode mode) { KVAnalytics::LoadScene(Format("Leaderboard_{0}_Tab", mode)); }

// The outfit is compared so that an animal already in the view isn't shown anew, as when a renewed
// board keeps the same player selected.
void ShowBoardAnimal(UIAnimal& view, const Qelm::AnimalState& animal) {
    view.GetObject()->SetActive(true);
    if (view.GetAvatarRenderHelper().GetPreviousOutfit() != animal) view.Show(animal);
}

// A board may come again while the player looks at somebody on it.
template <class Row>
const std::string& SelectedOrFirst(const std::vector<Row>& rows, std::string Row::*id, const std::string& selected) {
    // Falls back to the first row when the selected one is gone or nothing was selected. The rows
    // must not be empty, which callers test, and the result refers into them.
    const auto row = std::ranges::find(rows, selected, id);
    return (row == rows.end() ? rows.front() : *row).*id;
}

}  // namespace

void Leaderboards::SetLeaderboardStartDisplayValues(Qelm::GameMode mode, LeaderboardTime time,
                                                    LeaderboardContext context) {
    // The tuple holds the context before the time, the other way round than the parameters.
    InWorld<LeaderboardsArguments>().Start = {mode, context, time};
}

void Leaderboards::OnStart() {
    // A copy, as the next line overwrites the arguments with the defaults. So a start chosen by
    // another screen holds for one visit, and the next begins at the defaults unless it is chosen
    // again.
    const LeaderboardTuple start = ArgumentsOf<LeaderboardsArguments>().Start;
    SetLeaderboardStartDisplayValues(_defaultStartGameMode, _defaultStartTime, _defaultStartContext);
    LogBoardTab(start.GameMode);
    ShowWithoutBoard("LEADERBOARDS/UNAVAILABLE");
    ShowTabs(start);

    // Boards show clans, and one is of friends alone. Those of the Elites are of a week.
    const auto follow = [this](auto&... changes) {
        (_changes.push_back(changes.Subscribe([this](const auto&...) { Renew(); })), ...);
    };
    FriendsState::List& friends = Storage::Friends->Friends;
    follow(Clans::OnJoinedClan, Clans::OnLeaveClan, friends.OnItemAdded, friends.OnItemRemoved,
           GameModeStorage::OnEliteNewCycle);
}

// What is shown stays until the answer comes.
void Leaderboards::Renew() {
    // All boards are outdated, not just the one shown, so the other tabs ask again as well when
    // they are opened. The details of players and teams are kept.
    _cache.Outdate();
    // Asks directly, since UpdateDisplayedListAndRequest would clear the list while it waits. When
    // the answer comes, the selection and the scroll position are carried over.
    if (const std::optional<Request> request = CreateLeaderboardRequest(_active)) _board.Ask(*request);
}

bool Leaderboards::IsGameModeTabActive(Qelm::GameMode mode) const {
    return std::ranges::count(_gameModeTabs, mode) > 0;
}

bool Leaderboards::IsContextTabActive(LeaderboardContext context) const {
    // In the Elites Division is offered and Friends is not, whatever _contexts holds. Global, and
    // every context of the other modes, depends on that list.
    if (_active.GameMode == Qelm::GameMode::Elites && context != LeaderboardContext::Global) {
        return context == LeaderboardContext::Division;
    }
    return std::ranges::count(_contexts, context) > 0;
}

void Leaderboards::SetGameModeTab(Qelm::GameMode mode) {
    if (mode == _active.GameMode) return;
    LogBoardTab(mode);
    // The mode is set before the contexts are tested, because IsContextTabActive reads it from
    // _active.
    _active.GameMode = mode;
    const auto fallback = mode == Qelm::GameMode::Elites ? LeaderboardContext::Division : LeaderboardContext::Friends;
    // Going from QuickPlay with Friends to the Elites, Friends isn't offered there and Division
    // takes its place. Global stays chosen across the change as long as _contexts lists it.
    ShowTabs({mode, IsContextTabActive(_active.Context) ? _active.Context : fallback, _active.Time});
}

void Leaderboards::SetContextTab(LeaderboardContext context) {
    if (context != _active.Context) ShowTabs({_active.GameMode, context, _active.Time});
}

// The period already shown isn't skipped here: tapping it again drops the selection, takes the
// list back to the top and asks the server if the board is no longer fresh.
void Leaderboards::SetTimeTab(LeaderboardTime time) { ShowTabs({_active.GameMode, _active.Context, time}); }

void Leaderboards::ShowTabs(const LeaderboardTuple& tuple) {
    // The order matters from here on. Followers ask the screen about _active while the event is
    // raised, so it is set first, and the board comes last because a cached one is drawn at once.
    _active = tuple;
    _lastSelectedId.clear();
    // A cached board is drawn without passing through ShowWithoutBoard, so the list is emptied
    // here; otherwise it would keep the scroll position of the board before.
    _list->PopulateEmpty();
    const bool isElites = _active.GameMode == Qelm::GameMode::Elites;
    _globalTabText->SetTerm(isElites ? "LEADERBOARDS/ELITES_LEADERBOARD_WORLD" : "LABEL/GLOBAL");
    OnTabsChanged.Raise(_active);
    UpdateDisplayedListAndRequest();
}

void Leaderboards::UpdateDisplayedListAndRequest() {
    const std::optional<Request> request = CreateLeaderboardRequest(_active);
    // Tested before the cache, so without a connection even a fresh board gives way to the notice.
    if (!request || !SocialServer::Instance().IsConnectedAndAuthenticated()) {
        return ShowWithoutBoard("LEADERBOARDS/UNAVAILABLE");
    }
    if (const LeaderboardCache::Board* cached = _cache.FindFresh(_active)) {
        return std::visit([this](const auto& board) { ApplyResponseToUI(board); }, *cached);
    }
    ShowWithoutBoard("");
    _board.Ask(*request);
}

// Without a notice it waits.
void Leaderboards::ShowWithoutBoard(const std::string& noticeTerm) {
    // Besides clearing the rows this lets the list hide the own place, which would otherwise tell
    // of a board that isn't there.
    _list->PopulateEmpty();
    HideSelected();
    ShowNotice(noticeTerm);
    _waiting->SetActive(noticeTerm.empty());
    for (SceneObject* part : _shownWithBoard) part->SetActive(false);
}

void Leaderboards::SuccessCallback(const Request* request, const Response& response) {
    // Requests for boards and for details both carry the tuple of their board. An answer without
    // such a request can't be placed and is dropped.
    const auto* asked = request ? request->As<LeaderboardRequest>() : nullptr;
    if (!asked) return;
    const LeaderboardTuple& tuple = asked->RequestTuple;
    const auto take = [&](LeaderboardCache::Board answer) {
        // Stored even when the player has gone on to another tab, so that coming back may find it
        // fresh. It is drawn from the stored copy, whose rows Store has numbered.
        const LeaderboardCache::Board& stored = _cache.Store(tuple, std::move(answer));
        if (tuple == _active) std::visit([this](const auto& board) { ApplyResponseToUI(board); }, stored);
    };
    if (const auto* players = response.As<LeaderboardPlayerResponse>()) take(*players);
    if (const auto* teams = response.As<GetDuosLeaderboardResponse>()) take(*teams);

    const auto* player = response.As<LeaderboardDetailsResponse>();
    if (const auto* about = request->As<GetLeaderboardDetailsMessage>(); about && player && player->Details) {
        // Filed under the period of the board, although HighlightPlayer asks for the current one,
        // since FindPlayer looks the player up by the board shown.
        _cache.CachePlayerDetails(about->PlayerId, *player->Details, tuple.Time);
        // When the player has tapped somebody else meanwhile, the details are only kept, and the
        // selection of now stays as it is.
        if (about->PlayerId == _lastSelectedId) ShowSelectedPlayer();
    }
    const auto* team = response.As<GetDuosLeaderboardDetailsResponse>();
    if (const auto* about = request->As<GetDuosLeaderboardDetails>(); about && team && team->Details) {
        _cache.CacheDuosDetails(about->TeamId, *team->Details, tuple.Time);
        if (about->TeamId == _lastSelectedId) ShowSelectedTeam();
    }
}

void Leaderboards::ErrorCallback(const Request* request, const Response& response) {
    const auto* asked = request ? request->As<LeaderboardRequest>() : nullptr;
    // A late failure of another tab leaves the shown board alone. So does a failed request for
    // details, which isn't answered with a board.
    if (asked && asked->RequestTuple == _active && response.As<LeaderboardResponse>()) {
        ShowWithoutBoard("LEADERBOARDS/UNAVAILABLE");
    }
}

void Leaderboards::ApplyResponseToUI(const LeaderboardPlayerResponse& board) {
    // A copy, because ShowFrame clears _lastSelectedId through HideSelected before the selection
    // is looked up again.
    const std::string selected = _lastSelectedId;
    ShowFrame(board, board.PlayerList.empty());
    // Selects before the list is filled, as the new rows read LastSelectedId when they are
    // updated.
    if (!board.PlayerList.empty())
        HighlightPlayer(SelectedOrFirst(board.PlayerList, &LeaderboardPlayerRow::rowId, selected));
    _list->Populate(board, _active.GameMode);

    const bool isElites = _active.GameMode == Qelm::GameMode::Elites;
    PlayerLeaderboardElement& own = isElites ? *_localEliteStats : *_localPlayerStats;
    const bool hasPlace = board.Highlight && (!isElites || board.Highlight->row->rating != 0);
    // The empty action makes the own place deaf to taps. In the Elites a rating of 0 counts as no
    // place, so the reason is shown instead of a rank.
    hasPlace ? own.Set(*board.Highlight->row, {}, _active.Context) : own.SetEmpty(_active.Time, _active.GameMode);
}

void Leaderboards::ApplyResponseToUI(const GetDuosLeaderboardResponse& board) {
    const std::string selected = _lastSelectedId;
    ShowFrame(board, board.TeamList.empty());
    // As for players, the team is chosen after the frame is cleared and before the rows are made.
    if (!board.TeamList.empty()) HighlightTeam(SelectedOrFirst(board.TeamList, &LeaderboardDuosRow::teamId, selected));
    _list->Populate(board);

    DuosLeaderboardElement& own = *_localTeamStats;
    board.Highlight ? own.Set(*board.Highlight->row, {}, _active.Context)
                    : own.SetEmpty(_active.Time, _active.GameMode);
}

void Leaderboards::ShowNotice(const std::string& term) {
    _notice->SetTerm(term);
    _notice->GetObject()->SetActive(!term.empty());
}

void Leaderboards::ShowFrame(const LeaderboardResponse& board, bool isEmpty) {
    HideSelected();
    const bool isOver = _active.Time == LeaderboardTime::Previous;
    // A board with rows clears the notice. An empty one tells whether the period is over or may
    // still fill up.
    ShowNotice(!isEmpty ? "" : isOver ? "LEADERBOARDS/EMPTY_PREVIOUS" : "LEADERBOARDS/EMPTY");
    _waiting->SetActive(false);
    for (SceneObject* part : _shownWithBoard) part->SetActive(true);
    _timeManager->SetSecondsRemaining(board.GetSecondsRemaining());
}

// The server only knows a player's animal of today, whichever period is shown.
void Leaderboards::HighlightPlayer(const std::string& playerId) {
    // The id is stored in the same step, so that rows scrolled into view later and the answer for
    // the details both find the new selection. Until that answer comes, the animal shown before
    // stays.
    _list->ShowSelection(_lastSelectedId = playerId);
    if (ShowSelectedPlayer()) return;
    _details.Ask(GetLeaderboardDetailsMessage{{LeaderboardTime::Current, _active}, playerId});
}

void Leaderboards::HighlightTeam(const std::string& teamId) {
    _list->ShowSelection(_lastSelectedId = teamId);
    if (ShowSelectedTeam()) return;
    // Unlike a player's details, a team's are asked for the period that is shown.
    _details.Ask(GetDuosLeaderboardDetails{{_active.Time, _active}, teamId});
}

bool Leaderboards::ShowSelectedPlayer() {
    // Needs both the row and the details. If either is missing nothing on the screen is touched,
    // and the caller learns from false that it has to ask.
    const auto player = _cache.FindPlayer(_active, _lastSelectedId);
    if (!player) return false;
    _cup->SetActive(false);
    ShowBoardAnimal(*_oneRenderer, player->Shown.Outfit);
    _playerStats->SetPlayerStats(player->Shown, player->Name);
    return true;
}

bool Leaderboards::ShowSelectedTeam() {
    // Both animals come with one answer, so the two views are filled together or not at all.
    const auto team = _cache.FindTeam(_active, _lastSelectedId);
    if (!team) return false;
    _cup->SetActive(false);
    ShowBoardAnimal(*_oneRenderer, team->Shown.playerA.Outfit);
    ShowBoardAnimal(*_twoRenderer, team->Shown.playerB.Outfit);
    _teamStats->SetTeamStats(team->Shown, team->Name);
    return true;
}

void Leaderboards::HideSelected() {
    // With the id cleared, details still under way no longer match a selection and are only
    // cached. Callers that want to restore the selection have to copy it first.
    _lastSelectedId.clear();
    _oneRenderer->GetObject()->SetActive(false);
    _twoRenderer->GetObject()->SetActive(false);
    _cup->SetActive(true);
    _playerStats->SetVisible(false);
    _teamStats->SetVisible(false);
}

void Leaderboards::ViewProfile(int index) {
    if (_lastSelectedId.empty()) return;
    // A player's id is enough to open the profile, so this works before the details are there, and
    // the index isn't used.
    if (_active.GameMode != Qelm::GameMode::TwoVsTwo) return PlayerProfile::Load(_lastSelectedId, true);
    // A team's id opens no profile; the members' ids come with its details, and until these are
    // cached a tap does nothing. Index 0 is playerA, any other playerB.
    if (const auto team = _cache.FindTeam(_active, _lastSelectedId)) {
        PlayerProfile::Load((index == 0 ? team->Shown.playerA : team->Shown.playerB).PlayerId, true);
    }
}

}  // namespace Vantrell::Game
