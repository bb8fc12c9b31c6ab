/*
 * Notices that the store's offers have run out while the game runs, and gets what follows them.
 * AskForNewDay polls for expired offers and requests new ones; ReplaceOffers puts new ones into
 * the store and notes in the shared NewDay that they ended an expired set; a later AskForNewDay
 * then asks for the account when no scene but the main menu is loaded.
 */
#include "app/online/new_day.h"

#include "app/online/social_server.h"
#include "app/party/party_module.h"
#include "app/screens/scene_manager.h"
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

struct NewDay {
    double nextLook = 0;
    bool hasCome = false;
};

// A season's end restarts the game, which would dissolve a party.
bool HasNothingToLose() {
    const auto pass = Storage::BattlePass->TryGetActiveBattlePass();
    const bool wouldRestart = !pass || pass->Config.HasEnded();
    return SceneManager::GetLoadedScenes() == std::vector{Scene::MainMenu} && !(wouldRestart && PartyModule::InParty());
}

}  // namespace

void ReplaceOffers(std::vector<Store::Offer> offers) {
    const bool wasAwaited = Storage::Store->HasAnyOfferExpired();
    Storage::Store->SetOffers(std::move(offers));
    // Offers that replace unexpired ones don't count, nor do new ones that have expired already.
    // The |= keeps a day that has come but still waits for the main menu.
    InWorld<NewDay>().hasCome |= wasAwaited && !Storage::Store->HasAnyOfferExpired();
}

void AskForNewDay() {
    constexpr double untilNextLook = 1, untilNextQuestion = 30;  // where the server's clock is behind
    SocialServer& server = SocialServer::Instance();
    auto& [nextLook, hasCome] = InWorld<NewDay>();
    const double now = FrameTime::Now().SinceLaunch;
    // A video is watched for the offer that it began with.
    if (Storage::AppState->IsUser(UserState::WatchingVideo) || !server.IsConnectedAndAuthenticated()) return;
    if (hasCome && HasNothingToLose()) {
        hasCome = false;
        server.AskForAccount();
    }
    if (now < nextLook) return;
    const bool isAwaited = Storage::Store->HasAnyOfferExpired();
    // An expired set is asked about again every 30 seconds until ReplaceOffers brings a valid one.
    nextLook = now + (isAwaited ? untilNextQuestion : untilNextLook);
    if (!isAwaited) return;
    server.SendRequest(GetStoreOffersRequest());
    server.SendRequest(UpdateDailyGemBankLoginRequest());
    const auto pass = Storage::BattlePass->TryGetActiveBattlePass();
    if (pass && Storage::Account->HasUnlockedRunnerPass)
        server.SendRequest(GetBattlePassQuestsRequest{pass->Config.id});
}

}  // namespace Vantrell::Game
