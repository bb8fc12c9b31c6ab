// The tab buttons of the customisation screen, with badges for what waits behind them.
#pragma once

#include <vector>

#include "model/items/item_kinds.h"
#include "ui/customize/customize.h"

namespace Vantrell::Game {

class Notification;

class MainTab final : public Component {
public:
    static const ObjectType<MainTab> Type;

    Customize::Tab Tab() const { return _tab; }
    void OnClick();

private:
    void OnStart() override;
    void CheckNotification();

    Customize::Tab _tab = Customize::Tab::Look;
    Ref<Notification> _notification;

    std::vector<Subscription> _changes;
};

// Counts the new things of several slots of the wardrobe on one badge.
class OutfitNotificationCounter final : public Component {
public:
    static const ObjectType<OutfitNotificationCounter> Type;

private:
    void OnStart() override;
    void UpdateNotificationCount();

    Ref<Notification> _notification;
    std::vector<AccessoryIndex> _sumNotificationsFrom;

    Subscription _changes;
};

}  // namespace Vantrell::Game
