// One level of the level track: its reward, a tick once it is reached, and the animal's experience on the way from it
// to the next. The level after the animal's own offers the upgrade when there is enough experience.
#pragma once

#include <vector>

#include "platform/objects/authored_event.h"
#include "platform/text/localized_text.h"
#include "ui/customize/level_reward.h"

namespace Vantrell::Game {

class LagProgressBar;
class ProductPicture;
class UpgradeButton;

class LevelElement final : public Component {
public:
    static const ObjectType<LevelElement> Type;

    void Refresh(int animalId, int animalLevel);
    void ShowTooltip();
    void Upgrade();

private:
    void OnEnable() override;
    void OnDisable() override { _subscriptions.clear(); }
    void OnAnimalUpgraded(int animalId);
    void SetReward();
    void SetProgress();
    void SetUpgradable();

    Ref<Text> _levelText;
    Ref<ProductPicture> _picture;
    Ref<LocalizedText> _name;
    Ref<Text> _amount;
    Ref<SceneObject> _checkmark;
    Ref<LagProgressBar> _progressBar;
    Ref<SceneObject> _progressText;
    Ref<SceneObject> _inactiveCap;  // instead of the bar, at the last level
    Ref<UpgradeButton> _upgradeButton;
    Ref<SceneObject> _iconShine;
    AuthoredEvent<> _onLevelAnimation;  // it is presented, or was just reached

    int AnimalId = 0, AnimalLevel = 0;
    LevelReward _reward;
    std::vector<Subscription> _subscriptions;
};

}  // namespace Vantrell::Game
