/*
 * Changes the player's item counts and keeps the trackers and badges that depend on them in step.
 * AddItem and RemoveItem carry the single changes: they write the count first, then touch the
 * badge, then call UpdateTrackedItem, so whoever is told already reads the new count. SetItem,
 * AddItems and RemoveItems go through these two, while SetItemsOwned replaces the whole map and
 * tells the trackers itself. Badges live in a list that is written to the preferences when it
 * changes and the caller asks for it.
 */
#include "model/items/inventory.h"

#include <algorithm>

#include "foundation/within_int.h"
#include "model/config/game_configuration.h"
#include "model/items/animals.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"

namespace Vantrell::Game {

void Inventory::SetItemsOwned(const ItemCounts& items, bool addNotification) {
    // Who hears of one item may look at all the others, so they are there before anybody hears.
    const ItemCounts before = std::exchange(_itemsOwned, {});
    for (const auto& [id, count] : items) {
        _itemsOwned[id] = std::max(0, count);
        const auto known = before.find(id);
        // A used-up item keeps its entry with 0, so both no entry and a count below 1 make it new:
        // 0 to 2 is new, 5 to 7 isn't.
        const bool isNew = count > 0 && (known == before.end() || known->second < 1);
        if (addNotification && isNew && ShouldAddNotificationForItem(id)) AddItemNotification(id, true);
    }
    // Runs over the trackers, not the new items, so one whose item is no longer listed drops to 0.
    for (auto& [id, item] : _trackedItems) item.Set(GetItemCount(id));
}

void Inventory::AddItems(const ItemCounts& items, bool addNotification) {
    for (const auto& [id, count] : items) AddItem(id, count, addNotification);
    // Once after the whole batch; AddItem alone doesn't refresh the icons.
    Icons.RefreshItemRequiredIcons();
}

void Inventory::AddItem(int itemId, int quantity, bool addNotification) {
    const int before = GetItemCount(itemId);
    // A negative quantity can't take the count below 0: 3 and -5 give 0.
    _itemsOwned[itemId] = std::max(0, SumWithinInt(before, quantity));
    if (addNotification && before < 1 && ShouldAddNotificationForItem(itemId)) AddItemNotification(itemId, true);
    UpdateTrackedItem(itemId);
}

void Inventory::SetItem(int itemId, int quantity) {
    const int current = GetItemCount(itemId);
    // An equal count goes this way too, with a quantity of 0, so the entry exists afterwards and
    // trackers are told.
    if (current <= quantity) {
        AddItem(itemId, quantity - current, false);
    } else {
        RemoveItem(itemId, current - quantity);
    }
}

bool Inventory::RemoveItem(int itemId, int quantity) {
    if (!HasItemCount(itemId, quantity)) return false;
    // Widened to 64 bits before the sign is turned, because the negative of the lowest int doesn't
    // fit an int.
    const int remaining = _itemsOwned[itemId] = SumWithinInt(GetItemCount(itemId), -int64_t{quantity});
    if (remaining < 1) RemoveItemNotification(itemId, true);
    UpdateTrackedItem(itemId);
    return true;
}

bool Inventory::RemoveItems(const ItemCounts& items) {
    // All counts are checked before the first is touched, so a price that can't be paid in full
    // takes nothing. An empty list passes and returns true.
    if (!HasItems(items)) return false;
    for (const auto& [id, count] : items) RemoveItem(id, count);
    return true;
}

int Inventory::GetItemCount(int itemId) const {
    const auto item = _itemsOwned.find(itemId);
    return item == _itemsOwned.end() ? 0 : item->second;
}

bool Inventory::HasItemCount(int itemId, int count) const {
    return _itemsOwned.contains(itemId) && GetItemCount(itemId) >= count;
}

bool Inventory::HasItems(const ItemCounts& items) const {
    return std::all_of(items.begin(), items.end(),
                       [&](const auto& item) { return HasItemCount(item.first, item.second); });
}

TrackedItem& Inventory::GetTrackedItem(int itemId) {
    // Makes a tracker with the present count only when there is none yet. Nodes of a std::map
    // don't move, so references handed out earlier stay valid when others are added.
    return _trackedItems.try_emplace(itemId, itemId, GetItemCount(itemId)).first->second;
}

void Inventory::UpdateTrackedItem(int itemId) {
    const auto tracked = _trackedItems.find(itemId);
    if (tracked != _trackedItems.end()) tracked->second.Set(GetItemCount(itemId));
    if (!ItemKinds::IsAnimalExperience(itemId)) return;
    // Experience 8001 belongs to animal 1001. The count must be written before this, since the
    // animal's level is looked up next.
    const int animal = ItemKinds::GetAnimalIdFromAnimalExperienceProduct(itemId);
    if (Storage::Animals->HasAnimalState(animal))
        Storage::Animals->PostUpgradedAnimalCheckNotificationStatus(animal, Storage::Animals->GetLevel(animal));
}

bool Inventory::ShouldAddNotificationForItem(int itemId) {
    if (!ItemKinds::IsPowerup(itemId)) return ItemKinds::IsLeaderboardCosmeticReward(itemId);
    const Product* product = StoreConfiguration::GetProduct(itemId, ProductKind::Powerup);
    // A powerup that the catalogue doesn't have isn't held back here; GetPendingItemNotifications
    // drops its badge later.
    const bool hasNoPlace = product && product->Category == Qelm::PowerupCategory::None;
    const auto owned = GameConfiguration::GetDefaultPowerupIds();
    return !hasNoPlace && std::find(owned.begin(), owned.end(), itemId) == owned.end();
}

void Inventory::AddItemNotification(int itemId, bool save) {
    if (_pendingItemNotifications.AddUnique({itemId}) && save) SaveToPlayerPrefs();
}

void Inventory::RemoveItemNotification(int itemId, bool save) {
    const int removed =
        _pendingItemNotifications.RemoveAll([&](const NotificationStatus& status) { return status.ItemId == itemId; });
    if (removed > 0 && save) SaveToPlayerPrefs();
}

bool Inventory::ItemNotificationExists(int itemId) const {
    return _pendingItemNotifications.Contains(NotificationStatus{itemId});
}

std::optional<NotificationStatus> Inventory::TryGetItemNotification(int itemId) const {
    return ItemNotificationExists(itemId) ? std::optional(NotificationStatus{itemId}) : std::nullopt;
}

bool Inventory::ContainsCosmeticNotification() const {
    // Narrower than the kinds that get badges: animals, skins and win animations don't count here.
    return _pendingItemNotifications.Contains([](const NotificationStatus& status) {
        return ItemKinds::IsAccessory(status.ItemId) || ItemKinds::IsPodiumEffect(status.ItemId);
    });
}

Utils::CallbackList<NotificationStatus>& Inventory::GetPendingItemNotifications() {
    // Clears up on reading and doesn't save; the stored list follows with the next
    // SaveToPlayerPrefs.
    _pendingItemNotifications.RemoveAll([](const NotificationStatus& status) {
        const bool isGone =
            ItemKinds::IsPowerup(status.ItemId) && !StoreConfiguration::GetProduct(status.ItemId, ProductKind::Powerup);
        return isGone || StoreConfiguration::IsHidden(status.ItemId);
    });
    return _pendingItemNotifications;
}

}  // namespace Vantrell::Game
