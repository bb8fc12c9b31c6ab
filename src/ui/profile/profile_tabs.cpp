// The part of a profile that stays on every tab, and the buttons of the tabs.
#include "model/config/config.h"
#include "platform/objects/object_fields.h"
#include "simulation/config/qelm_config.h"
#include "ui/profile/player_profile.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {

namespace {

// Shown from the first record on.
class Navigation final : public PageBase {
public:
    static const ObjectType<Navigation> Type;

    // AMOUNT is how many animals the record holds and TOTAL how many avatars the configuration
    // lists, so the label is right as soon as a record arrives and again with each later one.
    void Set(const ProfileData& data) override {
        _animalsText->SetParameter("AMOUNT", std::ssize(data.Animals));
        _animalsText->SetParameter("TOTAL", std::ssize(Config::QelmConfig().Avatars));
        GetObject()->SetActive(true);
        PageBase::Set(data);
    }
    // Empty on purpose of the override: a change of tab leaves this part's visibility alone.
    void CheckVisibility(PlayerProfile::Tab) override {}

private:
    Ref<LocalizedText> _animalsText;
};
const ObjectType<Navigation> Navigation::Type{"Navigation", PageBase::Type, Required<&Navigation::_animalsText>()};

// Beside a toggle button.
class ProfileTabButton final : public Component {
public:
    static const ObjectType<ProfileTabButton> Type;
    void OnClick() { _screen->SetTab(_tab); }

private:
    void OnCreate() override {
        _screen = GetObject()->GetComponentInParent<PlayerProfile>();
        // IsSelf is asked of the screen, so _screen has to be found first. A button hidden on the
        // own profile returns before it subscribes and takes no part in tab changes.
        if (_hideForSelf && _screen->IsSelf()) return GetObject()->SetActive(false);
        _changes = _screen->OnTabChangedEvent.Subscribe<&ProfileTabButton::UpdateGraphic>(this);
        // The subscription tells only of later changes, so the tab that is already active is drawn
        // once by hand.
        UpdateGraphic(_screen->GetActiveTab());
    }

    // Each subscribed button hears of the new tab and compares it with its own, so the button of
    // the old tab deselects itself without being told which one it was.
    void UpdateGraphic(PlayerProfile::Tab tab) {
        const Ref<QelmButton> button = GetComponent<QelmButton>();
        tab == _tab ? button->ToggleSelect() : button->ToggleDeselect();
    }

    PlayerProfile::Tab _tab = PlayerProfile::Tab::Default;
    bool _hideForSelf = false;

    Ref<PlayerProfile> _screen;
    Subscription _changes;
};
const ObjectType<ProfileTabButton> ProfileTabButton::Type{
    "ProfileTabButton",
    Field<&ProfileTabButton::_tab>(),
    Field<&ProfileTabButton::_hideForSelf>(),
    Operation<&ProfileTabButton::OnClick>(),
};

}  // namespace

}  // namespace Vantrell::Game
