/*
 * Turns the frame's input events, in their order, into held keys, pressed keys and typed text. The
 * pressed keys last for one run, the held ones until their release. An open entry is served first,
 * and presses then reach neither the pressed keys nor the event.
 */
#include "platform/touch/keyboard.h"

#include <algorithm>

#include "platform/frame/raise_safely.h"
#include "platform/frame/world.h"
#include "platform/touch/text_entry.h"
#include "platform/touch/touch_input.h"

namespace Vantrell {

// Before the touches: what was typed is there when a press on "Send" asks for it.
const FrameSystemType<Keyboard> Keyboard::Type({FrameStage::Input}, -1);

Keyboard& Keyboard::Get() { return Current<World>().Get<Keyboard>(); }

bool Keyboard::WasPressed(AnyKey key) const { return std::ranges::count(_pressed, key) > 0; }
bool Keyboard::IsHeld(AnyKey key) const { return std::ranges::count(_held, key) > 0; }

void Keyboard::Run(FrameStage) {
    _pressed.clear();
    for (const InputEvent& input : Current<World>().GetInput()) {
        const AnyKey key = input.key == Key::Other ? AnyKey(input.letter) : AnyKey(input.key);
        if (input.kind == InputEvent::Kind::Text && _entry) _entry->Insert(input.text);
        if (input.kind == InputEvent::Kind::KeyUp && std::erase(_held, key) > 0) RaiseSafely(OnKey, key, false);
        if (input.kind != InputEvent::Kind::KeyDown) continue;
        // Has to be asked before the key is added below, or each first press would look like a
        // repeat.
        const bool isRepeat = IsHeld(key);
        if (!isRepeat) _held.push_back(key);
        const bool isSecondEnter = key == Key::Enter && !isRepeat && TouchInput::Get().IsSecondEnter();
        if (_entry) {
            if (isSecondEnter) continue;
            if (key == Key::Enter) TouchInput::Get().TakeEnter(TouchInput::Get().GetSelected());
            // Repeats go in too, so a held Backspace goes on erasing. This may end the entry and
            // clear _entry; later events of the same frame then count as ordinary presses.
            _entry->Take(input);
        } else if (!isRepeat) {
            _pressed.push_back(key);
            RaiseSafely(OnKey, key, true);
        }
    }
}

}  // namespace Vantrell
