// What is wrong with the player's own machine, told on the screen. The loading screen waits until it has been read.
#pragma once

#include <functional>
#include <string>

#include "game/start/options.h"
#include "game/start/server_process.h"
#include "platform/device/saved_preferences.h"

namespace Vantrell::Game {

void TellOfServer(const ServerProcess::Start& start, std::function<void()> startAgain);
// Another game of this player is open, so this one may only be closed.
void TellOfOtherGame(const GameOptions& options);
// Also if they can't be saved later on, for as long as the subscription lives.
Subscription TellOfPreferences(SavedPreferences& preferences);

}  // namespace Vantrell::Game
