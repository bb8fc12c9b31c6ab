// What lets a player in, and what shuts one out.
#include "app/online/answer_table.h"
#include "app/online/authentication.h"
#include "app/online/social_server.h"
#include "app/online/social_server_module.h"
#include "app/screens/modal_dialogue.h"
#include "app/screens/scene_manager.h"
#include "app/services/analytic_call.h"
#include "app/services/singularity.h"
#include "foundation/semantic_version_string.h"
#include "foundation/text/terms.h"
#include "foundation/time/whole_seconds.h"
#include "model/config/application_config.h"
#include "model/display/labels.h"
#include "model/messages/account.h"
#include "model/messages/error_codes.h"
#include "model/storage.h"
#include "platform/frame/world.h"

namespace Vantrell::Game {

namespace {

using Core::Log::Loggers;

ModalDialogue::Option QuitButton() {
    return ModalDialogue::Option("MISC/QUIT", [] { Current<World>().Quit(); });
}

void DemandUpdate() {
    BaseAnalyticCall::LogEvent("show_force_update", LogOnce::Yes);
    ModalDialogue::Load("SETTINGS/UPDATE_HEADER", "SETTINGS/UPDATE_BODY", {}, ModalDialogue::Option("MISC/UPDATE", [] {
                            OpenAppStore();
                            DemandUpdate();  // nothing lies behind it
                        }));
}

// The loading screen downloads. Where the player is past it and has nothing to lose, the game goes back there.
void CompareConfiguration(const std::string& serverHash) {
    ApplicationConfig& config = ApplicationConfig::Instance();
    config.ServerConfigHash = serverHash;
    if (!serverHash.empty()) config.FlagDownloadConfig = config.GetLocalConfigHash() != serverHash;
    if (config.FlagDownloadConfig && SceneManager::IsSceneLoaded(Scene::MainMenu)) {
        Singularity::ShutdownRestart();
    }
}

void LetIn(Answer<AuthenticationResponse> account) {
    SocialServer::Instance().SetShouldReconnect(true);
    if (ForcedToUpdate(*account)) return DemandUpdate();
    // Who reads it later takes it for a version.
    const bool isVersion = Util::SemanticVersionString::TryRead(account->ServerMinVersion).has_value();
    ApplicationConfig::Instance().ServerMinVersion = isVersion ? account->ServerMinVersion : "";
    CompareConfiguration(account->ServerConfigHash);
    Storage::Abba->SetExperiments(account->Experiments);
    if (!SceneManager::TryGetScene(Scene::Loading)) ApplyAccountData(*account);
}

void TellOfBan(const std::string& duration) {
    ModalDialogue::Load("SETTINGS/BANNED_HEADER", "SETTINGS/BANNED_BODY", {}, QuitButton(), {}, {},
                        {{"TIME", duration}});
}

// To sign in again would end the other game's connection in turn. So nothing goes on here until the player is back.
void MakeWayForOtherGame() {
    SocialServerModule::Restart();
    ModalDialogue::ForceHide();
    ModalDialogue::Load("SETTINGS/PLAYING_ELSEWHERE_HEADER", "SETTINGS/PLAYING_ELSEWHERE_BODY",
                        ModalDialogue::Option("SETTINGS/PLAY_HERE", Singularity::ShutdownRestart));
}

void StayOut(Answer<AuthenticationResponse> refusal) {
    if (refusal.ErrorCode() == ErrorCodes::PlayingElsewhere) return MakeWayForOtherGame();
    SocialServer::Instance().SetShouldReconnect(false);
    if (refusal.ErrorCode() != SocialServerErrorCodes::AuthenticateBanned) return;
    TellOfBan(Utils::Extensions::TryApplyTranslation("SETTINGS/BANNED_TIME_UNKNOWN"));
}

void LogRefusedAuthentication(Answer<AuthenticationResponse> refusal) {
    if (refusal.ErrorCode() == ErrorCodes::InvalidAuthToken)
        return Loggers::NetworkSocial.Info("Authentication failed");
    if (refusal.ErrorCode() == ErrorCodes::PlayingElsewhere)
        return Loggers::NetworkSocial.Info("The player went on in another game");
    AnswerTable::LogFailedResponse(refusal.Envelope());
}

void ThrowOut(Answer<BanResponse> ban) {
    Loggers::Game.Error("BANNED!");
    SocialServer::Instance().SetShouldReconnect(false);
    SocialServer::Instance().Disconnect();
    TellOfBan(
        Utils::Extensions::ToFormattedTime(ban->SecondsRemaining.value_or(Core::Utils::TimeUtils::DaysToSeconds(30))));
}

void TellOfMaintenance(Answer<MaintenanceResponse>) {
    ModalDialogue::Load("SETTINGS/MAINTENANCE_HEADER", "SETTINGS/MAINTENANCE_BODY", {}, QuitButton());
}

}  // namespace

void AddConnectionAnswers(AnswerTable& table) {
    table.On<AuthenticationResponse>({LetIn, StayOut, {}, LogRefusedAuthentication});
    table.On<BanResponse>({ThrowOut});
    table.On<MaintenanceResponse>({TellOfMaintenance});
}

}  // namespace Vantrell::Game
