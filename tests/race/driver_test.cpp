/*
 * Checks the pace of the race driver, that a session runs the same without views, how rollback
 * events cancel out, how recorded touches are packed and how long frames are counted. Each test
 * builds what it needs, so none depends on another. Where the rules have many edges, a table pairs
 * the input with the expected count.
 */
#include <gmock/gmock.h>

#include "foundation/text/base64.h"
#include "race/actors/actor_factory.h"
#include "race/driver/fps_sampler.h"
#include "race/driver/game_setup.h"
#include "race/driver/replay_touches.h"
#include "race/runner/player.h"
#include "support/race/local_race.h"

namespace Vantrell::Game {
namespace {

using Qelm::QelmEvent;

TEST(GameController, AnOfflineRaceKeepsTimeWhateverTheFramesAndAPauseCostsNone) {
    TestGame game;
    GameController& race = StartLocalRace(game);
    const int first = race.GetFrameCounter();
    for (const int milliseconds : {10, 10, 100, 5, 250, 33, 34, 8, 300, 250}) {
        game.World.RunFrame(TimeSpan::FromMilliseconds(milliseconds));
    }
    // The uneven frames add up to 1000 milliseconds, which at 30 simulation frames a second makes
    // 30, with no time lost to rounding.
    EXPECT_EQ(race.GetFrameCounter() - first, 30);
    game.World.RunFrame(TimeSpan::FromMinutes(5));
    // Five minutes would be 9000 frames; at most 11 of them are caught up.
    EXPECT_LE(race.GetFrameCounter() - first, 41);
}

TEST(GameController, ARaceGoesTheSameWayWithoutItsViews) {
    TestGame game;
    GameController& race = StartLocalRace(game, 3);
    game.RunFor(35);

    const GameSetup& setup = *FindAsset<GameSetup>(GameSetup::GetName());
    // The same first argument, seed and outfit as the visible race, stepped to the same frame.
    // Equal hashes then mean that the views did not touch the simulation.
    const auto unseen = setup.CreateSession(3, race.Session().GetRandomSeed(), setup.Player.Outfit);
    while (unseen->GetFrameCounter() < race.GetFrameCounter()) unseen->FixedUpdate();
    EXPECT_EQ(unseen->GetHashCode(), race.Session().GetHashCode());
}

TEST(ActorFactory, PairsOnlyARollbacksDeletionWithACreationOfTheSameIdAndType) {
    TestGame game;
    Qelm::PlayerEntity* runner = StartLocalRace(game).LocalPlayerEntity;
    const int id = runner->GetId();
    const auto created = [&](int type) { return QelmEvent{QelmEvent::Type::CreateObject, 0, type, id, runner}; };
    const auto deleted = [&](bool inRewind) {
        return QelmEvent{QelmEvent::Type::DestroyObject, 0, 1, id, runner, nullptr, inRewind};
    };
    // The number is how many events remain. A pair cancels only if the deletion came from a rewind
    // and both types match; 7001 against 1 leaves both events.
    const std::pair<std::vector<QelmEvent>, size_t> cases[] = {
        {{deleted(true), created(1)}, 0},
        {{deleted(true), created(1), deleted(true), created(1)}, 0},
        {{deleted(true), created(7001)}, 2},
        {{deleted(false), created(1)}, 2},
    };
    for (const auto& [events, left] : cases) EXPECT_EQ(ActorFactory::RelinkRecreated(events).size(), left);
    // Relinking leaves the players' views as they were, all four of them.
    EXPECT_EQ(Player::GetPlayersList().size(), 4u);
}

TEST(ReplayTouches, ComeBackOutOfAReplay) {
    const ReplayScreenInputs touches{1280, 720, {{100, 5, 6}, {100, -3, 700}, {101, 9, 9}, {105, 1279, 0}}};
    // Sizes in bits. The samples lie on frames 100, 100, 101 and 105, yet only two full frame
    // numbers are paid for: 62 + 136 + 32 = 230 bits, rounded up to 29 bytes.
    constexpr int header = 32 + 30, sample = 2 + 32, frameNumber = 16;
    EXPECT_EQ(FromBase64(touches.ToBase64())->size(), (header + 4 * sample + 2 * frameNumber + 7) / 8);

    // The entries differ in the order of their fields and the wanted player comes second, so the
    // lookup has to go by name and not by position.
    const std::string replay =
        R"({"inputs": [{"a": "////fw==", "c": "ben"}, {"c": "ann", "a": ")" + touches.ToBase64() + R"("}]})";
    EXPECT_EQ(ReplayScreenInputs::ExtractTouchInputFromReplay(replay, "ann"), touches);
    EXPECT_FALSE(ReplayScreenInputs::ExtractTouchInputFromReplay(replay, "ben"));
    EXPECT_FALSE(ReplayScreenInputs::ExtractTouchInputFromReplay("{}", "ann"));
}

TEST(FPSSampler, CountsLongFrames) {
    // A 0.1 second frame counts only once another frame has followed it. Frames of 0.045 seconds
    // count from the eighth in a row, not the seventh.
    const std::pair<std::vector<float>, int> cases[] = {
        {{0.1f, 0.02f}, 1},
        {{0.1f}, 0},
        {std::vector(7, 0.045f), 0},
        {std::vector(8, 0.045f), 1},
        {{0.07f, 0.036f, 0.07f, 0.02f}, 0},
    };
    for (const auto& [frames, expected] : cases) {
        FPSSampler sampler;
        for (const float seconds : frames) sampler.Record(seconds);
        EXPECT_EQ(sampler.GetLongFrames().All, expected) << testing::PrintToString(frames);
    }
}

}  // namespace
}  // namespace Vantrell::Game
