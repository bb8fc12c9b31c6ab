// The keys, and who is being typed for. The back key of a phone is Escape:
//   if (Keyboard::Get().WasPressed(Key::Escape)) GoBack();
// While a TextEntry is open it gets all keys, and nobody else sees them pressed.
#pragma once

#include <vector>

#include "foundation/event.h"
#include "platform/frame/frame_system.h"
#include "platform/window/input_event.h"

namespace Vantrell {

class TextEntry;

class Keyboard final : public FrameSystem {
public:
    static const FrameSystemType<Keyboard> Type;
    static Keyboard& Get();

    // A key by its name, or by its letter in lower case.
    struct AnyKey {
        AnyKey(Key key) : key(key) {}
        AnyKey(char32_t letter) : letter(letter) {}
        bool operator==(const AnyKey&) const = default;
        Key key = Key::Other;
        char32_t letter = 0;
    };
    bool WasPressed(AnyKey key) const;  // in this frame; a held key that repeats doesn't count
    bool IsHeld(AnyKey key) const;
    Event<AnyKey, bool> OnKey;  // it went down, or up

    void Run(FrameStage stage) override;

private:
    friend class TextEntry;

    std::vector<AnyKey> _pressed, _held;
    TextEntry* _entry = nullptr;
};

}  // namespace Vantrell
