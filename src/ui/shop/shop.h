// The shop: a row of market stalls with tabs below, and a preview in which things are tried on and paid for.
// Whoever buys brings a PurchaseGuard and hears only of that purchase; the shop keeps its items true after any.
#pragma once

#include "app/online/purchase_guard.h"
#include "app/screens/base_scene.h"
#include "app/screens/open_screen.h"
#include "platform/frame/routine.h"
#include "ui/shop/shop_data.h"

namespace Vantrell::Game {

class ShopList;
class ShopPreview;

class Shop final : public BaseScene {
public:
    static const ObjectType<Shop> Type;

    static void Load(ShopScrollTarget scrollTarget) { OpenScreen(ShopArguments{scrollTarget}); }

    // These need no open shop. They give whether a request went out, and open the reward screen ahead of its answer.
    static bool Purchase(const ShopData::Item& item, PurchaseGuard& guard, PurchaseGuard::OnEnd onEnd = {});
    static bool PurchaseOffer(const std::string& offerId, PurchaseGuard& guard, PurchaseGuard::OnEnd onEnd = {});
    static bool PurchaseNormalProduct(int productId, PurchaseGuard& guard, PurchaseGuard::OnEnd onEnd = {});

    static void RefreshOffers();  // asks for them; the answer stocks the shop anew

    const ShopData& GetShopData() const { return _shopData; }
    ShopList& GetScroller() const;
    ShopPreview& GetPreview() const;

    void ScrollComplete(ShopScrollTarget scrollTarget) { OnScrollComplete.Raise(scrollTarget); }
    Event<ShopScrollTarget> OnScrollComplete;

    Scene GetScene() const override { return Scene::Shop; }
    int DrawOrderPriority() const override { return DrawPriority::Overlay; }

private:
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;
    void SuccessCallback(const Request* request, const Response& response) override;
    void ErrorCallback(const Request* request, const Response& response) override;
    Routine ScrollToTarget();
    void ReloadShopData();

    Ref<ShopList> _scrollOsa;
    Ref<ShopPreview> _preview;
    float _scrollDelay = 0.25f;

    ShopData _shopData;
    Subscription _newOffers, _lostRequests;
};

}  // namespace Vantrell::Game
