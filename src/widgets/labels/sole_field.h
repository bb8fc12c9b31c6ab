// For a screen on which whatever is typed is meant for one field: call this in each frame. Then nobody has to click the
// field first, and the keys belong to any other screen as long as that lies over this one.
// On a touch screen the player taps the field, since the keyboard would cover everything.
#pragma once

#include "platform/touch/text_field.h"

namespace Vantrell::Game {

void KeepTypingIn(TextField& field);

}  // namespace Vantrell::Game
