// The two lists of the settings from which one thing is chosen: the language, and the region in which to race.
// Each folder of data/texts is a language to choose from.
#pragma once

namespace Vantrell::Game {

// At the start: the language that the player chose last, else the device's own if the game has it, else English.
void RestoreLanguage();

}  // namespace Vantrell::Game
