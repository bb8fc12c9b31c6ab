// The row of stalls, which scrolls sideways, and the tabs that lead along it. Only categories with something to sell
// get a stall, and only sections with a stall a tab. The tab of the stall nearest the middle is lit.
#pragma once

#include <span>

#include "platform/lists/recycling_list.h"
#include "ui/shop/shop_layout.h"

namespace Vantrell {
class Image;
class LocalizedText;
}  // namespace Vantrell

namespace Vantrell::Game {

class QelmButton;
class Shop;

class ShopList final : public RecyclingList {
public:
    static const ObjectType<ShopList> Type;
    using ScrollTarget = ShopScrollTarget;

    struct ItemTemplateOverride {
        int ProductId = 0;
        Ref<SceneObject> ItemTemplate;
        static constexpr auto Fields() {
            return FieldList(Field<&ItemTemplateOverride::ProductId>(), Field<&ItemTemplateOverride::ItemTemplate>());
        }
    };

    bool IsReady() const { return _ready; }
    void ForceRefresh();  // from what the shop has now

    void ScrollTo(ScrollTarget scrollTarget);  // nothing happens when no stall has it
    void ScrollTo(const ShopCategory& category);
    const ShopCategory* GetCurrentTarget() const;  // null in an empty shop
    SceneObject* GetItemTemplateOverride(int productId) const;

    // Of two that are equally near, the later one.
    static int GetNearestItemIndex(std::span<const double> positions, double position);

    Event<> OnTargetChanged;

private:
    void OnStart() override;
    void OnLateFrame() override;
    std::unique_ptr<RowView> CreateViewsHolder(int itemIndex) override;
    void UpdateViewsHolder(RowView& view) override;
    bool IsRecyclable(const RowView& view, int itemIndex) const override;
    void CreateShopSectionsAndTabs();
    void CachePositions();
    void FollowScrolling();

    Ref<Shop> _shop;
    Ref<ShopLayoutController> _layoutController;
    Ref<SceneObject> _navigationTabContainer;
    std::vector<ItemTemplateOverride> _itemTemplateOverrides;

    std::vector<const ShopCategory*> _stalls;
    std::vector<double> _cachedNormalizedPositions;  // at which each stall is in the middle
    Vector2 _sizeOfCachedPositions;
    int _target = 0;
    bool _ready = false;
};

class NavigationElement final : public Component {
public:
    static const ObjectType<NavigationElement> Type;

    void Set(Shop& shop, const ShopSection& section, std::vector<const ShopCategory*> categories);
    void Scroll();

private:
    void OnDestroy() override { _changes.clear(); }
    void OnScrollCategoryChanged();
    void TellOfFreeItems();

    Ref<QelmButton> _button;
    Ref<LocalizedText> _caption;
    Ref<Image> _icon;
    AuthoredEvent<bool> _updateWhenFreeAndAvailableItemsInSection;  // whether there are any

    Ref<ShopList> _scroller;
    std::vector<const ShopCategory*> _categories;
    ShopData::ItemCollection _items;
    std::vector<Subscription> _changes;
};

}  // namespace Vantrell::Game
