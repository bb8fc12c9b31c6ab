/*
 * Lists previews of the item reward screen and the drop table. Receive signs in, stores the
 * rewards and loads the screen; Receiving wraps it for entries that need no further steps, and
 * SkipToSummary goes on from it with key presses. The third value of an entry picks the moment
 * within a card's animation.
 */
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "support/fake_servers.h"
#include "support/screens/previews.h"
#include "ui/rewards/drop_table_info.h"
#include "ui/rewards/item_reward.h"

namespace Vantrell::Game {
namespace {

// Asks for a summary when there is more than one kind of item, whatever the amounts. The single
// frame at the end lets the screen come up, so that callers can find and tap its parts.
void Receive(TestGame& game, const ItemCounts& rewards, int chestId = 0, int status = UnpackOperation::Normal) {
    SignIn();
    Storage::Inventory->AddItems(rewards, false);
    ItemReward::Load(chestId, rewards, rewards.size() > 1, status);
    game.RunFrames(1);
}

// Captures by copy, because the preview runs long after the arguments of this call are gone.
auto Receiving(ItemCounts rewards, int chestId = 0) {
    return [=](TestGame& game) { Receive(game, rewards, chestId); };
}

// Needs at least two kinds of items, since Receive asks for no summary otherwise. The limit of 100
// presses ends the loop if the summary doesn't come.
void SkipToSummary(TestGame& game, const ItemCounts& rewards) {
    Receive(game, rewards);
    for (int presses = 0; presses < 100 && !game.Find("ItemReward/Summary")->IsActive(); ++presses) {
        game.Press(Key::Escape);
        game.RunFrames(2);
    }
}

// Must stand above the table: Receiving copies it while the table is being built, and globals in
// one source file are initialised from top to bottom.
const ItemCounts trunkful{{101, 900}, {105, 60}, {102, 20}, {202, 50}, {3009, 1}};

const Previews rewardPreviews{
    {"Rewards/Basket", Receiving(trunkful, 13001)},
    {"Rewards/Coins",
     [](TestGame& game) {
         // The tap opens the chest, and its first item, the coins, comes up in the time that
         // follows.
         Receive(game, trunkful, 13003);
         game.RunFor(1);
         game.Tap("Stage");
     },
     2.8},
    {"Rewards/Hat", Receiving({{3009, 1}}), 2.5},
    {"Rewards/Experience", Receiving({{8000, 40}}), 3},
    {"Rewards/NothingNew",
     [](TestGame& game) {
         Receive(game, {{102, 5}}, 0, UnpackOperation::OwnsEverythingInPool);
     }},
    {"Rewards/Animal", Receiving({{1001, 1}}), 4},
    {"Rewards/Skin", Receiving({{2006, 1}}), 4},
    {"Rewards/Powerup", Receiving({{7500, 1}}), 4},
    {"Rewards/Summary", [](TestGame& game) { SkipToSummary(game, trunkful); }},
    {"Rewards/LongSummary",
     [](TestGame& game) {
         // Sixteen kinds of items make sixteen tiles, with a six-digit amount among them.
         SkipToSummary(game, {{101, 125000},
                              {102, 80},
                              {104, 300},
                              {105, 60},
                              {202, 50},
                              {212, 3},
                              {8011, 40},
                              {3008, 1},
                              {4003, 1},
                              {5002, 1},
                              {6004, 1},
                              {34007, 1},
                              {37007, 1},
                              {10003, 1},
                              {2013, 1},
                              {7004, 1}});
     },
     3},
    {"Rewards/UnlockDuos", Receiving({{206, 1}}), 2.4},
    {"Rewards/UnlockAbility", [](TestGame& game) { game.Open("AnimalAbilityOverlay"); }, 1},
    {"Rewards/AbilityOfAnother",
     [](TestGame&) {
         SignIn();
         // The animal is changed after signing in and before loading, so the ability shown belongs
         // to this one. Nothing is added to the inventory here.
         Storage::Animals->SetAnimalId(1008);
         ItemReward::Load(0, {{Items::UnlockAnimalAbility, 1}}, /*showSummary=*/false);
     },
     2},
    {"Rewards/UnlockSlam", Receiving({{209, 1}}), 1.2},
    {"Rewards/UnlockLoan", Receiving({{210, 1}}), 2.4},
    {"Rewards/UnlockSpecial", Receiving({{211, 1}}), 1.5},
    {"Rewards/UnlockPass", Receiving({{215, 1}}), 1.8},
    {"Rewards/UnlockClans", Receiving({{218, 1}}), 3},
    {"Rewards/DropTable",
     [](TestGame& game) {
         using enum GachaCategoryUserFacingType;
         using enum GachaPoolPickerType;
         FakeServers& server = SignIn();
         // Requests are answered from the oldest on, so without this line the odds below would go
         // to the login's request and the table would stay empty.
         server.Answer<GetLootChestLikelihoodsRequest>(GetLootChestLikelihoodsResponse());  // that of the login
         DropTableInfo::Load(13002);
         game.RunFrames(2);
         // The two weighted chances make 12.5 + 87.5 = 100, and the final 2 is the number of
         // surprises drawn.
         server.Answer<GetLootChestLikelihoodsRequest>(
             GetLootChestLikelihoodsResponse{{{{Coins, Guaranteed, 100},
                                               {Accessory, Weighted, 12.5f, 2},
                                               {Gems, Guaranteed, 100},
                                               {Animal, Random, 50},
                                               {AnimalExperience, Weighted, 87.5f}}},
                                             2});
     }},
};

}  // namespace
}  // namespace Vantrell::Game
