// One friend in a list: picture, name, and what the friend is doing. The list says what a tap on it means.
#pragma once

#include <functional>

#include "model/social/friend.h"
#include "platform/text/localized_text.h"
#include "ui/players/names/usernames.h"

namespace Vantrell::Game {

class FriendElement final : public Component {
public:
    static const ObjectType<FriendElement> Type;

    void Set(const Friend& player, std::function<void()> onClicked);
    void OnClicked();

private:
    Ref<PlayerIcon> _icon;
    Ref<Text> _name;
    Ref<LocalizedText> _status;
    Ref<SceneObject> _favouriteIcon;
    Ref<SceneObject> _onlineIcon;
    Color _codeColor{0.5f, 0.5f, 0.5f, 1};

    std::function<void()> _onClicked;
};

}  // namespace Vantrell::Game
