// For scene files: the large button of a friend's panel. It offers the next step with that player, friendship or party,
// and tells when the server has passed it on.
#include "app/online/social_server.h"
#include "app/party/party_module.h"
#include "model/messages/friends.h"
#include "model/social/friends_state.h"
#include "model/storage.h"
#include "platform/canvas/canvas_group.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "ui/social/friends/friend_profile.h"
#include "widgets/button/qelm_button.h"
#include "widgets/screens/network_warning.h"

namespace Vantrell::Game {

class InviteButton final : public Component {
public:
    static const ObjectType<InviteButton> Type;

    void OnClick() {
        if (!IsOffering() || !NetworkWarning::RequireConnection()) return;
        _state == State::Add ? _friendProfile->SendFriendRequest() : _friendProfile->Invite();
    }

private:
    enum class State { Default, Add, Invite, Party, Sent };

    void OnEnable() override {
        const auto update = [this](const auto&...) { UpdateState(); };
        _changes.push_back(_friendProfile->OnSetEvent.Subscribe([this](const Friend&) { OnFriendChanged(); }));
        _changes.push_back(SocialServer::OnNetworkSuccessEvent.Subscribe<&InviteButton::FollowAnswer>(this));
        _changes.push_back(Storage::Friends->Friends.OnChangedEvent.Subscribe(update));
        _changes.push_back(Storage::Party->PendingSentInvites.OnChangedEvent.Subscribe(update));
        _changes.push_back(PartyModule::OnPlayerJoinedEvent.Subscribe(update));
        _changes.push_back(PartyModule::OnPlayerLeftEvent.Subscribe(update));
        _changes.push_back(PartyModule::OnPartyJoinedEvent.Subscribe(update));
        _changes.push_back(PartyModule::OnLeavePartyEvent.Subscribe(update));
        OnFriendChanged();
    }
    void OnDisable() override { _changes.clear(); }

    void OnFriendChanged() {
        _sentFriendRequest = false;
        UpdateState();
    }

    void FollowAnswer(const Request* request, const Response&) {
        const auto* asked = request ? request->As<FriendRequest>() : nullptr;
        const Friend* player = _friendProfile->GetTargetFriend();
        if (!asked || !player || asked->PlayerId != player->PlayerId) return;
        _sentFriendRequest = true;
        UpdateState();
    }

    void UpdateState() {
        const Friend* player = _friendProfile->GetTargetFriend();
        if (!player) return;
        const std::string& id = player->PlayerId;
        const PartyState& party = *Storage::Party;
        const bool isFriend = player->IsFriend();
        if (isFriend) _sentFriendRequest = false;
        _state = !isFriend                          ? _sentFriendRequest ? State::Sent : State::Add
                 : PartyModule::IsPlayerInParty(id) ? State::Party
                 : party.HasArrivedInvite(id)       ? State::Sent
                                                    : State::Invite;
        _isUnderWay = isFriend && party.HasPendingInvite(id);

        const bool isShown = !player->IsSelf();
        Utils::Extensions::Set(*_canvasGroup, isShown ? 1 : 0, isShown, isShown);
        _button->SetIsInteractable(IsOffering());
        _addView->SetActive(_state == State::Add);
        _inviteView->SetActive(_state == State::Invite);
        _partyView->SetActive(_state == State::Party);
        _sentView->SetActive(_state == State::Sent);
    }

    bool IsOffering() const { return !_isUnderWay && (_state == State::Add || _state == State::Invite); }

    Ref<FriendProfile> _friendProfile;
    Ref<QelmButton> _button;
    Ref<CanvasGroup> _canvasGroup;
    Ref<SceneObject> _addView, _inviteView, _partyView, _sentView;

    State _state = State::Default;
    bool _sentFriendRequest = false, _isUnderWay = false;
    std::vector<Subscription> _changes;
};

const ObjectType<InviteButton> InviteButton::Type{
    "InviteButton",
    Required<&InviteButton::_friendProfile>(),
    Required<&InviteButton::_button>(),
    Required<&InviteButton::_canvasGroup>(),
    Required<&InviteButton::_addView>(),
    Required<&InviteButton::_inviteView>(),
    Required<&InviteButton::_partyView>(),
    Required<&InviteButton::_sentView>(),
    Operation<&InviteButton::OnClick>(),
};

}  // namespace Vantrell::Game
