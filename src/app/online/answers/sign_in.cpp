// How a device comes by an account, or by another one. All of these come over the secure channel.
#include "model/messages/sign_in.h"

#include "app/online/answer_table.h"
#include "app/online/authentication.h"
#include "app/online/social_server.h"
#include "app/screens/modal_dialogue.h"
#include "app/services/game_service.h"
#include "app/services/game_service_name.h"
#include "app/services/singularity.h"
#include "model/account/player_account.h"
#include "model/display/player_names.h"
#include "model/messages/error_codes.h"
#include "model/storage.h"

namespace Vantrell::Game {

namespace {

using Core::Log::Loggers;

ModalDialogue::Option RestartButton() { return ModalDialogue::Option("MISC/OK", Singularity::ShutdownRestart); }

void StoreCredentials(const Credentials& credentials) {
    Storage::Account->SetAuthToken(credentials.AuthToken);
    Storage::Account->SetPlayerId(credentials.PlayerId);  // last, since the next start takes it for an account
}

// The names go first, because StoreCredentials ends with the player id, from which the next start
// concludes that there is an account.
void StoreNewAccount(Answer<RegisterResponse> account) {
    Storage::Account->SetUsername(account->Username);
    Storage::Account->SetUsernameCode(account->UsernameCode);
    StoreCredentials(*account);
}

// True where the device had another account, of which nothing is left now.
bool MoveIn(const Credentials& credentials) {
    // Read before anything is deleted or stored, since both change the answer. An id without a
    // token, or a token without an id, doesn't count as an account, and then nothing is deleted.
    const bool hadAccount = !Storage::Account->PlayerId().empty() && !Storage::Account->AuthToken().empty();
    if (hadAccount) {
        Storage::DeletePreferences();
        // Set after the deletion, so that consent holds whatever the deletion has taken.
        Storage::Account->SetGdprConsent(true);
    }
    StoreCredentials(credentials);
    return hadAccount;
}

// Serves the logins through both game services. A device that had no account simply goes on with
// the new one. Where another account was replaced, the player is told, and the button restarts the
// game.
template <class Login>
void LogIn(Answer<Login> login) {
    if (!MoveIn(*login)) return;
    ModalDialogue::Show("MISC/SUCCESS_HEADER", "LINK_DEVICE/LOGIN_EXISTING_ACCOUNT_BODY", RestartButton());
}

// Its prompt has closed every screen, so the game starts anew also on a device that had no account.
void Recover(Answer<AccountRecoveryResponse> account) {
    if (!MoveIn(*account)) return Singularity::ShutdownRestart();
    ModalDialogue::Load("MISC/SUCCESS_HEADER", "LINK_DEVICE/LOGIN_EXISTING_ACCOUNT_BODY", RestartButton());
}

void TellOfWrongRecoveryCode(Answer<AccountRecoveryResponse>) {
    ModalDialogue::Load("MISC/ERROR_HEADER", "SETTINGS/ACCOUNT_RECOVERY_CODE_INVALID", RestartButton());
}

void StoreSupportCode(Answer<GetSupportCodeResponse> answer) {
    // An empty code is logged and dropped, so a code stored earlier stays.
    if (answer->_supportCode.empty()) return Loggers::System.Error("Support Code from server is null or empty.");
    Storage::Account->SetSupportCode(answer->_supportCode);
}

// The game service

void LogInWithGameService() {
    // One of two callbacks goes on from here: the first sends the code over the secure channel,
    // the second tells the player that the service gave none.
    GameService::Instance().GetIdForServerLogin(
        [](const std::string& code) { SocialServer::Instance().PostSecureRequest(GameServiceLogin(code)); },
        [] {
            Loggers::GameServices.Error("Could not get Google Refresh Token");
            ModalDialogue::Show("MISC/ERROR_HEADER", "SETTINGS/CANNOT_LOGIN_WITH_GAME_SERVICE_ERROR_BODY",
                                ModalDialogue::DefaultAcceptButton(), {}, {}, {},
                                {{"SERVICE", LocalizationUtils::GetGameServiceName()}});
        });
}

// The last question before the login, with the name of the account that would be lost. Nothing is
// deleted yet: that happens in MoveIn, once the login has succeeded.
void ConfirmLossOfAccount() {
    const std::string own =
        Utils::Extensions::FormatAsUsername(Storage::Account->Username(), Storage::Account->UsernameCode());
    ModalDialogue::Show("SETTINGS/WARNING_LABEL", "SETTINGS/LOGIN_LOSE_ACCOUNT_WARNING_BODY",
                        ModalDialogue::Option("MISC/OK", LogInWithGameService), ModalDialogue::Option("MISC/NO"), {},
                        {}, {{"ACCOUNT", own}});
}

// Reached by a refusal, and from CheckLinkedService by an answer that came through but reports no
// registration. Either way the link flag of this platform is taken back first.
void ExplainUnlinkedService(Answer<RegisterGameServiceResponse> answer) {
    const bool isApple = Current<Application>().PlatformName() == "iOS";
    (isApple ? Storage::Account->HasLinkedAppleId : Storage::Account->HasLinkedGoogleId) = false;

    const ModalDialogue::Option ok = ModalDialogue::DefaultAcceptButton();
    TermParameters names{{"SERVICE", LocalizationUtils::GetGameServiceName()}};
    // The fields of the answer decide among three cases. Without an ErrorString the service
    // couldn't be connected. With one, the service is linked to another account, which the string
    // names. If that account's id and token came too, the player is offered to change over to it.
    if (!answer->ErrorString) {
        return ModalDialogue::Show("SETTINGS/SERVICE_ERROR_HEADER",
                                   "SETTINGS/COULD_NOT_CONNECT_GAME_SERVICE_ERROR_BODY", ok, {}, {}, names, names);
    }
    // Added only now, since the dialogue above has no account to name. Both dialogues below use
    // it.
    names.emplace_back("ACCOUNT", *answer->ErrorString);
    if (!answer->ExistingAccountId || !answer->ExistingAccountToken) {
        return ModalDialogue::Show("SETTINGS/SERVICE_ERROR_HEADER", "SETTINGS/ALREADY_LINKED_GAME_SERVICE_ERROR_BODY",
                                   ok, {}, {}, names, names);
    }
    // Agreeing doesn't log in yet: ConfirmLossOfAccount asks once more, and only its button starts
    // LogInWithGameService.
    ModalDialogue::Show("SETTINGS/RE_LOGIN_LABEL", "SETTINGS/FOUND_EXISTING_GAME_SERVICE_ACCOUNT_WARNING_BODY",
                        ModalDialogue::Option("MISC/OK", ConfirmLossOfAccount), ModalDialogue::Option("MISC/NO"), {},
                        {}, names);
}

void CheckLinkedService(Answer<RegisterGameServiceResponse> answer) {
    Loggers::GameServices.Info("Register game services success: {0}", answer->SuccessfulRegistration);
    if (!answer->SuccessfulRegistration) ExplainUnlinkedService(answer);
}

// Another device

void NoteLinkCode(Answer<StartLinkDeviceResponse>) { Loggers::System.Info("The code for linking a device has come"); }

void TellOfMissingLinkCode(Answer<StartLinkDeviceResponse>) {
    ModalDialogue::Show("MISC/ERROR_HEADER", "SETTINGS/RESTART_TRY_AGAIN_BODY");
}

// The next start forgets this device's player, and finds the linked one through the game service.
void CompleteLink(Answer<CompleteLinkDeviceResponse>) {
    constexpr std::string_view wipeKey = "MarkPlayerPrefsForDeletion";
    // The mark also tells that the player has been informed, so a second answer shows no second
    // dialogue.
    if (ReadPreference<int>(wipeKey) == 1) return;
    WritePreference(wipeKey, 1);
    ModalDialogue::Show("MISC/SUCCESS_LABEL", "SETTINGS/LINKED_SUCCESS_BODY", RestartButton());
}

// The codes are the server's own numbers for this request, so a row must keep its number. Code 2
// shows the text for an incorrect code; a code outside 1 to 7 shows nothing.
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
    // LogIn is a template, and the type of Execute picks the version for each response. That no
    // player was found is an expected result of both logins.
    table.On<LoginWithGoogleGamesResponse>({.Execute = LogIn, .ExpectedCodes = {ErrorCodes::LoginNoPlayerFound}});
    table.On<LoginWithGameCenterResponse>({.Execute = LogIn, .ExpectedCodes = {ErrorCodes::LoginNoPlayerFound}});
    table.On<AccountRecoveryResponse>({Recover, TellOfWrongRecoveryCode});
    table.On<GetSupportCodeResponse>({StoreSupportCode});
    table.On<RegisterGameServiceResponse>({CheckLinkedService, ExplainUnlinkedService});
    table.On<StartLinkDeviceResponse>({NoteLinkCode, TellOfMissingLinkCode});
    table.On<CompleteLinkDeviceResponse>({CompleteLink, ExplainRefusedLink});
    // No dialogue comes first: the game restarts as soon as the answer is in.
    table.On<CancelScheduledDeletionResponse>({[](auto) { Singularity::ShutdownRestart(); }});
}

}  // namespace Vantrell::Game
