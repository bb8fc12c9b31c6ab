// What opens and closes the templates Widgets/Popup and Widgets/Screen.
#pragma once

#include "platform/canvas/canvas_group.h"
#include "widgets/button/qelm_button.h"
#include "widgets/sequencer/sequencer.h"

namespace Vantrell::Game {

// A window over its screen, open while its object is active. It pops in whenever that becomes so.
class PopupWindow final : public Component {
public:
    static const ObjectType<PopupWindow> Type;

    void Open();  // also turns back one that is closing
    void Close();
    bool IsOpen() const { return GetObject()->IsActiveSelf() && !_isClosing; }

    AuthoredEvent<> OnClosed;  // once it is out of sight

private:
    void OnEnable() override;
    void OnDisable() override;
    void OnLateFrame() override;

    Ref<CanvasGroup> _window;
    Ref<CanvasGroup> _backdrop;
    Ref<Core::Sequencer> _opening;
    Ref<Core::Sequencer> _closing;
    bool _isClosing = false;
};

// A tap on its object does what the close button does. A window without that button can't be left this way.
class PopupBackdrop final : public Component, public PointerHandler {
public:
    static const ObjectType<PopupBackdrop> Type;
    void OnPointerUp(const PointerEvent& pointer) override;

private:
    Ref<QelmButton> _closeButton;
};

// Closes the scene in which it lies. A button beside it sounds like one that closes.
class CloseSceneOnClick final : public Component, public ClosesOnClick {
public:
    static const ObjectType<CloseSceneOnClick> Type;
    void CloseScreen();
};

}  // namespace Vantrell::Game
