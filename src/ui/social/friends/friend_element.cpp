/*
 * Fills a list row with one player and keeps its highlight on whoever is selected. Set stores a
 * copy of the player, writes to the parts that the row has, and then raises OnSetEvent. The two
 * small components further down sit inside a row: when shown they read its current player, and
 * after that they follow the event, since a row may be given to somebody else at any time.
 */
#include "ui/social/friends/friend_element.h"

#include <array>

#include "model/display/labels.h"
#include "model/display/player_names.h"
#include "model/social/friends_state.h"
#include "model/storage.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "widgets/labels/player_words.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

const ObjectType<FriendElement> FriendElement::Type{
    "FriendElement",
    Field<&FriendElement::_icon>(),
    Field<&FriendElement::_name>(),
    Field<&FriendElement::_status>(),
    Field<&FriendElement::_favouriteIcon>(),
    Field<&FriendElement::_notFriendIcon>(),
    Field<&FriendElement::_onlineIcon>(),
    Field<&FriendElement::_codeColor>(),
    Field<&FriendElement::_highlight>(),
    Operation<&FriendElement::OnClicked>(),
};

void ShowOnlineState(LocalizedText& label, PlayerOnlineState state) {
    label.SetTerm(std::string(Utils::Extensions::ToLocalizationTerm(state)));
    QelmSpriteMapper::Instance().TryApplyStatusStyle(label, state);
}

void FriendElement::OnEnable() {
    // The event is shared by all rows, so one selection reaches each row that is enabled: the row
    // with that id lights up and the others go dark. A row without a player counts as not
    // selected.
    _selection = OnSelectEvent.Subscribe(
        [this](const std::string& playerId) { SetHighlight(_friend && _friend->PlayerId == playerId); });
}

void FriendElement::Set(const Friend& player, std::function<void()> onClicked) {
    using namespace Utils::Extensions;
    // Stored before anything is shown, since GetFriend and the listeners of OnSetEvent read this
    // copy.
    _friend = player;
    const bool isFriend = player.IsFriend();
    // Rows differ in what they contain, so each part may be missing and is checked before use.
    if (_icon) _icon->SetPlayerIcon(player.Picture);
    if (_name) _name->SetText(FormatAsUsername(VerbatimName(player.Username), player.UsernameCode, _codeColor));
    if (_status) {
        // Only a friend's status is shown; for anybody else the whole label is hidden.
        _status->GetObject()->SetActive(isFriend);
        ShowOnlineState(*_status, player.State);
    }
    SafeSetActive(_favouriteIcon, player.Favorite);
    SafeSetActive(_notFriendIcon, !isFriend);
    // The online sign needs both: a player who is online but no friend doesn't get it.
    SafeSetActive(_onlineIcon, isFriend && player.IsOnline());
    _onClicked = std::move(onClicked);
    // Comes last, so that listeners find the row complete, with the new callback in place.
    OnSetEvent.Raise(*_friend);
}

void FriendElement::OnClicked() {
    // A copy, since what it does may give this row to another friend.
    if (const std::function<void()> onClicked = _onClicked) onClicked();
}

// For scene files: a label inside a row, for who isn't a friend.
class FriendshipStatus final : public Component {
public:
    static const ObjectType<FriendshipStatus> Type;

private:
    void OnEnable() override {
        // Inactive parents count too, since the row may not be active yet when this looks for it.
        auto* row = GetObject()->GetComponentInParent<FriendElement>(Inactive::Include);
        const auto show = [this, row](const auto&...) { Show(row->GetFriend()); };
        // Two things can change the label: the row gets another player, or a request is sent or
        // withdrawn. The lambda ignores its arguments, so it serves both events, and it asks the
        // row anew each time.
        _changes = {row->OnSetEvent.Subscribe(show), Storage::Friends->AskedPlayers.OnChangedEvent.Subscribe(show)};
        show();
    }
    void OnDisable() override { _changes = {}; }

    void Show(const Friend* player) {
        // A row that has no player yet counts as not asked.
        const bool isAsked = player && Storage::Friends->HasAsked(player->PlayerId);
        GetComponent<LocalizedText>()->SetTerm(isAsked ? "PLAYER_PROFILE/FRIEND_REQUEST_SENT" : "SOCIAL/NOT_A_FRIEND");
    }

    std::array<Subscription, 2> _changes;
};

const ObjectType<FriendshipStatus> FriendshipStatus::Type{"FriendshipStatus"};

// For scene files: an image inside a row that has another sprite and colour for a favourite.
class FavoriteFriendIcon final : public Component {
public:
    static const ObjectType<FavoriteFriendIcon> Type;

private:
    void OnCreate() override {
        _image = GetComponent<Image>();
        if (!_image) return;
        // The look given in the scene is remembered before Set first replaces it; it can't be
        // recovered later.
        _defaultColor = _image->GetColor();
        _defaultIcon = _image->GetSprite();
    }
    void OnEnable() override {
        auto* row = GetObject()->GetComponentInParent<FriendElement>(Inactive::Include);
        // Without an image or a row there is nothing to show, so the component removes itself. Set
        // can therefore use _image unchecked.
        if (!_image || !row) return Destroy();
        // The row may have been filled before this was enabled, and that event won't come again.
        Set(row->GetFriend());
        _changes = row->OnSetEvent.Subscribe([this](const Friend& player) { Set(&player); });
    }
    void OnDisable() override { _changes.End(); }

    void Set(const Friend* player) {
        const bool isFavourite = player && player->Favorite;
        _image->SetColor(isFavourite ? _activeColor : _defaultColor);
        _image->SetSprite(isFavourite ? _activeIcon : _defaultIcon);
        // An image without a sprite is switched off. If the scene gives only the favourite's
        // sprite, the sign shows for favourites and vanishes for the rest.
        _image->SetEnabled(_image->GetSprite() != nullptr);
    }

    Ref<Sprite> _activeIcon;
    Color _activeColor = Color::White;

    Ref<Image> _image;
    Ref<Sprite> _defaultIcon;
    Color _defaultColor;
    Subscription _changes;
};

const ObjectType<FavoriteFriendIcon> FavoriteFriendIcon::Type{
    "FavoriteFriendIcon",
    Field<&FavoriteFriendIcon::_activeIcon>(),
    Field<&FavoriteFriendIcon::_activeColor>(),
};

}  // namespace Vantrell::Game
