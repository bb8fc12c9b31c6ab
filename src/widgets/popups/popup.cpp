/*
 * A titled panel whose back button is visible while OnBackActionEvent has a handler. Setting a
 * back action replaces the handlers, and an empty one falls back to the default.
 */
#include "widgets/popups/popup.h"

#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<Popup> Popup::Type{
    "Popup",
    Field<&Popup::_backButton>(),
    Field<&Popup::_title>(),
    Operation<&Popup::OnBackButton>(),
};

void Popup::SetTitleTerm(const std::string& term, const TermParameters& pairs) {
    if (!_title) return;
    _title->SetTerm(term);
    _title->SetParameters(pairs);
}

void Popup::SetBackAction(std::function<void()> action) {
    if (!action) action = _defaultAction;
    // This also drops handlers that others added to the event themselves.
    OnBackActionEvent.Clear();
    if (action) OnBackActionEvent.Add(std::move(action));
    if (_backButton) _backButton->SetActive(OnBackActionEvent.HasHandlers());
}

void Popup::SetDefaultAction(std::function<void()> action) {
    _defaultAction = std::move(action);
    // A back action in force stays; the new default waits for the next empty SetBackAction.
    if (!OnBackActionEvent.HasHandlers()) SetBackAction({});
}

}  // namespace Vantrell::Game
