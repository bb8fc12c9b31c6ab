/*
 * Checks how item counts change, who is told of it and which new items are marked for the player.
 * Counts stay between zero and the largest int, and an item that was used up remains known with a
 * count of 0. The last test restarts the model to show that the marks are saved.
 */
#include "model/items/inventory.h"

#include <gmock/gmock.h>

#include "model/items/item_kinds.h"
#include "support/fresh_model.h"

namespace Vantrell::Game {

namespace {

using testing::ElementsAre;

TEST(Inventory, RemembersWhatIsUsedUp) {
    FreshModel model;
    Inventory& inventory = *Storage::Inventory;
    inventory.AddItem(101, 50, false);
    EXPECT_FALSE(inventory.RemoveItem(101, 51));
    // Removal is all or nothing. The player has no 102, so even taking 0 of it fails, and the 10
    // of 101 aren't taken either. The next line proves it by removing all 50.
    EXPECT_FALSE(inventory.RemoveItems({{101, 10}, {102, 0}}));
    EXPECT_TRUE(inventory.RemoveItems({{101, 50}}));
    EXPECT_FALSE(inventory.HasItem(101));
    EXPECT_TRUE(inventory.HasItems({{101, 0}}));
    inventory.SetItem(102, 0);
    // Both ids are listed with a count of 0, so a key doesn't mean that the player has the item.
    EXPECT_THAT(inventory.GetKeysWhere(ItemKinds::IsCurrency), ElementsAre(101, 102));
}

TEST(Inventory, HoldsNeitherLessThanNothingNorMoreThanCanBeCounted) {
    FreshModel model;
    // A negative count is stored as 0, so adding 5 gives 5. At the other end adding 5 changes
    // nothing.
    Storage::Inventory->SetItemsOwned({{101, INT32_MAX}, {102, INT32_MIN}}, false);
    for (const int id : {101, 102}) Storage::Inventory->AddItem(id, 5, false);
    // Removing a negative amount succeeds without effect. This value has no positive counterpart
    // in an int, so simply negating it would overflow.
    EXPECT_TRUE(Storage::Inventory->RemoveItem(101, INT32_MIN));
    EXPECT_EQ(Storage::Inventory->GetItemCount(101), INT32_MAX);
    EXPECT_EQ(Storage::Inventory->GetItemCount(102), 5);
}

TEST(Inventory, TellsWhoFollowsAnItem) {
    FreshModel model;
    Inventory& inventory = *Storage::Inventory;
    std::vector<int> changes;
    TrackedItem& gems = inventory.GetTrackedItem(102);
    // The result has to be kept in a variable for as long as the changes are to be heard.
    const auto followed = gems.OnChangedDeltaEvent.Subscribe([&](int delta) { changes.push_back(delta); });
    inventory.AddItem(102, 10, false);
    inventory.RemoveItem(102, 4);
    // Setting the whole inventory reports the difference too: 6 were left, so 7 means +1.
    inventory.SetItemsOwned({{102, 7}}, false);
    EXPECT_THAT(changes, ElementsAre(10, -4, 1));
    EXPECT_EQ(gems, 7);
}

TEST(Inventory, MarksNewThingsUntilTheyAreSeen) {
    FreshModel model;
    model.Configure("Dynamic/storeConfig", R"({"Hats": {"3001": {}, "3002": {"Hidden": true}},
        "Prices": {"MajorAccessory": {"1": 400}},
        "Powerups": {"7001": {"Category": 0}, "7002": {"Category": 0}, "7003": {"Category": -1}}})");
    Storage::Inventory->AddItems({{101, 5}, {3001, 1}, {3002, 1}, {7001, 1}, {7002, 1}, {7003, 1}, {7009, 1}}, true);
    model.Restart();
    std::vector<int> marked;
    for (const NotificationStatus& status : Storage::Inventory->GetPendingItemNotifications()) {
        marked.push_back(status.ItemId);
    }
    // Currency, the hidden hat, the power-up of category -1 and the id missing from the catalogue
    // get no mark.
    EXPECT_THAT(marked, ElementsAre(3001, 7002));

    Storage::Inventory->RemoveItemNotification(3001, true);
    EXPECT_EQ(model.Preferences.GetString("pendingNotifications"), R"([{"i":7002}])");
}

}  // namespace

}  // namespace Vantrell::Game
