// A button between the player and the race, which asks for it once in each simulated frame.
// No press is lost, however short it was, and two presses never melt into one.
#pragma once

#include <utility>

namespace Vantrell::Game {

class HeldButton {
public:
    void Press() { _isHeld = _hasNewPress = true; }
    void Release() { _isHeld = false; }
    void Tap() { _hasNewPress = true; }
    bool IsHeld() const { return _isHeld; }

    bool Take() {
        if (_hasNewPress && _wasDown) return _wasDown = false;
        return _wasDown = std::exchange(_hasNewPress, false) || _isHeld;
    }

private:
    bool _isHeld = false;
    bool _hasNewPress = false;
    bool _wasDown = false;  // in the last input
};

}  // namespace Vantrell::Game
