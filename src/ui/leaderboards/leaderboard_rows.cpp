/*
 * Fills the rows of a board and the player's own place below it. SetPlace does what all rows
 * share, and each kind's Set calls it, directly or through its base, before adding its own parts.
 * SetEmpty is the other state of the same element: it swaps the data for a text from
 * GetMissingRowTerm that tells why there is no place. Either call switches both containers, so an
 * element may go from one state to the other and back.
 */
#include "ui/leaderboards/leaderboard_rows.h"

#include "avatars/players/names/usernames.h"
#include "model/account/player_account.h"
#include "model/items/animals.h"
#include "model/storage.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "ui/leaderboards/elites_rewards.h"
#include "ui/leaderboards/leaderboard_cache.h"

namespace Vantrell::Game {

const ObjectType<LeaderboardElement> LeaderboardElement::Type{
    "LeaderboardElement",
    Required<&LeaderboardElement::_number>(),
    Required<&LeaderboardElement::_rating>(),
    Field<&LeaderboardElement::_placeDisc>(),
    Field<&LeaderboardElement::_placeColors>(),
    Field<&LeaderboardElement::Highlight>(),
    Required<&LeaderboardElement::DataContainer>(),
    Required<&LeaderboardElement::MissingDataContainer>(),
    Required<&LeaderboardElement::_missingData>(),
    Operation<&LeaderboardElement::OnClick>(),
};
const ObjectType<PlayerLeaderboardElement> PlayerLeaderboardElement::Type{
    "PlayerLeaderboardElement",
    LeaderboardElement::Type,
    Field<&PlayerLeaderboardElement::_level>(),
    Required<&PlayerLeaderboardElement::_username>(),
    Required<&PlayerLeaderboardElement::_clanName>(),
    Required<&PlayerLeaderboardElement::_icon>(),
    Field<&PlayerLeaderboardElement::_ownMark>(),
};
const ObjectType<ElitesLeaderboardElement> ElitesLeaderboardElement::Type{
    "ElitesLeaderboardElement", PlayerLeaderboardElement::Type, Required<&ElitesLeaderboardElement::_rewards>()};
const ObjectType<DuosLeaderboardElement> DuosLeaderboardElement::Type{
    "DuosLeaderboardElement", LeaderboardElement::Type, Required<&DuosLeaderboardElement::_teamName>()};

// In the Elites a missing animal is the reason for either period, so it is tested before the
// period. For teams the period doesn't matter, only whether the mode is unlocked.
std::string GetMissingRowTerm(LeaderboardTime time, Qelm::GameMode gameMode) {
    const bool isCurrent = time == LeaderboardTime::Current;
    switch (gameMode) {
        case Qelm::GameMode::QuickPlay:
            return isCurrent ? "LEADERBOARDS/MISSING_LEAGUE" : "LEADERBOARDS/MISSING_LEAGUE_PREVIOUS";
        case Qelm::GameMode::Elites:
            if (!Storage::Animals->HasEliteAnimal()) return "LEADERBOARDS/NO_ANIMAL_IN_ELITES";
            return isCurrent ? "LEADERBOARDS/REACHED_ELITES_NO_PLAY" : "LEADERBOARDS/DID_NOT_PLAY_ELITES_PREVIOUS";
        case Qelm::GameMode::TwoVsTwo:
            return Storage::Account->HasUnlocked2v2 ? "LEADERBOARDS/NO_DUOS_PLAYED_DESC"
                                                    : "LEADERBOARDS/NO_DUOS_PLAYED_LOCKED";
        default:
            return {};
    }
}

// The id kept here is what Id() gives to the list for highlights and taps, so a row has to pass
// through here before it is asked for.
void LeaderboardElement::SetPlace(const LeaderboardRow& row, std::string id, int rating, std::function<void()> action) {
    _id = std::move(id);
    _action = std::move(action);
    // IndexInList counts from zero: index 0 reads "#1".
    _number->SetText(Format("#{0}", row.IndexInList + 1));
    _rating->SetText(std::to_string(rating));
    if (_placeDisc && !_placeColors.empty()) {
        // With four colours, index 2 takes the third and index 9 is held at 3, the last. The test
        // for an empty list matters, as size() - 1 would wrap around to a huge index.
        _placeDisc->SetColor(_placeColors[std::min<size_t>(row.IndexInList, _placeColors.size() - 1)]);
    }
    DataContainer->SetActive(true);
    MissingDataContainer->SetActive(false);
}

void LeaderboardElement::SetEmpty(LeaderboardTime timeContext, Qelm::GameMode gameMode) {
    DataContainer->SetActive(false);
    MissingDataContainer->SetActive(true);
    _missingData->SetTerm(GetMissingRowTerm(timeContext, gameMode));
}

void LeaderboardElement::OnClick() {
    // The player's own place is set with an empty action, and calling an empty std::function would
    // throw.
    if (_action) _action();
}

void PlayerLeaderboardElement::Set(const LeaderboardPlayerRow& row, std::function<void()> action, LeaderboardContext) {
    SetPlace(row, row.rowId, row.rating, std::move(action));
    Utils::Extensions::SetTextSafe(_level, std::to_string(row.level));
    _username->SetText(row.username);
    _clanName->SetText(row.clanName);
    // The label's whole object goes for a player without a clan, and has to come back when the
    // element is filled with one who has a clan.
    _clanName->GetObject()->SetActive(!row.clanName.empty());
    _icon->SetPlayerIcon(row.icon);
    Utils::Extensions::SafeSetActive(_ownMark, row.rowId == Storage::Account->PlayerId());
}

void ElitesLeaderboardElement::Set(const LeaderboardPlayerRow& row, std::function<void()> action,
                                   LeaderboardContext context) {
    // The base fills the common parts; only the rewards depend on the context, which the base
    // leaves unused.
    PlayerLeaderboardElement::Set(row, std::move(action), context);
    const bool isDivision = context == LeaderboardContext::Division;
    // The same index can stand for different rewards, as a division and the world board are looked
    // up as separate league types.
    _rewards->ShowForIndex(row.IndexInList, isDivision ? ElitesLeagueType::Division : ElitesLeagueType::Global);
}

void DuosLeaderboardElement::Set(const LeaderboardDuosRow& row, std::function<void()> action, LeaderboardContext) {
    // A team's rating is its medals, and its id that of the team, so a tap leads to HighlightTeam
    // and not to a player.
    SetPlace(row, row.teamId, row.medals, std::move(action));
    _teamName->SetText(GetTeamName(row));
}

}  // namespace Vantrell::Game
