// How a search can end without a race, and what the player is told then.
#pragma once

#include <optional>
#include <string_view>

#include "model/match/match.h"

namespace Vantrell::Game {

enum class MatchmakingResult : int {
    OtherError,
    Success,
    NetworkTimeout,
    AssemblyTimeout,
    MatchmakingTimeout,
    SelfCancel,
    OtherCancel,
    NoSuchTicket,
    NoGameServerFound,
    ElitesTooManyPlayers,
    ElitesWindowInactive,
    ElitesNotEnoughTickets,
    ElitesNotEliteAnimal,
    DidNotFindAnyPlayers,
    ServerTrouble
};

// Nothing for a ticket that still waits or has found its match.
std::optional<MatchmakingResult> ResultOf(const MatchTicket& ticket, std::string_view localPlayerId);
MatchmakingResult ResultOfRefusal(int errorCode);  // of a new ticket

void ShowDialogueOf(MatchmakingResult result);

// For analytics.
std::string_view NameOf(MatchmakingResult result);
std::string_view NameOf(TicketStatus status);

}  // namespace Vantrell::Game
