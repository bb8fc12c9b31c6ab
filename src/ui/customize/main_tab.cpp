/*
 * Counts what is new or due behind each tab and shows it on the badges. Both components count once
 * at the start and again whenever the pending notifications change; the main tabs do so after an
 * upgrade too. Nothing is added up between events, so a missed one can't leave a lasting error.
 */
#include "ui/customize/main_tab.h"

#include <algorithm>

#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "ui/loadout/loadout_rules.h"
#include "ui/outfits/accessory_catalog.h"
#include "widgets/badges/notification_factory.h"

namespace Vantrell::Game {

namespace {

// Each tab counts something else: pending accessories for the look, new powerups in the animal's
// own loadout, and for the level track 1 if the next level can be had, however much experience is
// saved up.
int CountWaiting(Customize::Tab tab, const Qelm::AnimalState animal) {
    const auto isAccessory = [](const NotificationStatus& status) { return ItemKinds::IsAccessory(status.ItemId); };
    switch (tab) {
        case Customize::Tab::Look:
            return std::ranges::count_if(Storage::Inventory->GetPendingItemNotifications().ToArray(), isAccessory);
        case Customize::Tab::Animal:
            return std::ranges::count_if(animal.powerupLoadout, IsNewPowerup);
        default:
            return Storage::Animals->CanLevelUpAnimal(animal.id, Storage::Animals->GetLevel(animal.id)) ? 1 : 0;
    }
}

}  // namespace

const ObjectType<MainTab> MainTab::Type{
    "MainTab",
    Field<&MainTab::_tab>(),
    Field<&MainTab::_notification>(),
    Operation<&MainTab::OnClick>(),
};

// The events report only later changes, so the first count is made by hand.
void MainTab::OnStart() {
    CheckNotification();
    _changes.push_back(
        Storage::Inventory->GetPendingItemNotifications().OnChangedEvent.Subscribe<&MainTab::CheckNotification>(this));
    // An upgrade uses up experience and may make the level badge wrong, hence the second
    // subscription.
    _changes.push_back(Storage::Animals->OnAnimalUpgraded.Subscribe([this](int) { CheckNotification(); }));
}

void MainTab::OnClick() {
    if (auto* screen = BaseScene::TryGetScene<Customize>()) screen->SetTab(_tab);
}

// The animal is looked up at each count, so the badge follows the one that is shown now.
void MainTab::CheckNotification() {
    if (_notification) _notification->ShowCount(CountWaiting(_tab, GetShownAnimal()));
}

const ObjectType<OutfitNotificationCounter> OutfitNotificationCounter::Type{
    "OutfitNotificationCounter",
    Required<&OutfitNotificationCounter::_notification>(),
    Required<&OutfitNotificationCounter::_sumNotificationsFrom>(),
};

void OutfitNotificationCounter::OnStart() {
    UpdateNotificationCount();
    _changes = Storage::Inventory->GetPendingItemNotifications().OnChangedEvent.Subscribe(
        [this] { UpdateNotificationCount(); });
}

// Slots with 2, 0 and 1 new things give 3. A sum of 0 is passed on as well, so that an old number
// doesn't stay.
void OutfitNotificationCounter::UpdateNotificationCount() {
    int sum = 0;
    for (const AccessoryIndex slot : _sumNotificationsFrom) sum += AccessoryTab::GetNotificationCount(slot);
    _notification->ShowCount(sum);
}

}  // namespace Vantrell::Game
