// Lets a view act once for something that the race notes by its frame. The memory is never rolled back, so frames that
// are computed again bring nothing new unless they move the thing to a later frame.
#pragma once

namespace Vantrell::Game {

class FrameStamp {
public:
    bool IsBefore(int frame) const { return _frame < frame; }

    // True once for each frame that is later than all before it.
    bool Advance(int frame) {
        if (!IsBefore(frame)) return false;
        _frame = frame;
        return true;
    }

private:
    int _frame = 0;  // which the race uses for "not yet"
};

}  // namespace Vantrell::Game
