/*
 * Shows the account's experience towards the next level, and the reward of the next step on the
 * road. Level, experience and current step come from Storage::Account, the steps and level lengths
 * from the configuration. For a state before a gain, GetBarCurrent and GetBarMax must speak of the
 * same level, since BarGain combines them.
 */
#include "ui/menu/progress/runners_road_button.h"

#include "model/account/player_account.h"
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/items/item_kinds.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "ui/rewards/unlocks.h"

namespace Vantrell::Game {

namespace {

// Empty for a product without an icon of the road.
std::string RoadIconOf(int productId) {
    if (ItemKinds::IsAccessory(productId)) return "IconRR_Item";
    if (ItemKinds::IsPawTokenDoubler(productId)) return "IconRR_Token";
    if (ItemKinds::IsLootChest(productId)) return "IconRR_" + std::to_string(productId);
    if (productId == Items::Gems) return "IconRR_Gems";
    if (productId == Items::Coins) return "IconRR_Coins";
    if (ItemKinds::IsAnimalExperience(productId)) return "IconRR_Stars";
    if (productId == Items::Sparks) return "IconRR_Cubes";
    return ItemKinds::IsAnimalExperienceDoubler(productId) ? "IconRR_AnimalXPDoubler" : "";
}

const RunnersRoadStep* GetNextRoadStep() {
    return Config::Awards().RunnersRoad.GetRunnersRoadStep(Storage::Account->CurrentRunnersRoadStep);
}

int GetLevelForExperience(int delta) {
    const int level = Storage::Account->Level();
    // Less experience than the gain means that a level was crossed: at level 5 with 20 experience
    // and a delta of 50, the bar before was that of level 4. One level back is the furthest it
    // goes.
    return level >= 2 && Storage::Account->Experience() < delta ? level - 1 : level;
}

}  // namespace

const ObjectType<RunnersRoadButton> RunnersRoadButton::Type{
    "RunnersRoadButton",
    BarButton::Type,
    Field<&RunnersRoadButton::_spriteMapper>(),
    Required<&RunnersRoadButton::_runnersRoadRewardIcons>(),
};

// Also while it is hidden, since a road that was complete may get new steps.
void RunnersRoadButton::OnCreate() {
    BarButton::OnCreate();
    PlayerAccount& account = *Storage::Account;
    _changes.push_back(account.OnCurrentRunnersRoadStepChangedEvent.Subscribe([this](auto&&) {
        GetObject()->SetActive(true);
        if (IsWorking()) RefreshHard(false);
    }));
    _changes.push_back(account.OnCompletedRunnersRoadEvent.Subscribe([this] { SetCompleted(); }));
}

int RunnersRoadButton::GetBarCurrent(int delta) const {
    const int experience = Storage::Account->Experience();
    // In that example this gives -30, which BarGain reads as 30 before the end of level 4. Level 1
    // has no level before it, so there the experience is returned as it is.
    return experience < delta && Storage::Account->Level() <= 1 ? experience : experience - delta;
}

int RunnersRoadButton::GetBarMax(int delta) const {
    return Config::Awards().GetXpRequiredToLevel(GetLevelForExperience(delta));
}

// Ignores delta, so a completed road also looks completed in the state before a gain.
bool RunnersRoadButton::IsCompleted(int) const { return Storage::Account->CompletedRunnersRoad; }

bool RunnersRoadButton::IsClaimable(int delta) const {
    const RunnersRoadStep* step = GetNextRoadStep();
    // A step already claimed must not call again while it is still the current one.
    if (IsCompleted(delta) || !step || Storage::Account->HasClaimedRunnersRoadStep(step->Id)) return false;
    return GetLevelForExperience(delta) >= step->AccountLevelRequired;
}

Sprite* RunnersRoadButton::GetRewardSprite() const {
    const RunnersRoadStep* step = GetNextRoadStep();
    if (!step) return nullptr;
    // An unlock takes precedence over the step's reward, and of several rewards only the first
    // gives the icon. A null result makes SetRewardIcon turn the image off.
    if (const Unlock* unlock = FindUnlock(step->GetUnlock())) return unlock->GetIcon();
    if (!step->Reward || step->Reward->empty()) return nullptr;

    const int productId = step->Reward->begin()->first;
    if (ItemKinds::IsAnimal(productId) || ItemKinds::IsSkin(productId))
        return _spriteMapper ? _spriteMapper->GetPlayerIcon(ItemKinds::AnimalIdToIconId(productId)) : nullptr;
    return _runnersRoadRewardIcons->GetSprite(RoadIconOf(productId));
}

}  // namespace Vantrell::Game
