// How a device comes by an account, or by another one. All of these come over the secure channel.
#include "model/messages/sign_in.h"

#include "app/online/answer_table.h"
#include "app/screens/modal_dialogue.h"
#include "app/screens/scene_manager.h"
#include "model/account/player_account.h"
#include "model/messages/error_codes.h"
#include "model/storage.h"

namespace Vantrell::Game {

namespace {

using Core::Log::Loggers;

void RestartSoftly() { SceneManager::Load(Scene::SoftRestart, LoadMode::Single); }
ModalDialogue::Option RestartButton() { return ModalDialogue::Option("MISC/OK", RestartSoftly); }

void StoreCredentials(const Credentials& credentials) {
    Storage::Account->SetPlayerId(credentials.PlayerId);
    Storage::Account->SetAuthToken(credentials.AuthToken);
}

void StoreNewAccount(Answer<RegisterResponse> account) {
    Storage::Account->SetUsername(account->Username);
    Storage::Account->SetUsernameCode(account->UsernameCode);
    StoreCredentials(*account);
}

// True where the device had another account, of which nothing is left now.
bool MoveIn(const Credentials& credentials) {
    const bool hadAccount = !Storage::Account->PlayerId().empty() && !Storage::Account->AuthToken().empty();
    if (hadAccount) {
        Storage::DeletePreferences();
        Storage::Account->SetGdprConsent(true);
    }
    StoreCredentials(credentials);
    return hadAccount;
}

template <class Login>
void LogIn(Answer<Login> login) {
    if (!MoveIn(*login)) return;
    ModalDialogue::Show("MISC/SUCCESS_HEADER", "LINK_DEVICE/LOGIN_EXISTING_ACCOUNT_BODY", RestartButton());
}

void Recover(Answer<AccountRecoveryResponse> account) {
    if (!MoveIn(*account)) return;
    ModalDialogue::Load("MISC/SUCCESS_HEADER", "LINK_DEVICE/LOGIN_EXISTING_ACCOUNT_BODY", RestartButton());
}

void TellOfWrongRecoveryCode(Answer<AccountRecoveryResponse>) {
    ModalDialogue::Load("MISC/ERROR_HEADER", "SETTINGS/ACCOUNT_RECOVERY_CODE_INVALID", RestartButton());
}

void StoreSupportCode(Answer<GetSupportCodeResponse> answer) {
    if (answer->_supportCode.empty()) return Loggers::System.Error("Support Code from server is null or empty.");
    Storage::Account->SetSupportCode(answer->_supportCode);
}

// Another device

void NoteLinkCode(Answer<StartLinkDeviceResponse>) { Loggers::System.Info("The code for linking a device has come"); }

void TellOfMissingLinkCode(Answer<StartLinkDeviceResponse>) {
    ModalDialogue::Show("MISC/ERROR_HEADER", "SETTINGS/RESTART_TRY_AGAIN_BODY");
}

// The next start forgets this device's player, and finds the linked one through the game service.
void CompleteLink(Answer<CompleteLinkDeviceResponse>) {
    constexpr std::string_view wipeKey = "MarkPlayerPrefsForDeletion";
    if (ReadPreference<int>(wipeKey) == 1) return;
    WritePreference(wipeKey, 1);
    ModalDialogue::Show("MISC/SUCCESS_LABEL", "SETTINGS/LINKED_SUCCESS_BODY", RestartButton());
}

void ExplainRefusedLink(Answer<CompleteLinkDeviceResponse> refusal) {
    constexpr std::pair<int, const char*> reasons[] = {
        {1, "SETTINGS/LINK_FAIL_INVALID_PLAYER_BODY"},
        {2, "SETTINGS/LINK_FAIL_INCORRECT_CODE_BODY"},
        {3, "SETTINGS/LINK_FAIL_PLAYER_MISMATCH_BODY"},
        {4, "SETTINGS/LINK_FAIL_ALREADY_LINKED_PLATFORM_BODY"},
        {5, "SETTINGS/LINK_FAIL_NEED_ALREADY_LINKED_PLATFORM_BODY"},
        {6, "SETTINGS/LINK_FAIL_RE_LOGIN_SERVICE_BODY"},
        {7, "SETTINGS/LINK_FAIL_CANNOT_LINK_TWICE_BODY"},
    };
    for (const auto& [code, term] : reasons) {
        if (code == refusal.ErrorCode()) ModalDialogue::Show("MISC/ERROR_HEADER", term);
    }
}

}  // namespace

void AddSignInAnswers(AnswerTable& table) {
    table.On<RegisterResponse>({StoreNewAccount});
    table.On<LoginWithGoogleGamesResponse>({.Execute = LogIn, .ExpectedCodes = {ErrorCodes::LoginNoPlayerFound}});
    table.On<LoginWithGameCenterResponse>({.Execute = LogIn, .ExpectedCodes = {ErrorCodes::LoginNoPlayerFound}});
    table.On<AccountRecoveryResponse>({Recover, TellOfWrongRecoveryCode});
    table.On<GetSupportCodeResponse>({StoreSupportCode});
    table.On<StartLinkDeviceResponse>({NoteLinkCode, TellOfMissingLinkCode});
    table.On<CompleteLinkDeviceResponse>({CompleteLink, ExplainRefusedLink});
    table.On<CancelScheduledDeletionResponse>({[](auto) { RestartSoftly(); }});
}

}  // namespace Vantrell::Game
