/*
 * Builds three tables of preview screens for the lobby, the search and the choice of modes, each
 * entry pairing a path with a function that drives a TestGame into one state. The lobby and search
 * entries start from OpenLobby, and the FakeServers it returns is handed on wherever a search
 * begins or a ticket is reported. The mode entries sign a racer in and arrange the stored state
 * before GameModes::Load. Where a state is only reached by touch, the entry then taps and answers
 * as the server.
 */
#include "match_players.h"
#include "model/match/teams_state.h"
#include "model/messages/rewards.h"
#include "support/screens/previews.h"

namespace Vantrell::Game {

namespace {

using enum Qelm::GameMode;

// The search has to be under way before there is a ticket to report on, so the order is fixed. Any
// status will do, not just a found match: entries below also pass WaitingForMatch,
// NoGameServerFound and NotSaved.
void FindMatch(TestGame& game, FakeServers& server, MatchTicket ticket) {
    BeginSearch(game, server);
    ReportTicket(game, server, std::move(ticket));
}

const Previews lobbyPreviews{
    {"Match/Lobby/Alone", [](TestGame& game) { OpenLobby(game, {}); }},
    {"Match/Lobby/Invite",
     [](TestGame& game) {
         OpenLobby(game, {});
         game.Tap("Slot2/Invite");
     }},
    {"Match/Lobby/PartyOfTwo",
     [](TestGame& game) {
         // The own card comes second, so the party is seen as a member sees it; in the entries
         // with OwnCard first the player leads.
         OpenLobby(game, {CardOfRival(0, true), OwnCard()});
     }},
    {"Match/Lobby/Actions",
     [](TestGame& game) {
         OpenLobby(game, {OwnCard(), CardOfRival(0), CardOfRival(1, true)});
         game.Tap("Slot2/AnimalButton");
     }},
    {"Match/Lobby/Duo",
     [](TestGame& game) {
         OpenLobby(game, {OwnCard(), CardOfRival(0, true)}, TwoVsTwo);
         TeamsState& teams = *Storage::Teams;
         // The argument is evaluated before Raise is called, so the new team is already among the
         // teams when the handlers run.
         teams.OnTeamChangeEvent.Raise(*teams.AddNewTeam({FakeServers::PlayerId, "Bramble"}, 140, 3, 188, 27, 19));
     }},
    {"Match/Lobby/TooManyForDuos",
     [](TestGame& game) {
         // The widest letters fill both names to strain the layout, while three cards in TwoVsTwo
         // make a party too large for a pair.
         PartyModule::Card wide = CardOfRival(2);
         wide.set_username("WWWWWWWWWWWWWWW");
         wide.set_clanname("MMMMMMMMMMMMMMM");
         OpenLobby(game, {OwnCard(), CardOfRival(0), wide}, TwoVsTwo);
     }},
};

const Previews searchPreviews{
    {"Match/Search/Alone", [](TestGame& game) { BeginSearch(game, OpenLobby(game, {})); }},
    {"Match/Search/Found",
     [](TestGame& game) {
         FakeServers& server = OpenLobby(game, {});
         FindMatch(game, server, TicketWith(TicketStatus::MatchFound));
     },
     2.2},
    {"Match/Search/Duo",
     [](TestGame& game) {
         BeginSearch(game, OpenLobby(game, {OwnCard(), CardOfRival(0, true)}, TwoVsTwo));
     }},
    {"Match/Search/AmongFriends",
     [](TestGame& game) {
         BeginSearch(game, OpenLobby(game, {OwnCard(), CardOfRival(0, true)}, CustomGame));
     }},
    {"Match/Search/AloneForADuo", [](TestGame& game) { BeginSearch(game, OpenLobby(game, {}, TwoVsTwo)); }},
    {"Match/Search/DuosFound",
     [](TestGame& game) {
         FakeServers& server = OpenLobby(game, {}, TwoVsTwo);
         FindMatch(game, server, TicketWith(TicketStatus::MatchFound));
     },
     2.2},
    {"Match/Search/LongElites",
     [](TestGame& game) {
         FakeServers& server = OpenLobby(game, {}, Elites);
         FindMatch(game, server, TicketWith(TicketStatus::WaitingForMatch));
     },
     20},
    {"Match/Search/NoServer",
     [](TestGame& game) {
         FakeServers& server = OpenLobby(game, {});
         FindMatch(game, server, TicketWith(TicketStatus::NoGameServerFound));
     }},
    {"Match/Search/NotSaved",
     [](TestGame& game) {
         FakeServers& server = OpenLobby(game, {});
         FindMatch(game, server, TicketWith(TicketStatus::NotSaved));
     }},
};

const Previews modePreviews{
    {"Match/Modes/Typical",
     [](TestGame& game) {
         SignInRacer(game);
         GameModes::Load();
     }},
    {"Match/Modes/NewPlayer",
     [](TestGame& game) {
         SignInRacer(game);
         ReachLevel(1, 0);
         Storage::FeatureFlags = Storage::FeatureFlag::None;
         OfferNewMaps();
         GameModes::Load();
     }},
    {"Match/Modes/NewMaps",
     [](TestGame& game) {
         SignInRacer(game, TwoVsTwo);
         BecomeElite();
         // Emptied after BecomeElite, so that nothing that call may have stored in the cycle state
         // is left when the screen loads.
         Storage::GameModeStorage->ElitesPlayerCycleState = {};
         OfferNewMaps();
         GameModes::Load();
     }},
    {"Match/Modes/Claimed",
     [](TestGame& game) {
         FakeServers& server = SignInRacer(game);
         // Copied before OfferNewMaps runs, so the answer below carries the pools as they stood
         // before the offer.
         const std::vector<MapPool> claimed = Storage::MapPoolStatus->GetCurrentMapPools();
         OfferNewMaps();
         GameModes::Load();
         game.RunFor(0.5);
         game.Tap("Cards/QuickPlay");
         server.Answer<ClaimNewMapsRequest>(ClaimNewMapsResponse{QuickPlay, 10, claimed, Items::PawTokens});
     },
     1},
    {"Match/Modes/All",
     [](TestGame& game) {
         SignInRacer(game, Elites);
         BecomeElite();
         GameModes::Load();
     }},
};

}  // namespace

}  // namespace Vantrell::Game
