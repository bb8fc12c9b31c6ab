/*
 * Writes a price, its colour and the icon of its currency, and beside them the old price during a
 * sale. CostCurrencyPair passes its values on to two such prices. Each call sets everything anew,
 * so a price can be reused for another currency.
 */
#include "ui/buying/cost_currency.h"

#include "platform/art/sprite.h"
#include "platform/canvas/image.h"
#include "platform/objects/object_fields.h"
#include "platform/text/text.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {

const ObjectType<CostCurrency> CostCurrency::Type{
    "CostCurrency",
    Required<&CostCurrency::_textCurrency>(),
    Required<&CostCurrency::_strokedTextCurency>(),
    Field<&CostCurrency::_iconCurrency>(),
    Field<&CostCurrency::_iconAtlas>(),
};
const ObjectType<CostCurrencyPair> CostCurrencyPair::Type{
    "CostCurrencyPair",
    Required<&CostCurrencyPair::_first>(),
    Required<&CostCurrencyPair::_second>(),
};

// The style guide's light berry, as on every other price. A full red can't be read on blue, nor inside the outline.
void ShowAffordable(Text& price, bool canAfford) {
    // Inactive ones are included, so that a price filled in while its button is still hidden finds
    // it too. A price without a button counts as awake.
    const auto* button = price.GetObject()->GetComponentInParent<QelmButton>(Inactive::Include);
    const bool isRed = !canAfford && (!button || button->IsInteractable());
    // Without a gradient the red of an earlier call goes away.
    price.SetGradient(isRed ? std::optional<Gradient>(Color{1, 0.584f, 0.541f, 1}) : std::nullopt);
}

void CostCurrency::SetCost(int price, bool canAfford, int currency, bool isOnSale, int priceBeforeSale) {
    TrySetIcon(currency);
    ShowAffordable(*_textCurrency, canAfford);
    _textCurrency->SetText(std::to_string(price));
    _strokedTextCurency->GetObject()->SetActive(isOnSale);
    if (isOnSale) _strokedTextCurency->SetText(std::to_string(priceBeforeSale));
}

void CostCurrency::TrySetIcon(int currency) {
    if (!_iconCurrency) return;
    // The sprites are named after the number of the currency: for currency 7 this asks for "7". If
    // there is none, the image is switched off rather than left with the icon of the last
    // currency.
    Sprite* icon = _iconAtlas ? _iconAtlas->GetSprite(std::to_string(currency)) : nullptr;
    _iconCurrency->SetSprite(icon);
    _iconCurrency->SetEnabled(icon != nullptr);
}

// Passes no sale on, so the old prices stay switched off in a pair.
void CostCurrencyPair::ManualSetCosts(int firstAmount, bool firstCanAfford, int firstCurrency, int secondAmount,
                                      bool secondCanAfford, int secondCurrency) {
    _first->SetCost(firstAmount, firstCanAfford, firstCurrency);
    _second->SetCost(secondAmount, secondCanAfford, secondCurrency);
}

}  // namespace Vantrell::Game
