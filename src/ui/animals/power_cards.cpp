// For scene files: the shown animal's ability and passive. Two cards (Animals/AbilityCard, Animals/PassiveCard), and
// both in brief for the details screen.
#include "foundation/log.h"
#include "model/config/config.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/storage.h"
#include "platform/canvas/image.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "platform/text/localized_text.h"
#include "simulation/config/avatar_config.h"
#include "simulation/config/qelm_config.h"
#include "simulation/player_data/item_terms.h"
#include "ui/animals/shown_animal.h"
#include "widgets/popups/popup_factory.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {
namespace {

// An animal without an avatar config gets a default ArsenalConfig. Callers need no null test for
// it, but have to check the ids they take from it.
Qelm::ArsenalConfig GetShownArsenal() {
    const Qelm::AvatarConfig* avatar = Config::QelmConfig().TryGetAvatarConfig(GetShownAnimal().id);
    return avatar ? avatar->ArsenalConfig : Qelm::ArsenalConfig();
}

// Name and description may be null and are then left out, which lets the cards and the brief view
// share this.
void ShowPower(int powerupId, const Ref<Image>& icon, LocalizedText* name, LocalizedText* description = nullptr) {
    Utils::Extensions::SetSpriteSafe(icon, QelmSpriteMapper::Instance().GetPowerupIcon(powerupId));
    if (name) name->SetTerm(NameTermOf(powerupId));
    if (description) description->SetTerm(DescriptionTermOf(powerupId));
}

}  // namespace

// What the two cards share. A tap explains the power, or says why it is locked.
class PowerElement : public Component {
public:
    static const ObjectType<PowerElement> Type;

    // The lock is asked about at the tap and not remembered from when the card was enabled, so the
    // answer fits the animal's present state.
    void ShowTooltip() { IsUnlocked() ? ShowBubble(DescriptionTermOf(_powerupId)) : ShowLockedTooltip(); }

protected:
    virtual int GetPowerupId() const = 0;
    virtual bool IsUnlocked() const = 0;
    virtual void ShowLockedTooltip() = 0;

    void OnEnable() override {
        // Kept before the check below, since the tooltip and the passive's notification use this
        // id too. For an id that the config doesn't know, the card stays as it was laid out.
        _powerupId = GetPowerupId();
        if (!Config::QelmConfig().TryGetPowerup(_powerupId)) return;
        ShowPower(_powerupId, _icon, _name, _description);
        // The two containers get opposite answers, so a card that has both shows exactly one.
        Utils::Extensions::SafeSetActive(_unlockedContainer, IsUnlocked());
        Utils::Extensions::SafeSetActive(_lockedContainer, !IsUnlocked());
    }

    // The title is the power's name whether it is locked or not; only the description differs. The
    // parameters fill the gaps in that text and are set before the bubble shows.
    void ShowBubble(const std::string& descriptionTerm, const TermParameters& parameters = {}) {
        PopupBubble* bubble =
            PopupFactory::CreateFor(*GetObject(), {.Title = NameTermOf(_powerupId), .Description = descriptionTerm});
        if (bubble) bubble->SetDescriptionParams(parameters).ShowAt(GetObject());
    }

    int _powerupId = 0;

private:
    Ref<SceneObject> _lockedContainer, _unlockedContainer;
    Ref<Image> _icon;
    Ref<LocalizedText> _name, _description;
};

const ObjectType<PowerElement> PowerElement::Type{
    "PowerElement",
    Field<&PowerElement::_lockedContainer>(),
    Field<&PowerElement::_unlockedContainer>(),
    Field<&PowerElement::_icon>(),
    Field<&PowerElement::_name>(),
    Field<&PowerElement::_description>(),
    Operation<&PowerElement::ShowTooltip>(),
};

class AbilityElement final : public PowerElement {
public:
    static const ObjectType<AbilityElement> Type;

private:
    int GetPowerupId() const override { return GetShownArsenal().Ability; }
    // Asks the model by the animal's id, whereas the passive goes by the level in the shown state.
    bool IsUnlocked() const override {
        return Storage::Animals->CheckViewedAnimalAbilityAvailable(GetShownAnimal().id);
    }
    void ShowLockedTooltip() override { ShowBubble("CUSTOMIZE/UNLOCKED_IN_RUNNERS_ROAD"); }
};

const ObjectType<AbilityElement> AbilityElement::Type{"AbilityElement", PowerElement::Type};

class PassiveElement final : public PowerElement {
public:
    static const ObjectType<PassiveElement> Type;
    // Used for the lock and for the text that explains it, so the two agree. An animal at level 0
    // is locked, one at level 1 is not.
    static constexpr int RequiredLevel = 1;

private:
    int GetPowerupId() const override { return GetShownArsenal().Passive; }
    bool IsUnlocked() const override { return GetShownAnimal().level >= RequiredLevel; }
    void ShowLockedTooltip() override {
        ShowBubble("CUSTOMIZE/UNLOCKED_AT_LEVEL", {{"LEVEL", std::to_string(RequiredLevel)}});
    }

    void OnEnable() override {
        // Has to run first, because it sets the _powerupId that the lines below use.
        PowerElement::OnEnable();
        Inventory& inventory = *Storage::Inventory;
        // Seeing the card is enough to clear the notification, even while the passive is locked.
        // The test keeps it from saving each time the card is enabled.
        if (inventory.ItemNotificationExists(_powerupId)) inventory.RemoveItemNotification(_powerupId, /*save=*/true);
    }
};

const ObjectType<PassiveElement> PassiveElement::Type{"PassiveElement", PowerElement::Type};

class AnimalUpgradePowerInfo final : public Component {
public:
    static const ObjectType<AnimalUpgradePowerInfo> Type;

private:
    void OnStart() override {
        // The names are bound by the order of ArsenalConfig's members and not by what they are
        // called. A member added or moved there has to be followed here.
        const auto [ability, passive] = GetShownArsenal();
        if (Config::QelmConfig().TryGetPowerup(ability)) ShowPower(ability, _abilityIcon, _abilityName);
        // A passive of 0 counts as none: it is logged, and its icon and name stay as laid out. The
        // ability has been dealt with by then and doesn't depend on it.
        if (passive != 0) return ShowPower(passive, _passiveIcon, _passiveName);
        Core::Log::Loggers::Engine.Info("Remember to sett passive on chosen animal");
    }

    Ref<Image> _passiveIcon, _abilityIcon;
    Ref<LocalizedText> _passiveName, _abilityName;
};

const ObjectType<AnimalUpgradePowerInfo> AnimalUpgradePowerInfo::Type{
    "AnimalUpgradePowerInfo",
    Field<&AnimalUpgradePowerInfo::_passiveIcon>(),
    Field<&AnimalUpgradePowerInfo::_abilityIcon>(),
    Field<&AnimalUpgradePowerInfo::_passiveName>(),
    Field<&AnimalUpgradePowerInfo::_abilityName>(),
};

}  // namespace Vantrell::Game
