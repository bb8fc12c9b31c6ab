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
#include "platform/frame/routine.h"
#include "platform/frame/world_state.h"

namespace Vantrell::Game {

namespace {

using Core::Log::Loggers;

// Whatever is open makes way, dialogues too: the player must not take it for a lost connection.
void ShutOut(std::string titleTerm, std::string descriptionTerm, ModalDialogue::Choice accept,
             ModalDialogue::Choice cancel, TermParameters descriptionParams = {}) {
    ModalDialogue::ForceHide();
    ModalDialogue::Load(std::move(titleTerm), std::move(descriptionTerm), std::move(accept), std::move(cancel), {}, {},
                        std::move(descriptionParams));
}

void DemandUpdate() {
    BaseAnalyticCall::LogEvent("show_force_update", LogOnce::Yes);
    ShutOut("SETTINGS/UPDATE_HEADER", "SETTINGS/UPDATE_BODY", {}, ModalDialogue::Option("MISC/UPDATE", [] {
                OpenAppStore();
                DemandUpdate();  // nothing lies behind it
            }));
}

// The loading screen downloads. Where the player is past it and has nothing to lose, the game goes back there.
void CompareConfiguration(const std::string& serverHash) {
    ApplicationConfig& config = ApplicationConfig::Instance();
    config.ServerConfigHash = serverHash;
    config.FlagDownloadConfig = !serverHash.empty() && config.GetLocalConfigHash() != serverHash;
    if (config.FlagDownloadConfig && SceneManager::IsSceneLoaded(Scene::MainMenu)) {
        Singularity::ShutdownRestart();
    }
}

// The server itself has failed, such as for want of space. The player is told until a login has succeeded, and the game
// goes on trying, also where the connection still counts for an older login.
constexpr std::string_view troubleTerm = "SETTINGS/SERVER_TROUBLE_BODY";

struct ServerTrouble {
    RoutineHandle nextAttempt;
};

Routine TryAgainLater() {
    co_await RealSeconds(5);
    SocialServerModule::OnResumed.Raise();
    SocialServer::Instance().Connect();
}

void EndTrouble() {
    InWorld<ServerTrouble>().nextAttempt.Stop();
    ModalDialogue::TakeBack(troubleTerm);
}

void TellOfTrouble() {
    RoutineHandle& nextAttempt = InWorld<ServerTrouble>().nextAttempt;
    nextAttempt.Stop();
    nextAttempt = SocialServerModule::Instance().StartRoutine(TryAgainLater());
    if (ModalDialogue::IsAsked(troubleTerm) || SceneManager::IsSceneLoaded(Scene::InGame)) return;  // a race goes on
    ModalDialogue::Show("SETTINGS/SERVER_TROUBLE_HEADER", std::string(troubleTerm), {}, ModalDialogue::QuitButton());
}

void LetIn(Answer<AuthenticationResponse> account) {
    EndTrouble();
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
    ShutOut("SETTINGS/BANNED_HEADER", "SETTINGS/BANNED_BODY", {}, ModalDialogue::QuitButton(), {{"TIME", duration}});
}

// To sign in again would end the other game's connection in turn. So nothing goes on here until the player is back.
void MakeWayForOtherGame() {
    SocialServerModule::Restart();
    ShutOut("SETTINGS/PLAYING_ELSEWHERE_HEADER", "SETTINGS/PLAYING_ELSEWHERE_BODY",
            ModalDialogue::Option("SETTINGS/PLAY_HERE", Singularity::ShutdownRestart), {});
}

void StayOut(Answer<AuthenticationResponse> refusal) {
    if (refusal.ErrorCode() == ErrorCodes::PlayingElsewhere) return MakeWayForOtherGame();
    if (refusal.ErrorCode() == ErrorCodes::NotSaved) return TellOfTrouble();
    EndTrouble();
    SocialServer::Instance().SetShouldReconnect(false);
    if (refusal.ErrorCode() == SocialServerErrorCodes::AuthenticateBanned) {
        TellOfBan(Utils::Extensions::TryApplyTranslation("SETTINGS/BANNED_TIME_UNKNOWN"));
    } else if (SceneManager::IsSceneLoaded(Scene::MainMenu)) {
        Singularity::ShutdownRestart();  // the loading screen is refused as well, and offers a way on
    }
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
    ShutOut("SETTINGS/MAINTENANCE_HEADER", "SETTINGS/MAINTENANCE_BODY", {}, ModalDialogue::QuitButton());
}

}  // namespace

void AddConnectionAnswers(AnswerTable& table) {
    table.On<AuthenticationResponse>({LetIn, StayOut, {}, LogRefusedAuthentication});
    table.On<BanResponse>({ThrowOut});
    table.On<MaintenanceResponse>({TellOfMaintenance});
}

}  // namespace Vantrell::Game
