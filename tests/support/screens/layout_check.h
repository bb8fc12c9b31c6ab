// What looks broken on the screen as it is now, one line each:
// - a text that is too much for its box, lies on another one or under a picture, leaves the screen, or shows a term or
// a
//   parameter's name;
// - a button that leaves the screen or lies under something other than a screen-wide backdrop or a sheet of its own;
// - an image without a sprite.
// What scrolls may be out of sight. A label that is told to cut its text may cut what isn't a fixed translation.
#pragma once

#include <string>
#include <vector>

namespace Vantrell {

std::vector<std::string> FindLayoutMistakes();

}  // namespace Vantrell
