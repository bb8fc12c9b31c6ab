/*
 * Runs short races over a single block and checks, frame by frame, where a moving platform is and
 * whether a crumbling one still carries. Ferry and Cloud build the blocks with round timings, so
 * that the expected frames can be added up by hand. Frame() names the next frame to compute, hence
 * the tests step to a frame plus one before they read what that frame produced. The platform under
 * test is object 0 of its race.
 */
#include "objects.h"

namespace Vantrell::Qelm {
namespace {

using FadeStatus = GameplayEntity::FadeStatus;

constexpr Vector2D first = Units(50, 11);
constexpr Vector2D second = Units(60, 16);

// Activated in frame 100, it takes 30 frames to the second point, waits 10 and would take 20 back.
std::vector<TerrainChunk> Ferry(MovementLoop loop, bool rests = false) {
    // Block takes the centre x and the bottom y and is 2 high by default, so this one is centred
    // at y 11, exactly on the path's first point.
    TerrainChunk ferry = Block(50, 10);
    // The starter sets it off in frame 1, and 1 + 99 gives the activation in frame 100.
    ferry.delay = 99;
    // Each point holds its own wait and the length of the leg that leads to it: 30 belongs to the
    // way out, 20 to the way back.
    ferry.MovementPoints = {{first, 0, 20, false}, {second, 10, 30, true}};
    ferry.MovementLoopHandling = loop;
    ferry.movementDoneDeactivate = rests;
    return {ferry, Starter({0})};
}

Vector2D PlaceAfter(ObjectRace& race, int frame) {
    race.StepTo(frame + 1);
    return race.Object().GetPosition(0);
}

TEST(MovingPlatform, FollowsItsTimeline) {
    const struct {
        MovementLoop loop;
        bool rests;
        Vector2D at160, at190;
    } cases[] = {{MovementLoop::Stop, false, second, second},
                 {MovementLoop::Loop, true, first, second},
                 {MovementLoop::Cycle, false, first, second},
                 {MovementLoop::Cycle, true, first, first}};
    // The way out ends at 130, the wait at 140, the way back at 160 and a second way out at 190.
    // Loop goes on although rests is set, while Cycle with rests stays at the first point.
    for (const auto& [loop, rests, at160, at190] : cases) {
        ObjectRace race(Ferry(loop, rests));
        EXPECT_EQ(PlaceAfter(race, 100), first);
        // One frame out of 30 is 65536 / 30, cut to 2184 raw. Thirty of these make only 65520, so
        // the exact arrival expected at 130 cannot come from adding them up.
        EXPECT_EQ(PlaceAfter(race, 129), Vector2D::Lerp(first, second, Fixed::FromRaw(2184 * 29)));
        EXPECT_EQ(PlaceAfter(race, 130), second);
        EXPECT_EQ(PlaceAfter(race, 140), second);
        EXPECT_EQ(PlaceAfter(race, 160), at160);
        EXPECT_EQ(PlaceAfter(race, 190), at190);
        EXPECT_EQ(race.ObjectState().FinishedNonLoopingPath, loop == MovementLoop::Stop);
    }
}

TEST(MovingPlatform, ShakesNearCamerasOnceWhenItHasFinished) {
    ObjectRace race(Ferry(MovementLoop::Stop), {.runners = 2});
    race.Step();
    race.Visit(60);
    // This is long after the arrival, so a repeated shake would have replaced the 130. Runner 1
    // was left at the start, too far away to feel it.
    race.StepTo(250);
    EXPECT_EQ(race.State(0).CameraTrauma.LastTraumatizedFrame, 130);
    EXPECT_EQ(race.State(1).CameraTrauma.LastTraumatizedFrame, 0);
}

TEST(MovingPlatform, StaysWhenItsPathOrItsIndicesLeadNowhere) {
    for (const size_t points : {0, 1}) {
        std::vector<TerrainChunk> objects = Ferry(MovementLoop::Loop);
        objects[0].MovementPoints->resize(points);
        ObjectRace race(objects);
        EXPECT_EQ(PlaceAfter(race, 140), first);
    }
    // Index 15 points past a path of two points. A working loop would be at the second point by
    // 140.
    ObjectRace race(Ferry(MovementLoop::Loop));
    race.Do(
        [](QelmSession& session, int offset) { session.GameplayEntities[0]->GetGameplayState(offset).IndexB = 15; });
    EXPECT_EQ(PlaceAfter(race, 140), first);
}

TEST(MovingPlatform, CarriesARunnerUp) {
    TerrainChunk lift = Block(50, 0);
    lift.MovementPoints = {{lift.center, 0, 1, false}, {lift.center + Units(0, 10), 0, 60, false}};
    ObjectRace race({lift, Starter({0})});
    race.Place(0, Units(50, 2.7));
    race.Step(80);
    // The lift's top rises from 2 to 12, a height the runner reaches only by being carried.
    EXPECT_GT(race.Position().Y, Units(12.5));
    EXPECT_TRUE(race.State().GroundUnder);
}

// Its top is at 6. It holds for 10 frames, is gone for 30 and fades in for 20.
TerrainChunk Cloud() {
    TerrainChunk cloud = Block(50, 4, 12);
    cloud.FadeAway = true;
    cloud.FadeOutTime = 10;
    cloud.RespawningTime = 30;
    cloud.TimeToRespawn = 20;
    return cloud;
}

bool IsSolid(ObjectRace& race) { return race.Object().GetBody()->GetCollider(0).Enabled; }

int StepUntilTouched(ObjectRace& race) {
    // Zero means untouched. The frame is taken from the race and not from this field, because a
    // slam or a sawblade backdates the field.
    EXPECT_TRUE(race.StepUntil([&] { return race.ObjectState().FadeAwayTouchAt != 0; }, 30));
    return race.Frame() - 1;
}

TEST(CrumblingPlatform, HoldsForAMomentAndComesBack) {
    ObjectRace race({Cloud()});
    race.Place(0, Units(50, 7));
    const int touch = StepUntilTouched(race);
    // The collider goes after the 10 frames of holding and returns after 10 + 30 + 20 = 60, so
    // fading in does not carry yet. In frame 10 the runner has lost its ground but has not sunk
    // below the top.
    for (const auto& [frame, isSolid] : {std::pair{9, true}, {10, false}, {59, false}, {60, true}}) {
        race.StepTo(touch + frame + 1);
        EXPECT_EQ(IsSolid(race), isSolid) << frame;
        EXPECT_EQ(race.Position().Y > Units(6), frame <= 10);
    }
    EXPECT_EQ(race.ObjectState().FadeAwayTouchAt, 0);
}

TEST(CrumblingPlatform, DoesNotComeBackAroundARunner) {
    ObjectRace race({Cloud()});
    race.Place(0, Units(50, 7));
    race.StepTo(StepUntilTouched(race) + 55);
    // The return is due 60 frames after the touch, while the runner is held inside the block from
    // 55 to 74. Once it has left, the 20 frames of fading in have to pass again.
    for (int i = 0; i < 20; ++i) {
        race.Place(0, Units(50, 5));
        race.Step();
    }
    race.Visit(20);
    race.Step(19);
    EXPECT_FALSE(IsSolid(race));
    race.Step();
    EXPECT_TRUE(IsSolid(race));
}

TEST(CrumblingPlatform, IsGoneWhenTheServerSaysSoWhateverTheClientHasSeen) {
    ObjectRace server({Cloud()}), client({Cloud()});
    server.Place(0, Units(50, 7));
    server.StepTo(StepUntilTouched(server) + 20);
    client.IsRepeatable = false;
    client.StepTo(server.Frame());
    // The client believes in a touch that has only just happened, which would leave the block
    // solid. The server is 20 frames past its touch and in the phase without a collider.
    client.ObjectState().FadeAwayTouchAt = client.ObjectState().FadeAwayTouchFrame = client.Frame() - 1;

    NOXBitStream stream;
    server.Session().WriteFullState(stream);
    stream.Reset();
    StateSyncResult sync;
    client.Session().ReadStateData_Resync(stream, 0, client.Frame(), sync);
    EXPECT_FALSE(IsSolid(client));
}

TEST(CrumblingPlatform, BreaksAtOnceUnderASlamOrASawblade) {
    for (const bool bySlam : {true, false}) {
        ObjectRace race({Cloud()});
        race.Step();
        bySlam ? race.SlamOnto(50, 6) : void(race.Spawn(0, 7001, Units(46, 7)));
        const int touch = StepUntilTouched(race);
        // Moving the touch back by the FadeOutTime of 10 uses up the holding phase, so the block
        // still carries in this frame and is gone in the next.
        EXPECT_EQ(race.ObjectState().FadeAwayTouchAt, touch - 10);
        EXPECT_TRUE(IsSolid(race));
        race.Step();
        EXPECT_FALSE(IsSolid(race));
    }
}

TEST(CrumblingPlatform, EveryRollbackFindsItAsItWas) {
    ObjectRace race({Cloud()});
    race.SlamOnto(50, 6);
    std::map<int, bool> wasSolid;
    for (int i = 0; i < 100; ++i) {
        wasSolid[race.Frame()] = IsSolid(race);
        for (const int depth : {1, QelmSession::RollbackWindow}) {
            if (i < depth) continue;
            race.Session().Rewind(depth);
            EXPECT_EQ(IsSolid(race), wasSolid.at(race.Frame())) << race.Frame();
            // Returning to the frame where the rewind began lets the recording go on undisturbed.
            race.Session().FastForward(depth);
        }
        race.Step();
    }
}

TEST(CrumblingPlatform, TellsViewsHowFarItsPhaseIs) {
    GameplayState state;
    state.FadeAwayTouchAt = 100;
    // Counted from the touch at 100, the phases end at 110, 130 and 135. Frame 125 is thus 25 - 10
    // = 15 frames into the 20 of being gone.
    for (const auto& [frame, status, into, length] : {std::tuple{103, FadeStatus::FadingOut, 3, 10},
                                                      {125, FadeStatus::Gone, 15, 20},
                                                      {134, FadeStatus::FadingIn, 4, 5},
                                                      {135, FadeStatus::Solid, 0, 0}}) {
        const GameplayEntity::Fading fading = GameplayEntity::IsFading(state, frame, 10, 20, 5);
        EXPECT_EQ(std::tie(fading.status, fading.framesIntoTransition, fading.transitionTime),
                  std::tie(status, into, length));
    }
}

}  // namespace
}  // namespace Vantrell::Qelm
