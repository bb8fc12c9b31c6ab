// The sounds of the screens, asked for by tag: PlayUiSound("ButtonDown").
// The asset "Audio/UiSounds" gives each tag its clip. A sound plays flat, and to its end even if its screen closes.
#pragma once

#include <string_view>

namespace Vantrell::Game {

// An unknown tag is logged.
void PlayUiSound(std::string_view tag);

}  // namespace Vantrell::Game
