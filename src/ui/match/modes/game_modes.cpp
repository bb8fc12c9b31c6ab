/*
 * Keeps the cards up to date with the server and plays the reward for claimed maps. An answer with
 * new maps refreshes the cards and sets the timer for the next request, so the cycle keeps itself
 * going while the time of the next change is known. Answers to claims are traced to a card by the
 * game mode in the request: success starts the reward animation, while a refusal or a loss goes
 * back to the card. ConnectMatchToModel stands apart from the screen, as its subscription is held
 * by the world.
 */
#include "ui/match/modes/game_modes.h"

#include "app/online/social_server.h"
#include "model/hooks.h"
#include "model/messages/rewards.h"
#include "model/storage.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"
#include "ui/match/search/pre_game.h"

namespace Vantrell::Game {

const ObjectType<GameModes> GameModes::Type{
    "GameModes",
    BaseScene::Type,
    Field<&GameModes::GameModeElements>(),
    Required<&GameModes::_runnerPassButton>(),
    Field<&GameModes::_delayBeforeSetActiveOnClaim>(),
    Field<&GameModes::_delayBeforeDisable>(),
};

void GameModes::OnStart() {
    ScheduleRefresh();
    _losses = SocialServer::OnRequestLost.Subscribe([this](const Request& lost) {
        if (GameModeElement* card = FindClaimingCard(&lost)) card->Refresh();  // it may be tapped again
    });
}

void GameModes::ScheduleRefresh() {
    constexpr int serversGrace = 5;  // seconds, so that its day has surely changed too
    // The former timer goes first, so repeated calls leave one at most. If no time is known, none
    // is set.
    _refresh.Kill();
    if (const auto seconds = Storage::MapPoolStatus->TryGetSecondsToRefresh()) {
        // A time already past counts as 0, so the request goes out after 5 seconds; with 60 left
        // it goes out after 65.
        _refresh = CallAfter(*this, std::max<int64_t>(*seconds, 0) + serversGrace,
                             [] { SocialServer::Instance().SendRequest(RefreshNewMapsRequest{}); });
    }
}

void GameModes::SuccessCallback(const Request* request, const Response& response) {
    if (response.As<RefreshNewMapsResponse>()) {
        for (GameModeElement* card : GameModeElements) card->Refresh();
        ScheduleRefresh();
    }
    const auto* claimed = response.As<ClaimNewMapsResponse>();
    if (GameModeElement* card = claimed ? FindClaimingCard(request) : nullptr) {
        card->OnClaimed();
        // Claims share one button. Without this stop, the former animation would hide it in the
        // middle of the new one.
        _juiceRoutine.Stop();
        _juiceRoutine = StartRoutine(PlayClaimJuice(card, claimed->RewardAmount));
    }
}

void GameModes::ErrorCallback(const Request* request, const Response&) {
    if (GameModeElement* card = FindClaimingCard(request)) card->OnClaimRefused();
}

// By the request, since a refusal doesn't name its mode.
GameModeElement* GameModes::FindClaimingCard(const Request* request) const {
    // Without a request, or with one of another kind, claim stays null and no card matches.
    const auto* claim = request ? request->As<ClaimNewMapsRequest>() : nullptr;
    for (GameModeElement* card : GameModeElements) {
        if (claim && card->GetGameMode() == claim->GameMode) return card;
    }
    return nullptr;
}

Routine GameModes::PlayClaimJuice(Ref<GameModeElement> card, int amount) {
    co_await Seconds(_delayBeforeSetActiveOnClaim);
    _runnerPassButton->GetObject()->SetActive(true);
    _runnerPassButton->SetRectTransformFrom(&card->GetTransform());
    _runnerPassButton->PlayRewardParticleAnimation(0, amount);
    co_await Seconds(_delayBeforeDisable);
    _runnerPassButton->GetObject()->SetActive(false);
}

void ConnectMatchToModel(Hooks& hooks) {
    hooks.IsGameModeLocked = GameModeElement::IsLocked;

    struct News {
        Subscription tickets;
    };
    InWorld<News>().tickets = SocialServer::OnNetworkSuccessEvent.Subscribe(
        [](const Request*, const Response& response) { PreGame::CancelAbandonedTicket(response); });
}

}  // namespace Vantrell::Game
