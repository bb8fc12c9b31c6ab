// A field with a button to search and one to empty it: the template Social/SearchBar.
#pragma once

#include <string>

#include "platform/touch/text_field.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {

class SearchBar final : public Component {
public:
    static const ObjectType<SearchBar> Type;

    void Search();  // an empty field gets the caret instead
    void OnStringUpdated(const std::string& text);
    std::string GetInputString() const { return _input->GetText(); }
    void Clear() { _input->SetText(""); }

    AuthoredEvent<const std::string&> OnSearchEvent, OnStringChangedEvent;

private:
    void OnEnable() override { UpdateClearButtonVisibility(); }
    void UpdateClearButtonVisibility() { _clearButton->SetIsInteractable(!GetInputString().empty()); }

    Ref<TextField> _input;
    Ref<QelmButton> _clearButton;
};

}  // namespace Vantrell::Game
