#include "app/online/new_day.h"

#include "app/online/social_server.h"
#include "model/account/app_state.h"
#include "model/account/player_account.h"
#include "model/messages/purchases.h"
#include "model/messages/rewards.h"
#include "model/season/battle_pass_state.h"
#include "model/storage.h"
#include "model/store/store.h"
#include "platform/frame/frame_time.h"
#include "platform/frame/world_state.h"

namespace Vantrell::Game {

namespace {

struct NextLook {
    double at = 0;
};

}  // namespace

void AskForNewDay() {
    constexpr double untilNextLook = 1, untilNextQuestion = 30;  // where the server's clock is behind
    SocialServer& server = SocialServer::Instance();
    double& nextLook = InWorld<NextLook>().at;
    const double now = FrameTime::Now().SinceLaunch;
    // A video is watched for the offer that it began with.
    const bool isWatching = Storage::AppState->IsUser(UserState::WatchingVideo);
    if (now < nextLook || isWatching || !server.IsConnectedAndAuthenticated()) return;
    const bool isNewDay = Storage::Store->HasAnyOfferExpired();
    nextLook = now + (isNewDay ? untilNextQuestion : untilNextLook);
    if (!isNewDay) return;
    server.SendRequest(GetStoreOffersRequest());
    server.SendRequest(UpdateDailyGemBankLoginRequest());
    const auto pass = Storage::BattlePass->TryGetActiveBattlePass();
    if (pass && Storage::Account->HasUnlockedRunnerPass)
        server.SendRequest(GetBattlePassQuestsRequest{pass->Config.id});
}

}  // namespace Vantrell::Game
