// Typing without a text field, as for a line of chat: the system's keyboard, told as three events. One such component
// lives for as long as the game does.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "platform/objects/component.h"
#include "platform/touch/text_entry.h"

namespace Vantrell::Game {

class MobileKeyboardController final : public Component {
public:
    static const ObjectType<MobileKeyboardController> Type;
    using Callback = std::function<void(const std::string& text)>;

    // The first frame reports `input` as a change. A cancelled entry reports the text of the last change.
    static void OpenKeyboard(Callback onChange, Callback onSubmit, Callback onCancel, std::string input,
                             bool multiline);
    static void Clear();  // closes the keyboard without calling anybody
    void ClearAll();

private:
    void OnCreate() override;
    void OnFrame() override;
    void OnDestroy() override { ClearAll(); }

    static inline Ref<MobileKeyboardController> _instance;
    Callback _onChange, _onSubmit, _onCancel;
    std::unique_ptr<TextEntry> _mobileKeyboard;
    std::string _wipString;  // as last reported
};

}  // namespace Vantrell::Game
