/*
 * Checks that what a runner shows on screen follows what the simulation does to him. Many tests go
 * through WatchedRunner, which steps a race by hand, rewinds and replays it if asked to, writes
 * the outcome to the animator and then runs one game frame. They press a button and compare the
 * animator states that follow, the held picture or the count of throws. The last test plays whole
 * races and holds the shown pose against rules on the simulated state.
 */
#include <gmock/gmock.h>
#include <set>

#include "avatars/builder/animal_mesh.h"
#include "race/runner/animation_writer.h"
#include "race/runner/attachments.h"
#include "race/runner/dropshadow.h"
#include "race/runner/player.h"
#include "race/runner/player_animator.h"
#include "simulation/config/powerups/powerup_config.h"
#include "support/race/local_race.h"
#include "support/test_race.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {
namespace {

using Qelm::QelmInput;
using testing::ElementsAre;

// A runner's view on a race that keeps a history and has no driver: the test steps, and tells the round trip.
class WatchedRunner {
public:
    // The race is already under way when the view is attached, and the ten frames at the end let
    // the animator settle before a test looks. With a localRunner of -1 the watched runner is a
    // rival.
    explicit WatchedRunner(int localRunner = 0) : race({.localRunner = localRunner}) {
        race.SkipCountdown();
        race.Step(60);
        view = FindTemplate("Race/Runner")->Clone()->GetComponent<Player>();
        view->SetEntity(&race.Runner());
        view->SetSession(&race.Session());
        animator = view->GetPlayerMesh()->GetComponent<Animator>();
        Run(10);
    }
    // The view points to the runner and the session. This body runs before the members are
    // destroyed, so the view goes while both still exist.
    ~WatchedRunner() { view->GetObject()->DestroyNow(); }

    void Show() {
        view->GetPlayerMesh()->GetComponent<PlayerAnimationWriter>()->WriteAnimationData(roundTrip);
        // Read after the writer has run, once for each shown frame: a trigger that stays set for
        // two shown frames counts as two throws.
        throws += race.Runner().GetAnimation()->Triggers.PowerupThrow;
        game.RunFrames(1);
    }

    void Run(int frames, const QelmInput& input = {}) {
        race.Hold(0, input);
        for (int i = 0; i < frames; ++i) {
            race.Step();
            // With a rollback of 8, each new frame is followed by going back 8 frames and
            // simulating them again, and only the outcome is shown. The input is held for all the
            // frames of one call.
            race.Session().Rewind(rollback);
            race.Session().FastForward(rollback);
            Show();
        }
    }

    // The states that a layer goes through in so many frames, of which the first has the input.
    std::vector<std::string> Watch(int frames, const QelmInput& input = {}, int layer = 0) {
        std::vector<std::string> states;
        for (int i = 0; i < frames; ++i) {
            Run(1, i == 0 ? input : QelmInput());
            // During a fade the state that is being entered counts, so a move is listed from its
            // first frame. Repeats in a row are merged: Jump, Jump, Fall gives Jump, Fall, while a
            // state that comes back later is listed again.
            const auto state =
                animator->IsInTransition(layer) ? animator->GetNextState(layer) : animator->GetCurrentState(layer);
            if (states.empty() || states.back() != state.Name) states.emplace_back(state.Name);
        }
        return states;
    }

    void Give(int powerupId) {
        race.Give(0, powerupId);
        Run(30);
    }
    HeldPicture* FindHeld() const { return view->GetObject()->GetComponentInChildren<HeldPicture>(); }

    TestGame game;
    Qelm::TestRace race;
    Player* view;
    Animator* animator;
    int roundTrip = 0, rollback = 0, throws = 0;
};

TEST(RunnerAnimation, TheControllerHasEveryParameterAndLayerThatTheCodeNames) {
    const WatchedRunner runner;
    std::set<int32_t> hashes;
    for (const auto& parameter : PlayerAnimatorController::GetParameters()) hashes.insert(parameter.Name.Hash);
    // A set drops duplicates, so it is smaller than the list if two names have the same hash.
    EXPECT_EQ(hashes.size(), PlayerAnimatorController::GetParameters().size()) << "two names share a hash";
    EXPECT_THAT(runner.animator->GetParameterHashes(), testing::IsSupersetOf(hashes));
    EXPECT_EQ(runner.animator->GetLayerIndex("UpperBody"), PlayerAnimatorController::Layers::UpperBody);
    EXPECT_EQ(runner.animator->GetLayerIndex("Hip"), PlayerAnimatorController::Layers::Hip);
}

TEST(RunnerAnimation, EachMoveShowsOnceWithAndWithoutRollbacks) {
    for (const int rollback : {0, 8}) {
        SCOPED_TRACE(rollback);
        WatchedRunner runner;
        runner.rollback = rollback;
        EXPECT_THAT(runner.Watch(50, {.Jump = true}), ElementsAre("Jump", "Fall", "Land", "Running"));
        // The short watches set the scene for the next press: 6 frames after a jump the runner is
        // still in the air, so the second press gives a Somersault, and 9 frames after one the
        // slam button gives a Slam. On the ground the same button gives a Slide.
        runner.Watch(6, {.Jump = true});
        EXPECT_THAT(runner.Watch(60, {.Jump = true}), ElementsAre("Somersault", "Fall", "Land", "Running"));
        runner.Watch(9, {.Jump = true});
        EXPECT_THAT(runner.Watch(60, {.SlamButton = true}), ElementsAre("Slam", "Slam Land", "Running"));
        EXPECT_THAT(runner.Watch(30, {.SlamButton = true}), ElementsAre("Slide", "Running"));
        runner.Run(60);
        runner.Watch(12, {.SlamButton = true});
        EXPECT_THAT(runner.Watch(90, {.Jump = true}), testing::Contains("Long Jump"));
        EXPECT_THAT(runner.Watch(15, {.SlamButton = true}), ElementsAre("Slide"));
    }
}

TEST(RunnerAnimation, ARivalsJumpIsShownARoundTripLateAndItsFlightAtOnce) {
    struct Case {
        int localRunner, roundTrip, delay;
    };
    // The local runner's jump shows at once whatever the round trip. A rival's waits for the round
    // trip, 6 frames for 6, but no longer than 28, as the case of 35 shows.
    for (const Case& one : {Case{0, 6, 0}, Case{-1, 0, 0}, Case{-1, 6, 6}, Case{-1, 35, 28}}) {
        WatchedRunner runner(one.localRunner);
        runner.roundTrip = one.roundTrip;
        std::vector<int> jumping, flying;
        for (int frame = 0; frame < 50; ++frame) {
            runner.Run(1, {.Jump = frame == 0});
            if (runner.animator->GetBool("Jump")) jumping.push_back(frame);
            if (runner.animator->GetBool("InAir")) flying.push_back(frame);
        }
        ASSERT_EQ(jumping.size(), 11u) << one.roundTrip;
        EXPECT_EQ(jumping.front(), one.delay);
        // Being in the air is not held back, so even with a round trip of 35 it must show by frame
        // 4.
        EXPECT_LE(flying.at(0), 4);
    }
}

TEST(RunnerAnimation, ADeathThatIsTakenBackEndsInARun) {
    WatchedRunner runner;
    runner.race.Runner().Kill(0, 0, 0, 45);
    EXPECT_THAT(runner.Watch(4), ElementsAre("Death"));
    // The kill was made directly and not by an input, so a replay from before it runs without it.
    // The rollback of the runner stays 0 in this test, or Run itself would take the death back.
    runner.race.Session().Rewind(8);
    runner.race.Session().FastForward(8);
    EXPECT_THAT(runner.Watch(3), ElementsAre("Running"));

    runner.race.Runner().Kill(0, 0, 0, 45);
    const auto states = runner.Watch(90);
    EXPECT_THAT(std::span(states).first(2), ElementsAre("Death", "Respawn"));
    EXPECT_EQ(states.back(), "Running");
}

TEST(HeldPowerup, ItIsInTheHandWhileAimedAndIsThrownOnce) {
    constexpr int grenade = 7002, left = 36;
    WatchedRunner runner;
    runner.Give(grenade);
    runner.rollback = 5;
    EXPECT_FALSE(runner.FindHeld());

    for (const int aim : {left, 1}) {
        runner.Run(5, {.Action = true, .HasAim = true, .Aim = aim});
        ASSERT_TRUE(runner.FindHeld());
        SceneObject& held = *runner.FindHeld()->GetObject();
        EXPECT_EQ(held.GetParent()->Name, aim == left ? "RigLAttach" : "RigRAttach");
        EXPECT_EQ(held.GetTransform().GetLocalScale().Z, aim == left ? -1 : 1);
        EXPECT_EQ(held.GetComponentInChildren<SpriteRenderer>()->Sprite.Get(),
                  QelmSpriteMapper::Instance().GetPowerupIcon(grenade));
        // An aim counts in steps of 5 degrees, so 36 points straight back and 1 is just off
        // straight ahead, where the cosine of 0.996 is still within the tolerance.
        EXPECT_NEAR(runner.animator->GetFloat("Aim_X"), aim == left ? -1 : 1, 0.01);
        EXPECT_TRUE(runner.animator->GetBool("Powerup_Throw_Aim"));
    }
    // Letting go of the button throws. With a rollback of 5 the frame of the throw is simulated
    // repeatedly, and the extra Show writes the same race frame twice, yet only one throw may
    // count.
    for (int frame = 0; frame < 20; ++frame) {
        runner.Run(1);
        runner.Show();  // as on a display that is faster than the race
    }
    EXPECT_EQ(runner.throws, 1);
    EXPECT_FALSE(runner.FindHeld());
}

TEST(HeldPowerup, ARivalsThrowIsShownOnceHoweverSlowTheConnection) {
    constexpr int grenade = 7002;
    for (const int roundTrip : {2, 9, 28}) {
        WatchedRunner runner(-1);
        runner.roundTrip = roundTrip;
        runner.Give(grenade);
        runner.Run(5, {.Action = true, .HasAim = true, .Aim = 1});
        // Long enough for the throw to show even at the longest delay, 28 frames.
        runner.Run(60);
        EXPECT_EQ(runner.throws, 1) << roundTrip;
        EXPECT_FALSE(runner.FindHeld()) << roundTrip;
    }
}

TEST(HeldPowerup, EachKindHasItsMoveAndOnlyItsOwnClips) {
    const std::tuple<int, const char*, const char*> cases[] = {
        {7001, "Throw", "Bowl"},  {7002, "Throw", "Throw"}, {7200, "Drop", "Throw"},
        {7301, "Press", "Throw"}, {7402, "Shoot", "Throw"}, {7100, "Brandish", "Throw"},
    };
    WatchedRunner runner;
    // One runner goes through all the kinds, so the order matters: 7001 puts the Bowl clip in
    // place of Throw, and 7002 right after it proves that the clip is put back.
    for (const auto& [id, state, throwClip] : cases) {
        runner.Give(id);
        const auto states = runner.Watch(30, {.Action = true}, PlayerAnimatorController::Layers::UpperBody);
        EXPECT_THAT(states, testing::Contains(state).Times(1)) << id;
        EXPECT_EQ(states.back(), "Default") << id;
        EXPECT_EQ(runner.animator->FindClip("Throw")->Name, throwClip) << id;
        EXPECT_FALSE(runner.FindHeld()) << id;
    }
}

TEST(Attachments, APowerupWithoutATemplateGetsTheFallback) {
    TestGame game;
    // The file must be in place before the attachment is asked for; 7991 has none and falls back
    // to Held.
    game.Files["templates/race/attachments/7990.json"] = R"({"name": "Own"})";
    EXPECT_EQ(Attachments::GetAttachment(7990)->Name, "Own");
    EXPECT_EQ(Attachments::GetAttachment(7991)->Name, "Held");
}

TEST(Dropshadow, ShrinksWithHeightAndAtALedge) {
    TestGame game;
    SceneObject::Create("Ground")->AddComponent<SceneCollider>()->SetOutlines({{{0, 0}, {10, 0}}});
    game.Find("Ground")->Layer = TerrainLayer;
    SceneObject* shadow = FindTemplate("Track/Shadow")->Clone();
    const SpriteRenderer& blob = *shadow->GetComponentInChildren<SpriteRenderer>();
    // The ground ends at X 10. At its middle the size halves between heights 0.7 and 1.375; half a
    // unit from the edge it is 0.6, and beyond the edge the picture may be switched off, which
    // counts as 0.
    const std::pair<Vector2, float> cases[] = {
        {{5, 0.7f}, 1}, {{5, 1.375f}, 0.5f}, {{9.5f, 0.7f}, 0.6f}, {{11, 0.7f}, 0}};
    for (const auto& [place, size] : cases) {
        shadow->GetTransform().SetPosition(place);
        game.RunFrames(2);
        EXPECT_NEAR(blob.IsEnabled() ? blob.GetTransform().GetLocalScale().X : 0, size, 0.01) << place.X;
    }
}

// Over whole races with bots: what a runner does is what is shown, within the few frames that a fade takes.
TEST(RunnerAnimation, ThePosesFollowWholeRaces) {
    using State = Qelm::PlayerState;
    // Once holds has been true for this many frames in a row, the shown state must be one of the
    // states. With 4 frames, the first three after a death may still show the old pose.
    struct Rule {
        bool (*holds)(const State&);
        int frames;
        std::set<std::string_view> states;
    };
    const Rule rules[] = {
        {[](const State& state) { return state.LifeState.Died; }, 4, {"Death", "Respawn"}},
        {[](const State& state) {
             return !state.LifeState.Died && state.GroundUnder && !state.WallInFront &&
                    state.BodyState.Velocity.X > Qelm::Units(5);
         },
         18,
         {"Running", "Slide", "Pounce", "Jump", "Slam", "Slam Land"}},
        {[](const State& state) { return !state.LifeState.Died && !state.GroundUnder && !state.WallInFront; },
         20,
         {"Fall", "Plummet", "Jump", "Long Jump", "Somersault", "Slam", "Pounce", "Dive", "Vault", "Slide"}},
        {[](const State& state) { return !state.LifeState.Died && !state.GroundUnder && state.WallInFront; },
         8,
         {"Climb", "Cling", "Climb Leap", "Vault", "Slam", "Pounce"}},
    };
    std::set<std::string> seen;
    for (const int mapId : {1, 3, 11}) {
        TestGame game;
        StartLocalRace(game, mapId);
        std::map<std::pair<Player*, const Rule*>, int> heldFor;
        for (int frame = 0; frame < 2400 && GameController::Instance(); ++frame) {
            game.RunFrames(1);
            for (Player* player : Player::GetPlayersList()) {
                const Animator& animator = *player->GetPlayerMesh()->GetComponent<Animator>();
                const std::string_view shown = animator.GetCurrentState().Name;
                const bool isHeldByIce = animator.GetBool("Freeze");
                seen.emplace(shown);
                for (const Rule& rule : rules) {
                    int& frames = heldFor[{player, &rule}];
                    // Ice freezes the pose while the simulated state may go on, so the count
                    // starts anew after it.
                    frames = !isHeldByIce && rule.holds(*player->GetPlayerState()) ? frames + 1 : 0;
                    ASSERT_TRUE(frames < rule.frames || rule.states.contains(shown))
                        << shown << " by rule " << &rule - rules << " in frame " << frame << " of map " << mapId;
                }
            }
        }
    }
    // Guards against races that pass because little happened in them: over the three maps these
    // states must have been shown.
    EXPECT_THAT(seen, testing::IsSupersetOf({"Warm Up", "Ready", "Burst", "Jump", "Climb", "Vault", "Death", "Respawn",
                                             "Win Loop", "Pant"}));
}

}  // namespace
}  // namespace Vantrell::Game
