/*
 * Gathers the icons that the player may use and guards the choice of the active one. The list
 * starts from the ids given to SetIcons and grows by preowned icons, icons held as items and icons
 * whose required item is owned.
 */
#include "model/items/player_icons.h"

#include "model/items/inventory.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"

namespace Vantrell::Game {

void PlayerIcons::SetIcons(std::vector<int> available, int active) {
    _available.ClearWith(std::move(available));
    RefreshAutoAddedIcons();
    RefreshInventoryIcons();
    RefreshItemRequiredIcons();
    // Comes last, because SetActiveIcon falls back to the default for an icon that isn't in the
    // list yet.
    SetActiveIcon(active);
}

void PlayerIcons::RefreshAutoAddedIcons() {
    for (const Product* icon : StoreConfiguration::GetProducts(ProductKind::Icon)) {
        if (icon->PreOwned) _available.AddUnique(icon->ProductId);
    }
}

void PlayerIcons::RefreshInventoryIcons() {
    // GetKeysWhere also returns items with a count of 0, so such an icon stays available.
    for (const int id : Storage::Inventory->GetKeysWhere(OfKind<ItemIdIndices::PlayerIcons>()))
        _available.AddUnique(id);
}

void PlayerIcons::RefreshItemRequiredIcons() {
    for (const Product* icon : StoreConfiguration::GetProducts(ProductKind::Icon)) {
        if (icon->HasItemRequirement() && Storage::Inventory->HasItem(icon->ItemReq))
            _available.AddUnique(icon->ProductId);
    }
}

void PlayerIcons::UnlockIcon(int iconId) {
    // An icon that is already there is neither marked unseen nor announced again. The refreshes
    // above add to the list directly, without either.
    if (!_available.AddUnique(iconId)) return;
    _unseen.Add(iconId);
    OnIconUnlockedEvent.Raise(iconId);
}

void PlayerIcons::SetActiveIcon(int iconId) {
    const bool isAllowed = HasIcon(iconId) && StoreConfiguration::IconExists(iconId);
    _activeIcon.SetAndSave(isAllowed ? iconId : Items::DefaultPlayerIcon);
    OnActiveIconChangedEvent.Raise(ActiveIcon());
}

std::vector<const Product*> PlayerIcons::GetAllAvailableIcons() const {
    std::vector<const Product*> icons = StoreConfiguration::GetAllAvailableIcons();
    std::erase_if(icons, [&](const Product* icon) { return !HasIcon(icon->ProductId); });
    return icons;
}

}  // namespace Vantrell::Game
