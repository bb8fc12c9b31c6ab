// Where the player writes a line of chat: the template Chat/Page. A chat derives its own controller, which says whether
// the player can take part and where a line goes.
// With a touch screen a tap opens the system's keyboard; elsewhere the field itself is typed into, and Enter sends.
// Lines keep the order in which they were typed, since labels turn right-to-left scripts round by themselves.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/lists/scroller.h"
#include "platform/touch/text_field.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {

class ChatInputController : public Component {
public:
    static const ObjectType<ChatInputController> Type;

    static std::string Sanitise(std::string_view text);  // without tags

    void ShowMobileKeyboard();
    void SetInputText(const std::string& text) { _input->SetTextWithoutNotify(text); }
    void Submit() { OnSubmitInput(_input->GetText()); }
    void SetContainerVisibility();

protected:
    virtual bool CanChat() const = 0;
    virtual bool TrySend(const std::string& message) = 0;  // if not, the line stays in the field
    virtual bool IsOptedOut() const;                       // then there is no field
    virtual bool AllowMultilineInput() const { return true; }
    virtual bool IsSoleField() const { return true; }  // whatever is typed is meant for it
    virtual void OnBeginInput() {}
    virtual void OnEndInput() {}  // sent or not
    virtual void ShowInfoContainers();

    void OnEnable() override;
    void OnDisable() override;

    Ref<SceneObject> _chatAvailableInfo;  // tells why the player can't chat

private:
    void OnFrame() override;
    void OnSubmitInput(const std::string& text);
    void SetTyping(bool isTyping);
    void CloseKeyboard();

    Ref<QelmButton> _chatButton;
    Ref<SceneObject> _inputContainer;
    Ref<SceneObject> _mobileInputHandler;  // lies over the field
    Ref<TextField> _input;
    Ref<Scroller> _chatList;

    std::optional<ContentGravity> _chatContentGravity;  // as it was authored
    bool _isTyping = false;
    Subscription _enter;
};

}  // namespace Vantrell::Game
