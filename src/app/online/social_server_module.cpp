#include "app/online/social_server_module.h"

#include "app/online/new_day.h"
#include "app/online/player_choices.h"
#include "app/online/reveals.h"
#include "app/online/social_server.h"
#include "app/party/party_module.h"
#include "app/screens/scene_manager.h"
#include "model/account/app_state.h"
#include "model/config/network_config.h"
#include "model/hooks.h"
#include "model/messages/account.h"
#include "model/messages/animals.h"
#include "model/messages/friends.h"
#include "model/storage.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<SocialServerModule> SocialServerModule::Type{"SocialServerModule"};

SocialServerModule& SocialServerModule::Instance() {
    Ref<SocialServerModule>& module = InWorld<Ref<SocialServerModule>>();
    if (!module) SceneObject::Create("SocialServer")->AddComponent<SocialServerModule>();
    return *module;
}

void SocialServerModule::OnCreate() {
    InWorld<Ref<SocialServerModule>>() = this;
    GetObject()->SurviveSceneLoads();
    const NetworkConfig& config = NetworkConfig::Instance();
    SocialServer::Instance().TargetAddress = config.EntryPointAddress();
    SocialServer::Instance().TargetPort = config.Ports.Entry;
    SocialServer::Instance().TargetPostAddress = config.EntryPointPostUrl();
}

void SocialServerModule::Initialize() {
    SocialServer::Instance().Connect();
    _initialized = true;
}

void SocialServerModule::Restart() {
    SocialServer::Instance().Close();
    PartyModule::Restart();
    Ref<SocialServerModule>& module = InWorld<Ref<SocialServerModule>>();
    if (module) module->GetObject()->Destroy();
    module = nullptr;
}

// What waits goes by the steady clock, which stands still meanwhile, and a connection to the same machine outlasts it:
// only another login tells how long there is still to wait.
bool SocialServerModule::HasSlept() {
    const TimeSpan steadyTime = Current<Clock>().Steady();
    const DateTime date = Current<Clock>().UtcNow();
    const TimeSpan awake = steadyTime - std::exchange(_steadyTime, steadyTime);
    return date - std::exchange(_date, date) - awake > TimeSpan::FromMinutes(1);
}

void SocialServerModule::OnFrame() {
    // At a login the server takes a race that is silent for a moment for an abandoned one.
    if (!SceneManager::IsRacing() && HasSlept()) SocialServer::Instance().AskForAccount();
    SocialServer::Instance().Update();
    AskForNewDay();
    RevealWhatWaits();
    OnUpdated.Raise();
}

void SocialServerModule::OnPause() {
    if (!_initialized) return;
    SocialServer::Instance().SetShouldReconnect(false);
    if (!Storage::AppState->UserTemporaryPaused()) SocialServer::Instance().Disconnect();
}

void SocialServerModule::OnResume() {
    if (!_initialized) return;
    SocialServer& server = SocialServer::Instance();
    server.SetShouldReconnect(true);
    if (!server.IsConnected()) server.Connect();
    OnResumed.Raise();
    StartRoutine(EndErrands());
}

// All who hear of the return in this frame still see what the player had left for.
Routine SocialServerModule::EndErrands() {
    co_await EndOfFrame();
    Storage::AppState->RemoveUserState(UserState::ViewingAchievements | UserState::SharingSocialMedia);
}

void ConnectOnlineToModel(Hooks& hooks) {
    hooks.SendSettings = [](SettingsType type, int bits) { SendChoice(UpdateSettingsRequest{type, bits}); };
    hooks.SendAnimalPowerups = [](const Qelm::AnimalState& animal) {
        SendChoice(SetAnimalPowerupsRequest::For(animal));
    };
    hooks.RequestReferralStatus = [] { SocialServer::Instance().SendRequest(GetReferralStatusRequest()); };
    ConnectPartyToModel(hooks);
}

}  // namespace Vantrell::Game
