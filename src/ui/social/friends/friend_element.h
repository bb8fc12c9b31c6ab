// One player in a list: picture, name, and what a friend is doing. The list says what a tap on it means.
// The template Social/FriendRow is the plain row; others add their own signs to its "body".
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "avatars/players/names/usernames.h"
#include "model/social/friend.h"
#include "platform/text/localized_text.h"
#include "widgets/lists/highlight_element.h"
#include "widgets/sequencer/sequencer.h"

namespace Vantrell::Game {

class FriendElement final : public Component {
public:
    static const ObjectType<FriendElement> Type;
    void Set(const Friend& player, std::function<void()> onClicked);
    const Friend* GetFriend() const { return _friend ? &*_friend : nullptr; }
    void OnClicked();

    // Of all rows in sight, that player's lights up and the others go dark.
    static void OnSelectedFriendChange(const Friend& player) { OnSelectEvent.Raise(player.PlayerId); }
    void SetHighlight(bool selected) { _highlight.SetHighlight(selected); }
    // At once: for a row that has just been given to another player.
    void HardSetSelection(bool selected) { _highlight.HardSetSelection(selected); }
    bool IsHighlighted() const { return _highlight.IsHighlighted(); }

    Event<const Friend&> OnSetEvent;
    static inline Event<std::string> OnSelectEvent;

private:
    void OnEnable() override;
    void OnDisable() override { _selection.End(); }

    Ref<PlayerIcon> _icon;
    Ref<Text> _name;
    Ref<LocalizedText> _status;
    Ref<SceneObject> _favouriteIcon, _notFriendIcon, _onlineIcon;
    Color _codeColor{0.5f, 0.5f, 0.5f, 1};
    HighlightElement _highlight;

    std::optional<Friend> _friend;
    std::function<void()> _onClicked;
    Subscription _selection;
};

// Such as "In a race", in the colour of that state.
void ShowOnlineState(LocalizedText& label, PlayerOnlineState state);

}  // namespace Vantrell::Game
