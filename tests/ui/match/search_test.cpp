/*
 * Plays whole match searches against fake servers and checks how each one ends: in a dialogue, a
 * quiet return to the lobby or a race. A test opens the lobby, begins a search, answers or refuses
 * its requests as the server would, and moves the game's time on with RunFor to pass timeouts,
 * polls and transitions. Tests on the Search fixture share one game and server for their whole
 * length, while the plain tests that loop over cases build a new TestGame for each.
 * ExpectReturnWith is the common check that a search is over and has left no connection or match
 * behind.
 */
#include <gmock/gmock.h>

#include "app/diagnostics/testers_mode.h"
#include "app/screens/modal_dialogue.h"
#include "foundation/services/text_lookup.h"
#include "foundation/text/terms.h"
#include "match_players.h"
#include "model/account/dev_settings.h"
#include "model/match/game_session_data.h"
#include "model/messages/purchases.h"
#include "race/driver/race_connection.h"
#include "race/hud/countdown.h"
#include "support/log_capture.h"
#include "ui/match/search/pre_game.h"
#include "ui/match/search/team_name.h"
#include "ui/match/search/tips.h"
#include "ui/menu/main_menu.h"

namespace Vantrell::Game {

namespace {

using Qelm::GameMode;
using testing::HasSubstr;
namespace RaceServer = Qelm::Network::GameServer;

bool IsSearching() { return SceneManager::IsSceneLoaded(Scene::PreGame); }

// Checks that the search has ended and that the player is told why. The player's own cancel shows
// as a floating message, the other reasons as a modal dialogue, and the ASSERT_NE demands that
// exactly the right one is used. Only the text before the first placeholder is compared: a body of
// "Lost: {0}" is looked for as "Lost: ", and one without a brace is compared whole, since find
// then gives npos.
void ExpectReturnWith(TestGame& game, const std::string& bodyTerm) {
    game.RunFor(0.6);
    EXPECT_FALSE(IsSearching());
    EXPECT_EQ(RaceConnection::Find(), nullptr);
    EXPECT_EQ(Storage::GameSessionData->GetMatch(), nullptr);
    const std::string body = Current<TextLookup>().Translate(bodyTerm).value();
    const bool isNote = bodyTerm == "PRE_GAME/CANCELLED";
    ASSERT_NE(ModalDialogue::IsShowing(), isNote);
    EXPECT_THAT(game.TextOf(isNote ? "FloatMessage" : "ModalDialogue"), HasSubstr(body.substr(0, body.find('{'))));
}

// Speaks as the race's server by raising the receive event directly, so no real message has to
// travel. Without a lobbyMap the lobby state is filled with 0 but not raised, and the listeners
// hear only the start with its own map.
void SayAsRaceServer(std::optional<int> lobbyMap, int startMap) {
    const auto& event = Qelm::Network::GameServerModule::OnReceiveGameServerMessageEvent;
    RaceServer::GameServerMessage message;
    message.set_type(RaceServer::LOBBY_STATE);
    message.mutable_lobbystate()->set_mapid(lobbyMap.value_or(0));
    if (lobbyMap) event.Raise(message);
    message.set_type(RaceServer::GAME_STATE_CHANGE);
    message.mutable_gamestateupdate()->set_state(RaceServer::GameStateUpdate::START);
    message.mutable_gamestateupdate()->set_mapid(startMap);
    event.Raise(message);
}

class Search : public testing::Test {
protected:
    // The player is made elite and the mode stored before the search begins. A test may call this
    // again once the earlier search has ended.
    void Begin(GameMode mode = GameMode::QuickPlay) {
        if (mode == GameMode::Elites) BecomeElite();
        Storage::GameSettings->SetGameMode(mode);
        BeginSearch(game, server);
    }
    int CountPolls() { return server.Count(GetMatchTicketStatusRequest::RequestType); }

    TestGame game;
    // Members are initialised in the order of their declaration, so game has to stand above the
    // reference whose initialiser uses it.
    FakeServers& server = OpenLobby(game);
};

TEST(SearchEnd, EachStatusOfATicketHasItsDialogue) {
    // Cancelled is listed twice because its outcome depends on cancelledBy: the player's own id
    // gives the floating note, another name the dialogue about a mate.
    const struct {
        TicketStatus status;
        std::string cancelledBy, body;
    } cases[] = {
        {TicketStatus::AssemblyTimeout, "", "PARTY/SOMEONE_FAILED_CONNECT_BODY"},
        {TicketStatus::Failure, "", "PRE_GAME/UNKNOWN_ERROR_BODY"},
        {TicketStatus::Cancelled, FakeServers::PlayerId, "PRE_GAME/CANCELLED"},
        {TicketStatus::Cancelled, "Bramble", "PARTY/SOMEONE_CANCELLED_BODY"},
        {TicketStatus::NoGameServerFound, "", "MENU/NO_GAME_SERVER_FOUND"},
        {TicketStatus::DidNotFindAnyPlayers, "", "GAME_MODE/ELITES_DID_NOT_FIND_PLAYERS_DESC"},
        {TicketStatus::NotSaved, "", "PRE_GAME/NOT_SAVED_BODY"},
    };
    for (const auto& [status, cancelledBy, body] : cases) {
        SCOPED_TRACE(NameOf(status));
        TestGame game;
        FakeServers& server = OpenLobby(game);
        BeginSearch(game, server);
        MatchTicket ticket = TicketWith(status);
        ticket.cancelledBy = cancelledBy;
        ReportTicket(game, server, ticket);
        ExpectReturnWith(game, body);
    }
}

TEST(SearchEnd, EachRefusalHasItsDialogueAndTheElitesTicketsAreAskedFor) {
    // Codes 13 to 16 have texts of their own, 17 falls to the general error, and 500 is told as a
    // match that was not saved.
    const std::pair<int, std::string> cases[] = {
        {13, "PRE_GAME/ELITES_TOO_MANY_PLAYERS"},   {14, "PRE_GAME/ELITES_WINDOW_INACTIVE"},
        {15, "PRE_GAME/ELITES_NOT_ENOUGH_TICKETS"}, {16, "PRE_GAME/ELITES_NOT_ELITE_ANIMAL"},
        {17, "PRE_GAME/UNKNOWN_ERROR_BODY"},        {500, "PRE_GAME/NOT_SAVED_BODY"},
    };
    for (const auto& [code, body] : cases) {
        SCOPED_TRACE(code);
        TestGame game;
        FakeServers& server = OpenLobby(game, {}, GameMode::Elites);
        // The button is tapped directly instead of through BeginSearch, so that the request for a
        // ticket is still open and can be refused.
        game.Tap("PlayButton");
        game.RunFor(2.3);
        server.Refuse<CreateMatchTicketRequest>(code);
        ExpectReturnWith(game, body);
        EXPECT_EQ(server.Last<GetCurrencyAmountRequest>().CurrencyId, 214);
    }
}

// A mate may have cancelled as this game came to the race's server, whose line breaks before the ticket's answer comes.
TEST(SearchEnd, ARefusalOfTheRaceServerIsToldOnceTheTicketKnowsOfNoOtherReason) {
    enum class LastAnswer { HasCancelled, AsBefore, Refused };
    for (const auto last : {LastAnswer::HasCancelled, LastAnswer::AsBefore, LastAnswer::Refused}) {
        SCOPED_TRACE(static_cast<int>(last));
        TestGame game;
        FakeServers& server = OpenLobby(game);
        BeginSearch(game, server);
        ReportTicket(game, server, TicketWith(TicketStatus::MatchFound));
        // The broken line does not end the search by itself. The first answer after it still says
        // MatchFound and may be out of date, so the search stays open and the next answer decides.
        RaceConnection::Find()->GotoMainMenu("IN_GAME/DISCONNECTED_HEADER", "IN_GAME/DISCONNECTED_BODY");
        RaceConnection::Find()->Module.Destroy();
        ReportTicket(game, server, TicketWith(TicketStatus::MatchFound));  // as it was before
        EXPECT_TRUE(IsSearching());

        if (last == LastAnswer::Refused) {
            server.Refuse<GetMatchTicketStatusRequest>(500);
            game.RunFor(1);
        } else {
            MatchTicket ticket =
                TicketWith(last == LastAnswer::HasCancelled ? TicketStatus::Cancelled : TicketStatus::MatchFound);
            // The name is set in both cases, which shows that the status decides: with MatchFound
            // the lost connection is told although cancelledBy is filled.
            ticket.cancelledBy = "Bramble";
            ReportTicket(game, server, ticket);
        }
        if (last == LastAnswer::HasCancelled) {
            ExpectReturnWith(game, "PARTY/SOMEONE_CANCELLED_BODY");
        } else {
            // Leaving out the first letter lets this match the word with a capital or a small d.
            EXPECT_THAT(game.TextOf("ModalDialogue"), HasSubstr("isconnected"));
        }
    }
}

TEST_F(Search, EachNewStatusBringsAnotherTwentySeconds) {
    Begin();
    game.RunFor(15);
    ReportTicket(game, server, TicketWith(TicketStatus::WaitingForMatch));
    game.RunFor(19);
    EXPECT_TRUE(IsSearching());
    game.RunFor(2.5);
    ExpectReturnWith(game, "PRE_GAME/MATCHMAKING_TIMEOUT_BODY");

    // Escape closes the dialogue, and the second search shows that the timeout leaves nothing
    // behind that would block another.
    game.Press(Key::Escape);
    game.RunFor(0.5);
    Begin();
    EXPECT_TRUE(IsSearching());
}

// No answer is given to the request for a ticket. The checks stand on either side of the limit, at
// 13.5 and 14.1 seconds.
TEST_F(Search, AnUnansweredRequestEndsItAfterFourteenSeconds) {
    game.Tap("PlayButton");
    game.RunFor(13.5);
    EXPECT_TRUE(IsSearching());
    game.RunFor(0.6);
    ExpectReturnWith(game, "PRE_GAME/NETWORK_TIMEOUT_BODY");
}

TEST_F(Search, AFoundTicketWithoutAMatchIsAskedForOnceASecond) {
    Begin();
    MatchTicket ticket = TicketWith(TicketStatus::MatchFound);
    // MatchFound alone does not settle the search: while the ticket has no match in it, the polls
    // must go on. The odd 0.3 seconds below keep the count clear of the moment a poll falls due.
    ticket.match.reset();
    ReportTicket(game, server, ticket);
    game.RunFor(4.3);
    EXPECT_EQ(CountPolls(), 6);
}

TEST_F(Search, AnExceptionInThePollEndsIt) {
    Begin();
    const Subscription thrower = GameSessionData::OnMatchSetEvent.Subscribe([] {
        // The guard limits the exception to the moment a match is set, so the handler stays quiet
        // when the match is cleared on the way back.
        if (Storage::GameSessionData->GetMatch()) throw std::runtime_error("a broken handler");
    });
    LogCapture log;
    log.Allow({"a broken handler"});
    ReportTicket(game, server, TicketWith(TicketStatus::MatchFound));
    ExpectReturnWith(game, "PRE_GAME/UNKNOWN_ERROR_BODY");
}

// The request for a ticket is still unanswered, so there is nothing to cancel at the server, and
// neither a dialogue nor the search screen may remain.
TEST_F(Search, CancellingWithoutATicketReturnsInSilence) {
    game.Tap("PlayButton");
    game.RunFor(0.2);
    game.Press(Key::Escape);
    game.RunFor(0.6);
    EXPECT_FALSE(IsSearching() || ModalDialogue::IsShowing());
    EXPECT_EQ(game.TextOf("PlayButton"), "Race!");
}

// The first pass lets the late ticket arrive in the lobby, the second while another search is
// already running. In both it must be cancelled and not polled, or the server would keep a ticket
// that nobody follows.
TEST_F(Search, ATicketThatComesAfterItsSearchWasGivenUpIsCancelled) {
    for (const bool searchesAgain : {false, true}) {
        game.Tap("PlayButton");
        game.RunFor(0.2);
        game.Press(Key::Escape);
        game.RunFor(0.6);
        if (searchesAgain) game.Tap("PlayButton");
        game.RunFor(0.2);
        server.Answer<CreateMatchTicketRequest>(CreateMatchTicketResponse{{"late"}});
        EXPECT_EQ(server.Last<CancelMatchTicketRequest>().TicketId, "late");
        EXPECT_EQ(CountPolls(), 0);
    }
    // This answers the request of the search still running, so its ticket is polled. The two
    // cancels counted are those of the late tickets, one from each pass.
    server.Answer<CreateMatchTicketRequest>(CreateMatchTicketResponse{{"new"}});
    EXPECT_EQ(server.Last<GetMatchTicketStatusRequest>().TicketId, "new");
    EXPECT_EQ(server.Count(CancelMatchTicketRequest::RequestType), 2);
}

TEST_F(Search, WhatIsRefusedToAnEarlierSearchDoesNotEndTheNext) {
    Begin();
    // Authentication is off only while the first search is left, so its poll stays unanswered. The
    // new search has no ticket yet and cannot have polled, so the 404 below belongs to the old one
    // and must not touch it.
    SocialServer::Instance().Authenticated = false;
    game.Press(Key::Escape);
    game.RunFor(0.6);
    SocialServer::Instance().Authenticated = true;
    game.Tap("PlayButton");
    game.RunFor(0.2);
    server.Refuse<GetMatchTicketStatusRequest>(404);
    game.RunFor(0.2);
    EXPECT_TRUE(IsSearching());
}

TEST_F(Search, TheElitesWaitForEverButNotForAnUnansweredCancel) {
    Begin(GameMode::Elites);
    ReportTicket(game, server, TicketWith(TicketStatus::WaitingForMatch));
    // Twice the 20 seconds after which a quick play search gives up; here only the text changes.
    game.RunFor(40);
    EXPECT_THAT(game.TextOf("SubStatus"), HasSubstr("a while"));

    // Two ways to cancel in a row must send a single request. The search waits for its answer, so
    // it is still open after 2 seconds, but without one it returns by 5.2.
    game.Tap("CancelButton");
    game.Press(Key::Escape);
    game.RunFor(2);
    EXPECT_TRUE(IsSearching());
    EXPECT_EQ(server.Sent<CancelMatchTicketRequest>().size(), 1u);
    game.RunFor(3.2);
    ExpectReturnWith(game, "PRE_GAME/CANCELLED");
}

TEST_F(Search, WhoGoesAwayLosesNoElitesTicket) {
    Begin(GameMode::Elites);
    ReportTicket(game, server, TicketWith(TicketStatus::WaitingForMatch));
    // The cancel must go out within the pause itself, since the test lets no more time pass before
    // it counts the request.
    game.World.Pause();
    EXPECT_EQ(server.Count(CancelMatchTicketRequest::RequestType), 1);
}

TEST_F(Search, ACancelThatCannotBeSentReturnsAtOnce) {
    Begin(GameMode::Elites);
    ReportTicket(game, server, TicketWith(TicketStatus::WaitingForMatch));
    server.GoOffline();
    // No time runs between the tap and the check: with no request sent, there is no answer to wait
    // for.
    game.Tap("CancelButton");
    EXPECT_FALSE(IsSearching());
}

TEST_F(Search, AMatchCostsAnElitesTicketButNotWhoHasCancelled) {
    // The cancelled pass comes first because it ends back in the lobby, from where Begin can start
    // again. Its MatchFound arrives after the cancel and leaves 5 tickets. The second pass goes on
    // to the race, pays one for 4 left, and stays on the search screen, whose status is read after
    // the loop.
    for (const bool cancels : {true, false}) {
        Begin(GameMode::Elites);
        game.RunFor(0.7);
        if (cancels) game.Tap("CancelButton");
        ReportTicket(game, server, TicketWith(TicketStatus::MatchFound));
        game.RunFor(6);
        EXPECT_EQ(IsSearching(), !cancels);
        EXPECT_EQ(Storage::GameModeStorage->ElitesPlayerCycleState.CurrentElitesTickets, cancels ? 5 : 4);
    }
    EXPECT_THAT(game.TextOf("PreGame/Status"), HasSubstr("starting line"));
}

// A found match does not stop the polls, so a later answer of Cancelled can still end the search.
TEST_F(Search, AMateWhoCancelsAtTheLastMomentIsHeard) {
    Begin();
    ReportTicket(game, server, TicketWith(TicketStatus::MatchFound));
    MatchTicket ticket = TicketWith(TicketStatus::Cancelled);
    ticket.cancelledBy = "Bramble";
    ReportTicket(game, server, ticket);
    ExpectReturnWith(game, "PARTY/SOMEONE_CANCELLED_BODY");
}

TEST_F(Search, ARaceServerThatIsGoneEndsIt) {
    Begin();
    // Set before the ticket is reported, since the found match is what makes the game connect.
    SilentRaceServer::Instance().IsReachable = false;
    LogCapture log;
    log.Allow({"Connect Callback"});
    ReportTicket(game, server, TicketWith(TicketStatus::MatchFound));
    game.RunFor(4.5);
    ExpectReturnWith(game, "PRE_GAME/NETWORK_ERROR_BODY");
    // ExpectReturnWith compares the body only up to its first placeholder, so the code filled in
    // there is checked on its own.
    EXPECT_THAT(game.TextOf("ModalDialogue"), HasSubstr("Code 0"));
}

TEST(SearchEnd, TheMapIsTheLobbysElseTheStartsAndAnUnknownOneTimesOut) {
    // In the first case the lobby names 77 and the start names 1, and the error about 77 shows
    // that the lobby's map wins. In the second no lobby state is raised, so the start's 78 is
    // used. Neither map exists, so the race cannot load and the search runs into its timeout.
    const std::tuple<std::optional<int>, int, std::string> cases[] = {{77, 1, "Map not found: 77"},
                                                                      {std::nullopt, 78, "Map not found: 78"}};
    for (const auto& [lobbyMap, startMap, error] : cases) {
        TestGame game;
        FakeServers& server = OpenLobby(game);
        BeginSearch(game, server);
        ReportTicket(game, server, TicketWith(TicketStatus::MatchFound));
        const LogCapture log;
        SayAsRaceServer(lobbyMap, startMap);
        EXPECT_THAT(log.Lines(), testing::Contains(HasSubstr(error)));
        game.RunFor(14.1);
        ExpectReturnWith(game, "PRE_GAME/NETWORK_TIMEOUT_BODY");
    }
}

TEST_F(Search, ATrackThatCannotBeReadDoesNotStrandThePlayer) {
    // A lone brace is broken JSON, so loading the track fails. The player must come back through
    // the timeout, not be left in a race scene that never finished loading.
    game.Files["scenes/meadowdash.json"] = "{";
    LogCapture log;
    log.Allow({"meadowdash", "MeadowDash"});
    Begin();
    ReportTicket(game, server, TicketWith(TicketStatus::MatchFound));
    SayAsRaceServer(1, 1);
    game.RunFor(14.1);
    ExpectReturnWith(game, "PRE_GAME/NETWORK_TIMEOUT_BODY");
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::InGame));
}

TEST(SearchInAParty, TheLeaderHandsTheTicketOn) {
    TestGame game;
    FakeServers& server = OpenLobby(game, {OwnCard(), CardOfRival(0, true)});
    BeginSearch(game, server);
    EXPECT_EQ(server.Last<CreateMatchTicketRequest>().ticketRequest.playerIds.size(), 2u);
    // The party is sent the id of the very ticket the leader got, so that the mates can join it.
    EXPECT_EQ(server.SentToParty.back().startmatchmakingmessage().ticketid(), "t1");
}

TEST(SearchInAParty, AMemberJoinsTheTicketWheneverItComes) {
    // With 0 frames the ticket's id comes right behind the call to follow, before a frame has run;
    // with 20 it comes well after. Either way the member must join exactly once and then poll the
    // leader's ticket.
    for (const int framesBetween : {0, 20}) {
        TestGame game;
        FakeServers& server = OpenLobby(game, {CardOfRival(0), OwnCard()});
        PartyModule::Message follow, ticket;
        follow.mutable_setpregamestatemessage();
        ticket.set_type(PartyServer::START_MATCHMAKING);
        ticket.mutable_startmatchmakingmessage()->set_ticketid("theirs");
        server.SayInParty(follow);
        game.RunFrames(framesBetween);
        server.SayInParty(ticket);
        game.RunFrames(2);
        ASSERT_EQ(server.Sent<JoinMatchTicketRequest>().size(), 1u);
        server.Answer<JoinMatchTicketRequest>(JoinMatchTicketResponse{TicketWith(TicketStatus::WaitingForMatch)});
        EXPECT_EQ(server.Last<GetMatchTicketStatusRequest>().TicketId, "theirs");
    }
}

TEST_F(Search, InDuosTheOwnPairComesFirstAndBothTeamsAreNamed) {
    Begin(GameMode::TwoVsTwo);
    MatchTicket ticket = TicketWith(TicketStatus::MatchFound);
    // Reversing the players changes which pair the server lists first, so the own pair leads only
    // if the game puts it there.
    std::ranges::reverse(ticket.match->matchPlayers);
    ReportTicket(game, server, ticket);
    game.RunFor(1.6);
    EXPECT_EQ(Storage::GameSessionData->GetMatch()->matchPlayers[1].playerId, FakeServers::PlayerId);
    EXPECT_EQ(game.TextOf("Ours"), "Bramble & Tansy");
    EXPECT_EQ(game.TextOf("Theirs"), "Clementine & dot");
    // Compared byte by byte, "Fay" would come before "émile", because the accented letter starts
    // with a higher byte. The expected order needs a comparison that minds neither accent nor
    // case.
    EXPECT_EQ(GetTeamName("Fay", "émile"), "émile & Fay");
}

TEST_F(Search, TestersBendTheTicket) {
    TestersMode::TurnOn();
    // Each override needs its switch as well as its value, and all are set before Begin because
    // the options travel in the request for the ticket.
    Storage::DevSettings->MapOverride.Set(true);
    Storage::DevSettings->MapId.Set(3);
    Storage::DevSettings->ServerOverride.Set(true);
    Storage::DevSettings->ServerId.Set(1);
    Begin();
    const auto options = server.Last<CreateMatchTicketRequest>().ticketRequest.developerOptions.value();
    EXPECT_EQ(options.mapId, 3);
    EXPECT_EQ(options.gameServer.value().Port, 9991);
}

TEST(PlayOverrides, TheElitesWindowIsOnlyIgnoredAlone) {
    for (const bool inParty : {false, true}) {
        TestGame game;
        FakeServers& server = inParty ? OpenLobby(game, {OwnCard(), CardOfRival(0, true)}) : OpenLobby(game);
        TestersMode::TurnOn();
        Storage::DevSettings->IgnoreElitesPlayWindow.Set(true);
        BeginSearch(game, server);
        // Alone the request carries developer options, with a mate in the party it carries none.
        EXPECT_EQ(server.Last<CreateMatchTicketRequest>().ticketRequest.developerOptions.has_value(), !inParty);
    }
}

// Looks when a frame is about to be drawn.
Routine ExpectNoCountdownOverTheMenu() {
    // The check runs before each wait, so it is made on every frame while the menu exists, and the
    // routine ends by itself when the menu is gone.
    while (FindComponent<MainMenu>()) {
        EXPECT_FALSE(FindComponent<CountdownSequencerController>());
        co_await NextFrame();
    }
}

TEST(PlayOverrides, ServerZeroIsARaceWithoutAnyUnlessAMateWouldWait) {
    const std::pair<std::vector<PartyModule::Card>, Scene> cases[] = {
        {{}, Scene::InGame}, {{OwnCard()}, Scene::InGame}, {{OwnCard(), CardOfRival(0, true)}, Scene::PreGame}};
    for (const auto& [party, screen] : cases) {
        TestGame game;
        OpenLobby(game, party);
        TestersMode::TurnOn();
        Storage::DevSettings->ServerOverride.Set(true);
        // Started before the tap, so that the frames between the menu and the race are watched
        // too.
        FindComponent<MainMenu>()->StartRoutine(ExpectNoCountdownOverTheMenu());
        game.Tap("PlayButton");
        game.RunFrames(150);
        EXPECT_EQ(SceneManager::GetLoadedScenes().back(), screen);
    }
}

TEST_F(Search, TipsGoRoundOneAtATime) {
    // 44 and 45 lie on either side of the edge at which the list stops being only basic tips.
    EXPECT_THAT(Tips::ListFor(44), testing::Each(testing::StartsWith("TIPS/BASIC")));
    EXPECT_THAT(Tips::ListFor(45).back(), testing::StartsWith("TIPS/ANDROID"));

    Begin();
    Tips& tips = *FindComponent<Tips>();
    const int first = tips.GetIndex();
    // Previous is called twice without time between, and the second call must be ignored. With 5
    // tips the index is away from the first for steps 0 to 3 and back on it at step 4; if both
    // calls counted, it would need a different number of steps.
    for (int step = 0; step < tips.GetTotal(); ++step) {
        tips.Previous();
        tips.Previous();
        game.RunFor(0.4);
        EXPECT_EQ(tips.GetIndex() == first, step == tips.GetTotal() - 1);
    }
    // The index counts from 0, the plate from 1.
    EXPECT_EQ(game.TextOf("Tips/Plate"), Format("Tip {0}/{1}", first + 1, tips.GetTotal()));
}

TEST(SearchTips, ABeginnerFirstReadsWhatWouldHaveHelped) {
    using enum Qelm::PowerupCategory;
    const std::pair<Qelm::PowerupCategory, std::string> cases[] = {
        {Trap, "TIPS/BASIC_WHEN_TRAP"}, {Global, "TIPS/BASIC_WHEN_GLOBAL"}, {BlueShell, "TIPS/BASIC_WHEN_DEFENSIVE"}};
    for (const auto& [hitBy, tip] : cases) {
        TestGame game;
        FakeServers& server = OpenLobby(game);
        // Set before the search begins, because the first tip is read as soon as it has.
        Storage::GameSessionData->HitBy = hitBy;
        BeginSearch(game, server);
        EXPECT_EQ(game.TextOf("Tips/Window/Tip"), Utils::Extensions::TryApplyTranslation(tip));
    }
}

TEST_F(Search, WithoutTipsTheArrowsDoNothing) {
    // An empty object leaves a total of 0, so there is no index to go round to, and both arrows
    // must cope with that.
    game.Files["texts/en/tips.json"] = "{}";
    Begin();
    game.RunFor(0.7);
    game.Tap("Tips/Next");
    game.Tap("Tips/Previous");
    EXPECT_EQ(FindComponent<Tips>()->GetTotal(), 0);
}

}  // namespace

}  // namespace Vantrell::Game
