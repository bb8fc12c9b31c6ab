// The server keeps the player's settings (synced_settings.h), and what it sends at a login replaces them. A change that
// it hasn't confirmed, as there was no connection, outlasts the program and is repeated after that login.
#pragma once

#include "model/account/synced_settings.h"

namespace Vantrell::Game {

void SendSettings(SettingsType type, int bits);
void ConfirmSettings(SettingsType type, int bits);
void RepeatUnconfirmedSettings();

}  // namespace Vantrell::Game
