// For scene files: parts of a screen that follow who is around.
#include "app/party/party_module.h"
#include "model/social/friends_state.h"
#include "model/storage.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "platform/text/localized_text.h"

namespace Vantrell::Game {

// The number of friends who are online. A label with a term gets it as AMOUNT, and that of all friends as TOTAL.
class OnlineFriendCount final : public Component {
public:
    static const ObjectType<OnlineFriendCount> Type;

private:
    void OnCreate() override {
        if (!_text) _text = GetComponent<Text>();
        // Without a text there is nothing to fill, so the component removes itself.
        if (!_text) Destroy();
    }

    void OnEnable() override {
        _changes = Storage::Friends->Friends.OnChangedEvent.Subscribe([this] { CheckFriends(); });
        // Changes aren't heard while disabled, so the count is brought up to date on enabling.
        CheckFriends();
    }
    void OnDisable() override { _changes.End(); }

    void CheckFriends() {
        const int online = Storage::Friends->GetFriendsOnlineCount(), total = Storage::Friends->Friends.Count();
        // With 3 of 12 friends online, a label with a term gets both numbers as parameters, while
        // a plain text or a label without a term shows just 3.
        auto* label = dynamic_cast<LocalizedText*>(_text.Get());
        if (label && !label->GetTerm().empty()) {
            label->SetParameters({{"AMOUNT", std::to_string(online)}, {"TOTAL", std::to_string(total)}});
        } else {
            Utils::Extensions::SetTextSafe(_text, std::to_string(online));
        }
        // Goes by all friends, not those online: a player whose 12 friends are all offline still
        // sees the group, with a count of 0.
        if (_hideParentIfNone) ShowGroup(total > 0);
    }

    void ShowGroup(bool isShown) {
        auto* group = GetObject()->GetComponentInParent<CanvasGroup>(Inactive::Include);
        if (!group) return;
        Transform& place = group->GetTransform();
        // Kept from the first call, before any collapse. Read later, a collapsed group would give
        // 0 and could never regain its height.
        if (!_defaultParentSize) _defaultParentSize = place.GetSize().Y;
        group->SetAlpha(isShown ? 1 : 0);
        // Only the height is remembered; the width is read afresh, so changes to it are kept.
        place.SetSize({place.GetSize().X, isShown ? *_defaultParentSize : 0});
    }

    Ref<Text> _text;                 // none: the label beside it
    bool _hideParentIfNone = false;  // the nearest group collapses for a player without any friends
    std::optional<float> _defaultParentSize;
    Subscription _changes;
};

const ObjectType<OnlineFriendCount> OnlineFriendCount::Type{
    "OnlineFriendCount",
    Field<&OnlineFriendCount::_text>(),
    Field<&OnlineFriendCount::_hideParentIfNone>(),
};

enum class PartyVisibility : int { VisibleInParty, VisibleNotInParty };
constexpr auto DeclaredNames(PartyVisibility) {
    using enum PartyVisibility;
    return std::array{std::pair{VisibleInParty, "VisibleInParty"}, std::pair{VisibleNotInParty, "VisibleNotInParty"}};
}

class SetVisibleInParty final : public Component {
public:
    static const ObjectType<SetVisibleInParty> Type;

private:
    void OnEnable() override {
        if (!_canvasGroup) _canvasGroup = GetComponent<CanvasGroup>();
        // Returning before the subscriptions guarantees that SetVisibility has a group to work on.
        if (!_canvasGroup) return;
        _changes.push_back(PartyModule::OnPartyJoinedEvent.Subscribe([this](const Party&) { SetVisibility(true); }));
        _changes.push_back(PartyModule::OnLeavePartyEvent.Subscribe([this] { SetVisibility(false); }));
        // The events report changes alone, so the present state is applied here.
        SetVisibility(PartyModule::InParty());
    }
    void OnDisable() override { _changes.clear(); }

    void SetVisibility(bool inParty) {
        // True when both sides agree. For VisibleNotInParty the right side is false, so being
        // outside a party gives false == false, which is visible.
        const bool isVisible = inParty == (_type == PartyVisibility::VisibleInParty);
        Utils::Extensions::Set(*_canvasGroup, isVisible ? 1 : _hiddenAlpha, isVisible, isVisible);
    }

    PartyVisibility _type = PartyVisibility::VisibleInParty;
    // Above 0 it leaves the hidden group faintly in view, though both flags passed with it are
    // still false.
    float _hiddenAlpha = 0;
    Ref<CanvasGroup> _canvasGroup;  // none: the one beside it
    std::vector<Subscription> _changes;
};

const ObjectType<SetVisibleInParty> SetVisibleInParty::Type{
    "SetVisibleInParty",
    Field<&SetVisibleInParty::_type>(),
    Field<&SetVisibleInParty::_hiddenAlpha>(),
    Field<&SetVisibleInParty::_canvasGroup>(),
};

}  // namespace Vantrell::Game
