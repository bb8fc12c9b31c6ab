/*
 * Fills the carousel, moves it and keeps track of the animal in focus. OnStart builds the doubled,
 * sorted list and picks the opening row, and the list hands each visible row to
 * AvatarItem::Refresh. When a row comes to rest it calls Set, while a drag or a glide empties the
 * focus again. The id of the last focus lives in the world, apart from _currentlyInFocus, so it
 * stays known while nothing is in focus. Snapping is off during a glide and must come back on when
 * the glide ends or is broken off.
 */
#include "avatars/carousel/avatar_scroll_view.h"

#include <algorithm>

#include "app/screens/scene_manager.h"
#include "avatars/carousel/avatar_item.h"
#include "model/config/game_configuration.h"
#include "model/hooks.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/season/events.h"
#include "model/storage.h"
#include "platform/frame/world_state.h"
#include "platform/lists/row_snapper.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

namespace {

struct LastFocus {
    int animalId = 0;
};

constexpr std::string_view opensAtLoansKey = "OPEN_ANIMALS_AT_LOANS";

// Gives the first animal of the running tryout that the player doesn't own, or nothing if there is
// no tryout or all are owned.
std::optional<int> FindFirstOnLoan() {
    const auto tryout = Storage::Events->TryGetActiveEventOfType<Animals::AnimalTryoutEvent>();
    if (!tryout) return {};
    for (const auto& animal : tryout->animals) {
        if (!Storage::Inventory->HasItem(animal.animalId)) return animal.animalId;
    }
    return {};
}

// Tells whether a prompt belongs on the row of this animal. Steps without a case belong to no row.
bool IsPromptAbout(OnboardingSetting step, int animalId) {
    const Animals& animals = *Storage::Animals;
    const bool isSelected = animalId == animals.AnimalId();
    const int level = animals.GetLevel(animalId);
    // The animal must stand exactly one level below the target and be able to level up. For target
    // 3 that means level 2.
    const auto canReach = [&](int target) { return level == target - 1 && animals.CanLevelUpAnimal(animalId, level); };
    switch (step) {
        case OnboardingSetting::PromptSpecialPowerupSlotUnlocked: {
            const int needed = GameConfiguration::GetAnimalLevelRequirementForSpecialPowerups();
            // While the selected animal is below the needed level, the prompt points to animals
            // that have reached it. Once the selected one has reached it, the prompt stays with
            // that one.
            return animals.GetLevel(animals.AnimalId()) < needed ? level >= needed : isSelected;
        }
        case OnboardingSetting::GotFirstCosmeticAccessory:
        case OnboardingSetting::PurchaseFirstPowerup:
        case OnboardingSetting::PurchaseSecondPowerupMagnet:
            return isSelected;
        case OnboardingSetting::LevelUpToLvl2:
            return canReach(2);
        case OnboardingSetting::LevelUpToLvl3:
            return canReach(3);
        case OnboardingSetting::LevelUpToLvl4:
            return canReach(4);
        default:
            return false;
    }
}

}  // namespace

const ObjectType<AvatarScrollView> AvatarScrollView::Type{
    "AvatarScrollView",
    RecyclingList::Type,
    Required<&AvatarScrollView::_row>(),
    Field<&AvatarScrollView::_startSortingMode>(),
    Field<&AvatarScrollView::_onboardingPrompters>(),
    Operation<&AvatarScrollView::SelectAnimalInFocus>(),
};

int& AvatarScrollView::AnimalInFocus() { return InWorld<LastFocus>().animalId; }

void AvatarScrollView::OpenNextAtLoans() { WritePreference(opensAtLoansKey, true); }

// The list is built first, since ScrollToSelectedAnimal searches it for the row.
void AvatarScrollView::OnStart() {
    SetSortedData();
    // A hint lies on the row of an animal that the player has, and would be out of sight.
    const auto isDue = [](const Prompt& hint) { return Current<Hooks>().QualifiesForPrompt(hint.Step); };
    // While a hint is due the preference stays set, so the visit to the loans waits for a later
    // opening. Otherwise it is used up, even if no loan is found.
    if (ReadPreference<bool>(opensAtLoansKey) && std::ranges::none_of(_onboardingPrompters, isDue)) {
        WritePreference(opensAtLoansKey, false);
        _guest = FindFirstOnLoan();
    }
    ScrollToSelectedAnimal();
}

void AvatarScrollView::OnFrame() {
    if (IsDragging()) _currentlyInFocus.reset();
    // The first row and the last can reach the middle too.
    Padding padding = GetPadding();
    // Half of what the viewport has beyond one row. A viewport of 1000 with rows of 250 gets 375
    // on each side, and a viewport narrower than a row gets 0.
    padding.Left = padding.Right = std::max(0.0f, (GetViewportSize() - _row->GetTransform().GetSize().X) / 2);
    if (padding.Left == GetPadding().Left) return;
    SetPadding(padding);
    // New padding shifts the rows, so the opening row is centred again unless one already has the
    // focus.
    if (!HasSomethingInFocus()) ScrollToSelectedAnimal();
}

void AvatarScrollView::SetSortedData() {
    std::vector<AvatarModel> once = GetAvatarModels();
    SortAvatars(once, _startSortingMode);
    std::vector<AvatarModel> twice = once;
    twice.insert(twice.end(), once.begin(), once.end());
    _data.Reset(std::move(twice));
}

void AvatarScrollView::UpdateViewsHolder(RowView& view) {
    view.Root->GetComponent<AvatarItem>()->Refresh(*this, _data[view.ItemIndex].State.id, view.ItemIndex);
}

void AvatarScrollView::ScrollToSelectedAnimal() {
    // _guest stays set after the opening, because OnFrame may call this again when the padding
    // changes and must reach the same animal.
    AnimalInFocus() = _guest.value_or(Storage::Animals->AnimalId());
    // Of its two rows the one nearer the middle, which has neighbours on both sides.
    const auto row = std::ranges::find(_data.begin() + _data.GetCount() / 4, _data.end(), AnimalInFocus(),
                                       [](const AvatarModel& model) { return model.State.id; });
    if (row == _data.end()) return;
    ScrollTo(static_cast<int>(row - _data.begin()), 0.5f, 0.5f);
    SetSnapping(true);  // a glide that this has broken off
    _nextRow.reset();
}

// Snapping would pull against the glide, so it rests until the glide's callback turns it on again.
void AvatarScrollView::SmoothScrollTo(int itemIndex) {
    SetSnapping(false);
    _currentlyInFocus.reset();
    RecyclingList::SmoothScrollTo(itemIndex, 0.25f, 0.5f, 0.5f, [this] {
        SetSnapping(true);
        _nextRow.reset();
    });
    _nextRow = itemIndex;
}

void AvatarScrollView::OnWheel(Vector2 notches) {
    const RowView* middle = FindNearestView(0.5f, 0.5f);
    if (!middle || IsDragging()) return;
    // A sideways turn goes first. A vertical one is negated, so a Y of -1 moves one row forward.
    _turned += notches.X != 0 ? notches.X : -notches.Y;
    const int rows = static_cast<int>(_turned);
    if (rows == 0) return;
    // Keeps the part of a notch that is left over. Three turns of 0.4 make 1.2, which moves one
    // row and leaves 0.2.
    _turned -= static_cast<float>(rows);
    // Counts from the goal of a running glide, so quick turns add up: with row 12 ahead, one more
    // notch leads to row 13.
    SmoothScrollTo(std::clamp(_nextRow.value_or(middle->ItemIndex) + rows, 0, GetItemCount() - 1));
}

void AvatarScrollView::SetSnapping(bool isActive) {
    if (auto* snapper = GetComponent<RowSnapper>()) snapper->SetEnabled(isActive);
}

// The focus is stored before the prompts are refreshed, so whatever reads it during the refresh
// finds the new animal.
void AvatarScrollView::Set(const Qelm::AnimalState& outfit) {
    _currentlyInFocus = outfit;
    AnimalInFocus() = outfit.id;
    Current<Hooks>().RefreshOnboardingPrompts();
}

bool AvatarScrollView::CanCustomizeAnimalInFocus() const {
    return _currentlyInFocus && Storage::Animals->CanRaceWith(_currentlyInFocus->id);
}

void AvatarScrollView::SelectAnimalInFocus() {
    if (!CanCustomizeAnimalInFocus()) return;
    Storage::Animals->SetAnimal(_currentlyInFocus->id);
    SceneManager::Unload(Scene::Animals);
}

// There is one prompter for each step, so if several rows match, the one refreshed last gets it. A
// prompter on another row is left alone when this row doesn't match.
void AvatarScrollView::AttachOnboardingPrompter(SceneObject& row, int animalId) const {
    for (const auto& [step, prompter] : _onboardingPrompters) {
        if (!prompter) continue;
        if (IsPromptAbout(step, animalId)) {
            prompter->SetParent(&row, KeepPlace::InParent);
            prompter->SetActive(true);
        } else if (prompter->GetParent() == &row) {
            prompter->SetActive(false);  // the row has gone to another animal
        }
    }
}

}  // namespace Vantrell::Game
