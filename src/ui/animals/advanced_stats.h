// An animal in numbers: top speed, acceleration, and the figures of its passive and its ability. With the experience
// for the next level the popup also sells that level for coins, and closes itself once it is bought.
#pragma once

#include "app/online/purchase_guard.h"
#include "app/screens/open_screen.h"
#include "model/messages/purchases.h"
#include "platform/art/gradient.h"
#include "platform/frame/routine.h"
#include "platform/objects/authored_event.h"
#include "platform/scenes/vant_event.h"
#include "ui/animals/shown_animal.h"

namespace Vantrell {
class LocalizedText;
class Shape;
}  // namespace Vantrell

namespace Vantrell::Qelm {
struct AvatarConfig;
}

namespace Vantrell::Game {

class AdvancedStatAttribute;
class AdvancedStatPanel;
class UpgradeButton;

struct AdvancedStatsArguments {
    static constexpr Scene Screen = Scene::AnimalDetails_Info;
    int AnimalId = 0;  // none: the selected one
    bool ForceDisableUpgrading = false;
};

class AdvancedStatsPopup final : public AnimalScene {
public:
    static const ObjectType<AdvancedStatsPopup> Type;

    static bool Load(int animalId, bool forceDisableUpgrading) {
        return OpenScreen(AdvancedStatsArguments{animalId, forceDisableUpgrading});
    }

    Scene GetScene() const override { return Scene::AnimalDetails_Info; }
    bool FullScreenBlocker() const override { return false; }
    Qelm::AnimalState& GetAnimalState() override;

    bool IsUpgradeAvailable();
    bool CanAffordUpgrade();
    void Upgrade();

private:
    void OnStart() override { Refresh(); }
    void SuccessCallback(const Request* request, const Response& response) override;
    void Refresh();
    void ShowSpeed(const Qelm::AvatarConfig& avatar);
    void ShowAcceleration(const Qelm::AvatarConfig& avatar);
    void InitUpgradeButton();
    Routine CloseAfterUpgrade();

    Ref<AdvancedStatAttribute> _speedAttribute, _accelerationAttribute;
    Ref<AdvancedStatPanel> _passivePanel, _abilityPanel;
    Ref<UpgradeButton> _upgradeButtonObject;
    Ref<LocalizedText> _title;
    Ref<Shape> _headerBanner;
    Gradient _maxLevelColors;  // of the banner, for an animal that is fully grown
    float _referenceSpeed = 10;
    float _closeSceneTimeInSecondsAfterUpgradeButtonPress = 1;
    AuthoredEvent<> _onUpgraded;                                     // at the answer
    Ref<Core::Utils::Events::VantEvent> _animalUpgradeSuccessEvent;  // as the popup closes

    PurchaseGuard _purchase;
    bool _isUpgraded = false;
};

}  // namespace Vantrell::Game
