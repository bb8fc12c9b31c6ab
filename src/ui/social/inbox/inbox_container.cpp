/*
 * Keeps a section's header, rows and fold in step with the list that a subclass returns from
 * GetEntries. While the component is enabled, a change of that list runs Populate, which fills the
 * rows through the subclass's InitializeElement. IsToggled reads the fold from _container's active
 * flag, so SetExpanded sets that flag and the toggle together.
 */
#include "ui/social/inbox/inbox_container.h"

#include <algorithm>

#include "model/account/app_state.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "platform/touch/touch_input.h"

namespace Vantrell::Game {

const ObjectType<InboxContainer> InboxContainer::Type{
    "InboxContainer",
    Required<&InboxContainer::_content>(),
    Required<&InboxContainer::_placeholder>(),
    Required<&InboxContainer::_toggle>(),
    Required<&InboxContainer::_header>(),
    Required<&InboxContainer::_elementTemplate>(),
    Required<&InboxContainer::_container>(),
    Field<&InboxContainer::_maxElements>(),
    Operation<&InboxContainer::OnClick>(),
};

void InboxContainer::OnEnable() {
    _changes = GetEntries().OnChangedEvent.Subscribe([this] {
        TouchInput::Get().KeepDoublePressFrom(*GetObject());
        // Must be read before Populate, which switches the placeholder off: while it still shows,
        // the last fill found no entries.
        const bool isFirst = _placeholder->IsActiveSelf() && Count() > 0;
        if (isFirst) SetExpanded(!HasEntriesBelow());
        Populate();
    });
    Populate();
}

// Rows that unfold by themselves would push those that the player is about to press.
bool InboxContainer::HasEntriesBelow() const {
    const auto sections = GetObject()->GetParent()->GetComponentsInChildren<InboxContainer>();
    // The search starts at this section, so those before it in the list don't count.
    return std::any_of(std::ranges::find(sections, this), sections.end(),
                       [this](const InboxContainer* section) { return section != this && section->Count() > 0; });
}

void InboxContainer::Populate() {
    const int count = Count(), shown = std::min(count, _maxElements);
    _header->SetParameter("AMOUNT", count);
    while (_container->GetChildCount() < shown) _elementTemplate->Clone(_container);
    // Rows are reused and the surplus is hidden: with 12 entries and a maximum of 10 the header
    // says 12 above ten rows, and after a fall to 3 the last seven are switched off.
    for (int index = 0; SceneObject * row : _container->GetChildren()) {
        if (index < shown) InitializeElement(index, *row);
        row->SetActive(index++ < shown);
    }
    _content->SetActive(count > 0);
    _placeholder->SetActive(count == 0);
    if (count == 0) SetExpanded(true);
}

void InboxContainer::SetExpanded(bool isExpanded) {
    _container->SetActive(isExpanded);
    _toggle->SetSwitch(isExpanded);
}

void InboxContainer::OnClick() {
    if (Count() == 0) return;
    SetExpanded(!IsToggled());
    TouchInput::Get().KeepDoublePressFrom(*GetObject());
    // IsToggled gives the new state by now, so only unfolding is remembered.
    if (IsToggled()) Storage::AppState->LastExpandedInboxContainer.Set(InboxIndex());
}

}  // namespace Vantrell::Game
