/*
 * Passes what is typed into a text field on to whoever listens. OnStringUpdated sets the clear
 * button and then raises the change event, while Search raises its own event for text that isn't
 * empty. SearchBarConditionalVisibility follows the changes and reports them as one of two events,
 * for an empty or a filled bar.
 */
#include "ui/social/friends/search_bar.h"

#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<SearchBar> SearchBar::Type{
    "SearchBar",
    Required<&SearchBar::_input>(),
    Required<&SearchBar::_clearButton>(),
    Field<&SearchBar::OnSearchEvent>(),
    Field<&SearchBar::OnStringChangedEvent>(),
    Operation<&SearchBar::Search>(),
    Operation<&SearchBar::OnStringUpdated>(),
    Operation<&SearchBar::Clear>(),
};

void SearchBar::Search() {
    const std::string text = GetInputString();
    text.empty() ? _input->BeginEditing() : OnSearchEvent.Raise(text);
}

void SearchBar::OnStringUpdated(const std::string& text) {
    UpdateClearButtonVisibility();
    OnStringChangedEvent.Raise(text);
}

// For scene files: tells whether a bar is empty, at first and after each change.
class SearchBarConditionalVisibility final : public Component {
public:
    static const ObjectType<SearchBarConditionalVisibility> Type;

private:
    void OnEnable() override {
        // The text may have changed while nothing was subscribed, so the present state is told
        // first.
        OnSearchUpdated(_searchBar->GetInputString());
        _changes =
            _searchBar->OnStringChangedEvent.Subscribe([this](const std::string& text) { OnSearchUpdated(text); });
    }
    void OnDisable() override { _changes.End(); }
    // Raised at every change, even from "a" to "an", so listeners must bear hearing the same state
    // repeatedly.
    void OnSearchUpdated(const std::string& text) const { (text.empty() ? _onBarEmpty : _onBarNotEmpty).Raise(); }

    Ref<SearchBar> _searchBar;
    AuthoredEvent<> _onBarEmpty, _onBarNotEmpty;
    Subscription _changes;
};

const ObjectType<SearchBarConditionalVisibility> SearchBarConditionalVisibility::Type{
    "SearchBarConditionalVisibility",
    Required<&SearchBarConditionalVisibility::_searchBar>(),
    Field<&SearchBarConditionalVisibility::_onBarEmpty>(),
    Field<&SearchBarConditionalVisibility::_onBarNotEmpty>(),
};

}  // namespace Vantrell::Game
