// The sounds of the screens, asked for by tag: PlayUiSound("ButtonDown").
// The asset "Audio/UiSounds" gives each tag its clip. A sound plays flat, and to its end even if its screen closes.
#pragma once

#include <string>
#include <string_view>

#include "platform/objects/checked_name.h"

namespace Vantrell::Game {

// The type of a field that holds a tag, so that the check of all files finds one that has no sound.
void CheckSoundTag(const std::string& tag);
using SoundTag = CheckedName<CheckSoundTag>;

// An unknown tag is logged.
void PlayUiSound(std::string_view tag);

}  // namespace Vantrell::Game
