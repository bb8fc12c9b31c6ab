/*
 * Checks which animals, power-ups and icons a player can use, and what of this survives a restart.
 * A login is imitated by handing over the server's list of animals. Restarting the model rebuilds
 * its state from the stored preferences, so a check after it sees only what was saved. Owned items
 * also matter: they pay for levels, limit the power-ups and unlock icons.
 */
#include "model/items/animals.h"

#include <gmock/gmock.h>

#include "model/account/player_account.h"
#include "model/items/inventory.h"
#include "model/season/events.h"
#include "support/small_economy.h"

namespace Vantrell::Game {

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Replaces the animals and the selection as the server would, which isn't the same as the player
// choosing with SetAnimal.
void LogIn(int selected, std::string_view animals) {
    Storage::Animals->Set(selected, ReadJson<std::vector<Qelm::AnimalState>>(animals, "test"));
}

TEST(Animals, TheDeviceRemembersThemAndOnlyASelectionMadeOnIt) {
    SmallEconomy model;
    model.Log.Allow({"an animal you don't own"});
    LogIn(1001, R"([{"id": 1000, "rank": 3, "trophies": 150}, {"id": 1001, "level": 2, "rank": 3, "trophies": 90}])");
    EXPECT_EQ(Storage::Animals->GetCurrent().level, 2);
    model.Restart();
    // The login selected 1001, yet after the restart it is 1000 again: the animals were saved, but
    // not a selection that came from the server.
    EXPECT_EQ(Storage::Animals->AnimalId(), 1000);
    // Both have rank 3, so the 150 trophies of 1000 decide against 90.
    EXPECT_EQ(Storage::Animals->GetHighestRanked(), 1000);
    EXPECT_EQ(Storage::Animals->GetHighestLevelAnimalId(), 1001);
    EXPECT_TRUE(Storage::Animals->HasEliteAnimal());

    Storage::Animals->ClampTrophies();
    Storage::Animals->SetAnimal(1001);
    // The player doesn't own 1002, so this is refused and 1001 remains selected and saved.
    Storage::Animals->SetAnimal(1002);
    model.Restart();
    EXPECT_EQ(Storage::Animals->AnimalId(), 1001);
    // Clamping took 1000 from 150 trophies down to 100, and 90 were left alone: 100 + 90 = 190.
    EXPECT_EQ(Storage::Animals->GetSumTrophies(), 190);
}

TEST(Animals, BrokenMemoriesOfThemAndOfBadgesDoNotStopTheStart) {
    SmallEconomy model;
    model.Log.Allow({"is broken and starts anew"});
    model.Preferences.SetString("AnimalStates", R"({"1001": {"level")");
    // This is valid JSON but an object where a list is expected, while the text above is cut off.
    // Both are dropped with one line each, in the order in which they are read.
    model.Preferences.SetString("pendingNotifications", R"({"i": 3001})");
    model.Restart();
    EXPECT_EQ(Storage::Animals->CountAnimalsOwned(), 0);
    EXPECT_FALSE(Storage::Inventory->ContainsCosmeticNotification());
    EXPECT_THAT(model.Log.Lines(), ElementsAre(HasSubstr("pendingNotifications"), HasSubstr("AnimalStates")));
}

TEST(Animals, ChangesToOneThatThePlayerLacksAreLost) {
    SmallEconomy model;
    Storage::Animals->SetAnimalLevel(1001, 3);
    // Reading an animal the player lacks gives a default of level 1, so the change has nothing to
    // stick to. An id that is no animal at all is answered with 1000.
    EXPECT_EQ(Storage::Animals->Get(1001).level, 1);
    EXPECT_EQ(Storage::Animals->CountAnimalsOwned(), 0);
    EXPECT_EQ(Storage::Animals->Get(2001).id, 1000);
    EXPECT_THAT(model.Log.Lines().back(), HasSubstr("non-animal of id: 2001"));
}

TEST(Animals, AreUpgradableWithEnoughExperienceBelowTheHighestLevel) {
    SmallEconomy model;
    // Animal 1000 has experience in plenty but is at the highest level. Animal 1001 has 19 and
    // lacks one, so it passes the question about one more point but isn't in the list yet.
    Storage::Inventory->SetItemsOwned({{8000, 999}, {8001, 19}}, false);
    LogIn(1001, R"([{"id": 1000, "level": 4}, {"id": 1001, "level": 2}])");
    Animals& animals = *Storage::Animals;
    EXPECT_THAT(animals.UpgradableAnimals.GetItems(), IsEmpty());
    EXPECT_TRUE(animals.CanLevelUpAnimalDeltaExperience(1));

    // The twentieth point must update the list by itself, without another login.
    Storage::Inventory->AddItem(8001, 1, false);
    EXPECT_THAT(animals.UpgradableAnimals.GetItems(), ElementsAre(1001));
    EXPECT_FALSE(animals.CanLevelUpAnimal(1001, 2));  // it is on loan
}

TEST(Animals, TakeOnlyPowerupsThatThePlayerOwns) {
    SmallEconomy model;
    Storage::Inventory->SetItemsOwned({{7102, 1}, {7101, 1}, {7202, 1}}, false);
    // Four places are sent and six come back. The owned 7202 stays where it is, 7150 gives way to
    // the owned 7101, and 7350 leaves a 0 because nothing fits there.
    LogIn(1001, R"([{"id": 1001, "powerupLoadout": [7050, 7150, 7350, 7202]}])");
    Storage::Animals->AddAnimal(1001);
    EXPECT_THAT(Storage::Animals->Get(1001).powerupLoadout, ElementsAre(7001, 7101, 0, 7202, 7401, 0));
}

TEST(Animals, AreLentOnceTheRoadHasUnlockedThat) {
    SmallEconomy model;
    Storage::Events->SetEvents(ReadJson<Qelm::LiveEvents::EventList>(
        R"([{"endTime": 9999999999999, "animals": [{"animalId": 1001}]}])", "test"));
    // Animal 1000 needs neither a loan nor a login. 1001 is in the event but needs the account's
    // flag as well, and then counts only when the caller accepts loans. 1002 isn't in the event.
    EXPECT_TRUE(Storage::Animals->CanUseAnimal(1000, false));
    EXPECT_FALSE(Storage::Animals->CanUseAnimal(1001, true));
    Storage::Account->HasUnlockedFreeAnimalRotation = true;
    EXPECT_TRUE(Storage::Animals->CanUseAnimal(1001, true));
    EXPECT_FALSE(Storage::Animals->CanUseAnimal(1001, false));
    EXPECT_FALSE(Storage::Animals->CanUseAnimal(1002, true));
}

TEST(PlayerIcons, ComeFromTheServerTheCatalogueAndItems) {
    SmallEconomy model;
    Storage::Inventory->SetItemsOwned({{10003, 1}, {11005, 1}}, false);
    PlayerIcons& icons = Storage::Inventory->Icons;
    // The server's icons come first, then 10002 and 10003. The server also names 10099 as the
    // active one, but that isn't accepted and 10002 takes its place.
    icons.SetIcons({10004, 10099}, 10099);
    EXPECT_THAT(icons.GetAllAvailableIconIds(), ElementsAre(10004, 10099, 10002, 10003));
    EXPECT_EQ(icons.ActiveIcon(), 10002);

    Storage::Inventory->AddItems({{1001, 1}}, true);
    // Becomes possible with animal 1001, and the choice must still be there after the restart.
    icons.SetActiveIcon(11001);
    EXPECT_EQ(icons.GetAllAvailableIcons().size(), 3u);
    model.Restart();
    EXPECT_EQ(Storage::Account->GetSelfAsFriend().Picture, 11001);
}

}  // namespace

}  // namespace Vantrell::Game
