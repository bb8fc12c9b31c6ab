// What the player owns: how many of each item. An item that is used up stays, with a count of 0. New things wear a
// badge until the player has looked at them, also after a restart.
#pragma once

#include <map>
#include <vector>

#include "foundation/collections/callback_list.h"
#include "model/items/gifts.h"
#include "model/items/item_counts.h"
#include "model/items/player_icons.h"
#include "model/items/tracked_item.h"
#include "model/preference.h"

namespace Vantrell::Game {

struct NotificationStatus {
    int ItemId = 0;
    bool operator==(const NotificationStatus&) const = default;
    static constexpr auto Fields() { return FieldList(Field("i", &NotificationStatus::ItemId)); }
};

class Inventory {
public:
    // The player can't afford something: the currency and the price.
    static inline Event<int, int> OnInsufficientFunds;
    static void TriggerInsufficientFunds(int currencyId, int price) { OnInsufficientFunds.Raise(currencyId, price); }

    void SetItemsOwned(const ItemCounts& items, bool addNotification);  // forgets all others
    void AddItems(const ItemCounts& items, bool addNotification);       // and the icons that come with them
    void AddItem(int itemId, int quantity, bool addNotification);
    void SetItem(int itemId, int quantity);
    bool RemoveItem(int itemId, int quantity);  // all of them or, when there are fewer, none
    bool RemoveItems(const ItemCounts& items);

    int GetItemCount(int itemId) const;
    bool HasItem(int itemId) const { return GetItemCount(itemId) > 0; }
    bool HasItemCount(int itemId, int count) const;  // false for an item that the player never had, whatever the count
    bool HasItems(const ItemCounts& items) const;
    const ItemCounts& GetItems() const { return _itemsOwned; }
    ItemCounts GetCopy() const { return _itemsOwned; }

    // These see items that are used up as well.
    bool HasAnyItem(auto&& predicate) const { return !GetKeysWhere(predicate).empty(); }
    std::vector<int> GetKeysWhere(auto&& predicate) const {
        std::vector<int> ids;
        for (const auto& [id, count] : _itemsOwned) {
            if (predicate(id)) ids.push_back(id);
        }
        return ids;
    }

    // Lives as long as the inventory.
    TrackedItem& GetTrackedItem(int itemId);

    static bool ShouldAddNotificationForItem(int itemId);
    void AddItemNotification(int itemId, bool save);
    void RemoveItemNotification(int itemId, bool save);
    bool ItemNotificationExists(int itemId) const;
    std::optional<NotificationStatus> TryGetItemNotification(int itemId) const;
    bool ContainsItemNotifiaction(std::predicate<const NotificationStatus&> auto&& fits) const {
        return _pendingItemNotifications.Contains(fits);
    }
    bool ContainsCosmeticNotification() const;
    // For followers. Badges of what the catalogue no longer shows are gone.
    Utils::CallbackList<NotificationStatus>& GetPendingItemNotifications();
    void SaveToPlayerPrefs() { _storedNotifications.SetAndSave(_pendingItemNotifications.ToArray()); }

    void SetGifts(const std::vector<GiftModel>& gifts) { GiftsReceived.SetGifts(gifts); }

    GiftContainer GiftsReceived;
    PlayerIcons Icons;

private:
    void UpdateTrackedItem(int itemId);

    std::map<int, TrackedItem> _trackedItems;
    ItemCounts _itemsOwned;
    Preference<std::vector<NotificationStatus>> _storedNotifications{"pendingNotifications"};
    Utils::CallbackList<NotificationStatus> _pendingItemNotifications{_storedNotifications.Value()};
};

}  // namespace Vantrell::Game
