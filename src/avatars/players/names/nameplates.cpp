/*
 * Passes a player's or a team's data on to the name, level, icon and trophy widgets of a plate. A
 * part that isn't set is skipped, so one class serves plates with different parts. A team plate
 * first finds out whether the local player is a member; that decides the style of the names, the
 * event raised and whether the banners follow the results. The banner state is remembered, so that
 * it holds when the plate starts after it was filled.
 */
#include "avatars/players/names/nameplates.h"

#include <algorithm>

#include "model/account/player_account.h"
#include "model/items/animals.h"
#include "model/storage.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "platform/text/languages.h"
#include "widgets/labels/player_words.h"
#include "widgets/screens/screen_arguments.h"

namespace Vantrell::Game {

namespace {

using Utils::Extensions::SafeSetActive;

// A member without an id is nobody's match, even while the account's own id is empty too.
bool IsLocalMember(const TeamNameplate::Member& member) {
    return !member.PlayerId.empty() && member.PlayerId == Storage::Account->PlayerId();
}

}  // namespace

const ObjectType<PlayerNameplate> PlayerNameplate::Type{
    "PlayerNameplate",
    Field<&PlayerNameplate::_statContainer>(),
    Field<&PlayerNameplate::_playerName>(),
    Field<&PlayerNameplate::_level>(),
    Field<&PlayerNameplate::_trophyBar>(),
    Field<&PlayerNameplate::_icon>(),
    Operation<&PlayerNameplate::GoToAnimalUpgrade>(),
};

// Has no fields of its own to list; SetMarks writes to the bar that the base type declares.
const ObjectType<ElitesNameplate> ElitesNameplate::Type{"ElitesNameplate", PlayerNameplate::Type};

const ObjectType<TeamNameplate> TeamNameplate::Type{
    "TeamNameplate",
    Field<&TeamNameplate::_teamName>(),
    Field<&TeamNameplate::_bar>(),
    Field<&TeamNameplate::_friendStyle>(),
    Field<&TeamNameplate::_selfStyle>(),
    Field<&TeamNameplate::_myTeamAction>(),
    Field<&TeamNameplate::_otherTeamAction>(),
    Field<&TeamNameplate::_blueBannerLeft>(),
    Field<&TeamNameplate::_redBannerLeft>(),
    Field<&TeamNameplate::_blueBannerRight>(),
    Field<&TeamNameplate::_redBannerRight>(),
};

// A player

void PlayerNameplate::Set(const NameplateContent& player) {
    if (_playerName) _playerName->Set(player.Username, player.Code, player.ClanName, player.ShowName);
    if (_trophyBar) _trophyBar->SetStanding(player.Rank, player.Trophies, player.PlayerId);
    // The level comes last, so a plate without one can leave here.
    if (!_level) return;
    // A slot may have been the local player's before it became somebody else's.
    _level->SetContext(player.IsLocalPlayer ? AnimalLevelContext::SelectedAnimal : AnimalLevelContext::Manual);
    // For the local player AnimalLevel goes unused, as the context set above picks the level.
    if (!player.IsLocalPlayer) _level->Set(player.AnimalLevel, false);
}

void PlayerNameplate::SetPlayerIcon(int icon) {
    if (_icon) _icon->SetPlayerIcon(icon);
}

void PlayerNameplate::SetNameFontMaterial(Material* material) {
    if (_playerName) _playerName->SetFontMaterial(material);
}

void PlayerNameplate::SetNameVisible(bool visible) {
    if (_playerName) _playerName->GetObject()->SetActive(visible);
}

void PlayerNameplate::SetMinimal(bool minimal) { SafeSetActive(_statContainer, !minimal); }

void PlayerNameplate::SetBarClearStyle(bool clear) {
    if (_trophyBar) _trophyBar->SetClearStyle(clear);
}

void PlayerNameplate::GoToAnimalUpgrade() {
    OpenScreen(AnimalDetailsArguments{.AnimalInFocus = Storage::Animals->GetCurrent().id});
}

// Call this after Set, which gives the same bar the player's trophies.
void ElitesNameplate::SetMarks(int marks) {
    if (_trophyBar) _trophyBar->SetText(marks);
}

// A team

void TeamNameplate::Set(int rank, int medals, Members members, const Results& results) {
    SetTeamName(members, results);
    if (_bar) _bar->SetStanding(rank, medals);
}

void TeamNameplate::SetWithoutProgression(Members members, const Results& results) {
    SetTeamName(members, results);
    if (!_bar) return;
    // An empty range from 0 to 0, as there is no progress to show. The dash is written last, so
    // that it takes the place of the number.
    _bar->Set(1, 0, 0, 0);
    _bar->SetClearStyle(true);
    _bar->SetText("-");
}

void TeamNameplate::SetTeamName(Members members, const Results& results) {
    if (!_teamName) return;
    // Must be known before the loop: one local member makes the whole team the player's own, and
    // that settles the style and the event for every name.
    const bool isMine = std::ranges::any_of(members, IsLocalMember);
    for (size_t index = 0; index < members.size(); ++index) {
        const Member& member = members[index];
        // Parameters count from 1, so members 0 and 1 fill PLAYER_1 and PLAYER_2.
        _teamName->SetParameter(Format("{0}{1}", TeammateParam, index + 1),
                                isMine ? StyleName(member) : Verbatim(member.Username));
        (isMine ? _myTeamAction : _otherTeamAction).Raise();
    }
    const std::optional<int> winners = results.GetWinningTeamId();
    // For another team, or while there is no winner, the banners stay as they were.
    if (isMine && winners) ShowBanners(winners == results.GetLocalPlayerTeamId());
}

std::string TeamNameplate::StyleName(const Member& member) const {
    const std::string name = Verbatim(member.Username);
    // In right-to-left languages the name goes without its style.
    return Languages::Get().IsRightToLeft() ? name : InStyle(name, IsLocalMember(member) ? _selfStyle : _friendStyle);
}

void TeamNameplate::ShowBanners(std::optional<bool> hasWon) {
    // OnStart shows this value again. Without it, a result set before the start would be wiped by
    // the empty default.
    _hasWon = hasWon;
    // An empty optional equals neither true nor false, so both loops then switch their pair off
    // and no banner is left.
    for (const auto& banner : {_blueBannerRight, _redBannerLeft}) SafeSetActive(banner, hasWon == true);
    for (const auto& banner : {_blueBannerLeft, _redBannerRight}) SafeSetActive(banner, hasWon == false);
}

}  // namespace Vantrell::Game
