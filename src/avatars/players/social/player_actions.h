// What can be done with another player from a slot of the lobby or the podium. The slot names the player; the buttons
// of Widgets/PlayerActions call the rest.
#pragma once

#include <string>
#include <string_view>

#include "platform/text/localized_text.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {

class PlayerActionPopupSocial final : public Component {
public:
    static const ObjectType<PlayerActionPopupSocial> Type;

    void SetPlayerId(std::string playerId);  // a friend isn't offered as one
    void SetKickVisibility();                // a party's leader may, on the main menu

    void SendFriendRequest();
    void ViewProfile();
    void Kick();

    AuthoredEvent<> IsFriendWith;  // once for each button that would have offered it

private:
    void OnEnable() override;
    void OnDisable() override { _answers.End(); }
    bool HasTarget() const;

    Ref<QelmButton> _addFriendButton, _shortcutAddFriendButton, _kickButton;
    std::string _playerId;
    Subscription _answers;
};

// How a button looks that invites somebody to the party. The sign beside it says that they are offline.
void ShowPartyOffer(std::string_view playerId, QelmButton& button, LocalizedText& label, SceneObject& offlineSign);

// And one that asks them for friendship.
void ShowFriendshipOffer(const std::string& playerId, QelmButton& button, LocalizedText& label);

void KickPartyMember(const std::string& playerId);  // only the leader can

}  // namespace Vantrell::Game
