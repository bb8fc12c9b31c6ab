/*
 * Applies store products and checks what each leaves behind in the shared Storage objects:
 * inventory, animals, battle pass and account. Every test makes a SmallEconomy before anything
 * else, because product lookups, the clock and the hooks come from the model. Give buys a
 * catalogue product by its id, while the offer and the level upgrade are built directly.
 */
#include <gmock/gmock.h>

#include "model/account/player_account.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/season/battle_pass_state.h"
#include "model/social/party.h"
#include "model/store/store_configuration.h"
#include "model/store/store_offer.h"
#include "support/small_economy.h"

namespace Vantrell::Game {

namespace {

using testing::ElementsAre;

void Give(int id, int quantity = 1) { StoreConfiguration::GetProduct(id)->Apply(quantity); }
int ProgressIn(int pass) { return Storage::BattlePass->GetBattlePassProgression(pass, false)->GetTotalProgress(); }

TEST(Products, AnOfferGivesEachOfItsContentsInItsOwnWay) {
    SmallEconomy model;
    // The quantity of 5 doesn't multiply the contents: 1001 still arrives once and 101 as 70. Ids
    // 9001 and 99 leave no count in the inventory, and the 30 of 104 turns up as pass progress.
    ReadJson<StoreOfferProduct>(R"({"Contents": {"1001": 1, "101": 70, "9001": 1, "104": 30, "10003": 1, "99": 1}})",
                                "test")
        .Apply(5);
    EXPECT_EQ(Storage::Inventory->GetItems(), (ItemCounts{{1001, 1}, {101, 70}, {10003, 1}}));
    EXPECT_TRUE(Storage::Inventory->ItemNotificationExists(1001));
    EXPECT_TRUE(Storage::Animals->HasAnimalState(1001));
    EXPECT_THAT(Storage::Inventory->Icons.GetUnseenIconIds(), ElementsAre(11001, 10003));
    EXPECT_EQ(ProgressIn(1), 30);

    // Thirty days later another 30 tokens no longer move pass 1.
    model.Clock.Advance(TimeSpan::FromDays(30));
    Give(Items::PawTokens, 30);
    EXPECT_EQ(ProgressIn(1), 30);
}

TEST(Products, APowerupFillsEmptyPlacesOnly) {
    SmallEconomy model;
    Give(1000);
    Give(1001);
    Storage::Animals->Get(1001).powerupLoadout[1] = 7101;
    Give(7102);
    EXPECT_EQ(Storage::Animals->Get(1000).powerupLoadout.Defensive(), 7102);
    EXPECT_EQ(Storage::Animals->Get(1001).powerupLoadout.Defensive(), 7101);
}

TEST(Products, TiersAreBoughtWholeAndOnlyOfKnownPasses) {
    SmallEconomy model;
    Give(Items::PawTokens, 20);
    // The pass brings one included tier, worth 100 here, so 20 becomes 120.
    Give(35002);
    EXPECT_EQ(ProgressIn(1), 120);
    Give(36001, 5);
    EXPECT_EQ(ProgressIn(1), 270);

    // Tiers for pass 9 don't even create a container, whereas buying that pass creates a
    // progression with premium and no progress. Neither purchase shows up in Counted.
    Give(36009);
    EXPECT_EQ(Storage::BattlePass->GetContainer(9), nullptr);
    Give(35009);
    EXPECT_TRUE(Storage::BattlePass->GetBattlePassProgression(9, false)->HasPremium());
    EXPECT_EQ(ProgressIn(9), 0);
    EXPECT_THAT(model.Counted,
                ElementsAre("upgraded_battle_pass productId=35002 passId=1 includedTiers=1 tierOnUpgrade=1",
                            "buy_battlepass_tiers productId=36001 passId=1 amount=5 tierOnUpgrade=2"));
}

TEST(Products, ALevelReachesTheLoadoutThePartyAndTheIntroduction) {
    SmallEconomy model;
    Storage::Account->SetPlayerId("me");
    Give(1001);
    Storage::Inventory->SetItem(7500, 0);
    Party::Player card;
    card.set_playerid("me");
    Party party("", "", {card}, Qelm::GameMode::QuickPlay);
    int sentSpecial = 0;
    model.Hooks.CurrentParty = [&] { return &party; };
    model.Hooks.SendLobbyState = [&](const Party::Player& sent) { card = sent; };
    model.Hooks.SendAnimalPowerups = [&](const Qelm::AnimalState& state) {
        sentSpecial = state.powerupLoadout.Special();
    };

    // One jump to level 3 must complete the steps for levels 2 and 3 together. The hook copies
    // what was sent into card, so its level shows what the party was told.
    AnimalUpgradeProduct(1001, 3, {}).Apply(1);
    EXPECT_EQ(Storage::Animals->GetLevel(1001), 3);
    EXPECT_EQ(sentSpecial, 7500);
    EXPECT_EQ(card.animalstate().level(), 3);
    EXPECT_TRUE(Storage::Account->IsOnboardingStepCompleted(OnboardingSetting::LevelUpToLvl2 |
                                                            OnboardingSetting::LevelUpToLvl3));
    EXPECT_FALSE(Storage::Account->IsOnboardingStepCompleted(OnboardingSetting::LevelUpToLvl4));
}

}  // namespace

}  // namespace Vantrell::Game
