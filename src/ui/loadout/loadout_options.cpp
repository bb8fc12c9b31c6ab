/*
 * Builds the grid of options for one category and keeps it in step with the selection.
 * DisplayOptions throws the old cells away, clones one option for each powerup, fits the row
 * height to the view and fills up with empty cells. A tap travels from the option up to the
 * PowerPopupManager among its parents, which equips and selects; the selection comes back down
 * through UpdateHighlightedPowerup. An option that gets highlighted this way also moves the
 * onboarding lesson on.
 */
#include "ui/loadout/loadout_options.h"

#include <algorithm>
#include <cmath>

#include "foundation/log.h"
#include "model/store/store_configuration.h"
#include "platform/layout/layout.h"
#include "platform/objects/object_fields.h"
#include "simulation/config/powerups/powerup_config.h"
#include "ui/loadout/loadout_popup.h"
#include "ui/loadout/loadout_prompts.h"

namespace Vantrell::Game {

const ObjectType<PowerupElement_Option> PowerupElement_Option::Type{
    "PowerupElement_Option",
    PowerupElement::Type,
    Field<&PowerupElement_Option::_onboardingPrompterAnchor>(),
    Operation<&PowerupElement_Option::OnClick>(),
};

const ObjectType<PowerupOptionsList> PowerupOptionsList::Type{
    "PowerupOptionsList",
    Required<&PowerupOptionsList::_onboardingController>(),
    Required<&PowerupOptionsList::_optionsScrollList>(),
    Required<&PowerupOptionsList::_powerupElement>(),
    Required<&PowerupOptionsList::_emptyPowerupElement>(),
    Field<&PowerupOptionsList::_minimumSlots>(),
    Field<&PowerupOptionsList::_source>(),
};

void PowerupElement_Option::OnClick() {
    // The notification goes even if there is no popup above or no powerup in the cell; only the
    // choice itself needs both.
    RemoveNotification();
    auto* popup = GetObject()->GetComponentInParent<PowerPopupManager>();
    if (popup && Powerup) popup->OnClickPowerupOption(*Powerup);
}

void PowerupElement_Option::SetSelectedHighlight(bool highlighted) {
    PowerupElement::SetSelectedHighlight(highlighted);
    // Not only taps lead here: the option highlighted when a tab opens counts as well.
    if (highlighted) AdvanceLessonAtOption(*this);
}

void PowerupOptionsList::DisplayOptions(PowerupCategory category) {
    SceneObject* content = _optionsScrollList->GetContent().GetObject();
    // The prompters may hang on an option's anchor and would be destroyed with it, so they must
    // leave before the cells go.
    _onboardingController->TakeBackPrompters();
    _currentVisibleOptions.clear();
    // The cells have to be gone at once, because the child count and the height measured below
    // must cover the new ones only.
    for (SceneObject* cell : content->GetChildren()) cell->DestroyNow();

    for (const PowerupConfig* powerup : GetPowerupOptions(category, _source)) {
        const int id = powerup->Id;
        // What is preowned is open in any case. Anything else must be owned and, if it is a
        // special one, have its slot unlocked: an owned special powerup still looks locked without
        // the slot.
        const bool isOpen = StoreConfiguration::IsProductPreowned(id) || (HasPowerup(id) && !IsSpecialLocked(id));
        auto* option = _powerupElement->Clone(content)->GetComponent<PowerupElement_Option>();
        option->GetObject()->Name = std::to_string(id);
        option->Init(*powerup, /*locked=*/!isOpen);
        _onboardingController->SetOnboarding(*option);
        _currentVisibleOptions.emplace_back(option);
    }
    // Must come before the empty cells, since the row height decides how many of them fit.
    if (auto* grid = content->GetComponent<GridLayout>()) StretchRows(*grid);
    while (content->GetChildCount() < _minimumSlots) _emptyPowerupElement->Clone(content);

    // A tall screen has room for more rows. A list that isn't shown has no height, however many it gets.
    SceneObject* last = nullptr;
    const float room = _optionsScrollList->GetTransform().GetSize().Y;
    const auto getHeight = [&] { return GetWantedSizes(*content, Axis::Vertical).Preferred; };
    // Adds cells until one starts a row that no longer fits, then takes that one back. With room
    // for 1000 and rows of 200, it goes on at 800 and at 1000 and destroys the cell that made it
    // 1200.
    for (float height = getHeight(); height > 0 && height <= room; height = getHeight())
        last = _emptyPowerupElement->Clone(content);
    if (last) last->DestroyNow();
}

// As many rows as there is room for share all of it.
void PowerupOptionsList::StretchRows(GridLayout& grid) {
    const Vector2 cell = grid.GetCellSize();
    // Kept from the first call, because the cell size is overwritten below; read again later, the
    // stretched height would pass for the least one.
    if (_leastRowHeight == 0) _leastRowHeight = cell.Y;
    const float spacing = grid.GetSpacing().Y;
    // One spacing is added because n rows have n - 1 gaps; now each row counts as height plus
    // spacing. Take a height of 1000, padding 20, spacing 10 and rows of at least 180: room is
    // 990, 990 / 190 gives 5 rows, and 990 / 5 - 10 makes each 188. Rows and gaps then take 980,
    // and the padding the rest.
    const float room =
        _optionsScrollList->GetTransform().GetSize().Y - grid.GetPadding().Total(Axis::Vertical) + spacing;
    const float rows = std::max(1.0f, std::floor(room / (_leastRowHeight + spacing)));
    grid.SetCellSize({cell.X, std::max(_leastRowHeight, std::floor(room / rows - spacing))});
}

void PowerupOptionsList::UpdateHighlightedPowerup(int powerupId) {
    for (PowerupElement_Option* option : _currentVisibleOptions) {
        // Visits every option, not just the chosen one, so the former choice loses its highlight
        // and its carried mark is brought up to date. DisplayOptions mustn't be called from within
        // this loop, as it clears the list being walked.
        option->SetSelectedHighlight(option->GetPowerupId() == powerupId);
        option->SetEquipped();
    }
}

int PowerupOptionsList::GetFirstPowerupId() const {
    if (!_currentVisibleOptions.empty()) return _currentVisibleOptions.front()->GetPowerupId();
    Core::Log::Loggers::Scene.Error("Couldn't get any powerup id to display.");
    return 0;
}

bool PowerupOptionsList::ClickPowerup(int powerupId) {
    for (PowerupElement_Option* option : _currentVisibleOptions) {
        if (option->GetPowerupId() != powerupId) continue;
        // The same path as a tap, so the popup equips and selects. Returning right after it means
        // the loop doesn't go on over a list that the click might have changed.
        option->OnClick();
        return true;
    }
    return false;
}

}  // namespace Vantrell::Game
