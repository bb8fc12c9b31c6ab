// From the menu to the podium and back.
#include <gmock/gmock.h>

#include "app/screens/modal_dialogue.h"
#include "app/screens/scene_manager.h"
#include "journeys/journey.h"
#include "model/account/player_account.h"
#include "model/account/statistics.h"
#include "model/config/network_config.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "race/actors/actor_factory.h"
#include "support/log_capture.h"
#include "support/race/tutorial.h"

namespace Vantrell::Game {
namespace {

using testing::HasSubstr;
using testing::Not;

// A snapshot to compare before and after. The tuple holds copies, so later changes in storage
// don't reach it; with references, two snapshots would always be equal. The items go into a
// std::map to be in order.
auto Belongings() {
    const PlayerAccount& account = *Storage::Account;
    const ItemCounts items = Storage::Inventory->GetCopy();
    return std::tuple(account.Username(), account.Level(), account.Experience(),
                      WriteJson(Storage::Animals->GetCurrent()), std::map(items.begin(), items.end()),
                      Storage::Statistics->GetTotalGamesPlayed());
}

TEST(Journey, Tutorial) {
    Journey game;
    game.TapWhenThere("Gdpr/Accept");
    game.WaitUntil("the tutorial", [] { return GameController::Instance() != nullptr; });
    // Plays on to the end of the tutorial, from where the main menu must follow by itself.
    PlayTutorialUpTo(*game, 12);
    game.WaitForMainMenu();

    game.StartAgain();
    // Two seconds only: a finished tutorial must not begin again, and the menu has to come
    // straight away.
    game.WaitUntil(
        "the main menu", [] { return SceneManager::IsSceneLoaded(Scene::MainMenu); }, 2);
}

TEST(Journey, FirstEvening) {
    Journey game;
    game.TapWhenThere("Gdpr/Accept");
    game.WaitFor("SetUsername/Name");
    game->Type("Tansy");
    game->Press(Key::Enter);
    game->RunFor(1);
    EXPECT_THAT(game->TextOf("ModalDialogue"), HasSubstr("Tansy"));
    // Enter also answers the dialogue that asks whether the name is right.
    game->Press(Key::Enter);
    // The lesson goes on only once the name is accepted; the mascot's words then have to use it.
    game.WaitUntil("the next step", [] { return Onboarding::Instance()->GetStepIndex() == 2; });
    game->RunFrames(15);
    EXPECT_THAT(game->TextOf("Mascot"), HasSubstr("Tansy"));
    PlayTutorialUpTo(*game, 12);
    game.WaitForMainMenu();

    // Taken after the tutorial, so that the difference below comes from the two races alone.
    const auto atFirst = Belongings();
    for (int race = 0; race < 2; ++race) {
        game.StartRace();
        game.RunRace();
        game.LeaveResults();
    }
    const auto earned = Belongings();
    EXPECT_NE(earned, atFirst);
    EXPECT_EQ(Storage::Statistics->GetTotalGamesPlayed(), 2);
    EXPECT_GT(Storage::Animals->GetCurrent().trophies, 0);

    game.StartAgain();
    game.WaitForMainMenu();
    // What was earned has to come back from the server after a fresh start, the same down to each
    // item.
    EXPECT_EQ(Belongings(), earned);
}

TEST(Journey, ACustomRaceAloneIsJustForFun) {
    Journey game;
    game.BeginAsNewPlayer();
    const auto before = Belongings();
    game.TapAlong("MainMenu/ModeButton", "Cards/Custom");
    EXPECT_EQ(game->TextOf("ModeButton/Mode"), "Fun Race");
    game.StartRace();
    game.RunRace();
    game->Tap("Exit/Results");
    game.WaitFor("PostGame/Continue", 30);
    EXPECT_THAT(game->TextOf("PostGame"), HasSubstr("just for fun"));
    // A race without gains should leave the numbers out, not show them as nothing.
    EXPECT_THAT(game->TextOf("PostGame"), Not(HasSubstr("+0")));
    game->Tap("PostGame/Continue");
    game.WaitForMainMenu();
    // The number of games played is part of the belongings too, so a fun race mustn't be counted
    // at all.
    EXPECT_EQ(Belongings(), before);
}

TEST(Journey, OnlineRaceUnderLoss) {
    Journey game;
    game.BeginAsNewPlayer();
    // Set only after the newcomer has reached the menu, so that the race alone has to bear the
    // lag. One packet in ten is lost.
    NetworkConfig::Instance().FakeLag = true;
    NetworkConfig::Instance().GameServerLag = {
        .OneWayLatency = 60, .LatencyStandardDeviation = 40, .PacketLossRate = 0.1f};
    game->Tap("MainMenu/PlayButton");
    game.WaitUntil("the race", [] { return GameController::Instance() != nullptr; });
    GameController& race = *GameController::Instance();

    // Rollbacks may replace the session's entities. After each update an actor that has an entity
    // must hold the very one the session now gives for its id, not one left over from before.
    // ADD_FAILURE reports it and lets the race go on.
    const Subscription viewsHaveEntities = race.PostSimulationUpdate.Subscribe([&] {
        for (const Actor* actor : ActorFactory::GetActors()) {
            if (actor->GetEntity() && race.Session().GetEntity(actor->GetEntityId()) != actor->GetEntity()) {
                ADD_FAILURE() << actor->GetObject()->GetPath() << " in frame " << race.GetFrameCounter();
            }
        }
    });
    game.RunRace();

    const auto& metrics = race.GetDriver()->GetMetrics();
    // These two lower bounds give the zero below its meaning: without rollbacks and compared
    // hashes, no mismatch would prove nothing.
    EXPECT_GT(metrics.rollbacks, 20);
    EXPECT_GT(metrics.hashesCompared, 20);
    EXPECT_EQ(metrics.hashMismatches, 0);
    EXPECT_TRUE(race.HasLocalPlayerFinished(true));
}

TEST(Journey, TheServerDiesInMidRaceAndComesBack) {
    Journey game;
    game.BeginAsNewPlayer();
    // Sets the client's copy only, and keeps the number. It must still be 500 when the race is
    // lost, as the client isn't to reckon the cost by itself.
    const int trophies = Storage::Animals->GetCurrent().trophies = 500;
    game.StartRace();
    game->RunFor(12);

    // Captures from here on, so that lost connections are allowed only in the part that causes
    // them.
    LogCapture log;
    log.Allow({"Disconnected", "onnection"});
    game.KillServer();
    game.WaitUntil(
        "the dialogue", [] { return ModalDialogue::IsShowing(); }, 20);
    EXPECT_TRUE(SceneManager::IsSceneLoaded(Scene::MainMenu));
    EXPECT_EQ(Storage::Animals->GetCurrent().trophies, trophies) << "only the server knows what it has cost";
    // The race that was broken off counts as played.
    EXPECT_EQ(Storage::Statistics->GetTotalGamesPlayed(), 1);

    game.StartServer();
    game.WaitForConnection();
    // Read after the connection is back: the dialogue must wait for the player and not vanish with
    // its cause.
    EXPECT_THAT(game->TextOf("ModalDialogue"), HasSubstr("Connection lost"));
    game->Press(Key::Escape);
    game->RunFor(1);
    EXPECT_FALSE(ModalDialogue::IsShowing());
    game.StartRace();
}

// The player drops out of the race for good while it goes on without them. The server keeps the
// outcome, and the client tells it later in a dialogue: 500 trophies less 6 make 494.
TEST(Journey, WhoMissesTheResultsIsToldHowTheRaceEnded) {
    Journey game;
    game.BeginAsNewPlayer();
    game.EditAccount([](Backend::Player& player) { player.Animals.at(player.SelectedAnimal).trophies = 500; });
    // The trophies were changed on the server, and signing in again brings them to the client. The
    // cost named below depends on them.
    game.SignInAgain();
    game.StartRace();
    game->RunFor(12);
    game->Press(Key::Escape);
    game->RunFor(1);
    EXPECT_THAT(game->TextOf("ModalDialogue"), HasSubstr("lose 6 trophies"));
    game->Press(Key::Escape);

    // Only datagrams are lost, for long enough that the race is given up on the client.
    game.GetNetwork().LosesDatagrams = true;
    game->RunFor(16);
    game.GetNetwork().LosesDatagrams = false;
    game.WaitUntil(
        "the dialogue", [] { return ModalDialogue::IsShowing(); }, 20);
    // Closes the first dialogue; the one with the outcome comes after it.
    game->Press(Key::Escape);
    game->RunFor(2);
    EXPECT_THAT(game->TextOf("ModalDialogue"), testing::AllOf(HasSubstr("You came last"), HasSubstr("-6")));
    EXPECT_EQ(Storage::Animals->GetCurrent().trophies, 494);
    game->Press(Key::Escape);
    game->RunFor(1);
    EXPECT_FALSE(ModalDialogue::IsShowing());
    // Once told, the outcome must be gone from the server's account, or it would be told again.
    EXPECT_TRUE(game.Account().OutcomesToTell.empty());
}

TEST(Journey, WhoStandsStillIsSentBackToTheMenu) {
    Journey game;
    game.BeginAsNewPlayer();
    game.StartRace();
    // No key is pressed after the start, and that is the whole test. The wait is long because
    // standing still is noticed only after a while.
    game.WaitUntil(
        "the dialogue", [] { return ModalDialogue::IsShowing(); }, 90);
    game->RunFor(1);
    EXPECT_THAT(game->TextOf("ModalDialogue"), HasSubstr("Still there?"));
}

}  // namespace
}  // namespace Vantrell::Game
