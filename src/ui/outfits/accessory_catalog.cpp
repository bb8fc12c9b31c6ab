/*
 * Runs the row of tabs: the catalogue keeps the chosen slot and announces changes, and each tab
 * compares the announced slot with its own. Tabs subscribe on creation and read the current slot
 * again when they start, so a choice made before that start is not lost. Apart from the choice, a
 * tab redraws its count when the pending notifications change, and its icon when the open editor's
 * outfit does.
 */
#include "ui/outfits/accessory_catalog.h"

#include "avatars/catalogue/animal_mapper.h"
#include "avatars/render/product_picture.h"
#include "model/items/inventory.h"
#include "model/items/outfit.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "platform/canvas/image.h"
#include "platform/objects/object_fields.h"
#include "ui/animals/shown_animal.h"
#include "ui/menu/onboarding/onboarding_prompter.h"
#include "widgets/badges/notification_factory.h"
#include "widgets/button/qelm_button.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

const ObjectType<AccessoryCatalog> AccessoryCatalog::Type{
    "AccessoryCatalog",
    Field<&AccessoryCatalog::_defaultTab>(),
    Field<&AccessoryCatalog::_onWornSlot>(),
    Field<&AccessoryCatalog::_onVictorySlot>(),
};

const ObjectType<AccessoryTab> AccessoryTab::Type{
    "AccessoryTab",
    Field<&AccessoryTab::Tab>(),
    Required<&AccessoryTab::_button>(),
    Required<&AccessoryTab::_notification>(),
    Required<&AccessoryTab::_itemPreview>(),
    Required<&AccessoryTab::_emptyPreview>(),
    Required<&AccessoryTab::_itemRarityBackground>(),
    Required<&AccessoryTab::_itemIcon>(),
    Field<&AccessoryTab::_setActiveIfTabSelected>(),
    Field<&AccessoryTab::_changeAccessoryTabEvent>(),
    Operation<&AccessoryTab::OnClick>(),
};

// A player who was led here by a prompt begins where the new thing lies.
void AccessoryCatalog::OnStart() {
    if (OnboardingPrompter::QualifiesForPrompt(OnboardingSetting::GotFirstCosmeticAccessory)) {
        for (const AccessoryTab* tab : GetObject()->GetComponentsInChildren<AccessoryTab>()) {
            // The first tab with something new wins, in the order in which the children are given.
            // If none has any, the default tab below is taken.
            if (AccessoryTab::GetNotificationCount(tab->Tab) > 0) return SetTab(tab->Tab);
        }
    }
    SetTab(_defaultTab);
}

void AccessoryCatalog::SetTab(AccessoryIndex slot) {
    // Stores the new slot and compares the old one in one step, so choosing the same tab again
    // raises nothing. The field starts as Animal, so a first call with Head counts as a change and
    // is announced.
    if (std::exchange(_currentTab, slot) == slot) return;
    (IsVictorySlot(slot) ? _onVictorySlot : _onWornSlot).Raise();
    // The field is already set here, so a listener that asks GetCurrentTab gets the slot it was
    // just told. AccessoryGrid relies on that when it decides whether to play its effects.
    OnTabChanged.Raise(slot);
}

int AccessoryTab::GetNotificationCount(AccessoryIndex slot) {
    const int animalId = GetShownAnimal().id;
    return Storage::Inventory->GetPendingItemNotifications().CountAll([&](const NotificationStatus& news) {
        // Invalid is ruled out before the kind of the item is tested, so a tab without a slot
        // counts 0.
        if (slot == AccessoryIndex::Invalid || !ItemKinds::IsAccessoryIndex(news.ItemId, slot)) return false;
        return slot != AccessoryIndex::Skin || StoreConfiguration::GetAnimalIdFromSkinProduct(news.ItemId) == animalId;
    });
}

void AccessoryTab::OnCreate() {
    // Inactive parents are searched too. The result is used unchecked from the next line on, so a
    // tab must lie below a catalogue.
    _catalogParent = GetObject()->GetComponentInParent<AccessoryCatalog>(Inactive::Include);
    _changes.push_back(_catalogParent->OnTabChanged.Subscribe<&AccessoryTab::TabChanged>(this));
}

void AccessoryTab::OnStart() {
    TabChanged(_catalogParent->GetCurrentTab());
    CheckNotification();
    RefreshTabIcon();
    _changes.push_back(
        Storage::Inventory->GetPendingItemNotifications().OnChangedEvent.Subscribe([this] { CheckNotification(); }));
    // Without an open editor the icon is drawn once, at the start, and then stays.
    if (AnimalEditor* editor = AnimalEditor::Find())
        _changes.push_back(editor->OnOutfitChanged.Subscribe([this] { RefreshTabIcon(); }));
}

void AccessoryTab::OnClick() {
    // Raised on each click, also on the tab that is already chosen, where SetTab then does
    // nothing.
    if (_changeAccessoryTabEvent) _changeAccessoryTabEvent->Raise();
    _catalogParent->SetTab(Tab);
}

void AccessoryTab::TabChanged(AccessoryIndex slot) {
    slot == Tab ? _button->ToggleSelect() : _button->ToggleDeselect();
    for (const auto& object : _setActiveIfTabSelected) object->SetActive(slot == Tab);
}

void AccessoryTab::CheckNotification() { _notification->ShowCount(GetNotificationCount(Tab)); }

void AccessoryTab::RefreshTabIcon() {
    const Product* worn = StoreConfiguration::GetProduct(Utils::Extensions::GetAccessory(GetShownAnimal(), Tab));
    // An empty win animation slot still has a default celebration, so that one is shown instead of
    // the empty preview.
    if (!worn && Tab == AccessoryIndex::WinAnimation)
        worn = StoreConfiguration::GetProduct(AnimalMapper::DefaultWinAnimationId);
    _itemPreview->SetActive(worn != nullptr);
    _emptyPreview->SetActive(worn == nullptr);
    // From here on the product is read, so an empty slot must leave first. Its old icon stays set,
    // but inside the hidden preview.
    if (!worn) return;
    _itemIcon->Show(worn->ProductId);
    _itemRarityBackground->SetSprite(QelmSpriteMapper::Instance().GetLookItemRarityBackground(worn->Rarity));
}

}  // namespace Vantrell::Game
