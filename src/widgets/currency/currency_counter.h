// How much of one item the player owns. It follows the inventory, but waits while the screen of a reward is open, so
// that the reward can be seen to arrive. Its template is Widgets/Currency.
#pragma once

#include <string>

#include "platform/frame/routine.h"
#include "platform/text/localized_text.h"

namespace Vantrell::Game {

class CurrencyCounter final : public Component {
public:
    static const ObjectType<CurrencyCounter> Type;

    int CurrencyType() const { return _currencyType; }
    void OverrideValue(int value);  // until the next change is shown
    void ShowOwnedAmount();
    void PreventDelayedLabelUpdate() { StopAllRoutines(); }  // of the changes so far

private:
    void OnEnable() override;
    void OnDisable() override { _changes.End(); }
    Routine ShowLater(int amount);

    int _currencyType = 0;  // the item's id
    Ref<Text> _text;
    Ref<LocalizedText> _paramsManager;
    std::string _parameter = "AMOUNT";
    Subscription _changes;
};

}  // namespace Vantrell::Game
