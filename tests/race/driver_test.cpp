#include <gmock/gmock.h>

#include "race/actors/actor_factory.h"
#include "race/controls/held_button.h"
#include "race/driver/fps_sampler.h"

namespace Vantrell::Game {
namespace {

TEST(HeldButton, LosesNoPressAndMeltsNoTwo) {
    HeldButton button;
    button.Press();
    button.Release();
    EXPECT_TRUE(button.Take());
    button.Press();
    EXPECT_FALSE(button.Take());
    EXPECT_TRUE(button.Take());
    EXPECT_TRUE(button.Take());
    button.Release();
    EXPECT_FALSE(button.Take());
}

TEST(FPSSampler, CountsLongFrames) {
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
