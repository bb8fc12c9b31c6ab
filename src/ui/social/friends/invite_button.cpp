// For scene files: the large button of a friend's panel. It offers the next step with that player, friendship or party,
// and tells when the server has passed it on.
#include "app/party/party_offer.h"
#include "avatars/players/social/player_actions.h"
#include "model/social/friends_state.h"
#include "model/storage.h"
#include "platform/canvas/canvas_group.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "platform/text/localized_text.h"
#include "ui/social/friends/friend_profile.h"
#include "widgets/button/qelm_button.h"
#include "widgets/screens/network_warning.h"

namespace Vantrell::Game {

// The target friend lives in the FriendProfile; this button keeps no copy and asks for it at each
// click and each update.
class InviteButton final : public Component {
public:
    static const ObjectType<InviteButton> Type;

    void OnClick() {
        const Friend* player = _friendProfile->GetTargetFriend();
        // The connection is asked for last, so a click that would do nothing anyway never gets
        // that far.
        if (!player || !_button->IsInteractable() || !NetworkWarning::RequireConnection()) return;
        // UpdateState divides by the same question, so a click does what the button offers at that
        // moment.
        player->IsFriend() ? _friendProfile->Invite() : _friendProfile->SendFriendRequest();
    }

private:
    void OnEnable() override {
        // This assignment replaces the whole list, so it must come before the two subscriptions
        // that are added to it.
        _changes = FollowPartyOffers([this] { UpdateState(); });
        _changes.push_back(_friendProfile->OnSetEvent.Subscribe([this](const Friend&) { UpdateState(); }));
        _changes.push_back(Storage::Friends->AskedPlayers.OnChangedEvent.Subscribe([this] { UpdateState(); }));
        // Nothing was followed while the button was disabled, so it catches up once by hand.
        UpdateState();
    }
    void OnDisable() override { _changes.clear(); }

    void UpdateState() {
        const Friend* player = _friendProfile->GetTargetFriend();
        // With nobody chosen the button keeps its last look; OnSetEvent brings the next update.
        if (!player) return;
        const bool isShown = !player->IsSelf();
        // The button is hidden for the player's own entry through the canvas group and not by
        // disabling this component, which would end the subscriptions that can bring it back.
        Utils::Extensions::Set(*_canvasGroup, isShown ? 1 : 0, isShown, isShown);
        if (player->IsFriend()) return ShowPartyOffer(player->PlayerId, *_button, *_label, *_offlineSign);
        // Only the party offer is given this sign to handle. Here it must be switched off, or it
        // could remain from a friend shown before.
        _offlineSign->SetActive(false);
        ShowFriendshipOffer(player->PlayerId, *_button, *_label);
    }

    Ref<FriendProfile> _friendProfile;
    Ref<QelmButton> _button;
    Ref<LocalizedText> _label;
    Ref<CanvasGroup> _canvasGroup;
    Ref<SceneObject> _offlineSign;

    std::vector<Subscription> _changes;
};

const ObjectType<InviteButton> InviteButton::Type{
    "InviteButton",
    Required<&InviteButton::_friendProfile>(),
    Required<&InviteButton::_button>(),
    Required<&InviteButton::_label>(),
    Required<&InviteButton::_canvasGroup>(),
    Required<&InviteButton::_offlineSign>(),
    Operation<&InviteButton::OnClick>(),
};

}  // namespace Vantrell::Game
