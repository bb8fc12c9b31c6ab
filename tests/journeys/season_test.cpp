// A season from the player's side: what races earn, what is claimed and bought with it, and how it ends.
#include <gmock/gmock.h>

#include "app/screens/scene_manager.h"
#include "journeys/journey.h"
#include "model/account/onboarding_steps.h"
#include "model/account/player_account.h"
#include "model/items/inventory.h"
#include "model/season/battle_pass_state.h"
#include "model/storage.h"
#include "ui/progression/pass/reward_track.h"

namespace Vantrell::Game {

namespace {

constexpr int gemsOfTheSeason = 400;

const Backend::Player& SeasonAccount(Journey& game) {
    return game.Server->GetWorld().Players.At(Storage::Account->PlayerId());
}

// Past the introduction, with the pass open, and one race short of the first quest's goal.
void BeginAsRegular(Journey& game) {
    game.BeginAsNewPlayer();
    Backend::World& world = game.Server->GetWorld();
    world.Transact([&] {
        Backend::Player& player = world.Players.Edit(Storage::Account->PlayerId());
        player.Level = 5;
        player.ClaimedRoadSteps = {"season-pass"};
        player.SyncedSettings[SettingsType::Onboarding] = static_cast<int64_t>(OnboardingSettingUtils::GetAll(true));
        player.Inventory[Items::Gems] = gemsOfTheSeason;
        player.Passes[1].Quests[0] = {2};
    });
    game.StartAgain();
    game.WaitForMainMenu();
}

void TapTwice(Journey& game, std::string_view path) {
    game.WaitFor(path);
    game->RunFrames(15);
    const Vector2 place = game->PlaceOf(path);
    game.IsServerHanging = true;
    game->Tap(path);
    game->TapAt(place);
    game.IsServerHanging = false;
}

void FinishAQuest(Journey& game) {
    game.StartRace();
    game.RunRace();
    game->Tap("Exit/Results");
    game.WaitFor("PostGame/Continue", 30);
    game->RunFor(TimeSpan::FromSeconds(2));
    EXPECT_THAT(game->TextOf("PostGame/Column/Days"), testing::StartsWith("Run 3 races\n3/3"));
    game->Tap("PostGame/Continue");
    game.WaitForMainMenu();
}

void ClaimATier(Journey& game) {
    game.TapWhenThere("MainMenu/Pass");
    game.TapWhenThere("PassIntro/Continue");
    game.TapWhenThere("Pass/QuestsTab");
    game->RunFrames(2);
    EXPECT_THAT(game->TextOf("Pass/Weeks"), testing::HasSubstr("Run 3 races\nDone!"));
    game.TapWhenThere("Pass/RewardsTab");

    const int coins = Storage::Inventory->GetItemCount(Items::Coins);
    FindComponent<RunnerPassRewardListAdapter>()->FindView(1)->Root->Name = "TierOne";
    TapTwice(game, "TierOne/Free");
    game->RunFor(TimeSpan::FromSeconds(3));
    EXPECT_EQ(game->TextOf("Pass/Currencies/Coins"), ToText(coins + 150));
    EXPECT_EQ(SeasonAccount(game).Count(Items::Coins), coins + 150);
}

void BuyTheGoldenSideAndATier(Journey& game) {
    game.TapWhenThere("Pass/Unlock");
    game.TapWhenThere("Plain/Buy");
    TapTwice(game, "Confirmation/Confirm");
    game.SeeRewardsThrough();

    const int progress = SeasonAccount(game).Passes.at(1).Progress;
    for (int turns = 0; turns < 20 && !game.Sees("Track/Advance"); ++turns) game->TurnWheel("Pass/Track", -1);
    game.TapWhenThere("Track/Advance");
    TapTwice(game, "AdvanceTiers/Pay");
    game->RunFor(TimeSpan::FromSeconds(2));
    EXPECT_EQ(SeasonAccount(game).Passes.at(1).Progress, progress + 45);
    EXPECT_EQ(SeasonAccount(game).Count(Items::Gems), gemsOfTheSeason - 250 - 35);
    EXPECT_EQ(game->TextOf("Pass/Currencies/Gems"), ToText(gemsOfTheSeason - 250 - 35));
    game->Press(Key::Escape);
}

// The pass is open in the season's last seconds.
void SeeTheSeasonEnd(Journey& game) {
    const DateTime end = Storage::BattlePass->TryGetActiveBattlePass()->Config.endTime;
    game->Clock.Set(end - TimeSpan::FromSeconds(25));
    game.StartAgain();
    game.WaitForMainMenu();
    game.TapWhenThere("MainMenu/Pass");
    game.WaitUntil(
        "the season's end", [&] { return game->Clock.UtcNow() > end; }, 30);
    game->Press(Key::Escape);
    TapTwice(game, "SoftRestartRequest/Claim");
    game.SeeRewardsThrough();

    const ItemCounts owned = Storage::Inventory->GetCopy();
    EXPECT_EQ(Storage::Inventory->GetItemCount(3009), 1) << "the first golden reward";
    game.TapWhenThere("SoftRestartRequest/Restart");
    game->RunFrames(15);
    game.WaitForMainMenu();
    EXPECT_FALSE(Storage::BattlePass->TryGetActiveBattlePass());
    for (const auto& [item, count] : owned) EXPECT_EQ(Storage::Inventory->GetItemCount(item), count) << item;
}

TEST(Journey, Season) {
    Journey game;
    BeginAsRegular(game);
    FinishAQuest(game);
    ClaimATier(game);
    BuyTheGoldenSideAndATier(game);
    SeeTheSeasonEnd(game);
}

}  // namespace

}  // namespace Vantrell::Game
