/*
 * Sends one purchase at a time and tells the caller how it ended. Send checks for a login, for
 * duplicates and for coming gifts, then subscribes to the success, error and loss events and
 * queues the request. Whichever event first concerns the same request leads to End, which frees
 * the guard and calls back.
 */
#include "app/online/purchase_guard.h"

#include "app/online/social_server.h"
#include "app/screens/modal_dialogue.h"
#include "foundation/log.h"
#include "model/items/inventory.h"
#include "model/messages/purchases.h"
#include "model/storage.h"
#include "model/store/coming_gifts.h"
#include "model/store/store_configuration.h"

namespace Vantrell::Game {

namespace {

bool TellIfItComesFreeSoon(const Request& request) {
    const auto* purchase = request.As<PurchaseItemRequest>();
    const Product* product = purchase ? StoreConfiguration::GetProduct(purchase->ProductId) : nullptr;
    if (!product) return false;
    // Gifts are looked up by the product's first content, or by the product itself where it has
    // none.
    const int itemId = product->FirstContentId().value_or(product->ProductId);
    const auto gift = FindComingGift(itemId, Prospects::OfThePlayer());
    if (!gift) return false;
    const bool isOnRoad = gift->RoadLevel > 0;
    ModalDialogue::Show("SHOP/FREE_SOON_HEADER", isOnRoad ? "SHOP/FREE_SOON_ROAD" : "SHOP/FREE_SOON_PASS",
                        ModalDialogue::DefaultAcceptButton(), {}, {}, {},
                        {{isOnRoad ? "LEVEL" : "TIER", ToText(isOnRoad ? gift->RoadLevel : gift->PassTier)}});
    return true;
}

}  // namespace

bool PurchaseGuard::Send(Request request, OnEnd onEnd) {
    SocialServer& server = SocialServer::Instance();
    if (!server.Authenticated) {
        Core::Log::Loggers::Shop.Info("Not authenticated, cancelling purchase.");
        return false;
    }
    // The dialogue is tried last, so that pressing again while a purchase is pending doesn't open
    // it.
    if (IsPending() || server.IsOnItsWay(request) || TellIfItComesFreeSoon(request)) return false;

    _request = request;
    _onEnd = std::move(onEnd);
    _endings.push_back(SocialServer::OnNetworkSuccessEvent.Subscribe(
        [this](const Request* answered, const Response&) { End(answered, PurchaseOutcome::Bought); }));
    _endings.push_back(SocialServer::OnNetworkErrorEvent.Subscribe(
        [this](const Request* answered, const Response&) { End(answered, PurchaseOutcome::Refused); }));
    _endings.push_back(
        SocialServer::OnRequestLost.Subscribe([this](const Request& lost) { End(&lost, PurchaseOutcome::Lost); }));
    // Queued, since SendRequest would drop it if the line has just broken, and the guard would
    // wait for an answer to nothing.
    server.QueueRequest(std::move(request));
    return true;
}

void PurchaseGuard::End(const Request* request, PurchaseOutcome outcome) {
    if (!request || !AskForTheSame(*request, *_request)) return;
    _request.reset();
    _endings.clear();
    // The guard is free again before the callback runs, so the callback may call Send at once.
    if (const OnEnd onEnd = std::exchange(_onEnd, {})) onEnd(outcome);
}

bool CanAfford(int currencyId, int price) { return Storage::Inventory->GetItemCount(currencyId) >= price; }

bool EnsureFunds(int currencyId, int price) {
    if (CanAfford(currencyId, price)) return true;
    Inventory::TriggerInsufficientFunds(currencyId, price);
    return false;
}

}  // namespace Vantrell::Game
