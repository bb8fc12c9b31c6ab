/*
 * Takes a line from the field or from the system's keyboard, cleans it and hands it to the derived
 * controller's TrySend. Both ways meet in OnSubmitInput, and CanChat is asked again there, since
 * it may have changed since the typing began. The typing state goes through SetTyping, which turns
 * its changes into OnBeginInput and OnEndInput.
 */
#include "ui/social/chat/chat_input.h"

#include "foundation/text/input_checker.h"
#include "foundation/text/whitespace.h"
#include "model/account/player_account.h"
#include "model/storage.h"
#include "platform/canvas/safe_setters.h"
#include "platform/device/application.h"
#include "platform/objects/object_fields.h"
#include "widgets/labels/mobile_keyboard_controller.h"
#include "widgets/labels/sole_field.h"

namespace Vantrell::Game {

const ObjectType<ChatInputController> ChatInputController::Type{
    "ChatInputController",
    Required<&ChatInputController::_chatButton>(),
    Required<&ChatInputController::_inputContainer>(),
    Required<&ChatInputController::_mobileInputHandler>(),
    Required<&ChatInputController::_input>(),
    Field<&ChatInputController::_chatAvailableInfo>(),
    Field<&ChatInputController::_chatList>(),
    Operation<&ChatInputController::ShowMobileKeyboard>(),
    Operation<&ChatInputController::Submit>(),
};

std::string ChatInputController::Sanitise(std::string_view text) {
    return Utils::InputChecker::CheckInputString(text, /*onlyAllowLettersAndDigits=*/false, /*checkArabic=*/true,
                                                 /*allowHashTag=*/true, /*allowRichText=*/false, /*allowEmoji=*/true,
                                                 nullptr);
}

void ChatInputController::OnEnable() {
    const bool hasTouchScreen = Current<Application>().HasTouchScreen();
    _mobileInputHandler->SetActive(hasTouchScreen);
    _input->SetInteractable(!hasTouchScreen);
    _enter = _input->OnSubmit.Subscribe([this](const std::string& text) {
        OnSubmitInput(text);
        _input->BeginEditing();  // the next line needs no click
    });
    SetContainerVisibility();
}

void ChatInputController::OnDisable() {
    _enter.End();
    CloseKeyboard();
}

// An empty field that merely has the caret is no sign that a line is coming.
void ChatInputController::OnFrame() {
    if (IsSoleField()) KeepTypingIn(*_input);
    // On a touch screen the field is not interactable and the keyboard's callbacks keep the state;
    // without this check the next frame would end the typing that ShowMobileKeyboard began.
    if (_input->IsInteractable()) SetTyping(_input->IsEditing() && !_input->GetText().empty());
}

void ChatInputController::SetContainerVisibility() {
    const bool canChat = CanChat();
    if (!canChat) CloseKeyboard();
    _chatButton->SetIsInteractable(canChat);
    _inputContainer->SetActive(canChat && !IsOptedOut());
    if (_chatList) {
        // Stored once, before the first overwrite. Reading it on a later call could pick up the
        // centring that this method itself had set.
        if (!_chatContentGravity) _chatContentGravity = _chatList->GetGravity();
        _chatList->SetGravity(canChat ? *_chatContentGravity : ContentGravity::Center);
    }
    ShowInfoContainers();
}

bool ChatInputController::IsOptedOut() const { return Storage::Account->GetAccountSetting(AccountSetting::ChatOptOut); }

void ChatInputController::ShowInfoContainers() { Utils::Extensions::SafeSetActive(_chatAvailableInfo, !CanChat()); }

// The keyboard is closed before this component goes, so its callbacks never outlive it.
void ChatInputController::ShowMobileKeyboard() {
    if (!CanChat()) return;
    // Opening the keyboard counts as typing even with an empty field, unlike in OnFrame.
    SetTyping(true);
    MobileKeyboardController::OpenKeyboard([this](const std::string& text) { SetInputText(text); },
                                           [this](const std::string& text) { OnSubmitInput(text); },
                                           [this](const std::string&) { SetTyping(false); }, _input->GetText(),
                                           AllowMultilineInput());
}

void ChatInputController::OnSubmitInput(const std::string& text) {
    const std::string message = Utils::StringUtils::Trim(Sanitise(text));
    // A refused line goes back as it was typed, not as it was cleaned. A line of blanks is neither
    // sent nor put back, but the keyboard closes all the same.
    if (!message.empty() && CanChat()) SetInputText(TrySend(message) ? "" : text);
    CloseKeyboard();
}

void ChatInputController::SetTyping(bool isTyping) {
    // Only a change gets through: true, true, false calls OnBeginInput once and OnEndInput once,
    // so OnFrame can report the state on each frame.
    if (std::exchange(_isTyping, isTyping) == isTyping) return;
    isTyping ? OnBeginInput() : OnEndInput();
}

void ChatInputController::CloseKeyboard() {
    // Has to look at the state before the next line resets it, or the keyboard would never be
    // cleared.
    if (_isTyping) MobileKeyboardController::Clear();
    SetTyping(false);
}

}  // namespace Vantrell::Game
