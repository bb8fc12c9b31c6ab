// What the player should hear in peace, and not in the middle of a race or on another screen.
#pragma once

#include <functional>
#include <string>

namespace Vantrell::Game {

// At once where the main menu alone is open, else when the player comes there. What waits already isn't told twice,
// though each login may bring it anew.
void TellAtMenu(const std::string& subject, std::function<void()> tell);

}  // namespace Vantrell::Game
