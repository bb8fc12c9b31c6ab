// How a device without an account comes by one: its game service may know the player's, else a new one is registered.
// What fails or takes too long is offered again, and an answer that comes late still counts.
#pragma once

#include <array>
#include <functional>
#include <string>

#include "foundation/event.h"
#include "platform/objects/component.h"
#include "platform/tweens/tween.h"

namespace Vantrell::Game {

class Request;
class Response;

class AccountSearch final : public Component {
public:
    static const ObjectType<AccountSearch> Type;

    void Begin(std::string username);  // of the player who may have to be registered
    bool HasRegistered() const { return _hasRegistered; }

    Event<float> OnProgress;  // how full the loading bar is by now
    Event<> OnFound;          // the model knows the account

private:
    // What it waits for. Only the callback that belongs to it moves it on.
    enum class Step { GameService, Registration, Player, Done };

    void SignInToGameService();
    void LogInWithGameService();
    void Register();
    void OfferAnotherLogin();

    void WaitIn(Step step, float progress, float seconds);
    void OnTimeout();
    void OnSuccess(const Request* request, const Response& response);
    void OnError(const Request* request, const Response& response);

    // A callback that may outlast the search, or its step.
    template <class Callback>
    auto InThisStep(Callback callback);

    float _networkWaitTimeout = 15, _gameServiceTimeout = 20;  // seconds

    Step _step = Step::Done;
    Tween _timeout;
    std::string _username;
    bool _hasRegistered = false;
    std::array<Subscription, 2> _answers;
};

// For when the server is silent or can't be reached. It stays disconnected until the player wants to try again.
void OfferAnotherConnection(std::function<void()> retry);

}  // namespace Vantrell::Game
