/*
 * Shows the inventory's count of one item as plain text and as a parameter of a localized text. On
 * enabling it reads the count directly; after that each change starts a routine that holds its
 * amount back until the reward screen is gone.
 */
#include "widgets/currency/currency_counter.h"

#include "app/screens/scene_manager.h"
#include "model/items/inventory.h"
#include "model/storage.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<CurrencyCounter> CurrencyCounter::Type{
    "CurrencyCounter",
    Field<&CurrencyCounter::_currencyType>(),
    Field<&CurrencyCounter::_text>(),
    Field<&CurrencyCounter::_paramsManager>(),
    Field<&CurrencyCounter::_parameter>(),
};

void CurrencyCounter::OnEnable() {
    // Makes up for changes missed while the counter was disabled.
    ShowOwnedAmount();
    _changes = Storage::Inventory->GetTrackedItem(_currencyType).OnChangedEvent.Subscribe([this](int amount) {
        StartRoutine(ShowLater(amount));
    });
}

// Who grants a reward opens its screen, or takes over the label, in the same frame.
Routine CurrencyCounter::ShowLater(int amount) {
    co_await Until([] { return !SceneManager::IsSceneLoaded(Scene::ItemReward); });
    // It may have been disabled during the wait; the next OnEnable then reads the count afresh.
    if (IsEnabled()) OverrideValue(amount);
}

void CurrencyCounter::OverrideValue(int value) {
    Utils::Extensions::SetTextSafe(_text, std::to_string(value));
    if (_paramsManager) _paramsManager->SetParameter(_parameter, value);
}

void CurrencyCounter::ShowOwnedAmount() { OverrideValue(Storage::Inventory->GetItemCount(_currencyType)); }

}  // namespace Vantrell::Game
