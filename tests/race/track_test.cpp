/*
 * Checks the tracks as the game shows them: that placed objects have views, that themes match
 * stored pictures, and that mushrooms, portals, speed pads and clouds look and sound as the race
 * has them. The tests of single objects skip the countdown, put the runners shortly before the
 * object and let frames pass until something shows or is heard. RunUntil does the waiting and
 * Plays reads the animator.
 */
#include <gmock/gmock.h>

#include "model/config/config.h"
#include "platform/physics/scene_collider.h"
#include "race/actors/actor_factory.h"
#include "race/runner/player.h"
#include "race/track/objects/moving_ground.h"
#include "race/track/objects/speed_pads.h"
#include "simulation/config/qelm_config.h"
#include "support/race/local_race.h"
#include "support/recorded_speaker.h"
#include "support/screens/known_pictures.h"
#include "support/screens/test_screen.h"

namespace Vantrell::Game {
namespace {

constexpr int testTrack = 101;

// Looks before the first frame and again after the last, so a condition that already holds costs
// no frames, and one that comes true in the final frame still counts.
bool RunUntil(TestGame& game, const std::function<bool()>& holds, int frames = 300) {
    for (; !holds() && frames > 0; --frames) game.RunFrames(1);
    return holds();
}

bool Plays(const Component& view, std::string_view state) {
    const Animator& animator = *view.GetComponent<Animator>();
    // The next state counts too, so a state is seen from the start of the fade into it.
    return animator.GetCurrentState().IsName(state) || animator.GetNextState().IsName(state);
}

TEST(Track, AllThatTheMapPlacesHasItsViewAndEachPartThatAClipMoves) {
    std::vector<int> maps;
    {
        // This game is used only to read the list and is gone before the games of the loop are
        // made.
        const TestGame game;
        for (const auto& track : Config::QelmConfig().GetMapSceneIndices()) maps.push_back(track.MapId);
    }
    for (const int map : maps) {
        TestGame game;
        const Qelm::QelmSession& session = StartLocalRace(game, map).Session();
        game.RunFrames(2);
        for (const auto* object : session.GameplayEntities) EXPECT_TRUE(ActorFactory::GetActor(object->GetId())) << map;
        for (const auto* box : session.PowerupBoxes) EXPECT_TRUE(ActorFactory::GetActor(box->GetId())) << map;
        for (const Animator* animator : game.Find("Track")->GetComponentsInChildren<Animator>())
            EXPECT_THAT(animator->FindMissingParts(), testing::IsEmpty()) << animator->GetObject()->GetPath();
        // The ray goes from height 5 down to -1 at X 0, so each map needs ground there.
        EXPECT_TRUE(CastRay({0, 5}, {0, -1}, 6, MaskOf(TerrainLayer))) << map;
    }
}

// Without runners and buttons, whose pictures are made beside the game.
TEST(Track, EachThemeLooksAsItWasPainted) {
    for (const auto& [map, name] : {std::pair{1, "forest"}, {3, "candy"}, {5, "clouds"}}) {
        TestScreen<TestGame> screen(480, 270);
        StartLocalRace(screen.Stage, map);
        SkipCountdown(screen.Stage);
        screen.Stage.RunFor(1.5);  // until the countdown has left
        PutRunnersAt(screen.Stage, {60, 1});
        screen.Stage.Find("InGame")->SetActive(false);
        for (Player* runner : Player::GetPlayersList()) runner->GetObject()->SetActive(false);
        ExpectLooksLike(screen.TakePicture(), Format("tests/race/pictures/{0}.png", name));
    }
}

TEST(Track, OpenedByItselfItGetsARace) {
    TestGame game;
    game.Open("DeepWoods");
    game.RunFrames(3);
    ASSERT_TRUE(GameController::GetSession());
    EXPECT_EQ(GameController::GetSession()->GetMapId(), 2);
}

TEST(Track, AMushroomBouncesAndComesToRest) {
    TestGame game;
    StartLocalRace(game, testTrack);
    SkipCountdown(game);
    PutRunnersAt(game, {58, 1});
    const Mushroom& mushroom = *FindComponent<Mushroom>();
    EXPECT_TRUE(RunUntil(game, [&] { return Plays(mushroom, "Bounce"); }));
    EXPECT_TRUE(RunUntil(game, [&] { return Plays(mushroom, "Idle"); }));
}

TEST(Track, APortalIsHeardAtBothEndsOnceForEachTraveller) {
    // Declared before the game, so it outlives it and can take sounds up to the end.
    const RecordedSpeaker speaker;
    TestGame game;
    StartLocalRace(game, testTrack);
    SkipCountdown(game);
    const auto timesHeard = [&] {
        return std::ranges::count_if(speaker.Sounds, [](const auto& sound) { return sound.IsOf("Race/Portal"); });
    };
    PutRunnersAt(game, {365, 1});
    ASSERT_TRUE(RunUntil(game, [&] { return timesHeard() > 0; }));
    // Leaves time for the other end to sound and for a wrong repeat to show: the first traveller
    // makes exactly two sounds, and a third can only come from a later one.
    game.RunFrames(3);
    EXPECT_EQ(timesHeard(), 2);
    EXPECT_TRUE(RunUntil(game, [&] { return timesHeard() > 2; }));
}

TEST(Track, ASpeedPadHumsOnceThePlayerIsNear) {
    const RecordedSpeaker speaker;
    TestGame game;
    StartLocalRace(game, 1);
    SkipCountdown(game);
    const auto hums = [&] {
        return std::ranges::any_of(speaker.Sounds, [](const auto& sound) { return sound.IsOf("Race/SpeedPadHum"); });
    };
    // Silence at the start shows that the later hum comes from being near and not from the pad's
    // mere presence.
    game.RunFrames(3);
    EXPECT_FALSE(hums());
    PutRunnersAt(game, {80, 3});
    EXPECT_TRUE(RunUntil(game, hums));
}

TEST(Track, ACloudIsShownGoneForAsLongAsItIs) {
    TestGame game;
    StartLocalRace(game, testTrack);
    SkipCountdown(game);
    PutRunnersAt(game, {162, 1});
    const FadeAwayPlatform& cloud = *FindComponent<FadeAwayPlatform>();
    const auto isSolid = [&] {
        return CastRay(cloud.GetTransform().GetPosition() + Vector3(0, 1), {0, -1}, 1, MaskOf(TerrainLayer))
            .has_value();
    };
    ASSERT_TRUE(RunUntil(game, [&] { return Plays(cloud, "CloudPlatformDead"); }));
    // Stops 2 frames short of the cloud's return, where it must still be gone both to the eye and
    // to a ray. The 3 frames below then carry it just past that point, into the spawn clip.
    game.RunFrames(cloud.RespawningTime - 2);
    EXPECT_TRUE(Plays(cloud, "CloudPlatformDead"));
    EXPECT_FALSE(isSolid());
    game.RunFrames(3);
    EXPECT_TRUE(Plays(cloud, "CloudPlatformSpawn"));
    // The cloud is asked to bear a runner only after its spawn time, with 5 frames to spare.
    game.RunFrames(cloud.TimeToRespawn + 5);
    EXPECT_TRUE(isSolid());
}

}  // namespace
}  // namespace Vantrell::Game
