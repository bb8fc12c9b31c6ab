/*
 * Builds the level track and moves it to the animal's level. Each time it is enabled, a routine
 * waits a frame, takes the shown animal, fills the rows, subscribes to what can change them and
 * fades in. Then it either scrolls straight to the current level or, if this animal's track hasn't
 * been seen, starts the tour. The tour locks touch input and loads an overlay, and EndTour must
 * undo both however the tour ends.
 */
#include "ui/customize/level_list.h"

#include <algorithm>
#include <utility>

#include "app/screens/focus_overlay.h"
#include "model/config/game_configuration.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/items/item_kinds.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "platform/canvas/safe_setters.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"
#include "platform/text/localized_text.h"
#include "platform/touch/touch_input.h"
#include "platform/tweens/look_tweens.h"
#include "ui/animals/shown_animal.h"
#include "ui/customize/level_element.h"
#include "ui/customize/level_reward.h"

namespace Vantrell::Game {

using namespace Utils::Extensions;

const ObjectType<LevelList> LevelList::Type{
    "LevelList",
    RecyclingList::Type,
    Required<&LevelList::_row>(),
    Required<&LevelList::_endCap>(),
    Field<&LevelList::_canvasGroup>(),
    Field<&LevelList::_textState1>(),
    Field<&LevelList::_textState2>(),
    Field<&LevelList::OnUpgrade>(),
};

void LevelList::OnEnable() { StartRoutine(Appear()); }

// The track can be disabled in the middle of a tour, so the input lock has to be lifted here too.
void LevelList::OnDisable() {
    RecyclingList::OnDisable();
    _changes.clear();
    EndTour();
}

// Items count from 0 and levels from 1: with 30 levels, items 0 to 29 are levels 1 to 30, and item
// 30 is the end cap.
std::unique_ptr<RowView> LevelList::CreateViewsHolder(int itemIndex) {
    return MakeView(itemIndex < GameConfiguration::GetMaxLevel() ? *_row : *_endCap);
}

// A view is reused only for its own kind. The end cap is told by its lack of a LevelElement.
bool LevelList::IsRecyclable(const RowView& view, int itemIndex) const {
    return (itemIndex < GameConfiguration::GetMaxLevel()) == (view.Root->GetComponent<LevelElement>() != nullptr);
}

void LevelList::UpdateViewsHolder(RowView& view) {
    if (auto* level = view.Root->GetComponent<LevelElement>()) level->Refresh(_animalId, view.ItemIndex + 1);
}

Routine LevelList::Appear() {
    constexpr float step = 0.25f;  // seconds
    if (_canvasGroup) _canvasGroup->SetAlpha(0);
    co_await NextFrame();  // by which its screen has been created, and knows its animal

    _animalId = GetShownAnimal().id;
    ResetItems(GameConfiguration::GetMaxLevel() + 1);
    SetTextState();
    // The argument is ignored, because the rows read everything anew.
    const auto refresh = [this](int) {
        Refresh();
        SetTextState();
    };
    _changes.push_back(Storage::Animals->OnAnimalUpgraded.Subscribe(refresh));
    // Coins and gems matter as well as experience, since they decide whether the upgrade button
    // pulsates.
    for (const int item : {Items::Coins, Items::Gems, ItemKinds::GetAnimalExperienceProductId(_animalId)})
        _changes.push_back(Storage::Inventory->GetTrackedItem(item).OnChangedEvent.Subscribe(refresh));

    if (_canvasGroup) {
        co_await Seconds(step);
        TweenAlpha(*_canvasGroup, 1, step);
        co_await Seconds(step);
    }
    if (Storage::Animals->HasSeenAnimalPath(_animalId)) {
        SmoothScrollTo(GetCurrentLevelIndex(), step, 0.5f, 1);
    } else {
        StartRoutine(ShowFinalLevelRewardSequence());
    }
}

Routine LevelList::ShowFinalLevelRewardSequence() {
    constexpr float wayThere = 4, stay = 3.25f, wayBack = 1;  // seconds
    // The flag is set before input is locked, so that EndTour knows there is something to undo.
    _isOnTour = true;
    _isHurried = false;
    TouchInput::Get().IsEnabled = false;
    FocusOverlay::Load(FocusOverlayCategory::AnimalUpgradePath, /*autoHideIn=*/{}, /*allowInput=*/false);

    SmoothScrollTo(GetItemCount() - 1, wayThere, 0.5f, 0.5f);
    co_await Linger(wayThere);
    // The hurry flag stays set, so after a tap on the way there the animation is skipped, the
    // second Linger returns at once and the way back begins. Without a tap the tour takes 4 + 3.25
    // + 1 = 8.25 seconds.
    if (!_isHurried) OnTriggerLevelAnimation.Raise(GameConfiguration::GetMaxLevel());
    co_await Linger(stay);
    SmoothScrollTo(GetCurrentLevelIndex(), wayBack, 0.5f, 0);
    co_await Seconds(wayBack);

    // The track counts as seen only when a tour gets this far, by its full length or by a tap.
    Storage::Animals->SetSeenAnimalPath(_animalId);
    EndTour();
}

// Waits frame by frame and not in one go, so that a new touch can cut it short.
Routine LevelList::Linger(float seconds) {
    for (float passed = 0; passed < seconds && !_isHurried; passed += FrameTime::Now().Step) {
        co_await NextFrame();
        _isHurried = std::ranges::any_of(TouchInput::Get().GetTouches(), &Touch::IsNew);
    }
}

void LevelList::EndTour() {
    // The exchange makes a second call harmless: without it, each disabling would enable touch
    // input and unload the overlay even when no tour had locked them.
    if (!std::exchange(_isOnTour, false)) return;
    TouchInput::Get().IsEnabled = true;
    FocusOverlay::Unload();
}

// A hint shows only while it is true of this animal.
void LevelList::SetTextState() {
    const int level = Storage::Animals->GetLevel(_animalId);
    const ItemCounts* next = StoreConfiguration::TryGetRewardAtLevel(_animalId, level + 1);
    const bool bringsSparks = next && next->contains(Items::Sparks);
    // Looks for the next skin above the animal's level. At level 4 with a skin at 7 it stops at 7;
    // with none ahead it ends one past the last level, which hides the second hint.
    int skinLevel = level + 1;
    while (skinLevel <= GameConfiguration::GetMaxLevel() &&
           GetLevelReward(_animalId, skinLevel).Is != LevelReward::Kind::Avatar) {
        ++skinLevel;
    }
    const bool hasSkinAhead = skinLevel <= GameConfiguration::GetMaxLevel();
    SafeSetActive(_textState1, bringsSparks);
    SafeSetActive(_textState2, !bringsSparks && hasSkinAhead);
    if (_textState2)
        _textState2->GetComponentInChildren<LocalizedText>(Inactive::Include)->SetParameter("LEVEL", skinLevel);
}

int LevelList::GetCurrentLevelIndex() const {
    // Needs at least one item, which Appear ensures by filling the track first. A level of 0 gives
    // index 0.
    return std::clamp(Storage::Animals->GetLevel(_animalId), 1, GetItemCount()) - 1;
}

const ObjectType<LevelTab> LevelTab::Type{"LevelTab", Required<&LevelTab::_characterView>()};

void LevelTab::OnEnable() { Set(*_characterView, 0, false, false); }

void LevelTab::OnDisable() {
    // The view is checked here, but not in OnEnable, because it may be gone already when the
    // screen is torn down.
    if (_characterView) Set(*_characterView, 1, true, true);
}

}  // namespace Vantrell::Game
