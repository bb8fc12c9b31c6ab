/*
 * Leads the player through two purchase lessons, each going from a tab to an option to the buy
 * button, and through a prompt for the unlocked special slot. A highlighted tab or option looks
 * for a due lesson by its category or powerup id and moves it on. The controller hangs the
 * lesson's prompter on the matching option while the list is built, and takes it back before the
 * list is cleared. Whether a lesson is due is asked anew each time, so no progress is stored here.
 */
#include "ui/loadout/loadout_prompts.h"

#include <algorithm>

#include "foundation/log.h"
#include "model/account/player_account.h"
#include "model/items/inventory.h"
#include "model/items/item_kinds.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "ui/loadout/loadout_options.h"
#include "ui/loadout/loadout_popup.h"
#include "ui/menu/onboarding/forced_prompter.h"

namespace Vantrell::Game {

namespace {

// Sub-steps count from 0, where a lesson starts at its tab. The forced prompter uses the same
// numbers for its groups of highlighted objects.
constexpr int AtOption = 1, AtBuyButton = 2;

// Tabs are matched by category and options by powerup id, and a search stops at the first match.
// Two lessons in one category would therefore hide the later one from its tab.
constexpr struct Lesson {
    OnboardingSetting step;
    PowerupCategory category;
    int powerupId;
} lessons[] = {
    {OnboardingSetting::PurchaseFirstPowerup, PowerupCategory::Defensive, 7100},
    {OnboardingSetting::PurchaseSecondPowerupMagnet, PowerupCategory::Global, 7300},
};

// Nothing can be bought for an animal on loan, so there a lesson would never end.
template <class Key>
const Lesson* FindDueLesson(Key Lesson::*member, Key key) {
    // The key may be either field: Global finds the second lesson, 7100 the first, and an id in
    // neither row ends the search without one. That end must be ruled out before the step is read
    // below.
    const Lesson* lesson = std::ranges::find(lessons, key, member);
    if (lesson == std::end(lessons) || !CanEditLoadout(GetShownAnimal().id)) return nullptr;
    return OnboardingPrompter::QualifiesForPrompt(lesson->step) ? lesson : nullptr;
}

void AdvanceLesson(const Lesson* lesson, const Component& element, int subStep) {
    if (!lesson) return;
    if (OnboardingPrompterForced* forced = OnboardingPrompterForced::Get(lesson->step)) {
        // Passes through the groups in order, so no group is skipped when an option is highlighted
        // before its tab has moved the lesson on. For the buy button it asks for group 1 and then
        // group 2.
        for (int group = 1; group <= subStep; ++group) forced->NextSequenceIfLess(group);
    }
    OnboardingPrompterManager::NextStep(element.GetObject()->GetScene(), subStep);
}

bool IsBeyondDefaultLoadout(int itemId) {
    // A newly made AnimalState holds the loadout every animal starts with, so powerups found in it
    // don't count as the player's own gain.
    return ItemKinds::IsPowerup(itemId) && std::ranges::count(Qelm::AnimalState().powerupLoadout, itemId) == 0;
}

// The place is set after the change of parent, so the offset counts from the new parent and
// nothing of the former position remains.
void PutPrompter(OnboardingPrompter& prompter, SceneObject* parent, Vector2 offset) {
    prompter.GetObject()->SetParent(parent, KeepPlace::InParent);
    prompter.GetTransform().SetLocalPosition({offset.X, offset.Y, 0});
}

}  // namespace

void AdvanceLessonAtTab(const PowerupElement& tab) {
    AdvanceLesson(FindDueLesson(&Lesson::category, tab.GetCategory()), tab, AtOption);
}

void AdvanceLessonAtOption(const PowerupElement& option) {
    AdvanceLesson(FindDueLesson(&Lesson::powerupId, option.GetPowerupId()), option, AtBuyButton);
}

const ObjectType<PowerPopupOnboardingController> PowerPopupOnboardingController::Type{
    "PowerPopupOnboardingController",
    Field<&PowerPopupOnboardingController::_categoryContainers>(),
    Required<&PowerPopupOnboardingController::_powerPopupManager>(),
    Required<&PowerPopupOnboardingController::_specialSlotUnlocked>(),
    Required<&PowerPopupOnboardingController::Purchase1stPowerup>(),
    Required<&PowerPopupOnboardingController::Purchase2ndPowerup>(),
    Required<&PowerPopupOnboardingController::_lessons>(),
    Field<&PowerPopupOnboardingController::_promptOffset>(),
};

void PowerPopupOnboardingController::OnStart() {
    _lessons->SetActive(CanEditLoadout(GetShownAnimal().id));
    // Whoever owns nothing beyond the default powerups gets no prompt for the special slot: the
    // object is switched off and the routine never starts.
    if (!Storage::Inventory->HasAnyItem(IsBeyondDefaultLoadout)) return GetObject()->SetActive(false);
    StartRoutine(UpdatePromptPositions());
}

// Called for each new option, since a rebuilt list has new objects and the forced prompter must be
// told of the one to highlight. Options outside a due lesson are passed over.
void PowerPopupOnboardingController::SetOnboarding(const PowerupElement_Option& option) {
    const Lesson* lesson = FindDueLesson(&Lesson::powerupId, option.GetPowerupId());
    if (!lesson) return;
    if (OnboardingPrompterForced* forced = OnboardingPrompterForced::Get(lesson->step))
        forced->AddHighlightedObject(*option.GetObject(), AtOption);
    // Any lesson but the first takes the second prompter, so a third row in the table would need a
    // prompter and a choice of its own here.
    const bool isFirst = lesson->step == OnboardingSetting::PurchaseFirstPowerup;
    if (SceneObject* anchor = option.GetPrompterAnchor())
        PutPrompter(isFirst ? *Purchase1stPowerup : *Purchase2ndPowerup, anchor, {0, -140});
}

// Both go back to the common parent with no offset, whether or not they were on an option, so it
// can be called at any time.
void PowerPopupOnboardingController::TakeBackPrompters() {
    PutPrompter(*Purchase1stPowerup, _lessons, {});
    PutPrompter(*Purchase2ndPowerup, _lessons, {});
}

Routine PowerPopupOnboardingController::UpdatePromptPositions() {
    // SelectedCategory gives its default, Aggressive, until PowerPopupManager::OnStart has run. A
    // check made before that would miss a screen opened at the special tab.
    co_await NextFrame();
    if (SceneObject* container = GetContainerForCategory(PowerupCategory::Special))
        PutPrompter(*_specialSlotUnlocked, container, _promptOffset);
    // The prompt points to the special tab, so it has nothing to say once that tab is open.
    if (_powerPopupManager->SelectedCategory() == PowerupCategory::Special) _specialSlotUnlocked->SetVisible(false);
}

void PowerPopupOnboardingController::UpdatePromptCompletion() {
    constexpr auto step = OnboardingSetting::PromptSpecialPowerupSlotUnlocked;
    // The step is completed only by a player who opens the special tab while the prompt is
    // visible.
    if (!_specialSlotUnlocked->IsVisible() || _powerPopupManager->SelectedCategory() != PowerupCategory::Special)
        return;
    // Makes repeated calls harmless: the step is stored and the prompters are refreshed just once.
    if (Storage::Account->IsOnboardingStepCompleted(step)) return;
    Storage::Account->SetIsOnboardingStepCompleted(step, true);
    OnboardingPrompter::Refresh();
}

// Null means either no entry for the category or an entry without a container; the log tells
// which. The caller has to check for it.
SceneObject* PowerPopupOnboardingController::GetContainerForCategory(PowerupCategory category) const {
    auto& log = Core::Log::Loggers::Scene;
    const auto found = std::ranges::find(_categoryContainers, category, &CategoryContainer::Category);
    if (found == _categoryContainers.end()) {
        log.Error("Undefined container for powerup category: {0}", category);
        return nullptr;
    }
    if (!found->Container) log.Error("Found the info for {0} powerups, but the container was null.", category);
    return found->Container;
}

}  // namespace Vantrell::Game
