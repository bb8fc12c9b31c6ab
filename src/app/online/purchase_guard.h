// The one way in which a screen spends the player's money: nothing goes out twice, nothing without a login, nothing for
// what comes free soon (model/store/coming_gifts.h), which a dialogue tells instead. And whoever asked always hears how
// it ended, also when no answer comes. Keep one as a member:
//   if (!EnsureFunds(currency, price)) return;
//   if (_purchase.Send(PurchaseItemRequest{id}, [this](PurchaseOutcome) { Refresh(); })) ShowWaiting();
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "foundation/event.h"
#include "model/messages/message.h"

namespace Vantrell::Game {

// Lost: the connection ended before the answer came. The next login tells whether it was bought.
enum class PurchaseOutcome { Bought, Refused, Lost };

class PurchaseGuard {
public:
    using OnEnd = std::function<void(PurchaseOutcome)>;

    PurchaseGuard() = default;
    PurchaseGuard(const PurchaseGuard&) = delete;

    // For a request of any kind. False, and nothing is sent, without a login, while this guard waits, while the same is
    // on its way from anywhere, or for what comes free soon. Otherwise `onEnd` is called once, after the answer has
    // changed the model, unless the guard is gone by then.
    bool Send(Request request, OnEnd onEnd = {});
    bool IsPending() const { return _request.has_value(); }

private:
    void End(const Request* request, PurchaseOutcome outcome);

    std::optional<Request> _request;
    OnEnd _onEnd;
    std::vector<Subscription> _endings;
};

bool CanAfford(int currencyId, int price);
bool EnsureFunds(int currencyId, int price);  // like CanAfford, and a player who is short is offered a top-off

}  // namespace Vantrell::Game
