// The row of tabs of the outfit editor, and which slot they have chosen. Tabs and grid find the catalogue among their
// parents, and dress the working copy of the open AnimalEditor. The whole of it is the template Outfits/Wardrobe.
#pragma once

#include "platform/objects/authored_event.h"
#include "platform/objects/component.h"
#include "platform/scenes/vant_event.h"
#include "ui/outfits/accessory_rules.h"

namespace Vantrell {
class Image;
}

namespace Vantrell::Game {

class Notification;
class ProductPicture;
class QelmButton;

class AccessoryCatalog final : public Component {
public:
    static const ObjectType<AccessoryCatalog> Type;

    void SetTab(AccessoryIndex slot);
    AccessoryIndex GetCurrentTab() const { return _currentTab; }

    Event<AccessoryIndex> OnTabChanged;

private:
    void OnStart() override;

    AccessoryIndex _defaultTab = AccessoryIndex::Head;
    AuthoredEvent<> _onWornSlot, _onVictorySlot;  // for the stage on which the animal stands

    AccessoryIndex _currentTab = AccessoryIndex::Animal;
};

// Shows what is worn in its slot, and how many new things wait there.
class AccessoryTab final : public Component {
public:
    static const ObjectType<AccessoryTab> Type;

    // Among skins, only those of the shown animal count.
    static int GetNotificationCount(AccessoryIndex slot);

    void OnClick();

    AccessoryIndex Tab = AccessoryIndex::Head;

private:
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override { _changes.clear(); }
    void TabChanged(AccessoryIndex slot);
    void CheckNotification();
    void RefreshTabIcon();

    Ref<QelmButton> _button;
    Ref<Notification> _notification;
    Ref<SceneObject> _itemPreview, _emptyPreview;
    Ref<Image> _itemRarityBackground;
    Ref<ProductPicture> _itemIcon;
    std::vector<Ref<SceneObject>> _setActiveIfTabSelected;
    Ref<Core::Utils::Events::VantEvent> _changeAccessoryTabEvent;

    Ref<AccessoryCatalog> _catalogParent;
    std::vector<Subscription> _changes;
};

}  // namespace Vantrell::Game
