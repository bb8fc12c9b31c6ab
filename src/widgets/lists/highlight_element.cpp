/*
 * Shows or hides a selection mark, either by playing a tagged sequencer or at once. The last
 * requested state is remembered, so that repeated requests cost nothing.
 */
#include "widgets/lists/highlight_element.h"

namespace Vantrell::Game {

void HighlightElement::SetHighlight(bool selected) {
    // The request is stored even without a manager. An empty _prevSelected equals neither true nor
    // false, so the first request always passes.
    if (std::exchange(_prevSelected, selected) == selected || !_sequencerManager) return;
    _sequencerManager->CompleteSequencers();
    Core::Sequencer* change = Utils::Extensions::TryGetSequencerWithTag(
        *_sequencerManager, selected ? SelectionInSequencerTag : SelectionOutSequencerTag);
    if (!change) return;
    if (selected) ScaleHighlight(1);
    change->Play();
}

void HighlightElement::HardSetSelection(bool selected) {
    if (_prevSelected == selected) return;
    SetHighlight(selected);
    // Ends the sequencer just started, so that the scale set next is the last word.
    if (_sequencerManager) _sequencerManager->CompleteSequencers();
    ScaleHighlight(selected ? 1 : 0);
}

bool HighlightElement::IsHighlighted() const {
    return _selectionHighlight && _selectionHighlight->GetTransform().GetLocalScale() != Vector3();
}

void HighlightElement::ScaleHighlight(float scale) const {
    if (_selectionHighlight) _selectionHighlight->GetTransform().SetLocalScale({scale, scale, scale});
}

}  // namespace Vantrell::Game
