/*
 * Takes typed text from the device's keyboard and reports it through callbacks. OpenKeyboard gives
 * them to the single instance, which must have been created before, and OnFrame asks the entry for
 * its status and calls the one that fits.
 */
#include "widgets/labels/mobile_keyboard_controller.h"

#include "foundation/log.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<MobileKeyboardController> MobileKeyboardController::Type{"MobileKeyboardController"};

void MobileKeyboardController::OnCreate() {
    if (_instance) Core::Log::Loggers::System.Error("Error! Already have a mobile keyboard controller instance");
    // A second instance is reported but takes over all the same.
    _instance = this;
}

void MobileKeyboardController::OpenKeyboard(Callback onChange, Callback onSubmit, Callback onCancel, std::string input,
                                            bool multiline) {
    if (!_instance) return Core::Log::Loggers::System.Error("Error! No mobile keyboard controller instance");
    // An entry that is still open is replaced, and its callbacks are dropped without being called.
    _instance->_onChange = std::move(onChange);
    _instance->_onSubmit = std::move(onSubmit);
    _instance->_onCancel = std::move(onCancel);
    _instance->_mobileKeyboard =
        std::make_unique<TextEntry>(std::move(input), TextEntryRules{.IsMultiline = multiline});
}

void MobileKeyboardController::Clear() {
    if (_instance) _instance->ClearAll();
}

void MobileKeyboardController::ClearAll() {
    _mobileKeyboard.reset();
    _onChange = _onSubmit = _onCancel = nullptr;
    _wipString.clear();
}

// The callbacks are copies and come last, so that each may open the keyboard again or clear it.
void MobileKeyboardController::OnFrame() {
    if (!_mobileKeyboard) return;
    using enum TextEntry::Status;
    const TextEntry::Status status = _mobileKeyboard->GetStatus();
    // Cancelling hands back the last text seen while typing.
    const std::string text = status == Canceled ? _wipString : _mobileKeyboard->GetText();
    // While the focus is lost nothing is reported and the entry stays. The remembered text begins
    // empty, so a first visible text that is not empty counts as a change.
    if (status == LostFocus || (status == Visible && text == _wipString)) return;

    const Callback callback = status == Visible ? _onChange : status == Done ? _onSubmit : _onCancel;
    _wipString = text;
    // Done and Canceled both end the entry.
    if (status != Visible) ClearAll();
    if (callback) callback(text);
}

}  // namespace Vantrell::Game
