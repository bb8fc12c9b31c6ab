// Receiving things and opening the chests among them. A chest holds its contents for certain, and one pull.
#pragma once

#include <optional>
#include <vector>

#include "economy/account.h"
#include "economy/rules.h"
#include "model/messages/purchases.h"
#include "model/store/coming_gifts.h"

namespace Vantrell::Game::Economy {

// What an answer tells about it.
struct Haul {
    ItemCounts Rewards;  // all that the account has got, and no chest
    std::vector<UnpackOperation> Chests;
};

// Of what the account has for good already, it gets the price.
Haul Receive(Account& account, const ItemCounts& items, const Rules& rules);
Haul OpenOwnChest(Account& account, int chestId, const Rules& rules);
GetLootChestLikelihoodsResponse DescribeChest(const Account& account, int chestId, const Rules& rules);

// In the catalogue's order.
std::vector<int> MissingAndForSale(const Account& account, bool (*isOfKind)(int itemId));
// What the shop may offer and chests may hold: the same without what comes free soon.
std::vector<int> WorthBuying(const Account& account, bool (*isOfKind)(int itemId));
Prospects ProspectsOf(const Account& account);
std::optional<int> DrawAnimalToTrain(const Account& account, Chance& chance);  // an own one that can still rise

// Sparks until every powerup is there, doublers while something is left for them to double and none lie idle, and all
// else always.
bool IsOfUse(const Account& account, int itemId);

}  // namespace Vantrell::Game::Economy
