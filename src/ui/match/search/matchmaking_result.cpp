/*
 * Translates how a search ended into a result, a name and a message, by looking things up in two
 * tables. Ticket statuses lead to a result through one table, and the error codes of refused
 * tickets through the other, which also holds names and texts. ShowDialogueOf then turns the
 * result into a dialogue or a floating note. A value without a row takes the table's first one, so
 * what stands first in each table is part of the logic.
 */
#include "ui/match/search/matchmaking_result.h"

#include <algorithm>

#include "app/screens/modal_dialogue.h"
#include "model/messages/error_codes.h"
#include "widgets/popups/float_message.h"

namespace Vantrell::Game {

namespace {

using enum MatchmakingResult;

// The texts are localization terms. A refusal of 0 means that no error code leads to the row;
// looking up 0 therefore finds the first row, OtherError.
struct ResultRow {
    MatchmakingResult result;
    const char *name, *title, *body;  // without a title: a note that goes by itself
    int refusal = 0;                  // the error code that leads to it
};

constexpr auto errorTitle = "MISC/ERROR_HEADER", unknownBody = "PRE_GAME/UNKNOWN_ERROR_BODY";
constexpr auto timeoutTitle = "PRE_GAME/NETWORK_TIMEOUT_HEADER", timeoutBody = "PRE_GAME/MATCHMAKING_TIMEOUT_BODY";
constexpr auto nobodyTitle = "GAME_MODE/ELITES_DID_NOT_FIND_PLAYERS_TITLE",
               nobodyBody = "GAME_MODE/ELITES_DID_NOT_FIND_PLAYERS_DESC";

using Refusal = MatchTicketErrorCodes;
// OtherError has to stay first, since unknown results and error codes end there. The other rows
// are found by value, so they needn't follow the order of the enum.
constexpr ResultRow resultRows[] = {
    {OtherError, "OtherError", errorTitle, unknownBody},
    {Success, "Success", errorTitle, unknownBody},
    {NetworkTimeout, "NetworkTimeout", timeoutTitle, timeoutBody},
    {AssemblyTimeout, "AssemblyTimeout", timeoutTitle, "PARTY/SOMEONE_FAILED_CONNECT_BODY"},
    {MatchmakingTimeout, "MatchmakingTimeout", timeoutTitle, timeoutBody},
    {SelfCancel, "SelfCancel", nullptr, "PRE_GAME/CANCELLED"},
    {OtherCancel, "OtherCancel", "PRE_GAME/CANCELLED", "PARTY/SOMEONE_CANCELLED_BODY"},
    {NoSuchTicket, "NoSuchTicket", timeoutTitle, timeoutBody},
    {NoGameServerFound, "NoGameServerFound", "MISC/TRY_AGAIN_HEADER", "MENU/NO_GAME_SERVER_FOUND"},
    {ElitesTooManyPlayers, "ElitesTooManyPlayers", errorTitle, "PRE_GAME/ELITES_TOO_MANY_PLAYERS",
     Refusal::ElitesTooManyPlayers},
    {ElitesWindowInactive, "ElitesWindowInactive", errorTitle, "PRE_GAME/ELITES_WINDOW_INACTIVE",
     Refusal::ElitesWindowInactive},
    {ElitesNotEnoughTickets, "ElitesNotEnoughTickets", errorTitle, "PRE_GAME/ELITES_NOT_ENOUGH_TICKETS",
     Refusal::ElitesNotEnoughTickets},
    {ElitesNotEliteAnimal, "ElitesNotEliteAnimal", errorTitle, "PRE_GAME/ELITES_NOT_ELITE_ANIMAL",
     Refusal::ElitesNotEliteAnimal},
    {DidNotFindAnyPlayers, "DidNotFindAnyPlayers", nobodyTitle, nobodyBody},
    {ServerTrouble, "ServerTrouble", "SETTINGS/SERVER_TROUBLE_HEADER", "PRE_GAME/NOT_SAVED_BODY", ErrorCodes::NotSaved},
};

// A status without a result is one with which the search goes on.
struct StatusRow {
    TicketStatus status;
    const char* name;
    std::optional<MatchmakingResult> result{};
};

// The first row has no result, so a status that isn't listed counts as waiting and doesn't end the
// search.
constexpr StatusRow statusRows[] = {
    {TicketStatus::WaitingForParty, "WaitingForParty"},
    {TicketStatus::AssemblyTimeout, "AssemblyTimeout", AssemblyTimeout},
    {TicketStatus::WaitingForMatch, "WaitingForMatch"},
    {TicketStatus::WaitingForGameServer, "WaitingForGameServer"},
    {TicketStatus::MatchFound, "MatchFound"},
    {TicketStatus::Failure, "Failure", OtherError},
    {TicketStatus::Cancelled, "Cancelled", OtherCancel},
    {TicketStatus::NoGameServerFound, "NoGameServerFound", NoGameServerFound},
    {TicketStatus::DidNotFindAnyPlayers, "DidNotFindAnyPlayers", DidNotFindAnyPlayers},
    {TicketStatus::NotSaved, "NotSaved", ServerTrouble},
};

// What no row has counts as the first one.
const auto& FindRow(const auto& rows, auto value, auto column) {
    const auto row = std::ranges::find(rows, value, column);
    // The reference points into the table passed in, so it stays valid as long as that table does;
    // both tables here last as long as the program.
    return row == std::end(rows) ? rows[0] : *row;
}

}  // namespace

std::optional<MatchmakingResult> ResultOf(const MatchTicket& ticket, std::string_view localPlayerId) {
    const auto result = FindRow(statusRows, ticket.status, &StatusRow::status).result;
    // A cancelled ticket first yields OtherCancel. If the local player is the one who cancelled,
    // it becomes SelfCancel, which brings a short note instead of a dialogue.
    return result == OtherCancel && ticket.cancelledBy == localPlayerId ? SelfCancel : result;
}

MatchmakingResult ResultOfRefusal(int errorCode) { return FindRow(resultRows, errorCode, &ResultRow::refusal).result; }

void ShowDialogueOf(MatchmakingResult result) {
    const ResultRow& row = FindRow(resultRows, result, &ResultRow::result);
    // SelfCancel is the one row without a title, and so the one that takes the second branch.
    row.title ? ModalDialogue::Show(row.title, row.body) : FloatMessageScene::Load(row.body);
}

std::string_view NameOf(MatchmakingResult result) { return FindRow(resultRows, result, &ResultRow::result).name; }

std::string_view NameOf(TicketStatus status) { return FindRow(statusRows, status, &StatusRow::status).name; }

}  // namespace Vantrell::Game
