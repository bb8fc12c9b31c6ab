// What each day brings anew: the shop's offers, and gems for a video. The login tells it. When midnight comes while the
// game runs, the next day's is asked for, whatever screens are open.
#pragma once

namespace Vantrell::Game {

void AskForNewDay();  // once a frame, which costs nothing until the offers have ended

}  // namespace Vantrell::Game
