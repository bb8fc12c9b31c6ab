/*
 * Tests the rules of the economy on one account: purchases, gifts, chests, daily offers, the
 * season pass, loans and what a race pays. The AnAccount fixture holds the account, the rules and
 * a clock that moves when a test moves it. Refusals are exceptions, which CodeOf turns into
 * numbers. The steps of a test build on one another, so their order matters: a table of purchases
 * or claims runs from top to bottom against the same account.
 */
#include <gmock/gmock.h>

#include "economy/calendar.h"
#include "economy/claims.h"
#include "economy/quests.h"
#include "economy/race_settlement.h"
#include "economy/season_pass.h"
#include "economy/shop.h"
#include "economy/wardrobe.h"
#include "foundation/time/clock.h"
#include "model/config/game_configuration.h"
#include "model/config/shipped_configuration.h"
#include "model/store/coming_gifts.h"
#include "model/store/store_configuration.h"
#include "simulation/config/qelm_config.h"
#include "support/test_clock.h"

namespace Vantrell::Game::Economy {

namespace {

using Qelm::GameMode;
using testing::ElementsAre;
using testing::Pair;
using testing::SizeIs;

constexpr int coins = Items::Coins, gems = Items::Gems, sparks = 105, fox = 1000, basket = 13001;

class AnAccount : public testing::Test {
protected:
    // 0 when it is allowed. A refusal must leave the account as it was.
    int CodeOf(const std::function<void()>& deed) {
        // A full copy, so that a deed which changes something before it refuses is caught by the
        // comparison below. Exceptions other than Refusal pass through and fail the test.
        const Account before = account;
        try {
            deed();
            return 0;
        } catch (const Refusal& refusal) {
            EXPECT_EQ(FirstDifference(before, account), "");
            return refusal.Code;
        }
    }
    void PassDays(double days) { clock.Advance(TimeSpan::FromDays(days)); }

    TestClock clock{DateTime(2026, 2, 4, 12)};  // a Wednesday in the first season
    const ShippedConfiguration shipped;
    const Rules rules{.ChestPulls = {{basket, {100, 15}}},
                      .AccessoriesOnOffer = 4,
                      .AnimalsOnLoan = 2,
                      .WeekendsDoublePawTokens = true};
    // Members are built in the order of their declaration, so the clock and the configuration are
    // in place before the account is opened. Moving it above them would break that.
    Account account = Account::Open("ann");
};

TEST_F(AnAccount, BuysOnlyWhatIsForSaleUnlockedMissingAndAffordable) {
    account.Grant({{coins, 3900}, {gems, 300}, {sparks, 1000}, {8000, 25}});
    // The rows depend on those before them. 3001 is refused for an amount of 2, then bought, then
    // refused with 25 because it is owned. 9001 is refused with 24 for an amount of 3 and goes
    // through for 2. Further codes are 73 for what isn't on sale or still locked, 1 for a bad
    // amount and 61 for too little money.
    const struct {
        int product, amount, code;
    } purchases[] = {{99999, 1, 73},       {3009, 1, 73},  {coins, 1, 73}, {9001, 0, 1},   {9001, -1, 1},
                     {9001, INT32_MAX, 1}, {3001, 2, 1},   {3001, 1, 0},   {3001, 1, 25},  {7008, 1, 73},
                     {32008, 1, 73},       {7500, 1, 73},  {7100, 1, 0},   {33100, 1, 25}, {30001, 1, 73},
                     {30003, 1, 0},        {31003, 1, 25}, {30002, 1, 61}, {35001, 1, 0},  {35002, 1, 25},
                     {36001, 100, 73},     {9001, 3, 24},  {9001, 2, 0},   {20003, 1, 73}, {20002, 1, 0},
                     {20003, 1, 73},       {20022, 1, 131}};
    for (const auto& one : purchases) {
        // The difference of the pointers is the row's index, which names the row when the check
        // fails.
        EXPECT_EQ(CodeOf([&] { Buy(account, one.product, one.amount, rules); }), one.code) << &one - purchases;
    }
    // Comes to 950, the sum over the purchases that went through. A refused one that still took
    // money would show here.
    EXPECT_EQ(account.Count(coins), 3900 - 400 - 3000 + 500 - 50);
    EXPECT_EQ(account.Count(8000), 0) << "a level costs its experience, however it is bought";
    EXPECT_EQ(account.Animal().level, 2);
    // The powerup that was bought, 7100, has to be in the loadout of both animals and not just in
    // that of the selected one.
    for (const int id : {fox, 1003}) EXPECT_EQ(account.Animals.at(id).powerupLoadout.Defensive(), 7100);
}

TEST_F(AnAccount, GetsThePriceOfAGiftThatItHasBought) {
    account.Level = 20;
    // The account already has both animals that the gifts would bring. 35001 is the upgrade that
    // the premium reward needs, and the 405 tokens reach its tier, 9.
    account.Grant({{1006, 1}, {1007, 1}, {35001, 1}, {Items::PawTokens, 405}});
    EXPECT_THAT(ClaimRoadStep(account, "raccoon", rules).Rewards, ElementsAre(Pair(coins, 3000)));
    EXPECT_THAT(ClaimPassReward(account, {1, 9, true, 1007}, rules).Rewards, ElementsAre(Pair(coins, 3000)));
    EXPECT_EQ(account.Count(1006), 1);
    // Being paid in coins uses up the claim as the animal itself would have done.
    EXPECT_EQ(CodeOf([&] { ClaimPassReward(account, {1, 9, true, 1007}, rules); }), 139);
}

TEST_F(AnAccount, HasNothingComingFromAPassThatEndsTooSoon) {
    // The prospects stay the same through the test and only the clock moves. Five days later too
    // little of the season is left to reach tier 9.
    const Prospects beginner{.Pass = ActivePass(), .IsPremium = true};
    const std::optional<ComingGift> gift = FindComingGift(1007, beginner);
    ASSERT_TRUE(gift);
    EXPECT_EQ(gift->PassTier, 9);
    PassDays(5);
    EXPECT_FALSE(FindComingGift(1007, beginner));
}

TEST_F(AnAccount, FindsNoAccessoryTwiceAndThenExperience) {
    const int missing =
        static_cast<int>(MissingAndForSale(account, [](int id) { return ItemKinds::IsAccessory(id); }).size());
    // One chest more than there are accessories to find. The rewards have an entry for each
    // accessory and three more, and the last chest, with nothing left to find, gives the 15
    // experience of the rules.
    const Haul haul = Receive(account, {{basket, missing + 1}}, rules);
    EXPECT_THAT(haul.Rewards, SizeIs(missing + 3));
    EXPECT_EQ(haul.Chests.back().StatusCode, UnpackOperation::OwnsEverythingInPool);
    EXPECT_EQ(account.Count(8000), 15);
    // Receive has opened the chests at once, so the account holds none that it could open itself.
    EXPECT_EQ(CodeOf([&] { OpenOwnChest(account, basket, rules); }), 29);
}

TEST_F(AnAccount, HasEachDaysOffersAndGemsOnce) {
    const StoreOffer video = TodaysOffers(account, rules).at(0), hat = TodaysOffers(account, rules).at(2);
    // The account has no coins yet, hence 61. The video costs none and succeeds once, and a second
    // try gives 405.
    EXPECT_EQ(CodeOf([&] { BuyOffer(account, hat.Id, rules); }), 61);
    EXPECT_EQ(CodeOf([&] { BuyOffer(account, video.Id, rules); }), 0);
    EXPECT_EQ(CodeOf([&] { BuyOffer(account, video.Id, rules); }), 405);
    EXPECT_THAT(ClaimGemBank(account), ElementsAre(Pair(gems, 6)));
    EXPECT_EQ(CodeOf([&] { ClaimGemBank(account); }), 66);

    PassDays(3);
    account.Grant(coins, 9000);
    EXPECT_EQ(CodeOf([&] { BuyOffer(account, hat.Id, rules); }), 405);
    EXPECT_FALSE(TodaysOffers(account, rules).at(0).Purchased());
    // Three days bring 12 gems and not three times 6, so the bank doesn't fill without end.
    EXPECT_THAT(ClaimGemBank(account), ElementsAre(Pair(gems, 12)));

    // A video that was begun before midnight is still paid, also where the new day has none in its place.
    for (const bool hasSeenNewOffers : {false, true}) {
        const StoreOffer begun = TodaysOffers(account, rules).at(0);
        PassDays(1);
        // Asking with empty rules makes the new day's offers an empty list before the old video is
        // redeemed, so nothing of the new day can answer for it.
        if (hasSeenNewOffers) TodaysOffers(account, {});  // none
        for (const int code : {0, 405}) EXPECT_EQ(CodeOf([&] { BuyOffer(account, begun.Id, rules); }), code);
    }
}

TEST_F(AnAccount, GetsBargainsBelowTheListPriceAsOftenAsTheySay) {
    const Rules shop{.AccessoriesOnOffer = 4, .SkinsOnOffer = 2, .ChestsOnOffer = {{{basket, 2}}}, .Discounts = {40}};
    std::vector<std::string> bargains;
    for (const StoreOffer& offer : TodaysOffers(account, shop)) {
        const int listed = StoreConfiguration::GetProduct(offer.Product->ProductId)->Price;
        if (offer.BehindAd || offer.Product->Price == listed) continue;
        // A discount of 40 leaves six tenths of the listed price, computed in whole numbers.
        EXPECT_EQ(offer.Product->Price, listed * 6 / 10);
        bargains.push_back(offer.Slot);
    }
    // With one discount in the rules, the first offer of each sort is reduced and the others keep
    // their price.
    EXPECT_THAT(bargains, ElementsAre("chest-1", "accessories-1", "skins-1"));

    account.Grant(gems, 100);
    const std::string id = TodaysOffers(account, shop).at(2).Id;
    // The offer can be bought twice at 9 gems, which leaves 82 of the 100. The third try is
    // refused and costs nothing.
    for (const int code : {0, 0, 405}) EXPECT_EQ(CodeOf([&] { BuyOffer(account, id, shop); }), code);
    EXPECT_EQ(account.Count(gems), 100 - 2 * 9);
}

TEST_F(AnAccount, IsOfferedNothingForGrownAnimals) {
    const Rules shop{.ChestPulls = {{basket, {0, 15}}}, .AnimalExperienceOnOffer = 30};
    const auto count = [&] { return TodaysOffers(account, shop).size(); };
    const size_t whileGrowing = count();
    account.Animals.at(fox).level = GameConfiguration::GetMaxLevel();
    // A day's offers stay as they were first made, so the change of level shows in those of the
    // next day.
    PassDays(1);
    EXPECT_EQ(count(), whileGrowing - 2) << "neither experience nor what doubles it";
    // The 15 experience that a grown animal can't use becomes 5 coins a point: 120 + 75 = 195.
    EXPECT_THAT(Receive(account, {{basket, 1}}, shop).Rewards, ElementsAre(Pair(coins, 120 + 15 * 5), Pair(sparks, 8)));
    const auto chances = DescribeChest(account, basket, shop).LikelihoodDescriptor;
    EXPECT_EQ(chances.back().Category, GachaCategoryUserFacingType::Coins);
}

TEST_F(AnAccount, IsGivenWhatItCanUse) {
    // A chest here has no chance of an accessory, so its content is fixed and can be compared
    // exactly. The free gifts are tried in order, and one that is of no use gives way to the next.
    const Rules shop{.ChestPulls = {{basket, {0, 15}}},
                     .CoinsForASpark = 3,
                     .FreeGifts = {{{sparks, 5}}, {{Items::AnimalExperienceDoubler, 20}}},
                     .AnimalExperienceOnOffer = 30,
                     .TrainingsADay = 2};
    const auto slots = [&] {
        std::string list;
        for (const StoreOffer& offer : TodaysOffers(account, shop)) {
            list += Format("{0} {1}, ", offer.Slot, offer.Product->ProductId);
        }
        return list;
    };
    EXPECT_EQ(slots(), "ad-1 13001, ad-3 212, free-1 105, animalExperience-1 8000, ") << "no pass yet";

    account.ClaimedRoadSteps = {"season-pass"};
    // Owning every powerup leaves nothing to spend sparks on. From here on they are no longer
    // given: the free gift moves on to 212, and a second experience offer, the training, appears.
    for (const int id : MissingAndForSale(account, [](int id) { return ItemKinds::IsPowerup(id); }))
        account.Grant(id, 1);
    PassDays(1);
    EXPECT_EQ(slots(), "ad-1 13001, ad-2 202, free-1 212, animalExperience-1 8000, animalExperience-2 8000, ");
    // The 8 sparks of the chest are paid out as 3 coins each, so 120 + 24 = 144.
    EXPECT_THAT(Receive(account, {{basket, 1}}, shop).Rewards, ElementsAre(Pair(coins, 120 + 8 * 3), Pair(8000, 15)));
    account.Grant(sparks, 100);
    const std::string training = TodaysOffers(account, shop).back().Id;
    for (const int code : {0, 0, 405}) EXPECT_EQ(CodeOf([&] { BuyOffer(account, training, shop); }), code);
    // Two trainings at 50 sparks use up the 100. Each gives the 30 experience of the rules, which
    // with the 15 from the chest makes 75.
    EXPECT_EQ(std::pair(account.Count(sparks), account.Count(8000)), std::pair(0, 75));
}

TEST_F(AnAccount, IsOfferedItsOwnAnimalsSkinsFirst) {
    constexpr int bear = 1003, chameleon = 1011;
    account.Grant(bear, 1);
    for (int day = 0; day < 20; ++day, PassDays(1)) {
        std::vector<int> animals;
        for (const StoreOffer& offer : TodaysOffers(account, {.SkinsOnOffer = 3})) {
            if (offer.IsSkin()) {
                animals.push_back(StoreConfiguration::GetAnimalIdFromSkinProduct(offer.Product->ProductId));
            }
        }
        // An ASSERT and not an EXPECT, since the lines below would read past the end of a shorter
        // list.
        ASSERT_THAT(animals, SizeIs(3));
        // The first two offers are one skin for each animal that the account owns, in either
        // order. The third may be for another animal.
        EXPECT_THAT(std::vector(animals.begin(), animals.begin() + 2), testing::UnorderedElementsAre(fox, bear));
        EXPECT_NE(animals[2], chameleon) << "which no coins buy";
    }
}

TEST_F(AnAccount, IsPromisedNoMoreValueThanPacksHold) {
    std::map<int, double> worth;  // by currency, of the smallest pack
    for (const Product* pack : StoreConfiguration::GetProducts(ProductKind::CurrencyPack)) {
        const auto [currency, amount] = *pack->Contents.begin();
        const double value = static_cast<double>(amount) / pack->Price;
        // The first pack of a currency sets its worth, because emplace leaves an entry that exists
        // unchanged; the list must therefore start with the smallest. If that one gives 100 for 1
        // and a larger one 240 for 2, the ratio is 1.2, and a promised gain must stay below 1.21.
        EXPECT_LT(pack->PerceivedValueGain, value / worth.emplace(currency, value).first->second + 0.01) << pack->Title;
    }
}

TEST_F(AnAccount, ClaimsEachRewardOfThePassOnce) {
    account.Grant(Items::PawTokens, 100);
    // A request names the season, the tier, whether it is premium, and the reward. Each refused
    // row but the last is wrong in one point: another season, no upgrade, a tier not yet reached,
    // another reward. The last repeats the claim that has just succeeded.
    const std::pair<ClaimBattlePassRewardRequest, int> claims[] = {
        {{7, 1, false, coins}, 135}, {{1, 1, true, sparks}, 136}, {{1, 4, false, coins}, 137},
        {{1, 1, false, gems}, 138},  {{1, 1, false, coins}, 0},   {{1, 1, false, coins}, 139}};
    for (const auto& claim : claims)
        EXPECT_EQ(CodeOf([&] { ClaimPassReward(account, claim.first, rules); }), claim.second);
    // The coins of the first tier are already taken, so claiming everything brings the 20 sparks
    // that are left. After that there is nothing to claim, which is a refusal of its own, 141.
    EXPECT_THAT(ClaimAllPassRewards(account, 1, rules).Rewards, ElementsAre(Pair(sparks, 20)));
    EXPECT_EQ(CodeOf([&] { ClaimAllPassRewards(account, 1, rules); }), 141);

    account.Grant({{35001, 1}, {Items::PawTokens, 5405}});
    // Takes everything up to this point, so that the next claim shows what the last 300 tokens
    // bring: two repeats of 300 coins.
    ClaimAllPassRewards(account, 1, rules);
    account.Grant(Items::PawTokens, 300);
    EXPECT_THAT(ClaimAllPassRewards(account, 1, rules).Rewards, ElementsAre(Pair(coins, 600))) << "two repeats";
}

TEST_F(AnAccount, RacesInTwoWorldsEachDay) {
    for (int day = 0; day < 6; ++day, PassDays(1)) {
        for (const GameMode mode : {GameMode::QuickPlay, GameMode::TwoVsTwo, GameMode::CustomGame}) {
            std::set<Qelm::QelmTheme> worlds;
            // A pool is judged by the theme of its first map. Two pools with the same theme would
            // fall together in the set and leave it with one entry.
            for (const MapPoolGroup& pool : MapsOfTheDay(mode, {.MapPoolsADay = 2}))
                worlds.insert(Config::QelmConfig().GetMapHeader(pool.Maps.front())->theme);
            EXPECT_THAT(worlds, SizeIs(2)) << "on day " << day;
        }
    }
}

TEST_F(AnAccount, BorrowsAnimalsForAWeek) {
    RenewLoans(account, rules);
    const int loan = AnimalsOnLoan(rules).at(0);
    // The loan exists after RenewLoans, but it can't be used before the step of the road that
    // unlocks loans is claimed.
    EXPECT_FALSE(CanUseAnimal(account, loan, rules));
    account.ClaimedRoadSteps = {"animals-on-loan"};
    account.SelectedAnimal = loan;
    // The clock starts on Wednesday at noon, so this is Sunday, about a quarter to midnight. The
    // next 0.02 days lead to a quarter past midnight on Monday, when the week's loans have
    // changed.
    PassDays(4.49);
    EXPECT_TRUE(CanUseAnimal(account, loan, rules));
    PassDays(0.02);
    RenewLoans(account, rules);
    // The borrowed animal was the selected one, so renewing must also choose another, or the
    // account would point at an animal it no longer has.
    EXPECT_EQ(account.SelectedAnimal, fox);
    EXPECT_FALSE(account.Animals.contains(loan));
}

TEST_F(AnAccount, IsPaidForARaceFromAllSources) {
    // Wednesday becomes Saturday, on which the rules double the tokens.
    PassDays(3);
    account.ClaimedRoadSteps = {"season-pass"};
    // Just 4 token doublers for the 10 tokens of the place, so 4 of them are doubled and not all.
    account.Grant({{Items::PawTokenDoubler, 4}, {Items::AnimalExperienceDoubler, 100}});
    account.Animals.at(fox).trophies = 75;
    RaceOutcome race{.AnimalId = fox, .Place = 1, .HasWon = true, .Deeds = Qelm::GameStatistics::PlayerStatistics()};
    const PlayerStats stats = SettleRace(account, race, rules);

    // From 75 to 87 trophies the animal passes two ranks, and the rewards of both are counted
    // below.
    EXPECT_EQ(account.Animal().trophies, 87);
    EXPECT_EQ(stats.itemsrewards_size(), 1) << "two ranks share an entry";
    EXPECT_EQ(std::pair(account.Count(coins), account.Count(sparks)), std::pair(40, 10));
    EXPECT_EQ(std::pair(account.Level, account.Experience), std::pair(2, 25));
    EXPECT_EQ(account.Count(8000), 32);
    constexpr int place = 10, doubled = 4, weekend = 10, level = 15, quest = 60;
    // Adds up to 99. The weekend doubles the 10 of the place and not the 4 that came from
    // doublers.
    EXPECT_EQ(account.Passes[1].Progress, place + doubled + weekend + level + quest);

    const auto quests = Quests(account, *ActivePass());
    EXPECT_EQ(quests[0]->quests[0].progression, 1);
    EXPECT_TRUE(quests[2]->IsComplete());
    EXPECT_TRUE(quests[3] && !quests[5] && !quests[7]) << "one needs the upgrade, one three completed";
}

TEST_F(AnAccount, KeepsItsDoublersWhereAnAnimalIsFullyGrown) {
    account.Grant(Items::AnimalExperienceDoubler, 100);
    account.Animals.at(fox).level = GameConfiguration::GetMaxLevel();
    SettleRace(account, {.AnimalId = fox}, rules);
    // A grown animal takes no experience, so there is nothing to double and none of the 100 is
    // used up.
    EXPECT_EQ(account.Count(Items::AnimalExperienceDoubler), 100);
}

TEST_F(AnAccount, RunsOutOfPawTokensUntilTimeRefillsThem) {
    account.ClaimedRoadSteps = {"season-pass"};
    // No time passes between the races, so nothing is refilled and 18 of them are enough to empty
    // the buffer.
    for (int race = 0; race < 18; ++race) SettleRace(account, {.AnimalId = fox}, rules);
    EXPECT_EQ(SettleRace(account, {.AnimalId = fox}, rules).pawtokenrewards(0).total(), 0);
    clock.Advance(TimeSpan::FromHours(5));
    // Refilling gives 15 tokens every two hours. After five hours two portions have come, which
    // makes 30, and the third is due in one hour, or 3,600,000 milliseconds.
    EXPECT_EQ(RefillPawTokens(account), UnixNow() + 3'600'000);
    EXPECT_EQ(account.PawTokenBuffer, 30);
}

TEST_F(AnAccount, LosesNothingByAClockThatWasAhead) {
    const auto collect = [&] {
        RefillPawTokens(account);
        ClaimGemBank(account);
        ClaimNewMaps(account, GameMode::QuickPlay, 1, rules);
    };
    EXPECT_NE(CodeOf([&] { ClaimNewMaps(account, GameMode::QuickPlay, 1, rules); }), 0) << "there is no pass yet";
    account.ClaimedRoadSteps = {"season-pass"};
    EXPECT_NE(CodeOf([&] { ClaimNewMaps(account, GameMode::CustomGame, 1, rules); }), 0) << "its tracks pay elsewhere";
    PassDays(400);
    // Collecting now stores times that lie 400 days ahead once the clock is set back. Compared
    // carelessly, they would block the refill, the gem bank and the maps until that day.
    collect();
    PassDays(-400);
    account.PawTokenBuffer = 0;
    EXPECT_FALSE(GemBank(account).Claimed);
    EXPECT_EQ(CodeOf(collect), 0);
    clock.Advance(TimeSpan::FromHours(2));
    RefillPawTokens(account);
    // One portion for two hours, counted from the corrected clock.
    EXPECT_EQ(account.PawTokenBuffer, 15);
}

TEST_F(AnAccount, IsPaidForATeamsRankOnlySoOften) {
    const RaceOutcome race{.Mode = GameMode::TwoVsTwo, .AnimalId = fox, .Place = 2, .PlaceOfMate = 1, .HasWon = true};
    for (int time = 1; time <= 2; ++time) {
        // A new team each time, 5 medals short of 1000 and at rank 9, so both passes reach rank 10
        // while the account stays the same. The second must add no further chest.
        TeamStanding team{.Medals = 995, .Rank = 9};
        const TeamStats stats = SettleTeam(team, race);
        SettleRace(account, race, rules, &stats);
        EXPECT_EQ(team.Rank, 10);
        // The chest is held as an item and isn't opened on receipt, so the count shows how often
        // it was paid.
        EXPECT_EQ(account.Count(13003), 1) << "and the chest stays shut";
    }
}

}  // namespace

}  // namespace Vantrell::Game::Economy
