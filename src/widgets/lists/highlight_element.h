// The mark on the chosen element of a list, as a field of that element's component. It comes and goes with the
// sequencers tagged "on" and "off".
//   "_highlight": {"_selectionHighlight": "#frame", "_sequencerManager": "#card"}
#pragma once

#include <optional>

#include "platform/canvas/graphic.h"
#include "widgets/sequencer/sequencer.h"

namespace Vantrell::Game {

class HighlightElement {
public:
    static constexpr std::string_view SelectionInSequencerTag = "on", SelectionOutSequencerTag = "off";

    // Both do nothing when that was the last thing asked for.
    void SetHighlight(bool selected);
    void HardSetSelection(bool selected);  // without the animation
    bool IsHighlighted() const;

    static constexpr auto Fields() {
        return FieldList(Field<&HighlightElement::_selectionHighlight>(),
                         Field<&HighlightElement::_sequencerManager>());
    }

private:
    void ScaleHighlight(float scale) const;

    Ref<Graphic> _selectionHighlight;
    Ref<Core::SequencerManager> _sequencerManager;
    std::optional<bool> _prevSelected;
};

}  // namespace Vantrell::Game
