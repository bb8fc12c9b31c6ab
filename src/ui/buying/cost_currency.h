// A price with the picture of its currency (Buying/Cost), and two of them side by side (Buying/CostPair).
// They follow nothing: their owners refresh them.
#pragma once

#include "platform/objects/component.h"

namespace Vantrell {
class Image;
class SpriteAtlas;
class Text;
}  // namespace Vantrell

namespace Vantrell::Game {

// Turns it red when the player is short, unless its button sleeps: red can't be read on that. So let the button know
// first whether it does.
void ShowAffordable(Text& price, bool canAfford);

class CostCurrency final : public Component {
public:
    static const ObjectType<CostCurrency> Type;

    void SetCost(int price, bool canAfford, int currency, bool isOnSale = false, int priceBeforeSale = 0);
    void TrySetIcon(int currency);

private:
    Ref<Text> _textCurrency;
    Ref<Text> _strokedTextCurency;  // the line through it is its child
    Ref<Image> _iconCurrency;
    Ref<SpriteAtlas> _iconAtlas;
};

class CostCurrencyPair final : public Component {
public:
    static const ObjectType<CostCurrencyPair> Type;

    void ManualSetCosts(int firstAmount, bool firstCanAfford, int firstCurrency, int secondAmount, bool secondCanAfford,
                        int secondCurrency);

private:
    Ref<CostCurrency> _first, _second;
};

}  // namespace Vantrell::Game
