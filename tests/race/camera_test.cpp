/*
 * Plays local races and reads where the camera stands, which zoom state it is in and where the
 * runner appears in the picture. Places in the picture are fractions of its width and height, so
 * they can be compared across screen shapes. The parts that the camera is made of, the high view
 * and the shaker, are also driven directly, without waiting for a race to bring them about.
 */
#include <gtest/gtest.h>
#include <set>

#include "model/display/race_geometry.h"
#include "race/actors/actor.h"
#include "race/camera/field_of_view_fixer.h"
#include "race/camera/gameplay_camera.h"
#include "race/camera/shakers.h"
#include "simulation/config/map_config.h"
#include "simulation/entities/level_objects.h"
#include "support/race/local_race.h"
#include "support/test_race.h"

namespace Vantrell::Game {
namespace {

TEST(GameplayCamera, StandsInItsPlaceInTheFirstPictureOfARace) {
    TestGame game;
    const GameController& race = StartLocalRace(game);
    const GameplayCamera& camera = *GameplayCamera::Get();
    const Vector2 runner = Utils::MathUtil::ToVector2(race.LocalPlayerEntity->GetPosition(0));
    EXPECT_EQ(camera.GetTransform().GetPosition().XY(), runner + camera.Offset);
}

TEST(GameplayCamera, ZoomsOutForTheStartFollowsTheRunnerAndClosesInAtTheEnd) {
    using enum Qelm::RaceConfig::EZoomState;
    TestGame game;
    GameController& race = StartLocalRace(game, 1);
    game.RunFrames(5);
    const GameplayCamera& camera = *GameplayCamera::Get();
    EXPECT_EQ(camera.GetZoomState(), COUNTDOWN);
    // Stops ten frames before the start, when the countdown view must already have given way.
    game.RunFrames(race.GetFramesToStart() - 10);
    EXPECT_EQ(camera.GetZoomState(), DEFAULT);
    game.RunFrames(70);
    EXPECT_EQ(camera.GetZoomState(), DEFAULT_MIDRACE);
    EXPECT_FALSE(GameplayCamera::IsZooming());

    // The runner keeps to the left third, at 0.31 of the width, on a narrow screen as on a wide
    // one.
    for (const int width : {720, 1260}) {
        game.Resize(width, 540);
        game.RunFrames(2);
        const Vector3 runner = race.LocalPlayerActor->GetTransform().GetPosition();
        EXPECT_NEAR(GameplayCamera::GetCamera()->WorldToViewport(runner).X, 0.31, 0.02) << width;
    }
    PutRunnersAt(game, {645, -12});
    // Leaves the loop as soon as the state changes; the check after it tells this from running out
    // of frames.
    for (int frame = 0; frame < 100 && camera.GetZoomState() != RACEEND; ++frame) game.RunFrames(1);
    EXPECT_EQ(camera.GetZoomState(), RACEEND);
    game.RunFor(2);
    const Vector3 runner = race.LocalPlayerActor->GetTransform().GetPosition();
    EXPECT_NEAR(GameplayCamera::GetCamera()->WorldToViewport(runner).X, 0.5, 0.02);
}

TEST(GameplayCamera, ShowsWhoIsHighUpTogetherWithTheGround) {
    TestGame game;
    game.Resize(1170, 540);
    GameController& race = StartLocalRace(game);
    SkipCountdown(game);
    const Vector2 ground = Utils::MathUtil::ToVector2(race.LocalPlayerEntity->GetPosition(0)) - Vector2(0, 1);
    const Vector2 high = ground + Vector2(0, 18);
    // The runner is put up again each time, since otherwise it would fall back towards the ground.
    for (int frame = 0; frame < 80; ++frame) PutRunnersAt(game, high);
    EXPECT_GT(GameplayCamera::GetCamera()->WorldToViewport(ground).Y, 0);
    EXPECT_LT(GameplayCamera::GetCamera()->WorldToViewport(high + Vector2(0, 1.85f)).Y, 1);
    // Now nothing holds the runner up, and the view must return to its usual width.
    game.RunFor(3);
    EXPECT_NEAR(GameplayCamera::GetCamera()->FieldOfView, FieldOfViewFixer::FixedFieldOfView(), 0.01);
}

TEST(HighView, StaysWhereItIsAbovePlanksThatCarry) {
    TestGame game;
    Qelm::PlayerEntity& runner = *StartLocalRace(game, 8).LocalPlayerEntity;
    int planks = 0;
    for (const Qelm::GameplayEntity* object : runner.GetSession().GameplayEntities) {
        if (!object->GetData().FadeAway) continue;
        ++planks;
        runner.ForceSetPosition(0, object->GetPosition(0) + Qelm::Units(0, 1));
        HighView view;
        view.Follow(runner, 0.5f, 18);
        EXPECT_EQ(view.Sinking, 0) << object->ToString();
    }
    // Without any plank in the map the loop would check nothing and still pass.
    EXPECT_GT(planks, 0);
}

TEST(Shaker2D, ShakesAsFinelyAfterWeeks) {
    TestStage stage;
    // At three million seconds a float moves in steps of 0.25, so a shake computed from such a
    // time would stand still for many frames. More than 20 different places in 30 frames rule that
    // out.
    stage.World.Time.SinceLaunch = 3e6;
    stage.Files["templates/shaken.json"] = R"({"components": [
        {"component": "ShakeOffset2D", "_maxHorizontal": 1}, {"component": "Shaker2D", "_traumaFalloffDelay": 9}]})";
    Shaker2D& shaker = *FindTemplate("Shaken")->Clone()->GetComponent<Shaker2D>();
    shaker.AddTrauma(1);
    std::set<float> places;
    for (int frame = 0; frame < 30; ++frame) {
        stage.RunFrames(1);
        places.insert(shaker.GetTransform().GetLocalPosition().X);
    }
    EXPECT_GT(places.size(), 20u);
}

TEST(Shaker2D, HoldsItsTraumaForAWhile) {
    TestStage stage;
    stage.Files["templates/shaken.json"] = R"({"components": [{"component": "Shaker2D", "_traumaFalloffDelay": 1}]})";
    Shaker2D& shaker = *FindTemplate("Shaken")->Clone()->GetComponent<Shaker2D>();
    shaker.AddTrauma(0.5f);
    stage.RunFrames(28);
    // The shake is the square of the trauma, 0.5² = 0.25, and is still whole because the delay
    // isn't over.
    EXPECT_FLOAT_EQ(shaker.GetShake(), 0.25f);
    stage.RunFrames(20);
    EXPECT_FLOAT_EQ(shaker.GetShake(), 0);

    // The bound limits only what is added: 0.1 + 0.5 stops at 0.3, but a trauma of 0.4 that is
    // already above it stays. Whatever the bound, the trauma ends at 1.
    const struct {
        float before, added, upperBound, after;
    } cases[] = {{0.4f, 0.5f, 0.3f, 0.4f}, {0.1f, 0.5f, 0.3f, 0.3f}, {0.1f, 0.1f, 0.3f, 0.2f}, {0.5f, 2, 3, 1}};
    for (const auto& [before, added, upperBound, after] : cases) {
        // Switching the shaker off and on clears the trauma left by the case before.
        shaker.SetEnabled(false);
        shaker.SetEnabled(true);
        shaker.AddTrauma(before);
        shaker.AddTrauma(added, upperBound);
        EXPECT_FLOAT_EQ(shaker.GetShake(), after * after);
    }
}

}  // namespace
}  // namespace Vantrell::Game
