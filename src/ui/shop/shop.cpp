#include "ui/shop/shop.h"

#include "app/online/answer_events.h"
#include "app/online/social_server.h"
#include "app/services/analytic_call.h"
#include "foundation/log.h"
#include "model/items/item_kinds.h"
#include "model/messages/purchases.h"
#include "model/season/battle_pass_state.h"
#include "model/storage.h"
#include "model/store/store.h"
#include "platform/objects/object_fields.h"
#include "ui/rewards/item_reward.h"
#include "ui/shop/shop_list.h"
#include "ui/shop/shop_preview.h"

namespace Vantrell::Game {

// For scene files: a button that opens the shop at one of its stalls.
class ShopLink final : public Component {
public:
    static const ObjectType<ShopLink> Type;

    void OnClick() { Shop::Load(_scrollTarget); }

private:
    ShopScrollTarget _scrollTarget = ShopScrollTarget::None;
};

const ObjectType<ShopLink> ShopLink::Type{
    "ShopLink",
    Field<&ShopLink::_scrollTarget>(),
    Operation<&ShopLink::OnClick>(),
};
const ObjectType<Shop> Shop::Type{
    "Shop", BaseScene::Type, Required<&Shop::_scrollOsa>(), Required<&Shop::_preview>(), Field<&Shop::_scrollDelay>(),
};

ShopList& Shop::GetScroller() const { return *_scrollOsa; }

ShopPreview& Shop::GetPreview() const { return *_preview; }

// Its life

void Shop::OnCreate() {
    _shopData.Load();
    _newOffers = AnswerEvents::OnOffersReplaced.Subscribe<&Shop::ReloadShopData>(this);
    // Only the server knows whether an offer was sold whose answer never came.
    _lostRequests = SocialServer::OnRequestLost.Subscribe([](const Request& lost) {
        if (lost.As<PurchaseStoreOfferRequest>()) SocialServer::Instance().QueueRequest(GetStoreOffersRequest());
    });
}

void Shop::OnStart() {
    Storage::Store->MarkOffersAsSeen();
    BaseAnalyticCall::LogEvent("enter_shop", LogOnce::Yes);
    StartRoutine(ScrollToTarget());
}

void Shop::OnDestroy() { InWorld<ShopArguments>() = {}; }

Routine Shop::ScrollToTarget() {
    co_await Seconds(_scrollDelay);
    while (!_scrollOsa->IsReady()) co_await NextFrame();
    _scrollOsa->ScrollTo(ArgumentsOf<ShopArguments>().ScrollTarget);
}

// Its stock

void Shop::RefreshOffers() {
    SocialServer& server = SocialServer::Instance();
    if (!server.Authenticated) return Core::Log::Loggers::Shop.Info("Not authenticated, cancelling offer refresh.");
    server.SendRequest(GetStoreOffersRequest());
}

// In place: a shop that was opened again would come to lie over the screens that it has opened.
void Shop::ReloadShopData() {
    Storage::Store->MarkOffersAsSeen();
    _preview->HideForNewOffers();
    _shopData.Load();
    _scrollOsa->ForceRefresh();
}

// Also for what was bought on a screen above, and for a hat on offer that came out of a basket.
void Shop::SuccessCallback(const Request*, const Response& response) {
    if (!MayChangeBelongings(response)) return;
    const auto pass = Storage::BattlePass->TryGetActiveBattlePass();
    for (const ShopData::SharedItem& item : _shopData.GetItems().Items) {
        if (const auto offer = item->IsOffer ? Storage::Store->TryGetOffer(item->Id) : nullptr)
            item->ChargesLeft = offer->ChargesLeft;
        if (ItemKinds::IsBattlePassUpgrade(item->Product.Id) && pass && pass->Progression.HasPremium())
            item->ChargesLeft = 0;
        item->FlagRefresh();
    }
    _scrollOsa->Refresh();  // a shelf goes back to its own price when the cheaper offer is sold out
}

// The device's clock may have been set, and the server knows these offers no longer.
void Shop::ErrorCallback(const Request* request, const Response& response) {
    if (request && request->As<PurchaseStoreOfferRequest>() &&
        response.ErrorCode == PurchaseItemResponse::CanNotReceiveProduct)
        RefreshOffers();
}

// Buying

bool Shop::Purchase(const ShopData::Item& item, PurchaseGuard& guard, PurchaseGuard::OnEnd onEnd) {
    if (item.Purchased()) return false;
    return item.IsOffer ? PurchaseOffer(item.Id, guard, std::move(onEnd))
                        : PurchaseNormalProduct(item.Product.Id, guard, std::move(onEnd));
}

bool Shop::PurchaseOffer(const std::string& offerId, PurchaseGuard& guard, PurchaseGuard::OnEnd onEnd) {
    Core::Log::Loggers::Shop.Info("Purchasing Offer: {0}", offerId);
    const Request request = PurchaseStoreOfferRequest{offerId};
    if (!guard.Send(request, std::move(onEnd))) return false;
    ItemReward::Prewarm(request);
    return true;
}

bool Shop::PurchaseNormalProduct(int productId, PurchaseGuard& guard, PurchaseGuard::OnEnd onEnd) {
    Core::Log::Loggers::Shop.Info("Purchasing Product: {0}", productId);
    const Request request = PurchaseItemRequest{productId};
    if (!guard.Send(request, std::move(onEnd))) return false;
    ItemReward::Prewarm(request);
    return true;
}

}  // namespace Vantrell::Game
