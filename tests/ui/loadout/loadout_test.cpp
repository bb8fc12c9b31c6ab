/*
 * Checks the rules for equipping powerups, the loadout screen with its shop and lessons, and the
 * fixed loadout view. The rules are called directly, while the screens are driven by taps and
 * their effect is read from the store, the shown texts and the requests sent. Equipping changes
 * the stored loadout at once, but the server hears of it when the screen closes, so tests look for
 * the request after leaving. Purchases wait for an answer that the test gives by hand.
 */
#include <gmock/gmock.h>

#include "model/messages/animals.h"
#include "model/messages/purchases.h"
#include "simulation/config/powerups/powerup_config.h"
#include "ui/loadout/collectors.h"
#include "ui/loadout/loadout_options.h"
#include "ui/loadout/slot_views.h"

namespace Vantrell::Game {

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

// The player owns the fox but not the rabbit, which serves as the foreign animal.
constexpr int Fox = 1000, Rabbit = 1001;

// Reads the store anew at each call, so a check sees what the last tap has changed.
const Qelm::PowerupLoadout& FoxLoadout() { return Storage::Animals->Get(Fox).powerupLoadout; }

TEST(LoadoutRules, OnlyWhatIsReadyTakesItsPlace) {
    using enum PowerupStanding;
    // The last two fields have defaults, so a row names them only where powerups are missing or
    // the powerup is still hidden. For example, 7005 lacks 4 powerups but is revealed, while 7007
    // lacks 6 and is not.
    const struct {
        const char* what;
        int animal, powerup;
        bool hasSpecialSlot;
        PowerupStanding standing;
        int missing = 0;
        bool isRevealed = true;
    } cases[] = {
        {"pre-owned", Fox, 7001, false, Ready},
        {"owned", Fox, 7002, false, Ready},
        {"won long before it is for sale", Fox, 7008, false, Ready},
        {"enough are owned, one of them used up", Fox, 7003, false, ForSale},
        {"revealed", Fox, 7005, false, NeedsMorePowerups, 4},
        {"hidden", Fox, 7007, false, NeedsMorePowerups, 6, false},
        {"an owned special one without the slot", Fox, 7500, false, NeedsSpecialSlot},
        {"and with it", Fox, 7500, true, Ready},
        {"another special one without the slot", Fox, 7502, false, NeedsSpecialSlotToStartDropping, 4},
        {"an animal that isn't the player's", Rabbit, 7002, true, ForeignAnimal},
        {"there the slot comes first", Rabbit, 7500, false, NeedsSpecialSlotToStartDropping},
    };
    TestGame game;
    SignIn();
    // The 7100 with a count of zero is the one used up. It must still count as owned, or 7003
    // would not be for sale in its row.
    Storage::Inventory->AddItems({{7002, 1}, {7008, 1}, {7500, 1}, {7100, 0}}, false);
    for (const auto& one : cases) {
        SCOPED_TRACE(one.what);
        // Set for each row, so that a slot opened for one does not stay open for the next.
        Storage::Account->HasUnlockedSpecial = one.hasSpecialSlot;
        EXPECT_EQ(GetPowerupStanding(one.animal, one.powerup), one.standing);
        EXPECT_EQ(CountMissingPowerups(one.powerup), one.missing);
        EXPECT_EQ(HasEnoughPowerupsToReveal(one.powerup), one.isRevealed);

        // Starts each row from the same loadout, so nothing equipped earlier can hide a failure. A
        // row that is ready changes one place: 7002 takes that of 7004 and the rest stays. Any
        // other row must leave the loadout as it is.
        Qelm::PowerupLoadout expected = Storage::Animals->Get(Fox).powerupLoadout = {7004, 0, 0, 7200, 7401, 0, 0};
        if (one.standing == Ready)
            expected.SetSelectedPowerupForCategory(FindPowerup(one.powerup)->Category, one.powerup);
        // Called for rows that are not ready too, since a refusal has to be silent and without
        // effect. The rabbit's rows also show that the fox is not changed in its stead.
        TryEquipPowerup(one.animal, one.powerup);
        EXPECT_EQ(FoxLoadout(), expected);
    }
}

TEST(LoadoutRules, OptionsBeginWithTheDefaultAndGoOnAsTheyComeUpForSale) {
    TestGame game;
    std::vector<int> ids;
    for (const PowerupConfig* one : GetPowerupOptions(PowerupCategory::BlueShell, PowerupSource::Default))
        ids.push_back(one->Id);
    // The order does not follow the ids: the default 7401 leads, and 7403 comes before 7400.
    EXPECT_THAT(ids, ElementsAre(7401, 7403, 7400, 7402, 7404));
}

TEST(LoadoutScreen, EquipsAtATapAndSendsTheLoadoutOnClosing) {
    TestGame game;
    FakeServers& server = SignInCollector(game);
    OpenLoadout(game);
    EXPECT_THAT(game.TextOf("Panel"), HasSubstr("Sawblade"));

    game.Tap("7003");
    game.Tap("7006");  // only for sale
    EXPECT_THAT(game.TextOf("Panel"), HasSubstr("Gust Grenade"));
    // The second tap only looked at an option, so the place keeps what the first tap put there.
    EXPECT_EQ(FoxLoadout().Offensive(), 7003);

    EXPECT_THAT(game.TextOf("Defence"), HasSubstr("NEW"));
    game.Tap("Defence");
    game.Tap("7102");
    EXPECT_THAT(game.TextOf("Bench"), Not(HasSubstr("NEW")));
    // Two places have changed by now, but nothing is sent while the screen is open.
    EXPECT_TRUE(server.Sent<SetAnimalPowerupsRequest>().empty());

    game.Press(Key::Escape);
    game.RunFrames(2);
    // One request carries the whole loadout, with the untouched places as they were and zeros for
    // the empty ones.
    EXPECT_THAT(server.Last<SetAnimalPowerupsRequest>().PowerupLoadout,
                ElementsAre(7003, 7102, 7300, 7200, 7401, 0, 0));
}

TEST(LoadoutScreen, OnlyShowsTheLoadoutOfAnAnimalThatIsNotThePlayers) {
    TestGame game;
    // This pupil has an open lesson about the first powerup, which would normally hold back other
    // touches, as the lesson test below shows.
    FakeServers& server = SignInPupil(game, {OnboardingSetting::PurchaseFirstPowerup});
    OpenLoadout(game, PowerupCategory::Defensive, Rabbit);
    game.Tap("7100");
    EXPECT_THAT(game.TextOf("Panel/Locked"), HasSubstr("your own animals"));
    game.Tap("Trap");  // no lesson is in the way, which could never end here
    game.TapAndSettle("BackButton");
    EXPECT_TRUE(server.Sent<SetAnimalPowerupsRequest>().empty());
}

TEST(LoadoutScreen, EquipsWhatWasBoughtWithoutSparksAndPassesOverAnswersWithoutAPowerup) {
    TestGame game;
    FakeServers& server = SignInCollector(game);
    OpenLoadout(game);
    // Neither answer brings a powerup: one is empty, the other has only coins. The open screen
    // gets both without having asked and must carry on.
    for (const ItemCounts& rewards : {ItemCounts(), ItemCounts{{Items::Coins, 5}}})
        BaseScene::OnNetworkSuccess(nullptr,
                                    Response::Unasked(PurchaseItemRequest::RequestType, PurchaseItemResponse{rewards}));

    // With no Sparks left but plenty of coins, the purchase has to go through the coin button.
    Storage::Inventory->SetItem(Sparks, 0);
    Storage::Inventory->SetItem(Items::Coins, 5000);
    game.Tap("7006");
    game.TapAndSettle("Panel/Buy");
    game.Tap("Confirm/WithCoins");
    server.Answer<PurchaseItemRequest>(PurchaseItemResponse{{{7006, 1}}});
    game.RunFor(0.6);
    // No further tap was needed: the answer itself put 7006 in its place.
    EXPECT_EQ(FoxLoadout().Offensive(), 7006);
    EXPECT_THAT(game.TextOf("Panel"), HasSubstr("In your next race"));
}

TEST(LoadoutScreen, ShowsAnEmptyPlaceForAnUnknownPowerupAndOpensWithoutArguments) {
    TestGame game;
    SignInRegular(game);
    // Names just the first two places, with ids that no powerup has.
    Storage::Animals->Get(Fox).powerupLoadout = {7077, 7177};
    // Loads the scene directly and not through OpenLoadout, so it starts without arguments and has
    // to choose its animal and category itself.
    SceneManager::Load(Scene::AnimalDetails_Loadout);
    game.RunFor(0.6);
    game.Tap("Defence");
    EXPECT_THAT(game.TextOf("Panel"), HasSubstr("Nothing in this slot"));
}

TEST(LoadoutLessons, LeadByTapsToTheShieldAndThenToTheMagnet) {
    using enum OnboardingSetting;
    TestGame game;
    // The steps passed here are the ones the pupil has not completed yet.
    FakeServers& server =
        SignInPupil(game, {PurchaseFirstPowerup, PurchaseSecondPowerupMagnet, LevelUpToLvl3, LevelUpToLvl4});
    Storage::Animals->Get(Fox).level = 4;
    OpenLoadout(game);

    const struct {
        const char *tab, *name;
        int powerup;
        OnboardingSetting step;
    } lessons[] = {{"Defence", "Shield", 7100, PurchaseFirstPowerup},
                   {"Weather", "Magnet", 7300, PurchaseSecondPowerupMagnet}};
    for (const auto& lesson : lessons) {
        // Each lesson leads through three taps, and the name of its prompt joins the lesson's name
        // and the step: ShieldTab, ShieldOption, ShieldBuy, then the same for Magnet.
        const std::pair<const char*, std::string> way[] = {
            {"Tab", lesson.tab}, {"Option", std::to_string(lesson.powerup)}, {"Buy", "Panel/Buy"}};
        for (const auto& [prompt, target] : way) {
            EXPECT_NE(game.TextOf(lesson.name + std::string(prompt)), "");
            // Checked before every tap, so no step of either lesson may leave a way around it.
            EXPECT_FALSE(game.CanTouch("Trap"));
            game.TapAndSettle(target);
        }
        game.Tap("Confirm/WithSparks");
        server.Answer<PurchaseItemRequest>(PurchaseItemResponse{{{lesson.powerup, 1}}});
        game.RunFrames(2);
        // Closes the reward by hand. The lesson's step is checked after that, once the loadout
        // screen has had time to go on.
        SceneManager::Unload(Scene::ItemReward);
        game.RunFor(0.6);
        EXPECT_TRUE(Storage::Account->IsOnboardingStepCompleted(lesson.step));
    }
    EXPECT_TRUE(game.CanTouch("Trap"));
    // Both purchases were equipped without an extra tap, 7100 in the second place and 7300 in the
    // third.
    EXPECT_THAT(FoxLoadout(), ElementsAre(7001, 7100, 7300, 7200, 7401, 0, 0));
}

TEST(LoadoutLessons, TheSpecialSlotIsPointedAtUntilItIsOpened) {
    constexpr auto step = OnboardingSetting::PromptSpecialPowerupSlotUnlocked;
    TestGame game;
    SignInPupil(game, {step});
    Storage::Account->HasUnlockedSpecial = true;
    Storage::Animals->Get(Fox).level = 10;
    GivePowerups({7500});
    OpenLoadout(game);
    EXPECT_NE(game.TextOf("Special/SpecialPrompt"), "");
    // Showing the prompt is not enough to complete the step; opening the tab is.
    EXPECT_FALSE(Storage::Account->IsOnboardingStepCompleted(step));
    game.TapAndSettle("Special");
    EXPECT_TRUE(Storage::Account->IsOnboardingStepCompleted(step));
}

TEST(LoadoutScreen, FillsItsOptionsAlsoWhileTheyAreHidden) {
    TestGame game;
    SignIn();
    OpenLoadout(game);
    auto& options = *FindComponent<PowerupOptionsList>();
    SceneObject& grid = *game.Find("Options/Grid");
    const int count = grid.GetChildCount();
    // Fills the list a second time while its object is inactive. An unchanged count means that the
    // old options were replaced, neither lost nor doubled.
    options.GetObject()->SetActive(false);
    options.DisplayOptions(PowerupCategory::Aggressive);
    EXPECT_EQ(grid.GetChildCount(), count);
}

TEST(LoadoutScreen, ItsRowsShareTheHeightOfATallScreen) {
    TestGame game;
    // A screen of 4 to 3, on which the rows have height to share out.
    game.Resize(960, 720);
    SignIn();
    OpenLoadout(game);
    const float room = game.Find("Shelf/Options")->GetTransform().GetSize().Y;
    // The grid must fill its shelf to within 4 units, neither ending early nor running over.
    EXPECT_NEAR(game.Find("Options/Grid")->GetTransform().GetSize().Y, room, 4);
}

TEST(FixedLoadout, DescribesAPowerupAgainAfterAnEmptyPlaceAndLocksTheSpecialSlot) {
    TestGame game;
    // Puts the fixed loadout alone on a screen, in a scene file that exists only in this game's
    // file table. It has to be there before the scene is opened.
    game.Files["scenes/loan.json"] =
        R"({"objects": [{"template": "Widgets/Screen", "children": [{"template": "Loadout/Fixed", "active": true}]}]})";
    game.Open("Loan");
    FARTLoadout& view = *FindComponent<FARTLoadout>();
    view.SetLoadOut({7004, 0, 7300});
    game.RunFor(0.6);
    EXPECT_FALSE(game.CanTouch("Defence"));

    // Place 1, counted from zero, is the empty one, so the description is hidden. The tap that
    // follows must bring it back.
    view.SetDescription(1);
    EXPECT_FALSE(game.Find("About")->IsActive());
    game.Tap("Weather");
    EXPECT_THAT(game.TextOf("About"), HasSubstr("Grumpy Magnet"));

    // Gives whether the powerup and the lock are shown, in this order, one frame after the loadout
    // was set.
    const auto shownSpecial = [&](int powerup) {
        view.SetLoadOut({7004, 0, 7300, 0, 0, powerup});
        game.RunFrames(1);
        return std::pair(game.Find("Special")->IsActive(), game.Find("SpecialLock")->IsActive());
    };
    EXPECT_EQ(shownSpecial(0), std::pair(false, true));
    // A locked slot still shows its powerup, with the lock beside it; unlocking takes only the
    // lock away.
    EXPECT_EQ(shownSpecial(7500), std::pair(true, true));
    Storage::Account->HasUnlockedSpecial = true;
    EXPECT_EQ(shownSpecial(7500), std::pair(true, false));
}

}  // namespace

}  // namespace Vantrell::Game
