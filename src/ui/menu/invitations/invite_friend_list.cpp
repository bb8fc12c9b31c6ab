// For scene files: the friends whom the player can invite, or a word that there are none yet, and at the end the way to
// bring new ones.
#include "app/party/party_module.h"
#include "model/social/friends_state.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "ui/menu/invitations/invite_friend_popup.h"
#include "ui/social/friends/friend_element.h"
#include "widgets/lists/mixed_list.h"

namespace Vantrell::Game {

class InviteFriendList final : public MixedList {
public:
    static const ObjectType<InviteFriendList> Type;

private:
    struct HeaderModel : ModelBase {};
    struct ReferralModel : ModelBase {};
    struct FriendModel : ModelBase {
        explicit FriendModel(std::shared_ptr<Friend> player) : Player(std::move(player)) {}
        std::shared_ptr<Friend> Player;
    };

    template <class Model>
    struct FixedView : ViewBase<Model> {
        void Update(const ModelBase&) override {}
    };
    struct FriendView : ViewBase<FriendModel> {
        void Update(const ModelBase& model) override {
            const Friend& player = *ModelToType(model).Player;
            Root->GetComponent<FriendElement>()->Set(player, [row = Root, playerId = player.PlayerId] {
                auto* popup = row->GetComponentInParent<InviteFriendPopup>();
                PartyModule::Instance().InviteFriendToParty(playerId);
                if (popup) popup->Hide();
            });
        }
    };

    void OnCreate() override {
        AddKind<FixedView<HeaderModel>>(_headerElement);
        AddKind<FriendView>(_friendElement);
        AddKind<FixedView<ReferralModel>>(_friendReferralElement);
    }
    void OnEnable() override {
        MixedList::OnEnable();
        _changes = Storage::Friends->Friends.OnChangedEvent.Subscribe([this] { Populate(); });
        Populate();
    }
    void OnDisable() override {
        MixedList::OnDisable();
        _changes.End();
    }

    void Populate() {
        std::vector<std::shared_ptr<ModelBase>> rows;
        for (const auto& player : Friend::SortWithoutConsideringState(Storage::Friends->Friends.ToArray())) {
            rows.push_back(std::make_shared<FriendModel>(player));
        }
        if (rows.empty() && _headerElement) rows.push_back(std::make_shared<HeaderModel>());
        if (_friendReferralElement) rows.push_back(std::make_shared<ReferralModel>());
        Rows.Reset(std::move(rows));
    }

    Ref<SceneObject> _friendElement, _headerElement, _friendReferralElement;
    Subscription _changes;
};

const ObjectType<InviteFriendList> InviteFriendList::Type{
    "InviteFriendList",
    MixedList::Type,
    Required<&InviteFriendList::_friendElement>(),
    Field<&InviteFriendList::_headerElement>(),
    Field<&InviteFriendList::_friendReferralElement>(),
};

}  // namespace Vantrell::Game
