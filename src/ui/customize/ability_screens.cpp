// The two screens that the level track opens for an animal's ability: one announces it, the other explains it.

#include "model/items/item_kinds.h"
#include "platform/objects/object_fields.h"
#include "ui/customize/customize.h"
#include "ui/rewards/unlocks.h"
#include "ui/road/info_popup.h"

namespace Vantrell::Game {

// Announces the ability over the customize screen and can have that screen send the reward icon to
// its tab. AbilityOverlay sets up the content.
class AnimalAbilityOverlay final : public BaseScene {
public:
    static const ObjectType<AnimalAbilityOverlay> Type;

    Scene GetScene() const override { return Scene::AnimalAbilityOverlay; }
    int DrawOrderPriority() const override { return DrawPriority::Overlay; }

private:
    void OnStart() override { abilityOverlay->SetupScene(); }
    void TriggerJuiceInCustomizeScene() {
        // Customize set the reward position in LoadAnimalAbilityOverlay, before it loaded this
        // scene, so only the sending is left to do. If no Customize is found, nothing is sent.
        if (auto* customize = TryGetScene<Customize>()) customize->SendJuiceIconToTab();
    }

    Ref<AbilityOverlay> abilityOverlay;
};

const ObjectType<AnimalAbilityOverlay> AnimalAbilityOverlay::Type{
    "AnimalAbilityOverlay",
    BaseScene::Type,
    Required<&AnimalAbilityOverlay::abilityOverlay>(),
    Operation<&AnimalAbilityOverlay::TriggerJuiceInCustomizeScene>(),
};

// Explains the ability by way of the road's info popup, and keeps nothing but the reference to it.
class AnimalAbilityPopupCustomize final : public BaseScene {
public:
    static const ObjectType<AnimalAbilityPopupCustomize> Type;

    Scene GetScene() const override { return Scene::AnimalPowerUpAbilityPopup; }
    int DrawOrderPriority() const override { return DrawPriority::Overlay; }
    bool FullScreenBlocker() const override { return false; }

private:
    // The popup is given the UnlockAnimalAbility item and no animal id, so this screen doesn't
    // pass on which animal is meant.
    void OnStart() override { _infoPopup->InitInfoPopup(Items::UnlockAnimalAbility); }

    Ref<RunnersRoadInfoPopup> _infoPopup;
};

const ObjectType<AnimalAbilityPopupCustomize> AnimalAbilityPopupCustomize::Type{
    "AnimalAbilityPopupCustomize", BaseScene::Type, Required<&AnimalAbilityPopupCustomize::_infoPopup>()};

}  // namespace Vantrell::Game
