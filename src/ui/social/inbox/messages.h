// The section of the inbox with the game's own mail. Reading and deleting change the model at once, and a gift counts
// as claimed when the server has given it. The server is told, unless the client has made the message itself.
#pragma once

#include "model/social/direct_messages.h"
#include "ui/social/inbox/inbox_container.h"

namespace Vantrell::Game {

class MessageViewer;

class Messages final : public InboxContainer {
public:
    static const ObjectType<Messages> Type;

    void Open(DirectMessages::Message message);
    static void Claim(const DirectMessage& message);
    static bool Delete(const DirectMessage& message);  // offline it changes nothing, and answers false

private:
    Utils::CallbackList<DirectMessages::Message>& GetEntries() const override;
    void InitializeElement(int index, SceneObject& row) override;

    Ref<MessageViewer> _messageViewer;
};

// A message's row, and the head of the open letter.
class MessageElement final : public Component {
public:
    static const ObjectType<MessageElement> Type;

    void Set(DirectMessages::Message message);
    void Open();

private:
    Ref<SceneObject> _contentReadContainer, _contentUnreadContainer;  // unread: or its reward still waits
    Ref<SceneObject> _gift;
    Ref<Text> _sender, _timeStamp, _topic;

    DirectMessages::Message _message;
};

}  // namespace Vantrell::Game
