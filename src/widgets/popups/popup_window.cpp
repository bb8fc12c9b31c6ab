/*
 * Runs a popup by the active state of its object and two sequencers. Open only switches the object
 * on, and OnEnable then resets the window and plays the opening. Close starts the closing, and
 * OnLateFrame waits for its end before it switches the object off and tells the listeners.
 */
#include "widgets/popups/popup_window.h"

#include "app/screens/scene_manager.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<PopupWindow> PopupWindow::Type{
    "PopupWindow",
    Required<&PopupWindow::_window>(),
    Required<&PopupWindow::_backdrop>(),
    Required<&PopupWindow::_opening>(),
    Required<&PopupWindow::_closing>(),
    Field<&PopupWindow::OnClosed>(),
    Operation<&PopupWindow::Open>(),
    Operation<&PopupWindow::Close>(),
};

const ObjectType<PopupBackdrop> PopupBackdrop::Type{"PopupBackdrop", Required<&PopupBackdrop::_closeButton>()};

const ObjectType<CloseSceneOnClick> CloseSceneOnClick::Type{"CloseSceneOnClick",
                                                            Operation<&CloseSceneOnClick::CloseScreen>()};

void PopupWindow::Open() {
    // Switching off first lets OnDisable clear _isClosing and OnEnable run anew. An object that is
    // already active would otherwise just go on closing. OnClosed isn't raised on this path.
    if (_isClosing) GetObject()->SetActive(false);
    GetObject()->SetActive(true);
}

void PopupWindow::Close() {
    if (!IsOpen()) return;
    _isClosing = true;
    _window->SetTakesTouches(false);
    _opening->CompleteCurrentSequence();
    _closing->Play();
}

void PopupWindow::OnEnable() {
    // The opening ends at the values that it finds, and the last closing left them at nothing.
    _window->GetTransform().SetLocalScale({1, 1, 1});
    _window->SetTakesTouches(true);
    _backdrop->SetAlpha(1);
    _opening->Play();
}

void PopupWindow::OnDisable() { _isClosing = false; }

void PopupWindow::OnLateFrame() {
    if (!_isClosing || _closing->IsPlaying()) return;
    // Off before the event, so listeners find IsOpen false and may call Open at once.
    GetObject()->SetActive(false);
    OnClosed.Raise();
}

void PopupBackdrop::OnPointerUp(const PointerEvent& pointer) {
    // A tap that lands on a child, such as the window's content, has another Hit and closes
    // nothing.
    if (pointer.IsCancelled || pointer.Hit != GetObject()) return;
    if (_closeButton && _closeButton->IsWorking() && _closeButton->IsInteractable()) _closeButton->FakeClick();
}

void CloseSceneOnClick::CloseScreen() {
    const LoadedScene* own = GetObject()->GetScene();
    if (!own) return;
    const std::string name = own->GetName();
    const std::optional<Scene> screen = SceneManager::TryGetScene(name);
    // A scene that is no known screen, or that wasn't unloaded as one, is unloaded by its name.
    if (!screen || !SceneManager::Unload(*screen)) SceneManager::Unload(name);
}

}  // namespace Vantrell::Game
