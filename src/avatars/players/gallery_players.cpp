// The little code behind the scenes "GalleryPlayers" and "GalleryProducts": made-up players, a race that is won on
// every press, and things to look at.
#include "avatars/players/bars/experience_bars.h"
#include "avatars/players/names/nameplates.h"
#include "avatars/players/rewards/pass_preview.h"
#include "avatars/players/social/player_actions.h"
#include "model/account/player_account.h"
#include "model/items/item_kinds.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

namespace {

// Fills each widget with fixed, made-up data on start. Win then plays the post-race sequences from
// those same starting values, so every press repeats one race and nothing adds up.
class GalleryPlayers final : public Component {
public:
    static const ObjectType<GalleryPlayers> Type;

    void Win() {
        // The From values must match what OnStart sets, rank 3 with 122 trophies and rank 2 with
        // 44 medals, or the bars jump when a sequence begins. The trophies cross into rank 4,
        // while the medals stay within rank 2.
        _trophies->DoSequence({.RankFrom = 3, .RankTo = 4, .TrophiesFrom = 122, .TrophiesTo = 156});
        _medals->DoSequence({.RankFrom = 2, .RankTo = 2, .TrophiesFrom = 44, .TrophiesTo = 68});
        _level->DoSequence(1, 2, 10, 20);
        _animal->DoSequence(9, 31, -11);
    }

private:
    void OnStart() override {
        _trophies->SetStanding(3, 122);
        _medals->SetStanding(2, 44);
        _level->Set(1, 10, 0, 25);
        _animal->Initialize(0, 25, 9, 0, ShareOfRange(9, 0, 25));

        const PlayerAccount& me = *Storage::Account;
        // The last flag marks the local player, so the plate leaves the 1 given as animal level
        // unused and follows the selected animal.
        _own->Set({me.PlayerId(), me.Username(), me.UsernameCode(), "", 1, 122, 3, true, true});
        // IsLocalPlayer keeps its default of false here, so level 6 is written as given.
        _rival->Set({"rival", "Barnaby", 7, "Night Owls", 6, 395, 7});
        _rival->SetPlayerIcon(11002);
        _rival->SetBarClearStyle(true);
        _actions->SetPlayerId("rival");
        _elite->Set({"elite", "WilhelminaWhisker", 1, "Hedgerow Heroes", 10, 0, 10});
        _elite->SetPlayerIcon(10007);
        // Comes after Set, which gives the same bar a standing with 0 trophies.
        _elite->SetMarks(1840);

        // The first id is the account's own, so the plate takes the team for the local player's
        // and styles both names.
        const TeamNameplate::Member team[] = {{me.PlayerId(), me.Username()}, {"mate", "Clementine"}};
        _team->Set(5, 252, team, Results({}, Qelm::QelmTheme::Forest, {}));
        // Shows the winner's banners whatever the results above say.
        _team->SetWinnerBanner();
    }

    Ref<PlayerTrophyBar> _trophies, _medals;
    Ref<PlayerLevelBar> _level;
    Ref<AnimalExperienceBar> _animal;
    Ref<PlayerNameplate> _own, _rival;
    Ref<PlayerActionPopupSocial> _actions;
    Ref<ElitesNameplate> _elite;
    Ref<TeamNameplate> _team;
};

const ObjectType<GalleryPlayers> GalleryPlayers::Type{
    "GalleryPlayers",
    Required<&GalleryPlayers::_trophies>(),
    Required<&GalleryPlayers::_medals>(),
    Required<&GalleryPlayers::_level>(),
    Required<&GalleryPlayers::_animal>(),
    Required<&GalleryPlayers::_own>(),
    Required<&GalleryPlayers::_rival>(),
    Required<&GalleryPlayers::_actions>(),
    Required<&GalleryPlayers::_elite>(),
    Required<&GalleryPlayers::_team>(),
    Operation<&GalleryPlayers::Win>(),
};

class GalleryProducts final : public Component {
public:
    static const ObjectType<GalleryProducts> Type;
    // A currency is asked for 500 times, because the panel hides its quantity label for an amount
    // of 1.
    void Look(int productId) { PassPreview::Preview(productId, ItemKinds::IsCurrency(productId) ? 500 : 1); }

private:
    // Reaches only panels whose OnCreate has already subscribed.
    void OnStart() override { Look(Items::Coins); }
};

const ObjectType<GalleryProducts> GalleryProducts::Type{"GalleryProducts", Operation<&GalleryProducts::Look>()};

}  // namespace

}  // namespace Vantrell::Game
