/*
 * Lets a slot act on another player and sets how the matching buttons look. SetPlayerId has to
 * come first: it stores the target that the actions use, and decides which buttons are visible. A
 * successful friend request comes back through the network event, which hides the add buttons. The
 * free functions at the end serve callers that have a player's id but no such slot.
 */
#include "avatars/players/social/player_actions.h"

#include "app/online/social_server.h"
#include "app/party/party_module.h"
#include "app/party/party_offer.h"
#include "foundation/plain_log.h"
#include "model/messages/friends.h"
#include "model/social/friends_state.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "widgets/screens/network_warning.h"
#include "widgets/screens/screen_arguments.h"

namespace Vantrell::Game {

const ObjectType<PlayerActionPopupSocial> PlayerActionPopupSocial::Type{
    "PlayerActionPopupSocial",
    Field<&PlayerActionPopupSocial::_addFriendButton>(),
    Field<&PlayerActionPopupSocial::_shortcutAddFriendButton>(),
    Field<&PlayerActionPopupSocial::_kickButton>(),
    Field<&PlayerActionPopupSocial::IsFriendWith>(),
    Operation<&PlayerActionPopupSocial::SendFriendRequest>(),
    Operation<&PlayerActionPopupSocial::ViewProfile>(),
    Operation<&PlayerActionPopupSocial::Kick>(),
};

// Who has been asked isn't offered again, until the slot is filled anew.
void PlayerActionPopupSocial::OnEnable() {
    SetKickVisibility();
    // Hears successful requests from anywhere, so one sent from another place hides the buttons as
    // well. Comparing ids ignores a late answer about a player who has since been replaced in the
    // slot.
    _answers = SocialServer::OnNetworkSuccessEvent.Subscribe([this](const Request* request, const Response&) {
        const auto* asked = request ? request->As<FriendRequest>() : nullptr;
        if (!asked || asked->PlayerId != _playerId) return;
        for (const QelmButton* button : {_addFriendButton, _shortcutAddFriendButton})
            if (button) button->GetObject()->SetActive(false);
    });
}

void PlayerActionPopupSocial::SetPlayerId(std::string playerId) {
    _playerId = std::move(playerId);
    const bool isFriend = Storage::Friends->IsFriend(_playerId);
    for (const QelmButton* button : {_addFriendButton, _shortcutAddFriendButton}) {
        if (!button) continue;
        button->GetObject()->SetActive(!isFriend);
        // Raised inside the loop, so a slot with both buttons raises it twice for a friend, and a
        // slot with neither doesn't raise it.
        if (isFriend) IsFriendWith.Raise();
    }
    SetKickVisibility();
}

// Worked out when the slot is enabled or filled. The class doesn't follow changes of leader or
// scene, so a caller that sees one has to call this again.
void PlayerActionPopupSocial::SetKickVisibility() {
    if (!_kickButton) return;
    _kickButton->GetObject()->SetActive(!_playerId.empty() && SceneManager::IsSceneLoaded(Scene::MainMenu) &&
                                        PartyModule::IsPartyLeader());
}

bool PlayerActionPopupSocial::HasTarget() const {
    if (!_playerId.empty()) return true;
    Core::Log::WriteLine(Core::Log::Severity::Warning,
                         Format("{0} has not been initialized. Make sure to called {1} to set the target.",
                                GetObject()->GetPath(), "SetPlayerId"));
    return false;
}

void PlayerActionPopupSocial::SendFriendRequest() {
    // The target is checked first, so a slot without one logs its warning and never reaches the
    // connection check.
    if (!HasTarget() || !NetworkWarning::RequireConnection()) return;
    SocialServer::Instance().SendRequest(FriendRequest{.PlayerId = _playerId, .ManuallyAdded = true});
}

void PlayerActionPopupSocial::ViewProfile() {
    if (HasTarget()) OpenScreen(PlayerProfileArguments{.PlayerId = _playerId});
}

void PlayerActionPopupSocial::Kick() { KickPartyMember(_playerId); }

// The offline sign depends on the offer: a player who can't be invited doesn't get it, even when
// offline.
void ShowPartyOffer(std::string_view playerId, QelmButton& button, LocalizedText& label, SceneObject& offlineSign) {
    const PartyOffer offer = GetPartyOffer(playerId);
    button.SetIsInteractable(offer == PartyOffer::Invite);
    label.SetTerm(std::string(ToLocalizationTerm(offer)));
    offlineSign.SetActive(offer == PartyOffer::Invite && !IsOnline(playerId));
}

void ShowFriendshipOffer(const std::string& playerId, QelmButton& button, LocalizedText& label) {
    const bool isAsked = Storage::Friends->HasAsked(playerId);
    button.SetIsInteractable(!isAsked);
    label.SetTerm(isAsked ? "SOCIAL/INVITATION_SENT" : "SOCIAL/ADD_FRIEND");
}

void KickPartyMember(const std::string& playerId) {
    // Checked again here, since leadership may have changed after the button was shown, and
    // callers may have no such button.
    if (!PartyModule::IsPartyLeader()) return;
    PartyServer::PartyServerMessage message;
    // A kick travels as an ordinary departure, and the flag set below tells the two apart.
    message.set_type(PartyServer::PLAYER_LEFT);
    message.mutable_playerleftmessage()->set_playerid(playerId);
    message.mutable_playerleftmessage()->set_waskicked(true);
    PartyModule::Instance().Send(message);
}

}  // namespace Vantrell::Game
