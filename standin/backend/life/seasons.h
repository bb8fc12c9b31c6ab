// What the passing of days does to the world. It is caught up with at once, however long the server was away.
#pragma once

#include "model/messages/leagues.h"
#include "standin/backend/state/world.h"

namespace Vantrell::Game::Backend {

// The best first, with ids that live as long as their players and duos do.
using BoardRows = std::vector<std::pair<const std::string*, int>>;
BoardRows CurrentBoard(const World& world, BoardKind kind);

void BeginChronicle(World& world);

// Ends the cycles that are over, lets the residents play their day, and erases the accounts whose time has come.
void CatchUpWithTheCalendar(World& world);

// A client learns of the end of a league cycle only at a login, so each player's trophies are reset then.
// Nothing for a player who has lost nothing.
std::optional<ClampAnimalProgressionResponse> ResetLeagueIfDue(World& world, Player& player);

}  // namespace Vantrell::Game::Backend
