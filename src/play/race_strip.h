// The race as a picture in a terminal: the whole track as a bar, the stretch around the leader from the side, and below
// it the standing and the latest remarks. It only reads the race.
#pragma once

#include <optional>

#include "play/bot_race.h"
#include "play/terminal.h"

namespace Vantrell::Play {

class RaceStrip {
public:
    struct Point {
        double X, Y;
    };

    // Once for each frame, since the view glides after the runners.
    Cells Draw(const BotRace& race, int columns, int rows);

private:
    std::optional<Point> _centre;  // of the view, in the track's units
};

}  // namespace Vantrell::Play
