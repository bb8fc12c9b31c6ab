// The pictures that the player may show beside the name, and the one that is chosen. Some come from the server, some
// are everybody's, and some come with an item.
#pragma once

#include <vector>

#include "foundation/collections/callback_list.h"
#include "model/items/item_kinds.h"
#include "model/preference.h"

namespace Vantrell::Game {

struct Product;

class PlayerIcons {
public:
    void SetIcons(std::vector<int> available, int active);  // at the login, after the inventory is filled
    void UnlockIcon(int iconId);
    void RefreshItemRequiredIcons();  // after items have come

    int ActiveIcon() const { return _activeIcon; }
    void SetActiveIcon(int iconId);  // the default one instead of one that the player doesn't have

    bool HasIcon(int iconId) const { return _available.Contains(iconId); }
    std::vector<int> GetAllAvailableIconIds() const { return _available.ToArray(); }
    std::vector<const Product*> GetAllAvailableIcons() const;  // in the catalogue's order, without hidden ones

    std::vector<int> GetUnseenIconIds() const { return _unseen.ToArray(); }
    void MarkAllIconsAsSeen() { _unseen.Clear(); }

    Event<int> OnActiveIconChangedEvent;  // also to the same one
    Event<int> OnIconUnlockedEvent;

private:
    void RefreshAutoAddedIcons();
    void RefreshInventoryIcons();

    Utils::CallbackList<int> _available;
    Utils::CallbackList<int> _unseen;
    Preference<int> _activeIcon{"playerIcon", Items::DefaultPlayerIcon, Unread::BelowZero};
};

}  // namespace Vantrell::Game
