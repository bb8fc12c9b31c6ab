// The main menu's panel for who has chosen the Elites: how the season stands, the neighbours on the board, and what the
// own place would win. While it is shown it keeps asking the server. Its template is Elites/Hub.
#include <algorithm>
#include <map>
#include <span>
#include <vector>

#include "app/online/social_server.h"
#include "avatars/players/names/usernames.h"
#include "model/account/player_account.h"
#include "model/messages/leagues.h"
#include "model/remote_config.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "ui/elites/elites_rules.h"
#include "ui/leaderboards/elites_rewards.h"
#include "ui/leaderboards/leaderboards.h"
#include "widgets/popups/popup_bubble.h"

namespace Vantrell::Game {

// One line of the board's excerpt. It holds no state of its own: the hub switches it on or off and
// fills it anew with each answer that has players.
class ElitesHUBElementRow final : public Component {
public:
    static const ObjectType<ElitesHUBElementRow> Type;

    void UpdateElitesHUBElementRow(int position, const LeaderboardPlayerRow& row) {
        _placementOnLeaderboardText->SetText(std::to_string(position));
        _usernameText->SetText(row.username);
        _elitesPointsText->SetText(std::to_string(row.rating));
        _playerIcon->SetPlayerIcon(row.icon);
        // The own line is told by the account's id, not by the name.
        const bool isOwn = row.rowId == Storage::Account->PlayerId();
        _backgroundPanel->SetColor(isOwn ? _panelColorForPlayer : _panelColorForOtherPlayers);
    }

private:
    Ref<Text> _placementOnLeaderboardText, _usernameText, _elitesPointsText;
    Ref<PlayerIcon> _playerIcon;
    Ref<Graphic> _backgroundPanel;
    Color _panelColorForPlayer, _panelColorForOtherPlayers;
};

const ObjectType<ElitesHUBElementRow> ElitesHUBElementRow::Type{
    "ElitesHUBElementRow",
    Required<&ElitesHUBElementRow::_placementOnLeaderboardText>(),
    Required<&ElitesHUBElementRow::_usernameText>(),
    Required<&ElitesHUBElementRow::_elitesPointsText>(),
    Required<&ElitesHUBElementRow::_playerIcon>(),
    Required<&ElitesHUBElementRow::_backgroundPanel>(),
    Field<&ElitesHUBElementRow::_panelColorForPlayer>(),
    Field<&ElitesHUBElementRow::_panelColorForOtherPlayers>(),
};

// Two things drive the panel. Refresh, called by the timer, by a new cycle and by the answer about
// closed windows, picks the container for the season's state and asks for the players.
// SuccessCallback takes the answers and fills the rows and the prizes.
class ElitesHUB final : public Component {
public:
    static const ObjectType<ElitesHUB> Type;

    void OpenLeaderboards() {
        // The start values have to be set before Load. Until an answer has named the division, the
        // global board is chosen.
        Leaderboards::SetLeaderboardStartDisplayValues(
            Qelm::GameMode::Elites, LeaderboardTime::Current,
            IsInDivision() ? LeaderboardContext::Division : LeaderboardContext::Global);
        Leaderboards::Load(true);
    }
    void TogglePopupBubbleRewards() { _rewardsPopupBubble->Show(); }

private:
    void OnCreate() override {
        // Answers to every request come through this event, so SuccessCallback has to sort them by
        // type.
        _answers = SocialServer::OnNetworkSuccessEvent.Subscribe(
            [this](const Request*, const Response& response) { SuccessCallback(response); });
        _newCycles = GameModeStorage::OnEliteNewCycle.Subscribe([this] { Refresh(); });
    }

    void OnEnable() override {
        // A window may have closed while the panel was hidden. The counter forgets what it saw
        // before, and the request below asks the server for the number instead.
        _closedWindows = {};
        // Rows from the last showing may be out of date, so the loading sign comes back until new
        // ones arrive.
        _playersHaveBeenLoaded = false;
        SocialServer::Instance().SendRequest(GetNumberOfElitesWindowsClosedRequest());
        StartRoutine(KeepRefreshing());
    }

    Routine KeepRefreshing() {
        // At least one second, so that a configured 0 or a negative number can't turn the loop
        // into a stream of requests.
        const float interval = static_cast<float>(std::max(1, QelmRemoteConfig::GetRefreshTimeElitesHUB()));
        while (true) {
            Refresh();
            co_await Seconds(interval);
        }
    }

    void Refresh() {
        using enum ElitesHUBState;
        GameModeStorage& elites = *Storage::GameModeStorage;
        // This has to come first: it may raise the number of closed windows, on which the tickets
        // and the season's state below depend.
        _closedWindows.Look(elites);
        _ticketsContainer->SetActive(AreTicketsShown(elites));

        const ElitesHUBState state = GetHubState(elites);
        _beforeSeasonContainer->SetActive(state == BEFORE_SEASON);
        _duringSeasonContainer->SetActive(state == DURING_SEASON);
        _afterSeasonContainer->SetActive(state == AFTER_SEASON);
        _seasonEndTextHeader->SetActive(state != AFTER_SEASON);
        // Only the running season needs the players, so in the other states no request goes out.
        if (state != DURING_SEASON) return;
        // After the first rows have come, later rounds leave them in place while the next answer
        // is awaited.
        ShowSawbladeLoading(!_playersHaveBeenLoaded);
        SocialServer::Instance().SendRequest(GetElitesHUBPlayersRequest());
    }

    void ShowSawbladeLoading(bool isLoading) {
        _loadingSawblade->SetActive(isLoading);
        _placementContainer->SetActive(!isLoading);
        _rewardsContainer->SetActive(!isLoading);
    }

    void SuccessCallback(const Response& response) {
        // The number of closed windows can change the season's state, hence the full Refresh. The
        // players' answer below mustn't call it, because Refresh asks for the players again and
        // the two would chase each other without a pause.
        if (response.As<GetNumberOfElitesWindowsClosedResponse>()) return Refresh();
        const auto* hub = response.As<GetElitesHUBPlayersResponse>();
        if (!hub) return;
        // The group is stored before the header and the prizes are set, as both read it.
        _elitesHubGroup = hub->ElitesHubGroup;
        _globalOrDivisionHeader->SetTerm(IsInDivision() ? "LEADERBOARDS/ELITES_INFO_DIVISION_HEADER"
                                                        : "LEADERBOARDS/ELITES_INFO_WORLD_HEADER");
        // An answer without players still updates the header, but leaves the loading sign or the
        // old rows as they are.
        if (hub->ElitesHUBPlayers.empty()) return;
        _playersHaveBeenLoaded = true;
        ShowSawbladeLoading(false);
        // The map orders the players by place, so the rows fill from the best downwards.
        ShowPlayers({hub->ElitesHUBPlayers.begin(), hub->ElitesHUBPlayers.end()});
    }

    void ShowPlayers(const std::map<int, LeaderboardPlayerRow>& byPlace) {
        size_t index = 0;
        // With five rows and three players, rows 0 to 2 are switched on and 3 and 4 off.
        for (ElitesHUBElementRow* row : _elitesPlayerRows) row->GetObject()->SetActive(index++ < byPlace.size());
        index = 0;
        for (const auto& [place, player] : byPlace) {
            if (index < _elitesPlayerRows.size()) _elitesPlayerRows[index++]->UpdateElitesHUBElementRow(place, player);
            // This stands outside the check for a free row, so the prizes are right even if the
            // own place is beyond the last row.
            if (player.rowId == Storage::Account->PlayerId()) UpdateRewardsListContainer(place);
        }
    }

    // The world's best win their division's prize as well.
    void UpdateRewardsListContainer(int place) {
        // Places count from 1 and prizes from 0: place 1 gives index 0, and a place of 0 or less
        // gives -1. Clamping before the subtraction also keeps the lowest int from overflowing.
        const int index = std::max(place, 0) - 1;
        _globalRewards->GetObject()->SetActive(_elitesHubGroup == ElitesLeagueType::Global);
        _globalRewards->ShowForIndex(index, ElitesLeagueType::Global);
        _divisionRewards->ShowForIndex(index, ElitesLeagueType::Division);
        // Both lists have to be filled by now, since the cut counts their active icons.
        ShowOnlyTheBest();
    }

    // There is room for a few icons of a fair size, and the best come first. The whole board has them all.
    void ShowOnlyTheBest() {
        // An earlier pass may have switched this list off at its end, so it goes on again before
        // its icons are looked at.
        _divisionRewards->GetObject()->SetActive(true);
        std::vector<SceneObject*> icons;
        // The global list goes first, so its icons outlast those of the division when room runs
        // out.
        for (const ElitesRewardIcons* list : {_globalRewards.Get(), _divisionRewards.Get()}) {
            for (SceneObject* icon : list->GetObject()->GetChildren()) {
                if (icon->IsActive()) icons.push_back(icon);
            }
        }
        constexpr size_t room = 4;
        // When there are too many, the label for the rest takes the fourth space. Four icons are
        // all shown; of five, three stay and the label says 2. It therefore never stands for a
        // single icon.
        const size_t shown = icons.size() > room ? room - 1 : icons.size();
        for (SceneObject* icon : std::span(icons).subspan(shown)) icon->SetActive(false);
        // Looked up after the cut: with three global icons and two of the division, none of the
        // division's is left, and its list is hidden.
        const bool hasIcon = std::ranges::any_of(_divisionRewards->GetObject()->GetChildren(), &SceneObject::IsActive);
        _divisionRewards->GetObject()->SetActive(hasIcon);
        _furtherRewards->GetObject()->SetActive(icons.size() > shown);
        _furtherRewards->SetParameter("AMOUNT", static_cast<int>(icons.size() - shown));
    }

    // A group that isn't known yet counts as not in a division, which gives the world's header and
    // board.
    bool IsInDivision() const { return _elitesHubGroup == ElitesLeagueType::Division; }

    Ref<SceneObject> _ticketsContainer, _seasonEndTextHeader;
    Ref<SceneObject> _beforeSeasonContainer, _duringSeasonContainer, _afterSeasonContainer;
    Ref<SceneObject> _loadingSawblade, _placementContainer, _rewardsContainer;
    Ref<LocalizedText> _globalOrDivisionHeader;
    // The number of rows is up to the template; the code copes with fewer rows than players, and
    // with none.
    std::vector<Ref<ElitesHUBElementRow>> _elitesPlayerRows;
    Ref<ElitesRewardIcons> _globalRewards, _divisionRewards;
    Ref<LocalizedText> _furtherRewards;
    Ref<PopupBubble> _rewardsPopupBubble;

    ElitesLeagueType _elitesHubGroup = ElitesLeagueType::None;
    bool _playersHaveBeenLoaded = false;
    ClosedWindowCounter _closedWindows;
    Subscription _answers, _newCycles;
};

const ObjectType<ElitesHUB> ElitesHUB::Type{
    "ElitesHUB",
    Required<&ElitesHUB::_ticketsContainer>(),
    Required<&ElitesHUB::_seasonEndTextHeader>(),
    Required<&ElitesHUB::_beforeSeasonContainer>(),
    Required<&ElitesHUB::_duringSeasonContainer>(),
    Required<&ElitesHUB::_afterSeasonContainer>(),
    Required<&ElitesHUB::_loadingSawblade>(),
    Required<&ElitesHUB::_placementContainer>(),
    Required<&ElitesHUB::_rewardsContainer>(),
    Required<&ElitesHUB::_globalOrDivisionHeader>(),
    Field<&ElitesHUB::_elitesPlayerRows>(),
    Required<&ElitesHUB::_globalRewards>(),
    Required<&ElitesHUB::_divisionRewards>(),
    Required<&ElitesHUB::_furtherRewards>(),
    Required<&ElitesHUB::_rewardsPopupBubble>(),
    Operation<&ElitesHUB::OpenLeaderboards>(),
    Operation<&ElitesHUB::TogglePopupBubbleRewards>(),
};

}  // namespace Vantrell::Game
