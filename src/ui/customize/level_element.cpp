/*
 * Fills one row of the level track and reacts when its level is reached. Refresh stores the animal
 * and the level, from which the reward, the bar and the upgrade button are then worked out. The
 * reward is kept, because the tooltip and the reaction to an upgrade need it later. An upgrade is
 * only passed up to the track; once the storage reports the new level, the row plays its animation
 * and hands its picture's place to the customisation screen for the flight.
 */
#include "ui/customize/level_element.h"

#include "app/online/purchase_guard.h"
#include "app/screens/scene_manager.h"
#include "avatars/render/product_picture.h"
#include "foundation/log.h"
#include "model/config/game_configuration.h"
#include "model/items/animals.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "platform/objects/object_fields.h"
#include "simulation/player_data/item_terms.h"
#include "ui/animals/upgrade_button.h"
#include "ui/customize/customize.h"
#include "ui/customize/level_list.h"
#include "widgets/bars/lag_progress_bar.h"
#include "widgets/popups/popup_factory.h"

namespace Vantrell::Game {

namespace {

// The lesson has screens of its own with the animal that everybody starts with. Others only show their ability.
bool IsFirstAbility(int animalId, const LevelReward& reward) {
    // A default state carries the id of the starting animal, so that id needn't be repeated here.
    return reward.Is == LevelReward::Kind::Ability && animalId == Qelm::AnimalState().id;
}

}  // namespace

const ObjectType<LevelElement> LevelElement::Type{
    "LevelElement",
    Required<&LevelElement::_levelText>(),
    Required<&LevelElement::_picture>(),
    Required<&LevelElement::_name>(),
    Required<&LevelElement::_amount>(),
    Required<&LevelElement::_checkmark>(),
    Required<&LevelElement::_progressBar>(),
    Required<&LevelElement::_progressText>(),
    Required<&LevelElement::_inactiveCap>(),
    Required<&LevelElement::_upgradeButton>(),
    Required<&LevelElement::_iconShine>(),
    Field<&LevelElement::_onLevelAnimation>(),
    Operation<&LevelElement::ShowTooltip>(),
    Operation<&LevelElement::Upgrade>(),
};

// The level animation is one event for all rows, so each row picks out its own level.
void LevelElement::OnEnable() {
    _subscriptions.push_back(Storage::Animals->OnAnimalUpgraded.Subscribe<&LevelElement::OnAnimalUpgraded>(this));
    _subscriptions.push_back(LevelList::OnTriggerLevelAnimation.Subscribe([this](int level) {
        if (level == AnimalLevel) _onLevelAnimation.Raise();
    }));
}

// The two ids must be set before the three steps below, which read them. A recycled row comes
// through here again for another level, so each step also switches off what no longer applies.
void LevelElement::Refresh(int animalId, int animalLevel) {
    AnimalId = animalId;
    AnimalLevel = animalLevel;
    GetObject()->Name = Format("Level{0}", animalLevel);
    _levelText->SetText(std::to_string(animalLevel));
    // Level 1 gets no tick, as nobody has to reach it: at level 4, rows 2 to 4 are ticked.
    _checkmark->SetActive(animalLevel > 1 && Storage::Animals->GetLevel(animalId) >= animalLevel);
    SetReward();
    SetProgress();
    SetUpgradable();
}

void LevelElement::SetReward() {
    _reward = GetLevelReward(AnimalId, AnimalLevel);
    const bool isKnown = _reward.Is != LevelReward::Kind::Error;
    // A level without a reward is logged and still gets its row, with no picture, name or amount.
    if (!isKnown)
        Core::Log::Loggers::Engine.Error("Unhandled reward type for animal {0} at level {1}.", AnimalId, AnimalLevel);
    _picture->GetObject()->SetActive(isKnown);
    if (isKnown) _picture->Show(_reward.ProductId);
    ShowName(_reward, *_name);
    _amount->GetObject()->SetActive(_reward.Is == LevelReward::Kind::Currency);
    _amount->SetText(std::to_string(_reward.Amount));
}

// Experience that is saved up beyond the next level runs on into the bars after it.
void LevelElement::SetProgress() {
    const auto total = &StoreConfiguration::GetTotalAnimalExperienceRequiredForLevel;
    // The last level leads nowhere, so the cap replaces the bar, and the return comes before any
    // experience is asked for.
    const bool isLast = GameConfiguration::AnimalIsMaxLevel(AnimalLevel);
    _inactiveCap->SetActive(isLast);
    _progressBar->GetObject()->SetActive(!isLast);
    _progressText->SetActive(false);
    if (isLast) return;

    // The inventory counts experience since the last upgrade, so the total of the animal's level
    // is added to compare it with any row. Say level 3 takes 100 in total, level 4 takes 250, and
    // an animal at level 3 has 180: 280 are gathered. Row 3 then has 180 of the 150 it needs, row
    // 4 has 30, and the text stands on row 4, to which 280 would lead.
    const int gathered =
        Storage::Animals->GetAnimalExperienceCount(AnimalId) + total(Storage::Animals->GetLevel(AnimalId));
    const int needed = StoreConfiguration::GetAnimalExperienceRequiredToLevel(AnimalLevel);
    const int here = gathered - total(AnimalLevel);
    const float share = ShareOfRange(here, 0, needed);
    _progressBar->Initialize(0, needed, here, share, share);
    _progressText->SetActive(StoreConfiguration::ProjectAnimalExperienceToLevel(gathered) == AnimalLevel);
}

void LevelElement::SetUpgradable() {
    const int level = Storage::Animals->GetLevel(AnimalId);
    // At level 4 only row 5 can be due, so the track offers one upgrade at a time.
    const bool isDue = AnimalLevel == level + 1 && Storage::Animals->CanLevelUpAnimal(AnimalId, level);
    _upgradeButton->GetObject()->SetActive(isDue);
    _iconShine->SetActive(isDue);
    if (!isDue) return;

    const auto canPayIn = [=](int currency) {
        return CanAfford(currency, StoreConfiguration::GetCostToLevelUp(level, currency));
    };
    _upgradeButton->Refresh(AnimalId, AnimalLevel);
    // Either currency is enough for the pulse. With neither, the button can still be pressed, but
    // keeps still.
    _upgradeButton->SetInteractable(true).SetShine(true).SetPulsate(canPayIn(Items::Gems) || canPayIn(Items::Coins));
}

// The level is compared with the stored one, so after a step from 4 to 5 it is row 5 that answers.
// Skins and currencies get the animation but no flight.
void LevelElement::OnAnimalUpgraded(int animalId) {
    if (animalId != AnimalId || Storage::Animals->GetLevel(animalId) != AnimalLevel) return;
    _onLevelAnimation.Raise();
    auto* screen = BaseScene::TryGetScene<Customize>();
    if (!screen) return;
    // This has to come before the next check, which would also match an ability and start the
    // flight without the overlay.
    if (IsFirstAbility(AnimalId, _reward)) return screen->LoadAnimalAbilityOverlay(_picture->GetTransform());
    if (_reward.Is == LevelReward::Kind::Accessory || _reward.Is == LevelReward::Kind::Ability)
        screen->MakeRewardJuice(_picture->GetTransform());
}

void LevelElement::ShowTooltip() {
    // A level without a reward has product 0, and so no tooltip.
    if (_reward.ProductId < 1) return;
    if (IsFirstAbility(AnimalId, _reward)) return void(SceneManager::Load(Scene::AnimalPowerUpAbilityPopup));
    const std::string name = NameTermOf(_reward.ProductId);
    SceneObject* picture = _picture->GetObject();
    PopupBubble* bubble = PopupFactory::CreateFor(*picture, {.Title = name, .Description = name + "_DESC"});
    if (bubble) bubble->ShowAt(picture);
}

// The row knows nothing of prices or purchases; what the request does is decided by whoever
// listens to the track.
void LevelElement::Upgrade() {
    if (auto* track = GetObject()->GetComponentInParent<LevelList>()) track->OnUpgrade.Raise();
}

}  // namespace Vantrell::Game
