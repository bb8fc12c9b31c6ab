// What the player should hear in peace, and not in the middle of a race or of the way there.
#pragma once

#include <functional>

namespace Vantrell::Game {

void TellAtMenu(std::function<void()> tell);  // at once where the main menu is open, else when the player comes there

}  // namespace Vantrell::Game
