// Advice to read while a race is found: the terms that begin with "TIPS/", one at a time. Two labels take turns, so
// that one can slide out while the other slides in. Beginners first read when each kind of powerup is worth most, and
// before that what would have helped in the race that they have just lost.
#pragma once

#include <string>
#include <vector>

#include "foundation/event.h"
#include "platform/text/localized_text.h"
#include "platform/tweens/tween.h"

namespace Vantrell::Game {

class Tips final : public Component {
public:
    static const ObjectType<Tips> Type;
    static constexpr int GamesOfABeginner = 44;  // who gets the basic tips only

    static std::vector<std::string> ListFor(int gamesPlayed);
    // To be called while Storage::GameSessionData still has that race.
    static void LearnFromLastRace();

    // Both are ignored while a tip slides.
    void Next() { Step(1); }
    void Previous() { Step(-1); }

    int GetIndex() const { return _tipIndex; }
    int GetTotal() const { return static_cast<int>(_tipPool.size()); }
    Event<int, int> OnTipChanged;  // index and total

private:
    void OnCreate() override;
    void Step(int direction);

    Ref<LocalizedText> _tipA, _tipB;  // the first is the one that is shown
    bool _shuffleTips = true;
    float _swapDuration = 1;
    Ease _swapEase = Ease::InBack;

    std::vector<std::string> _tipPool;
    int _tipIndex = 0;
    Tween _swap;
};

}  // namespace Vantrell::Game
