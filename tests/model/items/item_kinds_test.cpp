/*
 * Checks that an item's id alone tells its kind and its place on the animal, and that an id
 * without a place is reported in the log.
 */
#include "model/items/item_kinds.h"

#include <gmock/gmock.h>

#include "support/log_capture.h"

namespace Vantrell::Game {

namespace {

TEST(ItemKinds, AreToldByTheId) {
    EXPECT_TRUE(ItemKinds::IsCurrency(199));
    EXPECT_FALSE(ItemKinds::IsCurrency(205));
    EXPECT_TRUE(ItemKinds::IsAccessory(3000));
    EXPECT_TRUE(ItemKinds::IsAccessory(6999));
    EXPECT_FALSE(ItemKinds::IsAccessory(7000));
    EXPECT_TRUE(ItemKinds::IsPlayerIcon(12001));
    EXPECT_FALSE(ItemKinds::IsPlayerIcon(12001, true, false));
    EXPECT_EQ(ItemKinds::GetAnimalUpgradeId(1000, 2), 20002);
}

TEST(ItemKinds, HaveAPlaceOnTheAnimal) {
    LogCapture log;
    EXPECT_EQ(ItemKinds::GetAccessoryIndex(2005), AccessoryIndex::Skin);
    EXPECT_TRUE(ItemKinds::IsAccessoryIndex(37001, AccessoryIndex::WinAnimation));
    EXPECT_EQ(ItemKinds::GetAccessoryIndexId(AccessoryIndex::Invalid), -1);
    // The log has to be empty up to here: asking for the id of Invalid gives -1 without an error,
    // while the unknown id 9000 below leaves one line.
    EXPECT_TRUE(log.Lines().empty());
    EXPECT_EQ(ItemKinds::GetAccessoryIndex(9000), AccessoryIndex::Invalid);
    EXPECT_THAT(log.Lines(), testing::ElementsAre("error Config:Unknown AccessoryIndex for item id: 9000. Expected "
                                                  "category id: 9000"));
}

}  // namespace

}  // namespace Vantrell::Game
