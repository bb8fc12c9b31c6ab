/*
 * Plays the customize screen through taps and simulated time and checks what it shows, what can be
 * touched, what the server was asked and what the store holds. Two smaller tests skip the screen
 * and call the reward and hot swap rules directly. Buying a level comes in two halves: AskForLevel
 * taps as far as the preview's Buy, and GrantLevel answers the request that this sent. Keeping
 * them apart lets a test put a second tap, a refusal or a lost login in between.
 */
#include <gmock/gmock.h>

#include "model/messages/animals.h"
#include "model/messages/purchases.h"
#include "simulation/config/powerups/powerup_config.h"
#include "ui/customize/hot_swap.h"
#include "ui/customize/level_reward.h"
#include "ui/loadout/collectors.h"

namespace Vantrell::Game {

namespace {

// Grants whatever product was asked for last, so it serves any level, but a request must have been
// sent before. The 0.6 seconds give the screen time to act on the answer.
void GrantLevel(TestGame& game, FakeServers& server) {
    server.Answer<PurchaseItemRequest>(PurchaseItemResponse{{{server.Last<PurchaseItemRequest>().ProductId, 1}}});
    game.RunFor(0.6);
}

// Leaves the purchase unanswered; the caller decides whether it is granted, refused or never sent.
void AskForLevel(TestGame& game, int level) {
    game.TapAndSettle(Format("Level{0}/Upgrade", level));
    game.Tap("UpgradePreview/Buy");
}

TEST(LevelTrack, ShowsTheFirstRewardOfEachLevel) {
    using enum LevelReward::Kind;
    TestGame game;
    // A currency reward also carries its amount, here 15 Sparks at level 2. Level 11 has no reward
    // and must give the kind Error.
    const std::pair<int, LevelReward> cases[] = {{1, {Avatar, 1000}},  {2, {Currency, Items::Sparks, 15}},
                                                 {3, {Ability, 7600}}, {5, {Accessory, 13001}},
                                                 {6, {Avatar, 2001}},  {11, {Error}}};
    for (const auto& [level, reward] : cases) EXPECT_EQ(GetLevelReward(1000, level), reward) << level;
}

TEST(LevelTrack, TakesThePlayerOnItsTourOnceAndGivesTheTouchesBack) {
    TestGame game;
    SignInTrainer(game, 1);
    OpenCustomize(game, Customize::Tab::Level);
    // Five seconds in, the tour is still running: it has level 10 in view and holds back touches,
    // even those on the way out.
    game.RunFor(5);
    EXPECT_EQ(game.TextOf("Level10/LevelBadge"), "10");
    EXPECT_FALSE(game.CanTouch("BackButton"));

    SceneManager::Unload(Scene::Customize);  // as an invitation's race would
    game.RunFrames(2);
    // Neither may be true: the overlay must go with the screen, and a tour that was broken off
    // must not count as seen, or it would not start again below.
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::FocusOverlay) || Storage::Animals->HasSeenAnimalPath(1000));

    OpenCustomize(game, Customize::Tab::Level);
    // Long enough for the whole tour, which was still running after five seconds.
    game.RunFor(9);
    EXPECT_TRUE(Storage::Animals->HasSeenAnimalPath(1000));
    EXPECT_EQ(game.TextOf("Level3/Progress"), "10 / 100");
    game.TapAndSettle("Level2/Upgrade");
    EXPECT_TRUE(game.CanTouch("UpgradePreview/Buy"));
}

TEST(LevelTrack, ATapCutsItsTourShort) {
    TestGame game;
    SignInTrainer(game, 1);
    OpenCustomize(game, Customize::Tab::Level);
    game.RunFor(1);
    // Aims at a point and not at a named object, since the tour keeps the buttons from being
    // touched.
    game.TapAt({640, 360});
    game.RunFor(1.2);
    // Unlike a tour lost with its screen, one cut short by a tap counts as seen. It is over after
    // 2.2 seconds, where an uncut one still runs at five.
    EXPECT_TRUE(Storage::Animals->HasSeenAnimalPath(1000));
    EXPECT_TRUE(game.CanTouch("Level2/Upgrade"));
}

TEST(LevelTrack, AnAbilitysLessonIsAnnouncedGivenAndTakenToItsTab) {
    TestGame game;
    FakeServers& server = SignInTrainer(game, 2);
    OpenLevels(game);
    // The animal is at level 2, so this asks about a reward that is still to be earned.
    game.TapAndSettle("Level3/Reward");
    EXPECT_THAT(game.TextOf("InfoPopup"), testing::HasSubstr("Ability Lesson"));
    game.Press(Key::Escape);
    game.RunFor(0.6);

    AskForLevel(game, 3);
    GrantLevel(game, server);
    game.RunFor(3);
    game.TapAndSettle("AnimalAbilityOverlay/Next");
    // The lesson first flies off, and a second later the tab it belongs to shines.
    EXPECT_TRUE(game.Find("Flying")->IsActive());
    game.RunFor(1);
    EXPECT_TRUE(game.Find("PowersTab/Shine")->IsActive());
}

TEST(CustomizeScreen, TellsWhenALockedPlaceOpens) {
    TestGame game;
    SignInTrainer(game, 2);
    OpenCustomize(game, Customize::Tab::Animal);
    game.TapAndSettle("Slots/Special");
    EXPECT_THAT(game.TextOf("PopupBubble"), testing::HasSubstr("Comes at level"));
}

TEST(CustomizeScreen, BuysOneLevelAfterAnother) {
    TestGame game;
    FakeServers& server = SignInTrainer(game, 1);
    OpenLevels(game);
    for (const int level : {2, 3}) {
        AskForLevel(game, level);
        // AskForLevel has already tapped Buy, so this is a second tap while the first request is
        // unanswered. It must not buy twice, which the count of two requests for two levels proves
        // at the end.
        game.Tap("UpgradePreview/Buy");
        EXPECT_EQ(server.Last<PurchaseItemRequest>().ProductId, ItemKinds::GetAnimalUpgradeId(1000, level));
        GrantLevel(game, server);
    }
    EXPECT_EQ(server.Sent<PurchaseItemRequest>().size(), 2u);
    EXPECT_TRUE(game.Find("Level3/Reached")->IsActive());
    EXPECT_FALSE(game.CanTouch("Level4/Upgrade"));
}

TEST(CustomizeScreen, TriesALevelAgainThatWasNotSentOrWasRefused) {
    TestGame game;
    FakeServers& server = SignInTrainer(game, 4);
    OpenLevels(game);
    SocialServer::Instance().Authenticated = false;
    AskForLevel(game, 5);
    // Without a login nothing goes out, yet the preview must stay usable, as the next tap on Buy
    // comes without opening it again.
    EXPECT_TRUE(server.Sent<PurchaseItemRequest>().empty());

    SocialServer::Instance().Authenticated = true;
    game.Tap("UpgradePreview/Buy");
    server.Refuse<PurchaseItemRequest>(PurchaseItemResponse::CanNotReceiveProduct);
    // The refusal must have ended the earlier request, or this tap would send nothing and
    // GrantLevel would have no open request to answer.
    game.Tap("UpgradePreview/Buy");
    GrantLevel(game, server);
    EXPECT_EQ(Storage::Animals->GetLevel(1000), 5);

    EXPECT_TRUE(game.Find("Flying")->IsActive());  // the basket, on its way to the wardrobe
    game.RunFor(1);
    EXPECT_TRUE(game.Find("LookTab/Shine")->IsActive());
}

TEST(HotSwap, OffersWhatTheOtherAnimalsCarryOnce) {
    TestGame game;
    SignIn();
    const struct {
        std::vector<Qelm::PowerupLoadout> others;
        // Zeros are empty places and are not offered. In the last case 7102 is carried by two
        // animals but comes once, and 7002 comes before 7003 although the first animal carries
        // 7003.
        std::vector<int> offered;
    } cases[] = {
        {{}, {}},
        {{{7003, 0, 0, 7200}}, {7003, 7200}},
        {{{7003, 7102}, {7002, 7102, 7377}}, {7002, 7003, 7102}},
    };
    for (const auto& one : cases) {
        std::vector<Qelm::AnimalState> animals(1);
        for (const auto& loadout : one.others) {
            animals.emplace_back().powerupLoadout = loadout;
            // The list starts with one animal, so the first one added makes its size 2 and gets
            // the id 1001, the next 1002. That keeps them apart from 1000, for which the offer is
            // made.
            animals.back().id = 999 + std::ssize(animals);
        }
        Storage::Animals->Set(1000, animals);
        std::vector<int> ids;
        for (const PowerupConfig* powerup : GetHotSwapPowerups(1000)) ids.push_back(powerup->Id);
        EXPECT_EQ(ids, one.offered);
    }
}

TEST(CustomizeScreen, CommitsANewSpareOnClosingAndNothingWithoutAChange) {
    TestGame game;
    FakeServers& server = SignInTrainer(game, 2);
    OpenCustomize(game, Customize::Tab::Animal);
    game.TapAndSettle("Spare", "Spares/7102");
    // The choice stays with the screen until it closes; the stored animal still has no spare.
    EXPECT_EQ(Storage::Animals->GetCurrent().swappablePowerup, 0);
    game.TapAndSettle("BackButton");
    EXPECT_EQ(server.Last<SetOutfitRequest>().SwappablePowerup, 7102);
    EXPECT_EQ(Storage::Animals->GetCurrent().swappablePowerup, 7102);

    OpenCustomize(game, Customize::Tab::Animal);
    game.TapAndSettle("LookTab");
    EXPECT_TRUE(game.CanTouch("Look/Feet"));
    game.TapAndSettle("BackButton");
    // The second visit only looked at another tab, so the one request of the first visit remains
    // the only one.
    EXPECT_EQ(server.Sent<SetOutfitRequest>().size(), 1u);
}

}  // namespace

}  // namespace Vantrell::Game
