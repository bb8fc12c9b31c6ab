// The count of one item, for displays that follow it. Handlers hear of every change, also of one to the same count.
#pragma once

#include "foundation/event.h"

namespace Vantrell::Game {

class TrackedItem {
public:
    TrackedItem(int productId, int amount) : ProductId(productId), _amount(amount) {}

    int Amount() const { return _amount; }
    operator int() const { return _amount; }

    void Set(int amount) {
        const int before = _amount;
        _amount = amount;
        OnChangedEvent.Raise(amount);
        OnChangedDeltaEvent.Raise(amount - before);
    }
    void Add(int amount) { Set(_amount + amount); }
    void Remove(int amount) { Set(_amount - amount); }
    TrackedItem& operator+=(int amount) { return Add(amount), *this; }
    TrackedItem& operator-=(int amount) { return Remove(amount), *this; }

    const int ProductId;
    Event<int> OnChangedEvent;       // the new count
    Event<int> OnChangedDeltaEvent;  // what came, or went when it is negative

private:
    int _amount;
};

}  // namespace Vantrell::Game
