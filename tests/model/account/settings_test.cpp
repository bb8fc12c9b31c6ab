/*
 * Checks the settings of the game and the device and the order of the onboarding steps. A setting
 * can come from the player, an experiment, the device or a measurement, and the tests set up such
 * sources against each other to see which one wins. Changes pass through Storage, and hooks catch
 * what would be sent to the party. Restart shows which choices are stored. One test writes from
 * several threads while it reads.
 */
#include <gmock/gmock.h>
#include <thread>

#include "model/account/device_settings.h"
#include "model/account/experiments.h"
#include "model/account/game_settings.h"
#include "model/account/onboarding_steps.h"
#include "model/account/player_account.h"
#include "model/social/party.h"
#include "support/small_economy.h"

namespace Vantrell::Game {

namespace {

using Qelm::GameMode;
using testing::ElementsAre;

TEST(GameSettings, OnlyALeaderChoosesTheModeForTheParty) {
    FreshModel model;
    Storage::Account->SetPlayerId("me");
    std::vector<Party::Player> players(2);
    players[0].set_playerid("leader");
    players[1].set_playerid("me");
    Party party("", "", players, GameMode::QuickPlay);
    std::vector<std::string> sent;
    model.Hooks.CurrentParty = [&] { return &party; };
    model.Hooks.SendPartyGameMode = [&](const PartyServer::SetGameMode& mode) {
        sent.push_back(mode.ShortDebugString());
    };

    // The leader is another player, so nothing is sent, yet the choice is noted on this device, as
    // the preference below shows.
    Storage::GameSettings->SetGameMode(GameMode::Elites);
    party.RemovePlayer("leader");
    Storage::GameSettings->SetGameMode(GameMode::TwoVsTwo);
    // The same mode again isn't sent a second time, so one message is expected.
    Storage::GameSettings->SetGameMode(GameMode::TwoVsTwo);

    EXPECT_THAT(sent, ElementsAre("gameMode: TWO_VERSUS_TWO customMap: -1 allowPowerUps: true"));
    EXPECT_EQ(model.Preferences.GetInt("HAS_HAD_ELITES_SELECTED_THIS_WINDOW"), 1);
    model.Restart();
    EXPECT_TRUE(Storage::GameSettings->IsTeamGameMode());
}

TEST(GameSettings, TheFastestRegionOfARoundWinsWhoeverReadsMeanwhile) {
    FreshModel model;
    GameSettings& settings = *Storage::GameSettings;
    // A region is one letter repeated 100 to 149 times, with letter and length depending on the
    // time. A text read while half written would mix letters, and it is too long to be held within
    // the string object itself. For 60 it is 110 times 'i'.
    const auto regionOf = [](int rtt) { return std::string(100 + rtt % 50, static_cast<char>('a' + rtt % 26)); };
    {
        // The block ends the life of the jthreads, which joins them, so the check after it sees
        // the outcome of all probes.
        std::vector<std::jthread> probes;
        for (int probe = 0; probe < 3; ++probe) {
            probes.emplace_back([&, probe] {
                // The probes count down in steps of 3 from 3000, 3001 and 3002 and end at 60, 61
                // and 62. The fastest is thus 60, whichever thread comes last.
                for (int rtt = 3000 + probe; rtt >= 60; rtt -= 3) settings.TrySetPreferredRegion(regionOf(rtt), rtt);
            });
        }
        for (int read = 0; read < 1000; ++read) {
            const std::string region = settings.PreferredRegion();
            ASSERT_EQ(region.find_first_not_of(region[0]), region.npos);
        }
    }
    EXPECT_EQ(settings.PreferredRegion(), regionOf(60));

    settings.ResetPreferredRegion();
    EXPECT_EQ(settings.PreferredRegion(), regionOf(60));
    // After the reset a new round begins: the old region stays in use until the first report,
    // which is then taken even though 90 is slower than 60.
    EXPECT_TRUE(settings.TrySetPreferredRegion("slow", 90));
    EXPECT_EQ(settings.PreferredRegionRtt(), 90);
}

TEST(GameSettings, ExperimentsDecideWhichRegionATicketAsksFor) {
    FreshModel model;
    Storage::GameSettings->TrySetPreferredRegion("fastest", 10);
    Storage::DeviceSettings->PreferredRegion.Set("chosen");
    // The first flag lets a region be asked for at all, and the second lets the player's choice
    // count. With the second alone the ticket names no region.
    const std::pair<std::string, std::string> cases[] = {
        {R"({"allow_region_selection_ui": true})", ""},
        {R"({"allow_region_selection": true})", "fastest"},
        {R"({"allow_region_selection": true, "allow_region_selection_ui": true})", "chosen"}};
    for (const auto& [parameters, region] : cases) {
        model.TakePartIn("regions", parameters);
        EXPECT_EQ(Storage::GameSettings->GetMatchmakingRegion(), region);
    }
}

TEST(DeviceSettings, MemoryDecidesTheQualityUntilThePlayerDoes) {
    SmallEconomy model;
    model.Device.Memory = 2048;
    EXPECT_FALSE(Storage::DeviceSettings->PerformanceQuality());
    // Read twice on purpose: the quality is worked out from the memory once and then kept, so
    // "AutoSetPerformance" is counted a single time, even after the restart.
    EXPECT_FALSE(Storage::DeviceSettings->PerformanceQuality());
    Storage::DeviceSettings->SetPerformanceQuality(true);
    model.Restart();
    EXPECT_TRUE(Storage::DeviceSettings->PerformanceQuality());
    EXPECT_EQ(model.Preferences.GetString("qualityEnabled"), "true");
    EXPECT_THAT(model.Counted, ElementsAre("AutoSetPerformance"));
}

TEST(OnboardingSteps, IndependentOnesWaitForTheSequenceAndForEachOther) {
    using enum OnboardingSetting;
    using Rules = OnboardingSettingUtils;
    EXPECT_THAT(Rules::IndependentSteps(),
                ElementsAre(GotFirstCosmeticAccessory, SetUsername, PromptTryFARTAnimalDetails));
    EXPECT_EQ(Rules::SequentialSteps().size(), 10u);
    EXPECT_EQ(Rules::GetAll(false), static_cast<OnboardingSetting>((1 << 21) - 1));
    // All 21 steps less these 8 leave 13, which agrees with the 10 sequential and 3 independent
    // ones above.
    EXPECT_EQ(Rules::Split(Without(Rules::GetAll(false), Rules::GetAll(true))).size(), 8u);
    EXPECT_THAT(Rules::GetRequiredSteps(LevelUpToLvl3), ElementsAre(PurchaseFirstPowerup));

    FreshModel model;
    // SetUsername goes before an independent step that is listed after it, but waits for one
    // listed before it and for a step of the sequence. The last row shows that the step itself
    // needn't be waiting to have priority.
    const std::pair<OnboardingSetting, bool> cases[] = {{SetUsername | PromptTryFARTAnimalDetails, true},
                                                        {SetUsername | GotFirstCosmeticAccessory, false},
                                                        {SetUsername | LevelUpToLvl4, false},
                                                        {ClaimPawChest, true}};
    for (const auto& [waiting, hasPriority] : cases) {
        model.Hooks.QualifiesForPrompt = [all = waiting](OnboardingSetting step) { return HasAll(all, step); };
        EXPECT_EQ(Rules::IndependentStepHasPriority(SetUsername), hasPriority);
    }
}

}  // namespace

}  // namespace Vantrell::Game
