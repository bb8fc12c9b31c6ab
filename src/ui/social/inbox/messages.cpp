/*
 * Lists the player's messages as rows, opens one in the MessageViewer and sends the requests that
 * reading, claiming and deleting call for. A tap goes from MessageElement::Open to the Messages
 * section above the row, which marks the message as read and hands it to the viewer; the viewer
 * calls back to the static Claim and Delete. They share the records in Storage::DirectMessages,
 * whose change event refreshes the rows.
 */
#include "ui/social/inbox/messages.h"

#include "app/online/player_choices.h"
#include "app/online/social_server.h"
#include "foundation/text/durations.h"
#include "foundation/text/terms.h"
#include "foundation/time/clock.h"
#include "model/items/item_kinds.h"
#include "model/messages/friends.h"
#include "model/messages/purchases.h"
#include "model/storage.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "ui/rewards/item_reward.h"
#include "ui/social/inbox/message_viewer.h"
#include "widgets/screens/network_warning.h"

namespace Vantrell::Game {

namespace {

// The client's own message reminds of chests that the player has already.
std::vector<Request> RequestsToClaim(const DirectMessage& message) {
    if (!message.IsFake()) return {ClaimDirectMessageRewardRequest{message.Id}};
    std::vector<Request> requests;
    // An entry that is a loot chest gives one request and others are passed over: a chest and some
    // other item give one request, and a reward without chests gives an empty list.
    for (const auto& [productId, amount] : message.Reward) {
        if (ItemKinds::IsLootChest(productId))
            requests.emplace_back(ApplyProductRequest{productId, "DM", "Fallback Inbox Chest"});
    }
    return requests;
}

}  // namespace

const ObjectType<Messages> Messages::Type{"Messages", InboxContainer::Type, Required<&Messages::_messageViewer>()};

Utils::CallbackList<DirectMessages::Message>& Messages::GetEntries() const { return Storage::DirectMessages->Messages; }

void Messages::InitializeElement(int index, SceneObject& row) {
    row.GetComponent<MessageElement>()->Set(GetEntries()[index]);
}

void Messages::Open(DirectMessages::Message message) {
    // Set before the notification, because its listeners draw the rows from this field.
    message->Read = true;
    // Only a record has changed and not the list itself, so the event has to be raised by hand.
    GetEntries().ForceNotifyChanged();
    _messageViewer->Set(message);
    if (!message->IsFake()) SendChoice(ReadDirectMessageRequest{message->Id});
}

void Messages::Claim(const DirectMessage& message) {
    if (!NetworkWarning::RequireConnection()) return;
    const std::vector<Request> requests = RequestsToClaim(message);
    // front() needs at least one request, and the client's own message may have given none.
    if (!requests.empty()) ItemReward::Prewarm(requests.front());
    for (const Request& request : requests) SocialServer::Instance().SendRequest(request);
}

bool Messages::Delete(const DirectMessage& message) {
    if (!NetworkWarning::RequireConnection()) return false;
    if (!message.IsFake()) SendChoice(DeleteDirectMessageRequest{message.Id});
    // Comes last, since the list gives up its share of the record here. The caller must hold one
    // of its own, as the viewer does, for the reference to stay valid.
    Storage::DirectMessages->Delete(message);
    return true;
}

const ObjectType<MessageElement> MessageElement::Type{
    "MessageElement",
    Field<&MessageElement::_contentReadContainer>(),
    Field<&MessageElement::_contentUnreadContainer>(),
    Field<&MessageElement::_gift>(),
    Required<&MessageElement::_sender>(),
    Required<&MessageElement::_timeStamp>(),
    Required<&MessageElement::_topic>(),
    Operation<&MessageElement::Open>(),
};

void MessageElement::Set(DirectMessages::Message message) {
    using namespace Utils::Extensions;
    const TimeSpan age = Current<Clock>().UtcNow() - DateTime::FromUnixMilliseconds(message->TimeStamp);
    // A message that has been read still counts as open business while its gift waits.
    const bool isDealtWith = message->Read && !message->HasUnclaimedReward();
    _sender->SetText(std::string(DirectMessage::Sender));
    _topic->SetText(TryApplyTranslation(message->Subject));
    // A device clock that runs behind makes the age negative: -5.0 becomes 0. Fractions are cut,
    // so 59.9 becomes 59.
    const auto seconds = static_cast<int64_t>(std::max(age.TotalSeconds(), 0.0));
    _timeStamp->SetText(Utils::StringUtils::GetTranslatedTerm("DIRECT_MESSAGES/AGE", "TIME",
                                                              Utils::StringUtils::FormatTimeShort(seconds)));
    // This object and the next two aren't Required, so a template may leave them out, while the
    // texts above are used directly and must be there.
    SafeSetActive(_contentReadContainer, isDealtWith);
    SafeSetActive(_contentUnreadContainer, !isDealtWith);
    SafeSetActive(_gift, message->HasUnclaimedReward());
    _message = std::move(message);
}

void MessageElement::Open() {
    // Without a Messages among its parents the element ignores the tap, so it can also serve
    // outside the list.
    if (auto* section = GetObject()->GetComponentInParent<Messages>()) section->Open(_message);
}

}  // namespace Vantrell::Game
