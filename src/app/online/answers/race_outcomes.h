// What a race has come to, for a player whom nothing has shown its results: the connection broke, the game was closed,
// or another one took over. The server tells it with the account, until this device answers that the player knows.
#pragma once

#include <string>

#include "model/messages/matchmaking.h"

namespace Vantrell::Game {

// The results have been shown, or the player has agreed to what leaving costs.
void CountRaceOutcomeAsSeen(const std::string& matchId);

// The main menu opens after a race without results: what it has cost or brought comes with the account.
void AskForLostRace();

}  // namespace Vantrell::Game
