/*
 * Checks how the menu's bars and counters move from the values before a race or a season's end to
 * the present ones. BarGain is tested alone for its arithmetic. The MenuProgress tests set the
 * final value and the gain in Storage or CycleResetJuice, open the menu for a moment, and then
 * read a label frame by frame with Watch. Gains have to be set before OpenMenu, and the first text
 * Watch returns is the one already showing when it is called.
 */
#include <gmock/gmock.h>
#include <set>

#include "foundation/time/clock.h"
#include "menu_players.h"
#include "model/config/game_configuration.h"
#include "model/messages/rewards.h"
#include "platform/particles/particle_system.h"
#include "ui/menu/progress/cycle_reset_juice.h"
#include "widgets/currency/currency_juice.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

namespace {

using namespace testing;

// A negative value before means that the gain crossed into a new bar: -10 of 100 is 90 in the old
// one, which fills from 0.9 to 1. With -250 the start would lie below the old bar too, so it is
// held at 0. A maximum of 0 gives an empty bar instead of a division by zero.
TEST(BarGain, FillsFromTheOldValueToTheEndOfTheOldBarAtMost) {
    const struct {
        int before, max, gain;
        int start;
        float from, to;
    } cases[] = {
        {20, 100, 30, 20, 0.2f, 0.5f}, {70, 100, 30, 70, 0.7f, 1}, {-10, 100, 30, 90, 0.9f, 1},
        {-250, 100, 300, 0, 0, 1},     {0, 0, 30, 0, 0, 0},
    };
    for (const auto& one : cases) {
        const BarGain gain = BarGain::Of(one.before, one.max, one.gain);
        EXPECT_EQ(std::tuple(gain.StartValue, gain.FillAt(0), gain.FillAt(1)), std::tuple(one.start, one.from, one.to));
    }
}

// Halfway to 5 is 2.5 and becomes 2; halfway to 7 is 3.5 and becomes 4.
TEST(BarGain, CountsToTheGivenMaximumWithHalvesToEven) {
    const BarGain whole = BarGain::Of(0, 100, 100);
    EXPECT_EQ(whole.CountAt(0.5f, 5), 2);
    EXPECT_EQ(whole.CountAt(0.5f, 7), 4);
}

class MenuProgress : public Test {
protected:
    // What the label says from frame to frame, without repeats.
    std::vector<std::string> Watch(const char* path, double seconds) {
        std::vector<std::string> texts;
        for (const TimeSpan end = game.Clock.Steady() + TimeSpan::FromSeconds(seconds); game.Clock.Steady() < end;) {
            texts.push_back(game.Find(path)->GetComponent<Text>()->GetText());
            game.RunFrames(1);
        }
        // Removes only neighbouring repeats, so a label that jumped back to an earlier value would
        // still show up twice.
        texts.erase(std::unique(texts.begin(), texts.end()), texts.end());
        return texts;
    }
    static std::string OfLevel(int experience, int level) {
        return Format("{0} / {1}", experience, Config::Awards().GetXpRequiredToLevel(level));
    }
    bool OffersClaim(const std::string& button) { return game.Find(button + "/Call")->IsActive(); }

    // The order counts: signing in needs the game, and last refers to the Progression that sign-in
    // readies.
    TestGame game;
    FakeServers& server = SignInRegular(game);
    Progression& last = *Storage::Progression;
};

// The account already has 120 experience, so a gain of 50 starts the label at 70. The second
// opening shows 120 throughout, because the gain is used up by the first.
TEST_F(MenuProgress, TheRoadCountsAGainOnce) {
    last.LastGameExperienceGained = 50;
    OpenMenu(game, 0.1);
    EXPECT_EQ(game.Find("Road/Value")->GetComponent<Text>()->GetText(), OfLevel(70, 11));
    EXPECT_THAT(Watch("Road/Value", 4), AllOf(SizeIs(Gt(3)), Contains(OfLevel(120, 11))));
    OpenMenu(game, 0.1);
    EXPECT_THAT(Watch("Road/Value", 2), ElementsAre(OfLevel(120, 11)));
}

TEST_F(MenuProgress, ANewLevelFillsTheOldBarAndThenOffersItsReward) {
    Storage::Account->SetLevel(12);
    Storage::Account->SetExperience(10);
    last.LastGameExperienceGained = 50;
    OpenMenu(game, 0.1);
    EXPECT_FALSE(OffersClaim("Road"));
    const std::vector<std::string> texts = Watch("Road/Value", 5);
    const int full = Config::Awards().GetXpRequiredToLevel(11);
    // Of the 50 gained, 10 lie in level 12 and 40 in level 11, so the count starts 40 short of the
    // old bar's end.
    EXPECT_EQ(texts.front(), OfLevel(full - 40, 11));
    EXPECT_THAT(texts, AllOf(Contains(OfLevel(full, 11)), Not(Contains(OfLevel(full - 40, 12)))));
    EXPECT_TRUE(OffersClaim("Road"));

    // Claims the reward as well, and only then does the label move on to the new level's bar.
    ReachLevel(12, 10);
    EXPECT_EQ(game.TextOf("Road/Value"), OfLevel(10, 12));
    ReachLevel(Config::Awards().MaxAccountLevel, 0);
    EXPECT_FALSE(game.Find("Top/Road")->IsActive());
}

TEST_F(MenuProgress, ACyclesTokensCountThroughTiersWithoutTouchingTheRealProgress) {
    const BattlePass& pass = Storage::BattlePass->TryGetActiveBattlePass()->Config;
    const auto barAt = [&](int total) { return pass.GetActiveBarStatus(total, PassProgress()); };
    const auto textAt = [&](int total) {
        return Format("{0} / {1}", barAt(total).ProgressInTier, barAt(total).RequiredProgressInTier);
    };
    // The test is about crossing tiers, so it makes sure that 20 and 1010 need different amounts.
    ASSERT_NE(barAt(20).RequiredProgressInTier, barAt(1010).RequiredProgressInTier);
    PassProgress().SetTotalProgress(1010);
    CycleResetJuice::Waiting().PawtokenJuice = 990;
    // Subscribed after the total is set, as that is a real change. From here any update fails the
    // test: the counting may only touch what is displayed.
    const Subscription changes = PassProgress().OnUpdateProgression.Subscribe([](auto&) { ADD_FAILURE(); });

    OpenMenu(game, 0.1);
    const std::vector<std::string> texts = Watch("Pass/Value", 4);
    EXPECT_EQ(texts.front(), textAt(20));
    EXPECT_EQ(texts.back(), textAt(1010));
    EXPECT_GT(texts.size(), 3u);
    EXPECT_TRUE(OffersClaim("Pass"));
    EXPECT_EQ(CycleResetJuice::Waiting().PawtokenJuice, 0);
}

TEST_F(MenuProgress, TheBarOfThePassStartsAnewWithEachRepeatOfTheLastTier) {
    // 375 past 5505 is two full repeats of 150 and 75 into the third.
    PassProgress().SetTotalProgress(5505 + 375);
    OpenMenu(game, 0.1);
    EXPECT_THAT(Watch("Pass/Value", 1), ElementsAre("75 / 150"));
}

TEST_F(MenuProgress, WhatHasBecomeLegendaryFliesToTheProfile) {
    CycleResetJuice::Waiting() = {.PawtokenJuice = 30, .LegendaryTrophyJuice = 345, .LegendaryMedalJuice = 3};
    OpenMenu(game, 0.1);
    // Gathered over many frames, since the lookup yields one effect at a time and the same icon is
    // met again and again.
    std::set<const Sprite*> flown;
    for (int frame = 0; frame < 600; ++frame) {
        game.RunFrames(1);
        if (const auto* juice = FindComponent<CurrencyJuice>())
            flown.insert(juice->GetObject()->GetComponent<ParticleSystem>()->Sprites.front().Get());
    }
    const QelmSpriteMapper& sprites = QelmSpriteMapper::Instance();
    EXPECT_THAT(flown, UnorderedElementsAre(sprites.GetProductIcon(104), sprites.GetProductIcon(216),
                                            sprites.GetProductIcon(217)));
}

TEST_F(MenuProgress, TheBufferCountsDownWhatTheRaceTookFromIt) {
    const struct {
        int left, taken;
        std::vector<int> shown;
    } cases[] = {
        {12, 3, {15, 14, 13, 12}},
        {177, 5, {182, 179, 178, 177}},
        {12, 0, {12}},
    };
    for (const auto& one : cases) {
        // All rows share one game, so the menu is torn down first; otherwise the next row would
        // not get a newly built one.
        SceneManager::UnloadAll();
        game.RunFrames(2);
        last.SetPawTokenBuffer(one.left);
        last.LastGamePawTokensPlacementTokens = one.taken;
        OpenMenu(game, 0.1);
        std::vector<int> shown;
        for (const std::string& text : Watch("PawTokens/Left", 2)) shown.push_back(std::stoi(text));
        EXPECT_EQ(shown, one.shown);
    }
}

TEST_F(MenuProgress, ARefillThatFallsDueOnTheMenuIsAskedFor) {
    // Leaves room for 8, which caps the refill on the label. The timer is due in 4 seconds:
    // nothing may be sent after 3, and exactly one request once it has passed.
    last.SetPawTokenBuffer(Config::Game().PawTokensBufferCap - 8);
    last.SetPawTokenTimer(UnixNow() + 4000);
    OpenMenu(game, 3);
    EXPECT_THAT(server.Sent<RefreshPawTokenBufferRequest>(), IsEmpty());
    EXPECT_THAT(game.TextOf("PawTokens/Refill"), StartsWith("+8 ")) << "more won't fit";
    game.RunFor(4);
    EXPECT_THAT(server.Sent<RefreshPawTokenBufferRequest>(), SizeIs(1));
}

}  // namespace

}  // namespace Vantrell::Game
