// One stall of the shop, with a card for each item of its category, and what a tap on a card leads to.
#pragma once

#include "platform/objects/authored_event.h"
#include "platform/objects/component.h"
#include "ui/shop/shop_data.h"

namespace Vantrell {
class Graphic;
class LocalizedText;
}  // namespace Vantrell

namespace Vantrell::Game {

class ItemElement;
class LocalizationTimeManager;
class Shop;
struct ShopCategory;

enum class ShopTap { Nothing, ShowAnimal, WatchVideo, Claim, Preview };
ShopTap JudgeShopTap(const ShopData::Item& item);

class CategoryElement final : public Component {
public:
    static const ObjectType<CategoryElement> Type;

    void Set(Shop& shop, const ShopCategory& category);
    void FitHeight(float height);  // scales the stall to it, and becomes as wide as its cards need

    void OnSpecialClicked();  // as if its first card were

    const ShopCategory* Category = nullptr;
    ShopData::ItemCollection Data;

private:
    void RefreshContent();
    SceneObject& GetItemTemplate(int productId) const;
    void OnProductClicked(ItemElement& itemElement, const ShopData::SharedItem& item);

    Ref<Transform> _stall;
    Ref<LocalizedText> _title;
    Ref<Graphic> _awning;
    Ref<LocalizationTimeManager> _timer;
    Ref<SceneObject> _container, _itemElementTemplate;
    Ref<SceneObject> _onboardingSharedHand;
    bool _allowTemplateFallback = true;  // the list may name another card for a product
    AuthoredEvent<> _completedTargetedScroll;

    Ref<Shop> _scene;
    Subscription _scrolls;
};

}  // namespace Vantrell::Game
