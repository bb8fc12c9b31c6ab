/*
 * Fills one row of a list with a friend's picture, name, state and marks, and passes a tap on to
 * the callback that the list gave. Set writes every part each time, so a row can be given to
 * another friend without keeping anything of the last one.
 */
#include "ui/menu/invitations/friend_element.h"

#include "model/display/labels.h"
#include "model/display/player_names.h"
#include "platform/objects/object_fields.h"
#include "ui/common/sprites/sprite_mapper.h"

namespace Vantrell::Game {

const ObjectType<FriendElement> FriendElement::Type{
    "FriendElement",
    Required<&FriendElement::_icon>(),
    Required<&FriendElement::_name>(),
    Required<&FriendElement::_status>(),
    Required<&FriendElement::_favouriteIcon>(),
    Required<&FriendElement::_onlineIcon>(),
    Field<&FriendElement::_codeColor>(),
    Operation<&FriendElement::OnClicked>(),
};

void FriendElement::Set(const Friend& player, std::function<void()> onClicked) {
    _icon->SetPlayerIcon(player.Picture);
    _name->SetText(Utils::Extensions::FormatAsUsername(player.Username, player.UsernameCode, _codeColor));
    _status->SetTerm(std::string(Utils::Extensions::ToLocalizationTerm(player.State)));
    QelmSpriteMapper::Instance().TryApplyStatusStyle(*_status, player.State);
    _favouriteIcon->SetActive(player.Favorite);
    _onlineIcon->SetActive(player.IsOnline());
    // Replaces the callback of the friend shown before. With an empty one the row ignores taps.
    _onClicked = std::move(onClicked);
}

void FriendElement::OnClicked() {
    // A copy, since what it does may give this row to another friend.
    if (const std::function<void()> onClicked = _onClicked) onClicked();
}

}  // namespace Vantrell::Game
