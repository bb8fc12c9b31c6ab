// For scene files: the friends whom the player can invite, or a word that there are none yet, and at the end the way to
// bring new ones.
#include "app/party/party_module.h"
#include "app/party/party_offer.h"
#include "model/social/friends_state.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "ui/menu/invitations/invite_friend_popup.h"
#include "ui/social/friends/friend_element.h"
#include "widgets/button/qelm_button.h"
#include "widgets/lists/mixed_list.h"

namespace Vantrell::Game {

// Beside a friend's row: who can't be invited has no plus, and the reason instead of what that friend is doing.
class InvitableFriend final : public Component {
public:
    static const ObjectType<InvitableFriend> Type;

    void Set(const Friend& player) {
        const PartyOffer offer = GetPartyOffer(player.PlayerId);
        const bool isInvitable = offer == PartyOffer::Invite;
        _button->SetIsInteractable(isInvitable);
        _sign->SetActive(isInvitable);
        // An invitable friend keeps the text that the row has already.
        if (!isInvitable) _status->SetTerm(std::string(ToLocalizationTerm(offer)));
    }

private:
    Ref<QelmButton> _button;
    Ref<SceneObject> _sign;
    Ref<LocalizedText> _status;
};

const ObjectType<InvitableFriend> InvitableFriend::Type{
    "InvitableFriend",
    Required<&InvitableFriend::_button>(),
    Required<&InvitableFriend::_sign>(),
    Required<&InvitableFriend::_status>(),
};

// Each kind of row is a model with a view, tied to its element by AddKind. Populate builds all the
// models anew whenever party offers change, and the views fill the rows from them.
class InviteFriendList final : public MixedList {
public:
    static const ObjectType<InviteFriendList> Type;

private:
    struct HeaderModel : ModelBase {};
    struct ReferralModel : ModelBase {};
    struct FriendModel : ModelBase {
        // Shares ownership, so the friend stays alive for as long as its row's model, even if the
        // stored list drops it.
        explicit FriendModel(std::shared_ptr<Friend> player) : Player(std::move(player)) {}
        std::shared_ptr<Friend> Player;
    };

    // For rows that are the same for everyone: there is nothing to fill in from the model.
    template <class Model>
    struct FixedView : ViewBase<Model> {
        void Update(const ModelBase&) override {}
    };
    struct FriendView : ViewBase<FriendModel> {
        void Update(const ModelBase& model) override {
            const Friend& player = *ModelToType(model).Player;
            // Captures the row and a copy of the id, not the model, which the next Populate
            // replaces.
            Root->GetComponent<FriendElement>()->Set(player, [row = Root, playerId = player.PlayerId] {
                // Sought before the invitation, which may change the party offers and so rebuild
                // the rows while this still runs. It is null for a list outside such a popup.
                auto* popup = row->GetComponentInParent<InviteFriendPopup>();
                PartyModule::Instance().InviteFriendToParty(playerId);
                if (popup) popup->Hide();
            });
            // Has to follow FriendElement::Set, which would otherwise write the friend's state
            // over the reason.
            Root->GetComponent<InvitableFriend>()->Set(player);
        }
    };

    void OnCreate() override {
        AddKind<FixedView<HeaderModel>>(_headerElement);
        AddKind<FriendView>(_friendElement);
        AddKind<FixedView<ReferralModel>>(_friendReferralElement);
    }
    void OnEnable() override {
        MixedList::OnEnable();
        _changes = FollowPartyOffers([this] { Populate(); });
        // Catches up with what changed while the list was disabled and followed nothing.
        Populate();
    }
    void OnDisable() override {
        MixedList::OnDisable();
        // Lets go of the subscriptions, so that a hidden list isn't rebuilt. OnEnable makes new
        // ones.
        _changes.clear();
    }

    void Populate() {
        std::vector<std::shared_ptr<ModelBase>> rows;
        for (const auto& player : Friend::SortWithoutConsideringState(Storage::Friends->Friends.ToArray())) {
            rows.push_back(std::make_shared<FriendModel>(player));
        }
        // Has to be asked before the referral row is added, or the list would never be empty here.
        // With both elements set, no friends give two rows, header and referral, and three friends
        // give four rows without a header.
        if (rows.empty() && _headerElement) rows.push_back(std::make_shared<HeaderModel>());
        if (_friendReferralElement) rows.push_back(std::make_shared<ReferralModel>());
        Rows.Reset(std::move(rows));
    }

    Ref<SceneObject> _friendElement, _headerElement, _friendReferralElement;
    std::vector<Subscription> _changes;
};

const ObjectType<InviteFriendList> InviteFriendList::Type{
    "InviteFriendList",
    MixedList::Type,
    Required<&InviteFriendList::_friendElement>(),
    Field<&InviteFriendList::_headerElement>(),
    Field<&InviteFriendList::_friendReferralElement>(),
};

}  // namespace Vantrell::Game
