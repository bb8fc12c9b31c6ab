/*
 * A click on a tab calls Show with its index, which selects that tab and its page and turns off
 * the others; the two lists are matched by position alone.
 */
#include "ui/common/button/tabbed_pages.h"

#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<TabbedPages> TabbedPages::Type{
    "TabbedPages",
    Field<&TabbedPages::_tabs>(),
    Field<&TabbedPages::_pages>(),
    Operation<&TabbedPages::Show>(),
    CheckedBy<&TabbedPages::Check>(),
};

void TabbedPages::Check(JsonMistakes& mistakes) const {
    if (_pages.size() != _tabs.size()) mistakes.Add("_pages", "one for each tab was expected");
}

void TabbedPages::OnCreate() {
    // The index is captured by value, since the loop is over before a click comes.
    for (int i = 0; i < std::ssize(_tabs); ++i)
        _clicks.push_back(_tabs[i]->OnPointerUpCallback.Subscribe([this, i] { Show(i); }));
}

void TabbedPages::Show(int index) {
    for (int i = 0; i < std::ssize(_tabs); ++i) {
        i == index ? _tabs[i]->ToggleSelect() : _tabs[i]->ToggleDeselect();
        // With fewer pages than tabs, at() throws here; Check reports that mismatch.
        _pages.at(i)->SetActive(i == index);
    }
}

void TabbedPages::SetIsInteractable(bool interactable) {
    for (QelmButton* tab : _tabs) tab->SetIsInteractable(interactable);
}

}  // namespace Vantrell::Game
