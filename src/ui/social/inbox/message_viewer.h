// An open letter, in place of the inbox's sections. While its reward waits it can be claimed, and only then deleted.
#pragma once

#include <memory>

#include "platform/text/text.h"

namespace Vantrell::Game {

class MessageElement;
class Popup;
struct DirectMessage;

class MessageViewer final : public Component {
public:
    static const ObjectType<MessageViewer> Type;

    void Set(std::shared_ptr<DirectMessage> message);
    void Hide() { SetActive(false); }

    void ClaimItems();
    void Delete();

private:
    void OnEnable() override;
    void OnLateFrame() override;
    void OnDisable() override;
    void SetActive(bool active);
    void PopulateAttachments();

    Ref<SceneObject> _main;
    Ref<MessageElement> _header;
    Ref<Text> _body, _highlight;
    Ref<SceneObject> _attachments, _itemContainer, _itemTemplate;
    Ref<SceneObject> _claimButton, _deleteButton;

    std::shared_ptr<DirectMessage> _message;
    Ref<Popup> _popup;
};

}  // namespace Vantrell::Game
