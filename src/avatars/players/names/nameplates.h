// Who stands there: the plate of a player with name, clan, icon and the animal's level and trophies (Widgets/Nameplate,
// Widgets/ElitesNameplate), and that of a team of two (Widgets/TeamNameplate). All parts are optional.
#pragma once

#include <span>
#include <string>

#include "avatars/players/bars/level_badges.h"
#include "avatars/players/bars/trophy_bar.h"
#include "avatars/players/names/usernames.h"
#include "model/match/results.h"

namespace Vantrell::Game {

struct NameplateContent {
    std::string PlayerId;
    std::string Username;
    int Code = -1;
    std::string ClanName;
    int AnimalLevel = 1, Trophies = 0, Rank = 1;
    bool ShowName = true;
    bool IsLocalPlayer = false;  // the level then follows the selected animal
};

class PlayerNameplate : public Component {
public:
    static const ObjectType<PlayerNameplate> Type;

    void Set(const NameplateContent& player);
    void SetPlayerIcon(int icon);
    void SetNameFontMaterial(Material* material);
    void SetNameVisible(bool visible);
    void SetMinimal(bool minimal);  // without level and trophies
    void SetBarClearStyle(bool clear);
    SceneObject* TryGetStatContainer() const { return _statContainer; }

    void GoToAnimalUpgrade();  // of the selected animal

protected:
    Ref<PlayerTrophyBar> _trophyBar;

private:
    Ref<SceneObject> _statContainer;
    Ref<PlayerUsername> _playerName;
    Ref<AnimalLevel> _level;
    Ref<PlayerIcon> _icon;
};

class ElitesNameplate final : public PlayerNameplate {
public:
    static const ObjectType<ElitesNameplate> Type;
    void SetMarks(int marks);  // in the place of the trophies
};

class TeamNameplate final : public Component {
public:
    static const ObjectType<TeamNameplate> Type;
    static constexpr std::string_view TeammateParam = "PLAYER_";  // and the member's number, from 1

    struct Member {
        std::string PlayerId, Username;
    };
    using Members = std::span<const Member>;

    // The plate of the local player's team also shows the banners that tell who has won, where anybody has.
    void Set(int rank, int medals, Members members, const Results& results);
    void SetWithoutProgression(Members members, const Results& results);  // for two who met in matchmaking
    void SetTeamName(Members members, const Results& results);
    void SetWinnerBanner() { ShowBanners(true); }
    void SetLooserBanner() { ShowBanners(false); }

private:
    void OnStart() override { ShowBanners(_hasWon); }
    void ShowBanners(std::optional<bool> hasWon);
    std::string StyleName(const Member& member) const;

    Ref<LocalizedText> _teamName;
    Ref<PlayerTrophyBar> _bar;
    std::string _friendStyle, _selfStyle;
    AuthoredEvent<> _myTeamAction, _otherTeamAction;  // once for each member
    Ref<SceneObject> _blueBannerLeft, _redBannerLeft, _blueBannerRight, _redBannerRight;

    std::optional<bool> _hasWon;
};

}  // namespace Vantrell::Game
