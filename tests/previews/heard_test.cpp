// Screens lie far from the ear of the world, so a sound that takes its loudness from its place is lost there.
#include <gtest/gtest.h>

#include "support/recorded_speaker.h"
#include "support/screens/previews.h"

namespace Vantrell::Game {
namespace {

TEST(Heard, TheSoundsThatScreensPlayFromTheirObjects) {
    for (const auto& [preview, clip] : {std::pair{"Results/Won", "Ui/Result"},
                                        {"Results/Won", "Ui/Confetti"},
                                        {"Results/Quests", "Ui/ClaimMinor"},
                                        {"Elites/End/Champion", "Ui/Confetti"}}) {
        SCOPED_TRACE(std::string(preview) + " " + clip);
        RecordedSpeaker speaker;
        TestGame game;
        ShowPreview(preview, game);
        const auto isIt = [clip = clip](const auto& any) { return any.IsOf(clip); };
        const auto sound = std::ranges::find_if(speaker.Sounds, isIt);
        ASSERT_NE(sound, speaker.Sounds.end());
        EXPECT_GT(sound->Settings.Volume, 0);
    }
}

// Road and animal fly their experience at the same time, and two equal sounds at once are a hollow one.
TEST(Heard, OneSplashForAllTheExperienceOfARace) {
    RecordedSpeaker speaker;
    TestGame game;
    ShowPreview("Menu/AfterARace", game);
    EXPECT_EQ(std::ranges::count_if(speaker.Sounds, [](const auto& any) { return any.IsOf("Ui/ExperienceSplash"); }),
              1);
}

}  // namespace
}  // namespace Vantrell::Game
