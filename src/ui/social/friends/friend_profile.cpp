/*
 * Shows the selected player and passes the buttons' actions on to the friends page. Set stores a
 * copy of the player, draws at once what is known, and asks the server for details if the outfit
 * isn't in the cache. The outfit arrives later through CacheOutfit, which draws it only if that
 * player is still shown. Meanwhile each change among the friends calls Refresh, which updates the
 * copy from the model.
 */
#include "ui/social/friends/friend_profile.h"

#include "app/online/social_server.h"
#include "app/screens/modal_dialogue.h"
#include "avatars/players/names/clan_banner.h"
#include "avatars/players/names/usernames.h"
#include "avatars/presenter/ui_animal.h"
#include "model/display/player_names.h"
#include "model/messages/profiles.h"
#include "model/social/friends_state.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "ui/social/friends/friends.h"
#include "widgets/labels/player_words.h"
#include "widgets/screens/back_key.h"

namespace Vantrell::Game {

// The back key presses a dialogue's red button. Where that is the one which does harm, this takes the key first.
class DismissOnBackKey final : public BackKeyTaker {
public:
    static const ObjectType<DismissOnBackKey> Type;

    // Closes the dialogue without pressing either of its buttons, so the key can't confirm the
    // removal.
    void Execute() override {
        Destroy();
        ModalDialogue::Unload();
    }
};

const ObjectType<DismissOnBackKey> DismissOnBackKey::Type{"DismissOnBackKey", BackKeyTaker::Type};

const ObjectType<FriendProfile> FriendProfile::Type{
    "FriendProfile",
    Required<&FriendProfile::_uiAnimal>(),
    Required<&FriendProfile::_loadingIndicator>(),
    Required<&FriendProfile::_friendButtons>(),
    Required<&FriendProfile::_name>(),
    Required<&FriendProfile::_code>(),
    Required<&FriendProfile::_clanName>(),
    Required<&FriendProfile::_clanBanner>(),
    Required<&FriendProfile::_noClanName>(),
    Required<&FriendProfile::_noClanBanner>(),
    Required<&FriendProfile::_icon>(),
    Required<&FriendProfile::_favoriteFriendToggle>(),
    Operation<&FriendProfile::SetAsFavourite>(),
    Operation<&FriendProfile::ViewProfile>(),
    Operation<&FriendProfile::Remove>(),
};

void FriendProfile::OnEnable() {
    _changes = Storage::Friends->Friends.OnChangedEvent.Subscribe([this] { Refresh(); });
    // Catches up with what changed while the panel was hidden. Before a player is set, it does
    // nothing.
    Refresh();
}

void FriendProfile::Set(Friends& parent, const Friend& player) {
    // Setting the same player again neither redraws nor asks the server. After Clear there is no
    // player to compare with, so the same one is shown again.
    if (_friend == player) return;
    _parent = &parent;
    _friend = player;
    // The player is stored before this, because enabling the object can run OnEnable, whose
    // Refresh reads it.
    GetObject()->SetActive(true);
    Refresh();
    UpdateRender();
    // Asked once the panel is drawn, so name and picture don't wait for the server. A cached
    // outfit saves the request.
    if (!_outfitCache.contains(player.PlayerId)) _details.Ask(GetPlayerDetailsRequest{player.PlayerId});
    OnSetEvent.Raise(*_friend);
}

void FriendProfile::Clear() {
    _friend.reset();
    GetObject()->SetActive(false);
}

// An answer may come after the player has moved on to somebody else. It is kept under its own id
// all the same, and the next Set for that player finds it; a newer outfit replaces the old one.
void FriendProfile::CacheOutfit(const std::string& playerId, const Qelm::AnimalState& outfit) {
    _outfitCache.insert_or_assign(playerId, outfit);
    if (_friend && _friend->PlayerId == playerId) UpdateRender();
}

// The model hears of a new name, picture or clan.
void FriendProfile::Refresh() {
    if (!_friend) return;
    // Only friends are looked up here. For anybody else the copy given to Set stays as it is.
    if (const auto known = Storage::Friends->GetFriendById(_friend->PlayerId)) _friend = *known;
    _name->SetText(VerbatimName(_friend->Username));
    _code->SetText(Format("#{0}", _friend->UsernameCode));
    _icon->SetPlayerIcon(_friend->Picture);
    ShowClan();
    _friendButtons->SetActive(_friend->IsFriend());
    _favoriteFriendToggle->SetSwitch(_friend->Favorite);
}

// Needs a player, which Refresh has checked. The clan's name and banner and their two substitutes
// are always switched as opposites.
void FriendProfile::ShowClan() {
    const std::optional<ClanState>& clan = _friend->ClanState;
    _clanName->GetObject()->SetActive(clan.has_value());
    _clanBanner->GetObject()->SetActive(clan.has_value());
    _noClanName->SetActive(!clan);
    _noClanBanner->SetActive(!clan);
    // The hidden labels keep their old text, which is overwritten before they are shown with
    // another clan.
    if (!clan) return;
    _clanName->SetText(VerbatimName(clan->Name));
    _clanBanner->SetBannerView(clan->Emblem);
}

// Needs a player, as both callers make sure. While the outfit is unknown the animal is hidden, or
// the previous player's would stand under the new name.
void FriendProfile::UpdateRender() {
    const auto outfit = _outfitCache.find(_friend->PlayerId);
    const bool isKnown = outfit != _outfitCache.end();
    _loadingIndicator->SetActive(!isKnown);
    _uiAnimal->GetObject()->SetActive(isKnown);
    if (isKnown) _uiAnimal->Show(outfit->second);
}

// The buttons

void FriendProfile::SendFriendRequest() {
    // The panel may have been cleared, and then there is nobody to act on; the same goes for the
    // other buttons.
    if (_friend) Friends::SendFriendRequest(*_friend);
}

void FriendProfile::Invite() {
    if (_friend) Friends::Invite(*_friend);
}

void FriendProfile::SetAsFavourite(bool isFavourite) {
    if (_friend) Friends::SetFavourite(*_friend, isFavourite);
}

void FriendProfile::ViewProfile() {
    // The page is unknown until Set has run for the first time.
    if (_parent) _parent->InspectSelected();
}

void FriendProfile::Remove() {
    if (!_friend) return;
    // Takes copies of the page and the player, because the dialogue answers later: by then the
    // panel may show somebody else or nobody, and the removal must still concern the player who
    // was named.
    const auto remove = [page = _parent, player = *_friend] {
        Friends::Remove(player);
        if (page && !player.IsFriend()) page->ShowFriendInviteInfoPanel();
    };
    // Only the accepting option carries an action; cancelling just closes.
    ModalDialogue* dialogue = ModalDialogue::ShowInScene(
        "SOCIAL/REMOVE_FRIEND_HEADER", "SOCIAL/REMOVE_FRIEND_BODY", ModalDialogue::Option("MISC/CANCEL"),
        ModalDialogue::Option("SOCIAL/REMOVE_FRIEND_ACCEPT", remove), {}, GetObject()->GetScene());
    // There may be no dialogue to work on, and then nothing has been removed either.
    if (!dialogue) return;
    // Header and body share one parameter, so both name the player with the code, which tells
    // apart players of the same name.
    const TermParameters name{
        {"PLAYER", Utils::Extensions::FormatAsUsername(VerbatimName(_friend->Username), _friend->UsernameCode)}};
    dialogue->SetTitleParams(name);
    dialogue->SetDescriptionParams(name);
    // A child of the dialogue, so that it goes when the dialogue does and doesn't take later
    // presses of the key.
    SceneObject::Create("BackKey", dialogue->GetObject())->AddComponent<DismissOnBackKey>();
}

}  // namespace Vantrell::Game
