/*
 * Tests the developers' tools by using them as a person would: a scene is opened, buttons are
 * tapped and fields filled, and the outcome is read from animators, picture files, drawn lines or
 * the state of the race. Time passes in the frames that a test asks for, so each wait is part of
 * what is tested.
 */
#include <gmock/gmock.h>

#include "devtools/controls/option_picker.h"
#include "devtools/race/drop_table_views.h"
#include "devtools/race/race_cheats.h"
#include "foundation/services/device.h"
#include "foundation/whole_file.h"
#include "platform/animation/animator.h"
#include "platform/particles/particle_system.h"
#include "platform/renderers/line_renderer.h"
#include "platform/touch/text_field.h"
#include "platform/window/picture.h"
#include "race/runner/player.h"
#include "support/log_capture.h"
#include "support/race/local_race.h"
#include "support/screens/previews.h"
#include "support/screens/test_screen.h"

namespace Vantrell::Game {

namespace {

using testing::HasSubstr;

TEST(AvatarStage, AnActionRunsToItsEndAndTheTimelineGoesBackThroughIt) {
    TestGame game;
    game.Open("AvatarStage");
    game.RunFrames(20);
    game.TapAndSettle("Actions/Jump");
    const Animator& animator = *game.Find("Orbit")->GetComponentInChildren<Animator>();
    EXPECT_TRUE(animator.GetCurrentState().IsTag("Air"));
    // Long enough for the jump to end. Touching the timeline afterwards has to bring back a moment
    // in the air.
    game.RunFor(2.4);
    EXPECT_TRUE(animator.GetCurrentState().IsTag("Ground"));
    game.TouchDown(game.PlaceOf("TimeLine"));
    game.RunFrames(2);
    EXPECT_TRUE(animator.GetCurrentState().IsTag("Air"));
    game.TouchUp(game.PlaceOf("TimeLine"));
    game.Tap("Actions/Walk");
    EXPECT_TRUE(animator.GetCurrentState().IsName("Running"));
}

TEST(AvatarStage, TheAnimalSwingsBackFromADragUnlessControlIsHeld) {
    TestGame game;
    game.Open("AvatarStage");
    game.RunFrames(20);
    const auto facing = [&game] {
        return game.Find("Orbit")->GetComponentInChildren<Animator>()->GetTransform().GetLocalRotation() *
               Vector3(0, 0, 1);
    };
    const Vector3 atFirst = facing();
    // The pass without control comes first and must end where it began, because the second one is
    // measured from the same atFirst.
    for (const bool isHeld : {false, true}) {
        game.World.AddInput({.kind = InputEvent::Kind::KeyDown, .letter = 'x', .withControl = isHeld});
        game.Drag("Orbit", {120, 0});
        game.RunFor(2);
        // Between two unit vectors a distance of 0.2 is a turn of about 11.5 degrees, so a small
        // remainder still counts as back.
        EXPECT_EQ((facing() - atFirst).Length() > 0.2f, isHeld);
    }
}

TEST(Screenshots, TheFrameBecomesAFileInsideItsFolder) {
    TestScreen<TestGame> screen(320, 180);
    TestGame& game = screen.Stage;
    ShowPreview("Tools/Screenshots", game);
    game.World.Screen.HasPicture = true;
    // The slash is turned into an underscore, and the picture lands in the screenshots folder as
    // .._fox.png.
    game.Find("File")->GetComponentInChildren<TextField>()->SetText("../fox");
    TextField& width = *game.Find("Size")->GetComponentInChildren<TextField>();
    width.SetText("400");
    game.Tap("Take");
    const auto file = ReadWholeFile(Current<Device>().PersistentFolder() / "screenshots/.._fox.png");
    ASSERT_TRUE(file);
    const Picture picture = Picture::FromPng(*file);
    EXPECT_EQ(std::pair(picture.Width, picture.Height), std::pair(400, 512));
    // The fourth channel is alpha: the corner is empty, and the centre, at 200 and 256 in a
    // picture of 400 by 512, is covered.
    EXPECT_EQ(picture.At(0, 0)[3], 0);
    EXPECT_EQ(picture.At(200, 256)[3], 255);

    // The second projection is written to the same file, so its bytes must differ from those read
    // before, while the centre is still covered.
    game.Find("Projection")->GetComponentInChildren<OptionPicker>()->Select(1);
    game.Tap("Take");
    const auto deeper = ReadWholeFile(Current<Device>().PersistentFolder() / "screenshots/.._fox.png");
    EXPECT_NE(deeper, file);
    EXPECT_EQ(Picture::FromPng(*deeper).At(200, 256)[3], 255);

    LogCapture log;
    // An empty width makes Take fail, which is logged and doesn't reach the test as an exception.
    width.SetText("");
    game.Tap("Take");
    EXPECT_THAT(log.Lines(), testing::Contains(HasSubstr("Screenshot exception: ")));
}

TEST(PhysicsTester, EveryGroundStopsWhatFallsOnIt) {
    TestGame game;
    game.Open("Physics");
    game.RunFrames(15);
    for (const char32_t key : std::u32string_view(U"12345678")) {
        game.World.AddInput({.kind = InputEvent::Kind::KeyDown, .letter = key});
        game.RunFrames(1);
        const Vector2 screen = game.World.Screen.GetSize();
        game.TapAt({screen.X * (key == '6' ? 0.38f : 0.5f), screen.Y * 0.72f});
        game.RunFrames(40);  // in which it would fall out of sight
        // The last line renderer is that of the body just dropped. Its first point must lie
        // between -8 and 4; a body that fell through would be lower.
        const LineRenderer& body = *game.Find("Lines")->GetComponentsInChildren<LineRenderer>().back();
        EXPECT_THAT(body.Points.front().Y, testing::AllOf(testing::Gt(-8), testing::Lt(4))) << char(key);
    }
}

TEST(RaceTools, ShowTheChancesAndGiveWhatIsAskedFor) {
    TestGame game;
    game.Open("RaceTools");
    game.RunFrames(3);
    SkipCountdown(game);
    EXPECT_THAT(game.TextOf("Drops/Close/Defensive"), testing::MatchesRegex("[0-9]+%"));
    EXPECT_EQ(game.TextOf("Drops/Close/CatchUp"), "0%");
    game.Tap("GiftsTab");
    game.Tap("Gifts/Powerup");
    EXPECT_NE(GameController::Instance()->LocalPlayerEntity->GetPlayerState(0).InventoryState.PowerupID, 0);

    // Balls on boxes, traps and runners harm nobody.
    game.Tap("PhysicsTab");
    // The balls are thrown over 300 frames, and all 30 must still be there at the end.
    for (int i = 0; i < 30; ++i) {
        game.TapAt(game.World.Screen.GetSize() * Vector2(0.8f, 0.55f));
        game.RunFrames(10);
    }
    EXPECT_EQ(game.Find("Balls")->GetChildCount(), 30);
}

TEST(RaceTools, MarkARunnerInTheFrameInWhichItIsHit) {
    TestGame game;
    game.Open("RaceTools");
    game.RunFrames(3);
    SkipCountdown(game);
    const GameController& race = *GameController::Instance();
    const Player* runner = Player::GetPlayer(race.LocalPlayerEntity->GetId());
    const auto& mark = *runner->GetObject()->FindByName("HitCheck")->GetComponent<ParticleSystem>();
    EXPECT_FALSE(mark.IsPlaying());
    // Sets a hit at the current frame by hand. The mark must play after a single frame, so a start
    // that comes later fails the test.
    race.LocalPlayerEntity->GetPlayerState(0)._triggerHitNotify = race.GetFrameCounter();
    game.RunFrames(1);
    EXPECT_TRUE(mark.IsPlaying());
}

TEST(RaceCheats, GoThroughTheLoadoutAndThroughACategoryFromTheChosenOneOn) {
    TestGame game;
    // A reference into the player's state, so it shows the new powerup after each call without
    // being read again.
    const int& held = StartLocalRace(game).LocalPlayerEntity->GetPlayerState(0).InventoryState.PowerupID;
    RaceCheats cheats;
    // The loadout has five entries, and the sixth call is back at the first, 7001.
    for (const int id : {7001, 7100, 7301, 7200, 7401, 7001}) {
        cheats.DEBUG_GivePowerup();
        EXPECT_EQ(held, id);
    }
    // Begins with 7301, which is the one in the loadout above, goes on with 7300, 7302 and 7303,
    // and returns to 7301 with the fifth call.
    for (const int id : {7301, 7300, 7302, 7303, 7301}) {
        cheats.DEBUG_CyclePowerupCategory(Qelm::PowerupCategory::Global);
        EXPECT_EQ(held, id);
    }
}

TEST(CatchUpInfo, ReadsAsWhatIsAdded) {
    using NOX::FixedMath::Create;
    // Create takes a numerator and a denominator. A factor is shown as its distance from one: 5/4
    // gives +25%, 4/5 gives -20%, and 1 changes nothing and gives a dash.
    EXPECT_EQ(ConvertToPercentage(Create(1)), "-");
    EXPECT_EQ(ConvertToPercentage(Create(5, 4)), "+25%");
    EXPECT_EQ(ConvertToPercentage(Create(4, 5)), "-20%");
    EXPECT_EQ(FormatDistance(Create(12), true), "<color=green>12</color>");
}

TEST(Trailer, ARecordedTakeIsPlayedAsItWent) {
    TestGame game;
    game.Open("Trailer");
    game.RunFrames(5);
    const auto take = [&](const char* button, bool isSteered) {
        game.Tap(button);
        game.RunFrames(3);
        const Qelm::QelmSession& session = *GameController::GetSession();
        // Each take is hashed 120 frames after its countdown, so the three hashes describe the
        // same moment of their runs and can be compared.
        while (session.GetFrameCounter() < session.GetCountdownFrames() + 120) {
            if (isSteered && session.GetFrameCounter() % 25 == 0) game.Press(Key::Up);
            game.RunFrames(1);
        }
        return session.GetHashCode();
    };
    // The first play runs the take that is there already. Recording replaces it, so the last play,
    // with no key pressed, must give the hash of the steered run.
    const int shipped = take("Panel/Play", false);
    const int recorded = take("Panel/Record", true);
    EXPECT_NE(recorded, shipped);
    EXPECT_EQ(take("Panel/Play", false), recorded);
}

}  // namespace

}  // namespace Vantrell::Game
