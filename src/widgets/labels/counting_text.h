// A number that counts to its new value instead of jumping there, with a tick for each number that it shows.
//   {"component": "CountingText", "_format": "+{0}", "_tickSound": "TrophiesTickPostGame"}    beside a Text
//   {"component": "CountingText", "_parameter": "AMOUNT"}                                     beside a LocalizedText
#pragma once

#include <string>

#include "app/audio/ui_sounds.h"
#include "platform/objects/component.h"
#include "platform/tweens/tween.h"

namespace Vantrell::Game {

// The whole number at that share of the way; the ends hold beyond 0 and 1.
int CountBetween(int from, int to, float share);

class CountingText final : public Component {
public:
    static const ObjectType<CountingText> Type;

    void Set(int value);                      // at once, and without a sound
    Tween CountTo(int value, float seconds);  // from what it shows
    int GetShown() const { return _shown; }
    void Complete() { _count.Complete(); }

private:
    void Show(int value);

    std::string _format = "{0}";
    std::string _parameter;  // of the label's term; none: the number is the whole text
    SoundTag _tickSound;

    int _shown = 0;
    Tween _count;
};

}  // namespace Vantrell::Game
