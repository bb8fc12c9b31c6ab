// From the main menu towards a race, and the ways back.
#include <gmock/gmock.h>

#include "app/party/party_module.h"
#include "app/screens/modal_dialogue.h"
#include "app/screens/scene_manager.h"
#include "journeys/journey.h"
#include "race/driver/game_controller.h"
#include "standin/backend/social/friendships.h"
#include "support/log_capture.h"

namespace Vantrell::Game {

namespace {

// Reads it, closes it, and finds the menu ready for the next race.
void ExpectDialogueThenRace(Journey& game, const std::string& words, double seconds) {
    // Callers that have already seen the dialogue pass 0 seconds; the others give it time to come.
    game.WaitUntil("the dialogue", ModalDialogue::IsShowing, seconds);
    game->RunFor(1);
    EXPECT_THAT(game->TextOf("ModalDialogue"), testing::HasSubstr(words));
    game->Press(Key::Escape);
    game->RunFor(1);
    // The real proof that nothing of the failed search is left over: a new race has to start.
    game.StartRace();
}

TEST(Journey, ASearchIsCancelled) {
    Journey game;
    game.BeginAsNewPlayer();
    game->Tap("MainMenu/PlayButton");
    // Long enough for the search to be under way, short enough that no race has been found.
    game->RunFor(0.4);
    game->Press(Key::Escape);
    game.WaitUntil(
        "the note", [] { return FindObject("FloatMessage") != nullptr; }, 5);
    EXPECT_THAT(game->TextOf("FloatMessage"), testing::HasSubstr("called off"));
    game->RunFor(1);
    game.StartRace();
}

// One who has raced with the Elites and made friends.
void BecomeVeteran(Journey& game) {
    // The account is edited on the server, and the fresh start makes the client load it. Without
    // that the menu would still be a newcomer's.
    game.BeginAsNewPlayer();
    game.EditAccount([](Backend::Player& player) {
        Journey::MakeRegular(player, 30);
        // Marks both questions as asked already, so that they don't come up in the middle of a
        // journey.
        player.WasAskedToParty = player.WasAskedToClan = true;
        Qelm::AnimalState& animal = player.Animals.at(player.SelectedAnimal);
        animal.trophies = 750;
        animal.rank = 10;
    });
    game.StartAgain();
    game.WaitForMainMenu();
}

void ChooseElites(Journey& game) {
    // Press 0 opens the choice of modes and press 1 taps the Elites' card for the first time. The
    // card is tapped again below, and only that chooses the mode.
    for (int press = 0; press < 2; ++press) {  // the first takes the tokens for the day's track
        game.TapWhenThere(press == 0 ? "MainMenu/ModeButton" : "Cards/Elites");
        game->RunFor(1);
    }
    game.TapWhenThere("Cards/Elites");
    // Waits for the server's account to hold tickets, as the callers compare that number before
    // and after.
    game.WaitUntil("the tickets", [&] { return game.Account().Elites.CurrentElitesTickets > 0; });
    game->RunFor(3);
}

void InviteAResidentToADuo(Journey& game) {
    Backend::World& world = game.Server->GetWorld();
    const auto& players = world.Players.All();
    // Only a resident who is online will do, since the mate has to answer the invitation.
    const auto mate = std::ranges::find_if(players, [&](const auto& entry) {
        return entry.second.IsResident && IsOnline(Backend::PresenceOf(world, entry.second));
    });
    // Friends first, on the server, because the party module is asked to invite a friend.
    game.EditAccount([&](Backend::Player& player) { Befriend(world, player, world.Players.Edit(mate->first)); });
    PartyModule& party = PartyModule::Instance();
    party.InviteFriendToParty(mate->first);
    // The mode for two is set only when the mate has joined.
    game.WaitUntil("the mate", [&] { return PartyModule::IsPlayerInParty(mate->first); });
    party.SetGameMode(Qelm::GameMode::TwoVsTwo);
}

// At each fourth frame for as long as Cancel shows, by turns with that and with Escape. The Elites' ticket flies first.
void ExpectEachCancelToLeadBack(Journey& game) {
    // Trophies and tickets as one text, so that a single comparison shows whether a cancelled
    // search has cost anything, and a failure prints both.
    const auto standing = [&] {
        const Backend::Player& player = game.Account();
        return Format("{0} trophies, {1} tickets", player.SumTrophies(), player.Elites.CurrentElitesTickets);
    };
    const std::string before = standing();
    int cancelled = 0;
    // Each round cancels four frames later than the one before. Frames 0, 8 and 16 use the button,
    // 4, 12 and 20 use Escape. While a ticket flies the button isn't there yet, so those rounds
    // press Escape and don't count. The loop ends at the first round in which the button has been
    // seen before and is gone.
    for (int frames = 0;; frames += 4) {
        game.TapWhenThere("MainMenu/PlayButton");
        // The frames are counted from here, so both beginnings have to be caught: the search's own
        // scene, or the ticket's flight before it.
        game.WaitUntil("the search", [&] {
            return SceneManager::IsSceneLoaded(Scene::PreGame) || game->Find("BackFromTicketFlight")->IsActive();
        });
        game->RunFrames(frames);
        const bool isShown = game.Sees("PreGame/CancelButton");
        if (!isShown && cancelled > 0) break;
        cancelled += isShown;
        if (isShown && frames % 8 == 0) {
            game->Tap("PreGame/CancelButton");
        } else {
            game->Press(Key::Escape);
        }
        game->RunFor(0.5);
        game.WaitFor("MainMenu/PlayButton", 5);
        // A race that comes although it was cancelled would show itself in these two seconds,
        // before the checks below.
        game->RunFor(2);
        ASSERT_EQ(standing(), before) << "after " << frames << " frames";
        ASSERT_FALSE(GameController::Instance() || SceneManager::IsSceneLoaded(Scene::PreGame)) << frames;
    }
    // Guards against a loop that ended early: at least eleven moments must have been tried.
    EXPECT_GT(cancelled, 10);
    // The last round broke off without cancelling, so its race must really begin.
    game.WaitUntil("the race that nobody has cancelled", [] { return GameController::Instance() != nullptr; });
}

TEST(Journey, CancelCancelsForAsLongAsItShows) {
    // The plus turns the empty lambda into a function pointer, so that all three ways have one
    // type. They are a search alone, one with a mate and one that costs a ticket, each with a
    // journey of its own.
    for (void (*choose)(Journey&) : {+[](Journey&) {}, InviteAResidentToADuo, ChooseElites}) {
        Journey game;
        BecomeVeteran(game);
        choose(game);
        ExpectEachCancelToLeadBack(game);
    }
}

TEST(Journey, EscapeCancelsTheFlightOfATicketWhateverItWasToDoBefore) {
    Journey game;
    BecomeVeteran(game);
    ChooseElites(game);
    game->Press(Key::Escape);  // "Press it once more to leave the game."
    game->RunFor(0.5);
    game->Tap("MainMenu/PlayButton");
    game->RunFor(0.7);
    // Makes sure that the question about leaving still shows when Escape comes again. Otherwise
    // the test would pass without trying the doubtful case.
    ASSERT_TRUE(game->Find("MainMenu/Leaving")->IsActive());
    game->Press(Key::Escape);
    game->RunFor(0.5);
    // The second Escape belongs to the ticket's flight now, and must not be taken as the answer to
    // that question.
    EXPECT_FALSE(game->World.IsQuitting());
    game.WaitFor("MainMenu/PlayButton", 5);
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::PreGame));
}

// The first race is finished and costs one ticket; the second is lost with its server and costs
// none. With 3 tickets at first, both visits to the menu must show 2.
TEST(Journey, TheMenuShowsTheTicketsThatTheAccountHas) {
    LogCapture log;
    // Lost connections are part of this journey. Without its first letter the second word fits
    // "Connection" and "connection" alike.
    log.Allow({"Disconnected", "onnection"});
    Journey game;
    BecomeVeteran(game);
    ChooseElites(game);
    const int tickets = game.Account().Elites.CurrentElitesTickets;
    const auto startRace = [&] {
        game.TapWhenThere("MainMenu/PlayButton");
        game.WaitUntil("the race", [] { return GameController::Instance() != nullptr; });
        game->RunFor(5);
    };
    // The menu's text and the server's account are both held against the expected number, so
    // neither can be wrong unnoticed.
    const auto expectAtMenu = [&](int left) {
        game.WaitFor("ElitesHub/Tickets");
        game->RunFor(2);
        EXPECT_EQ(game->TextOf("ElitesHub/Tickets"), ToText(left));
        EXPECT_EQ(game.Account().Elites.CurrentElitesTickets, left);
    };
    startRace();
    game.GetNetwork().CutStreams();  // the login that follows still knows of all tickets
    game.RunRace();
    game.LeaveResults();
    expectAtMenu(tickets - 1);

    startRace();
    game.KillServer();
    game->RunFor(3);
    game.StartServer();
    game.WaitForConnection();
    game.WaitUntil("the dialogue", ModalDialogue::IsShowing, 25);
    game->RunFor(1);
    game->Press(Key::Escape);
    expectAtMenu(tickets - 1);
}

TEST(Journey, ASearchTimesOutOnAServerThatHangs) {
    Journey game;
    game.BeginAsNewPlayer();
    game.IsServerHanging = true;
    game->Tap("MainMenu/PlayButton");
    game.WaitUntil("the dialogue", ModalDialogue::IsShowing, 25);
    // Ends the hang before the dialogue is closed, because the helper goes on to start a race on
    // this same server.
    game.IsServerHanging = false;
    // No more seconds to wait: the dialogue is showing already.
    ExpectDialogueThenRace(game, "didn't answer", 0);
}

TEST(Journey, ARestartedServerHasForgottenTheSearch) {
    Journey game;
    game.BeginAsNewPlayer();
    game->Tap("MainMenu/PlayButton");
    game->RunFor(0.4);

    LogCapture log;
    log.Allow({"Disconnected", "onnection"});
    // The search dies with this server. The new one knows nothing of it, so the client has to be
    // told after it has connected again, and must not go on waiting.
    game.KillServer();
    game->RunFor(2);
    game.StartServer();
    game.WaitForConnection();
    ExpectDialogueThenRace(game, "couldn't be started", 3);
}

}  // namespace

}  // namespace Vantrell::Game
