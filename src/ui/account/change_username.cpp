/*
 * Runs the screen where a player changes the username, for gems or with a name tag from the
 * inventory. Enabling it subscribes to the server's events and asks for the rename cooldown; the
 * form stays hidden until the answer is there. Typing, a new gem count, the countdown and the
 * server's answers lead to Refresh, which sets the widgets anew from the current state. A
 * submitted name passes the checks of SetUsername and a dialogue before SendUsername sends it, and
 * OnSuccess, OnError or OnLost then ends the pending request.
 */
#include "ui/account/change_username.h"

#include <cmath>

#include "app/online/social_server.h"
#include "app/screens/modal_dialogue.h"
#include "app/screens/scene_manager.h"
#include "app/services/analytic_call.h"
#include "foundation/text/durations.h"
#include "model/account/player_account.h"
#include "model/items/inventory.h"
#include "model/messages/account.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"
#include "ui/account/username_rules.h"
#include "widgets/labels/sole_field.h"
#include "widgets/screens/network_warning.h"

namespace Vantrell::Game {

namespace {

// Without such a product in the store the price is 0, which is also what the gem button then
// shows.
int PriceOfRenaming() {
    const Product* nameTag = StoreConfiguration::GetProduct(Items::NameChange);
    return nameTag ? nameTag->Price : 0;
}
bool HasNameTag() { return Storage::Inventory->HasItem(Items::NameChange); }
bool CanAffordRenaming() { return Storage::Inventory->GetItemCount(Items::Gems) >= PriceOfRenaming(); }

// 60 seconds still get the verbose form, 61 up to a full day (86400) the other one, and anything
// longer the verbose form again.
std::string CooldownTimeText(int64_t seconds) {
    using namespace Utils::StringUtils;
    return seconds > 60 && seconds <= 86400 ? FormatTime(seconds, true) : FormatTimeVerbose(seconds);
}

}  // namespace

const ObjectType<ChangeUsername> ChangeUsername::Type{
    "ChangeUsername",
    Required<&ChangeUsername::_input>(),
    Required<&ChangeUsername::_inputPlaceholderTextLocalize>(),
    Required<&ChangeUsername::_errorLabel>(),
    Required<&ChangeUsername::_disclaimerInfoText>(),
    Required<&ChangeUsername::_gemButton>(),
    Required<&ChangeUsername::_freeButton>(),
    Required<&ChangeUsername::_gemCost>(),
    Required<&ChangeUsername::_currencies>(),
    Field<&ChangeUsername::_okTextColor>(),
    Field<&ChangeUsername::_errorTextColor>(),
    Field<&ChangeUsername::_affordColor>(),
    Field<&ChangeUsername::_cannotAffordColor>(),
    Required<&ChangeUsername::_loadingView>(),
    Required<&ChangeUsername::_customizeNameContent>(),
    Field<&ChangeUsername::_onSuccesfullySetNewUsername>(),
    Operation<&ChangeUsername::SetUsername>(),
};

void ChangeUsername::Load() {
    SceneManager::Load(Scene::SetUsername);
    BaseAnalyticCall::LogEvent("set_username_load", LogOnce::Yes);
}

// Keeps the label's own term before the first ShowMessage replaces it; UpdateErrorText puts it
// back when there is nothing to report.
void ChangeUsername::OnCreate() { _defaultNameTerm = _errorLabel->GetTerm(); }

void ChangeUsername::OnEnable() {
    _subscriptions.push_back(SocialServer::OnNetworkSuccessEvent.Subscribe<&ChangeUsername::OnSuccess>(this));
    _subscriptions.push_back(SocialServer::OnNetworkErrorEvent.Subscribe<&ChangeUsername::OnError>(this));
    _subscriptions.push_back(SocialServer::OnRequestLost.Subscribe<&ChangeUsername::OnLost>(this));
    _subscriptions.push_back(_input->OnValueChanged.Subscribe([this](const std::string& text) { OnTyped(text); }));
    _subscriptions.push_back(_input->OnSubmit.Subscribe([this](const std::string&) {
        BaseAnalyticCall::LogEvent("changeUsername_submit");
        SetUsername();
    }));
    _subscriptions.push_back(
        Storage::Inventory->GetTrackedItem(Items::Gems).OnChangedEvent.Subscribe([this](int) { Refresh(); }));

    _loadingView->SetActive(true);
    _customizeNameContent->SetActive(false);
    // Asked after the subscriptions above are in place, so that OnSuccess is there to hear the
    // answer.
    AskForCooldown();
    BaseAnalyticCall::LogEvent("changeUsername_enable");
}

void ChangeUsername::OnDisable() {
    _subscriptions.clear();
    BaseAnalyticCall::LogEvent("changeUsername_disable");
}

void ChangeUsername::OnFrame() {
    // Both sides are whole seconds, so a running cooldown causes one Refresh a second and not one
    // a frame.
    if (GetCooldownSecondsLeft() != _shownCooldown) Refresh();
    if (!_requestPending) KeepTypingIn(*_input);
}

void ChangeUsername::AskForCooldown() {
    // Until the answer sets this again, SetUsername does nothing.
    _hasUpdatedRenameCooldownInformation = false;
    _cooldown.Ask(GetRenameCooldownTimeLeftRequest());
}

int64_t ChangeUsername::GetCooldownSecondsLeft() const {
    // Rounded up, so that the cooldown reads 0 only once its end is reached: 1.2 seconds left
    // count as 2, and 0.2 as 1.
    return std::max<int64_t>(std::ceil(_cooldownEnd - FrameTime::Now().SinceLaunch), 0);
}

void ChangeUsername::OnTyped(const std::string& text) {
    // Set without notifying, since a notification would call OnTyped again from within itself.
    if (const std::string kept = KeepLettersAndDigits(text); kept != text) _input->SetTextWithoutNotify(kept);
    BaseAnalyticCall::LogEvent("changeUsername_input", LogOnce::Yes);
    Refresh();
}

// Submitting from the input comes here whatever state the buttons are in, so everything they
// depend on is checked again. The name is judged before the funds: an invalid one leads back to
// editing and never to the offer for missing gems.
void ChangeUsername::SetUsername() {
    const std::string name = _input->GetText();
    if (_requestPending || !_hasUpdatedRenameCooldownInformation || ModalDialogue::IsShowing()) return;
    if (JudgeUsername(name) != UsernameVerdict::Valid) return _input->BeginEditing();
    if (!HasNameTag() && !CanAffordRenaming())
        return Inventory::TriggerInsufficientFunds(Items::Gems, PriceOfRenaming());

    using Option = ModalDialogue::Option;
    // The dialogue may outlast the screen, so the screen is held through a Ref and tested before
    // use. The name is copied, so what is sent is what the dialogue showed, whatever the input
    // holds by then.
    const auto send = [screen = Ref(this), name] {
        if (screen) screen->SendUsername(name);
    };
    LoadedScene* scene = GetObject()->GetScene();
    // The current name gets a dialogue with nothing but OK, which sends no request.
    ModalDialogue* dialogue =
        name == Storage::Account->Username()
            ? ModalDialogue::ShowInScene("CHANGE_USERNAME/DUPLICATE_NAME_HEADER", "CHANGE_USERNAME/DUPLICATE_NAME_BODY",
                                         {}, {}, Option("MISC/OK"), scene)
            : ModalDialogue::ShowInScene("CHANGE_USERNAME/CONFIRMATION_HEADER", "CHANGE_USERNAME/CONFIRMATION_BODY",
                                         Option("MISC/YES", send), Option("MISC/NO"), {}, scene);
    if (dialogue) dialogue->SetDescriptionParams({{"NAME", name}});
}

// Without a connection nothing has changed yet, and the player can submit again. Otherwise the
// pending mark is set before Refresh, which then locks the button and shows the text that asks to
// wait.
void ChangeUsername::SendUsername(const std::string& name) {
    if (!NetworkWarning::RequireConnection()) return;
    _requestPending = true;
    Refresh();
    SocialServer::Instance().SendRequest(ChangeUsernameRequest{name});
}

void ChangeUsername::OnSuccess(const Request*, const Response& response) {
    if (const auto* cooldown = response.As<GetRenameCooldownTimeLeftResponse>()) {
        _hasUpdatedRenameCooldownInformation = true;
        // The remaining seconds become an end on the local clock, so the countdown needs no
        // further requests: 3600 seconds received 100 seconds after launch end at 3700.
        _cooldownEnd = FrameTime::Now().SinceLaunch + cooldown->SecondsLeft;
        _loadingView->SetActive(false);
        _customizeNameContent->SetActive(true);
        Refresh();
        // Comes after Refresh, which decides from the new cooldown whether the input can be used.
        if (_input->IsInteractable() && _input->GetText().empty()) _input->BeginEditing();
    } else if (response.As<ChangeUsernameResponse>()) {
        _requestPending = false;
        Refresh();
        BaseAnalyticCall::LogEvent("set_username_success", LogOnce::Yes);
        PlayUiSound("ClaimMinor");
        _onSuccesfullySetNewUsername.Raise();
        // A change can bring a new cooldown, which only the server's answer tells.
        AskForCooldown();
    }
}

void ChangeUsername::OnError(const Request*, const Response& response) {
    if (!response.As<ChangeUsernameResponse>()) return;
    _requestPending = false;
    Refresh();
    // Shown after Refresh, whose own message would otherwise replace it. It stays until the next
    // Refresh, for example when the player types.
    if (response.ErrorCode == ChangeUsernameResponse::ProfanityErrorCode)
        ShowMessage("SETTINGS/PROFANITY_BODY", _errorTextColor);
}

// The cooldown tells whether the name was changed all the same.
void ChangeUsername::OnLost(const Request& lost) {
    if (!lost.As<ChangeUsernameRequest>()) return;
    _requestPending = false;
    AskForCooldown();
    Refresh();
}

void ChangeUsername::Refresh() {
    // Stored first, because UpdateErrorText reads it at the end and OnFrame compares against it.
    _shownCooldown = GetCooldownSecondsLeft();
    const bool isAllowed = _shownCooldown == 0;
    if (!isAllowed) _input->SetTextWithoutNotify("");
    _input->SetInteractable(isAllowed);
    _inputPlaceholderTextLocalize->SetTerm(isAllowed ? "CHANGE_USERNAME/SET_YOUR_USERNAME"
                                                     : "CHANGE_USERNAME/INPUT_CD");

    // During a cooldown the gem button is the visible one, even for a player with a name tag.
    const bool isFree = isAllowed && HasNameTag();
    _freeButton->GetObject()->SetActive(isFree);
    _gemButton->GetObject()->SetActive(!isFree);
    (isFree ? _freeButton : _gemButton)
        ->SetIsInteractable(!_requestPending && JudgeUsername(_input->GetText()) == UsernameVerdict::Valid);
    _currencies->SetActive(!isFree);
    _disclaimerInfoText->SetTerm(HasNameTag() ? "CHANGE_USERNAME/CHANGE_FREE" : "CHANGE_USERNAME/CHANGE_GEMS");
    _gemCost->SetText(ToText(PriceOfRenaming()));
    _gemCost->SetColor(CanAffordRenaming() ? _affordColor : _cannotAffordColor);
    UpdateErrorText();
}

// The first case that applies wins: a pending request, then the cooldown, then the verdict on the
// name. An empty input shows the default text and no error, so the player isn't told off before
// typing.
void ChangeUsername::UpdateErrorText() {
    if (_requestPending) return ShowMessage("MISC/PLEASE_WAIT", _okTextColor);
    if (_shownCooldown > 0) {
        _errorLabel->SetParameter("TIME", CooldownTimeText(_shownCooldown));
        return ShowMessage("CHANGE_USERNAME/COOLDOWN", _okTextColor);
    }
    const std::string name = _input->GetText();
    const UsernameVerdict verdict = JudgeUsername(name);
    if (name.empty() || verdict == UsernameVerdict::Valid) return ShowMessage(_defaultNameTerm, _okTextColor);
    ShowMessage(verdict == UsernameVerdict::TooShort   ? "CHANGE_USERNAME/TOO_SHORT"
                : verdict == UsernameVerdict::TooLong  ? "CHANGE_USERNAME/TOO_LONG"
                : verdict == UsernameVerdict::TooManyW ? "CHANGE_USERNAME/TOO_MANY_W"
                                                       : "CHANGE_USERNAME/TOO_MANY_DIGITS",
                _errorTextColor);
}

void ChangeUsername::ShowMessage(const std::string& term, Color color) {
    _errorLabel->SetTerm(term);
    _errorLabel->SetColor(color);
}

}  // namespace Vantrell::Game
