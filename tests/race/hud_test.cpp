/*
 * Plays short races in a test game and compares what the HUD shows and plays with what happened to
 * the runners. Most tests start a local race, skip the countdown, then put runners or powerups
 * where the case needs them and let frames pass before reading texts, indicators, camera or
 * recorded sounds by name. Runners are moved in the simulation, and the HUD has to notice by
 * itself, so an expectation read before enough time has passed sees the old picture. RunFrames
 * counts frames, while RunFor takes seconds. The first test stands apart: it feeds numbers
 * straight to the function that spaces the race bar.
 */
#include <gmock/gmock.h>

#include "app/party/party_module.h"
#include "model/account/device_settings.h"
#include "model/account/experiments.h"
#include "model/display/race_geometry.h"
#include "model/match/game_session_data.h"
#include "model/social/quick_chat.h"
#include "model/storage.h"
#include "platform/text/text.h"
#include "race/camera/gameplay_camera.h"
#include "race/controls/gesture.h"
#include "race/driver/race_connection.h"
#include "race/hud/indicators.h"
#include "race/hud/race_bar.h"
#include "race/powerups/actor_component.h"
#include "race/runner/player.h"
#include "simulation/entities/team.h"
#include "support/race/local_race.h"
#include "support/race/tutorial.h"
#include "support/recorded_speaker.h"
#include "support/test_race.h"

namespace Vantrell::Game {
namespace {

TEST(RaceBar, SpreadsPortraitsThatWouldCoverEachOther) {
    // Each case pairs the places given with those expected at a width of 35. Two portraits at 10
    // share the middle 10 and move half a width each way, to -7.5 and 27.5. Portraits exactly 35
    // apart stay where they are.
    const std::pair<std::vector<float>, std::vector<float>> cases[] = {
        {{0, 35, 100}, {0, 35, 100}},
        {{10, 10}, {-7.5f, 27.5f}},
        {{0, 30, 60}, {-5, 30, 65}},        // a group reaches further the more it has
        {{0, 60, 20}, {-7.5f, 60, 27.5f}},  // but not back to who was passed over
    };
    for (const auto& [places, expected] : cases) {
        std::vector<RaceBarSpot> spots;
        for (const float x : places) spots.push_back({x});
        GroupRaceBarSpots(spots, 35);
        // Results are compared by index, so spreading must leave the spots in the order in which
        // they were given, even where that is not the order along the bar.
        for (size_t i = 0; i < spots.size(); ++i)
            EXPECT_FLOAT_EQ(spots[i].X, expected[i]) << testing::PrintToString(places);
    }
}

// Two hits on the same runner have to merge into one counter instead of two indicators.
TEST(Hud, CountsHitsThatAreOutOfSight) {
    TestGame game;
    GameController& race = StartLocalRace(game);
    SkipCountdown(game);
    Qelm::QelmSession& session = race.Session();
    Qelm::PlayerEntity& rival = *session.GetAllPlayers()[1];
    auto* saw = session.CreatePowerup(0, 7001, {60, 20}, session.LocalPlayerId, {});
    // At 100 the rival is far beyond the view of the local player, who is still near the start.
    rival.ForceSetPosition(0, {100, 5});

    // The indicator is asked for directly, so the count of two does not depend on the saw reaching
    // anybody.
    for (int hit = 0; hit < 2; ++hit) IndicatorManager::Instance()->CreateKillIndicator(rival, saw->GetId());
    game.RunFrames(15);
    EXPECT_EQ(game.TextOf("Indicators"), "x2");
}

TEST(Hud, TellsAHitOnceWithNamesAsTheyAreWritten) {
    TestGame game;
    GameController& race = StartLocalRace(game);
    SkipCountdown(game);
    Qelm::PlayerEntity& rival = *race.Session().GetAllPlayers()[1];
    // The name holds an opening markup tag. It must come out letter by letter and not turn the
    // rest of the feed bold.
    rival.Name = "<b>Rex";
    // The saw starts on top of the rival, so Rex is the first to be hit. His lines come last in
    // the expected text because the feed puts the newest entry on top.
    race.Session().CreatePowerup(0, 7001, rival.GetPosition(0), race.Session().LocalPlayerId, {});
    game.RunFrames(20);
    EXPECT_EQ(game.TextOf("KillFeed"), "Runner\nBot 2\nRunner\n<b>Rex");  // the saw rolls on to the next
}

TEST(Hud, TellsWhoIsHomeButNotWhoLeftOrWasStillRunning) {
    TestGame game;
    const auto& runners = StartLocalRace(game).Session().GetAllPlayers();
    SkipCountdown(game);
    // This runner leaves before the finish is confirmed and gets a finish frame all the same, so
    // only the disconnect can keep him out of the feed.
    runners[1]->IsDisconnected = true;
    game.RunFrames(1);
    // Runners 1 to 3 are all confirmed as done, but only 1 and 2 get a finish frame. Runner 3 was
    // still running and 1 has left, which leaves Bot 2 as the one to be told.
    for (Qelm::PlayerEntity* runner : std::span(runners).subspan(1)) runner->ServerConfirmedDone = true;
    for (const int finisher : {1, 2}) runners[finisher]->GetPlayerState(0).FinishFrame = 900;
    game.RunFrames(1);
    EXPECT_EQ(game.TextOf("KillFeed"), "Bot 2\ncrossed the finish line");
}

TEST(Hud, TheRoundTripIsForWhoHasAskedForIt) {
    TestGame game;
    // A scene with nothing but the display is enough here, as the connection is opened by hand and
    // no race is started.
    game.Files["scenes/latency.json"] = R"({"objects": [{"components": [{"component": "Canvas"}], "children": [
        {"name": "Latency", "rectangle": {"size": [200, 60]}, "look": {"component": "Text"},
         "components": [{"component": "LatencyDisplay"}]}]}]})";
    // Two consents are set up: the experiment group must allow the display, and the player must
    // have switched it on in the settings. The second half of the test withdraws only the player's
    // own.
    Group allowed;
    allowed.Parameters["allow_network_info"] = {"true"};
    Storage::Abba->SetExperiments({{"latency", allowed}});
    Storage::DeviceSettings->SetNetworkInfo(true);
    RaceConnection::Open();
    game.Open("Latency");
    game.RunFrames(2);
    EXPECT_EQ(game.Find("Latency")->GetComponent<Text>()->GetText(), "<color=yellow>140ms</color>");
    Storage::DeviceSettings->SetNetworkInfo(false);
    game.RunFrames(2);
    // The scene has no other text, so finding none means that the display is gone and not merely
    // empty.
    EXPECT_FALSE(FindComponent<Text>());
    RaceConnection::Close();
}

TEST(Hud, AFaceFromTheQuickChatAppearsOverTheRunnerForAMoment) {
    TestGame game;
    StartLocalRace(game, 1, Qelm::GameMode::TwoVsTwo);
    SkipCountdown(game);
    game.Tap("Chat/Open");
    game.Tap("Faces/Face3");
    game.RunFrames(1);
    // Choosing a face also closes the chat, so the same button cannot be touched a frame later.
    EXPECT_FALSE(game.CanTouch("Faces/Face3"));
    EXPECT_EQ(FindComponent<Indicator>()->GetIcon(), IndicatorManager::GetChatSprite(3));
    // Four seconds are longer than a face stays, so no indicator may be left by then.
    game.RunFor(4);
    EXPECT_FALSE(FindComponent<Indicator>());
}

TEST(Hud, TheQuickChatStaysOpenForWhoRunsOnByKeys) {
    TestGame game;
    GameController& race = StartLocalRace(game, 1, Qelm::GameMode::TwoVsTwo);
    SkipCountdown(game);
    game.RunFrames(30);
    game.Tap("Chat/Open");
    // Reads the height anew at each call, so that the same expression gives the ground before the
    // jump and the peak after it.
    const auto height = [&] { return race.LocalPlayerActor->GetTransform().GetPosition().Y; };
    const float ground = height();
    game.Press(Key::Space);
    game.RunFrames(6);
    EXPECT_GT(height(), ground + 0.5f);
    // Letters typed while running must neither close the chat nor choose a face.
    for (const char32_t letter : {'d', 's', 'f'}) PressLetter(game, letter);
    EXPECT_TRUE(game.CanTouch("Faces/Face3"));
    // A tap beside the faces does close it, which shows that the chat stayed open because of the
    // keys and not because it cannot be closed.
    game.TapAt({5, 300});
    EXPECT_FALSE(game.CanTouch("Faces/Face3"));
}

TEST(Hud, AFaceOfTheMateWaitsAtItsDisplayWhileTheMateIsOutOfSight) {
    TestGame game;
    GameController& race = StartLocalRace(game, 1, Qelm::GameMode::TwoVsTwo);
    SkipCountdown(game);
    game.RunFrames(30);
    Qelm::PlayerEntity& mate = *race.Session().GetTeamMate(*race.LocalPlayerEntity);
    // The chat message names its sender by player id, so the mate needs the id that the message
    // carries.
    mate.PlayerId = "mate";
    PartyModule::Message line;
    line.mutable_chatmessage()->set_playerid("mate");
    for (const bool isInSight : {true, false}) {
        if (!isInSight) {
            mate.ForceSetPosition(0, {150, 1});
            mate.ApplyStates(0);
            // Gives the face of the first round time to vanish. Otherwise the search below could
            // find that one instead of the new one.
            game.RunFor(4);
        }
        // An ordinary line goes first and the face second. The indicator must carry the sprite of
        // face 2, so the plain text may not take its place.
        for (const std::string& text : {std::string("hello"), QuickChat::Write(2)}) {
            line.mutable_chatmessage()->set_messagetext(text);
            PartyModule::OnReceivePartyServerMessageEvent.Raise(line);
        }
        game.RunFrames(1);
        const Indicator* face = FindComponent<Indicator>();
        ASSERT_TRUE(face);
        EXPECT_EQ(face->GetIcon(), IndicatorManager::GetChatSprite(2));
        EXPECT_EQ(face->IsParked(), !isInSight);
    }
}

TEST(Hud, TellsWhichTeamHasWon) {
    TestGame game;
    GameController& race = StartLocalRace(game, 1, Qelm::GameMode::TwoVsTwo);
    SkipCountdown(game);
    PutRunnersAt(game, Utils::MathUtil::ToVector2(race.Session().FinishLinePos) + Vector2(-8, 1));
    game.RunFor(5);
    ASSERT_TRUE(race.GetWinningTeam());
    // Team ids count from 0 and the text from 1, so the team with id 0 is announced as Team 1.
    EXPECT_EQ(game.TextOf("TeamWon"), Format("Team {0} wins!", race.GetWinningTeam()->Id + 1));
}

TEST(Hud, InDuosTheControlsLeaveAsThePlayerComesHomeWhoeverWasFirst) {
    TestGame game;
    GameController& race = StartLocalRace(game, 1, Qelm::GameMode::TwoVsTwo);
    SkipCountdown(game);
    // Puts a runner two units before the line and one above the ground, since subtracting (2, -1)
    // lowers X by 2 and raises Y by 1. The second that follows carries him across.
    const auto bringHome = [&](Qelm::PlayerEntity& runner) {
        runner.ForceSetPosition(0, race.Session().FinishLinePos - Qelm::Units(2, -1));
        runner.ApplyStates(0);
        game.RunFor(1);
    };
    for (Qelm::PlayerEntity* runner : race.Session().GetAllPlayers()) {
        // The number of finishers is read again for each runner, so only the first rival is
        // brought home. With both of them home the race would already have a winning team.
        if (runner->Team != race.LocalPlayerEntity->Team && race.Session().NumPlayersFinished == 0) bringHome(*runner);
    }
    int jumps = 0;
    // Counts gestures that were accepted. The subscription is kept in a variable because it has to
    // last until the final jump.
    const Subscription used = VantGesture::OnUsed.Subscribe([&](ControlKind) { ++jumps; });
    const auto jump = [&] {
        game.Press(Key::Space);
        game.RunFrames(1);
    };
    jump();
    EXPECT_EQ(jumps, 1);
    bringHome(*race.LocalPlayerEntity);
    // Each team has one runner home and none has won, so the controls left because of the player's
    // own finish and not because the race was decided.
    EXPECT_FALSE(race.GetWinningTeam());
    jump();
    EXPECT_EQ(jumps, 1);
}

TEST(Hud, AllWhoAreHomeStandABodyApart) {
    TestGame game;
    GameController& race = StartLocalRace(game);
    SkipCountdown(game);
    PutRunnersAt(game, Utils::MathUtil::ToVector2(race.Session().FinishLinePos) + Vector2(-8, 1));
    game.RunFor(4);
    // One slot for each place in a full race. A slot that nobody filled would stay 0 and spoil the
    // distances, so the race must have as many runners as the maximum.
    std::vector<float> places(Qelm::QelmSession::MaxNumberOfPlayers);
    for (const Player* runner : Player::GetPlayersList()) {
        places.at(runner->GetPlayerState()->RacePosition - 1) = runner->GetTransform().GetPosition().X;
    }
    // The winner stands furthest along the track, and each later place two units behind the one
    // before.
    for (size_t place = 1; place < places.size(); ++place) EXPECT_NEAR(places[place - 1] - places[place], 2, 0.1);
}

TEST(Hud, WhoIsHomeFirstMayWatchTheMate) {
    TestGame game;
    const GameController& race = StartLocalRace(game, 1, Qelm::GameMode::TwoVsTwo);
    SkipCountdown(game);
    Qelm::PlayerEntity& own = *race.LocalPlayerEntity;
    own.ForceSetPosition(0, race.Session().FinishLinePos - Qelm::Units(5, -1));
    own.ApplyStates(0);
    EXPECT_FALSE(game.CanTouch("Spectate/Watch"));
    game.RunFor(2);
    game.TapAndSettle("Spectate/Watch");
    game.RunFor(2);

    Qelm::PlayerEntity& mate = *race.Session().GetTeamMate(own);
    // Where the mate appears across the width of the screen, from 0 at the left edge to 1 at the
    // right. The camera is asked at each call because it moves in between.
    const auto placeOfMate = [&] { return GameplayCamera::GetCamera()->WorldToViewport(GetShownPosition(mate)).X; };
    // While the mate still runs, the camera keeps him left of the middle, with more of the track
    // ahead in view.
    EXPECT_NEAR(placeOfMate(), 0.31, 0.1);
    EXPECT_EQ(game.TextOf("Spectate"), "Cheer for your team mate!");

    mate.ForceSetPosition(0, race.Session().FinishLinePos - Qelm::Units(5, -1));
    mate.ApplyStates(0);
    game.RunFor(4);
    // Once the mate is home too, the camera changes to its view of the race end and brings him to
    // the middle.
    EXPECT_EQ(GameplayCamera::Get()->GetZoomState(), GameplayCamera::EZoomState::RACEEND);
    EXPECT_NEAR(placeOfMate(), 0.5, 0.1);
}

TEST(Hud, OnlyTheWinnersOfADuoHearTheFanfare) {
    for (const bool wins : {true, false}) {
        RecordedSpeaker speaker;
        TestGame game;
        const GameController& race = StartLocalRace(game, 1, Qelm::GameMode::TwoVsTwo);
        SkipCountdown(game);
        for (Qelm::PlayerEntity* runner : race.Session().GetAllPlayers()) {
            // Moves just one team to the line: the player's own when wins is true, the rivals when
            // it is false.
            if ((runner->Team == race.LocalPlayerEntity->Team) != wins) continue;
            runner->ForceSetPosition(0, race.Session().FinishLinePos - Qelm::Units(1, -1));
            runner->ApplyStates(0);
        }
        game.RunFor(3);
        const auto heard = [&](std::string_view clip) {
            return std::ranges::any_of(speaker.Sounds, [&](const auto& sound) { return sound.IsOf(clip); });
        };
        EXPECT_EQ(heard("Ui/Placement"), wins);
        EXPECT_EQ(heard("Ui/Beaten"), !wins);
    }
}

TEST(Hud, TheRaceStaysOnTheScreenForAsLongAsSomebodyRuns) {
    TestGame game;
    // An empty scene to go to when the race closes.
    game.Files["scenes/postgame.json"] = R"({"name": "PostGame"})";
    const GameController& race = StartLocalRace(game);
    SkipCountdown(game);
    const auto& runners = race.Session().GetAllPlayers();
    for (Qelm::PlayerEntity* runner : std::span(runners).first(3)) {
        runner->ForceSetPosition(0, race.Session().FinishLinePos - Qelm::Units(1, -1));
        runner->ApplyStates(0);
    }
    game.RunFor(1);
    // These two leave after they have finished, which must not matter. Runner 3 is still on the
    // track and keeps the race open.
    for (Qelm::PlayerEntity* runner : std::span(runners).subspan(1, 2)) runner->IsDisconnected = true;
    game.RunFor(8);
    EXPECT_TRUE(GameController::Instance());
    // The last one running goes away without finishing, and that too lets the race end.
    runners[3]->IsDisconnected = true;
    game.RunFor(8);
    EXPECT_FALSE(GameController::Instance());
}

TEST(Hud, AnOfflineRaceEndsWithItsPlaceAndTheWayOn) {
    RecordedSpeaker speaker;
    TestGame game;
    GameController& race = StartLocalRace(game);
    SkipCountdown(game);
    EXPECT_FALSE(game.Find("Exit/Results")->IsActive());
    PutRunnersAt(game, Utils::MathUtil::ToVector2(race.Session().FinishLinePos) + Vector2(-9, 1));
    // Forty-five jumps, 0.1 seconds apart, make 4.5 seconds in which the player goes on pressing
    // while crossing the line.
    for (int jump = 0; jump < 45; ++jump) {  // nobody stops at the line
        game.Press(Key::Space);
        game.RunFor(0.1);
    }

    const int place = race.LocalPlayerEntity->GetRacePosition(0);
    EXPECT_THAT(game.TextOf("Placement"), testing::MatchesRegex(Format("{0}(st|nd|rd|th)", place)));
    EXPECT_EQ(game.TextOf("Exit/Results"), "Results");
    EXPECT_EQ(Storage::GameSessionData->LocalPlayerResult->placement(), place);

    // The music fades below the fanfare, and the wind blows on.
    game.RunFor(1.5);
    // Looks at the first recorded sound of a clip. A clip that was not played at all counts as not
    // over.
    const auto isOver = [&](std::string_view clip) {
        const auto sound = std::ranges::find_if(speaker.Sounds, [&](const auto& any) { return any.IsOf(clip); });
        return sound != speaker.Sounds.end() && sound->WasStopped;
    };
    EXPECT_TRUE(isOver("Music/Forest") && !isOver("Ambience/Forest"));
}

}  // namespace
}  // namespace Vantrell::Game
