#include "ui/menu/main_menu.h"

#include "app/audio/music.h"
#include "app/online/social_server.h"
#include "app/party/party_module.h"
#include "app/screens/scene_manager.h"
#include "app/services/kv_analytics.h"
#include "foundation/time/clock.h"
#include "model/account/player_account.h"
#include "model/config/application_config.h"
#include "model/match/game_session_data.h"
#include "model/messages/rewards.h"
#include "model/season/battle_pass_state.h"
#include "model/social/direct_messages.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "ui/account/start/soft_restart.h"

namespace Vantrell::Game {

const ObjectType<MainMenu> MainMenu::Type{
    "MainMenu",
    BaseScene::Type,
    Field<&MainMenu::_versusContainer>(),
    Field<&MainMenu::_sequencerManager>(),
    Operation<&MainMenu::Play>(),
    Operation<&MainMenu::LeaveParty>(),
    Operation<&MainMenu::OnAnimateOutComplete>(),
    Operation<&MainMenu::OnSoftRestart>(),
};

bool MainMenu::Load(bool additive) { return SceneManager::Load(Scene::MainMenu, additive, false); }

void MainMenu::OnSoftRestart() { SoftRestart::Load(); }

void MainMenu::OnStart() {
    KVAnalytics::LogSimpleEvent("enter_main_menu", LogOnce::Yes);
    if (ApplicationConfig::Instance().FlagDownloadConfig) return SoftRestart::Load();

    SocialServer& server = SocialServer::Instance();
    server.SendPlayerStateUpdate(PartyModule::InParty() ? PlayerOnlineState::InParty : PlayerOnlineState::Online);
    _subscriptions.push_back(GameSessionData::OnMatchSetEvent.Subscribe([this] { OnMatchSet(); }));
    _subscriptions.push_back(PartyModule::OnLeaderMayStart.Subscribe([this] { TryStartPartyGame(); }));
    _subscriptions.push_back(PartyModule::OnLeaderStartedSearch.Subscribe([this] { FollowLeader(); }));

    const auto pass = Storage::BattlePass->TryGetActiveBattlePass();
    if (pass && Storage::Account->HasUnlockedRunnerPass)
        server.SendRequest(GetBattlePassQuestsRequest{pass->Config.id});
    Storage::DirectMessages->HandleUnclaimedLootChests();

    _sceneLoadedAt = Current<Clock>().UtcNow();
    if (!QelmMusicController::IsPlayingMusic())
        QelmMusicController::PlayMainTheme(QelmMusicController::MainThemeStartContext::MainMenu, true);
}

}  // namespace Vantrell::Game
