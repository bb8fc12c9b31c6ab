// The player's inbox: the server's messages, and after them the client's own, which remind of chests that wait to be
// opened. A message may bring a reward, and may ask the main menu for a popup.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/collections/callback_list.h"
#include "foundation/json/fields.h"
#include "model/items/item_counts.h"

namespace Vantrell::Game {

struct DirectMessageActionType {
    static constexpr std::string_view None = "None";
    static constexpr std::string_view ElitesRewardPopup = "ElitesRewardPopup";
};

struct DirectMessageAction {
    std::string ActionType;
    RawJson ActionData;

    static constexpr auto Fields() {
        return FieldList(Field("actionType", &DirectMessageAction::ActionType),
                         Field("actionData", &DirectMessageAction::ActionData));
    }
};

struct DirectMessage {
    static constexpr std::string_view Sender = "Vantrell";

    bool HasUnclaimedReward() const { return !Reward.empty() && !RewardClaimed; }
    bool IsFake() const;  // the client has made it

    std::string Id;
    bool Read = false;
    int64_t TimeStamp = 0;  // Unix milliseconds
    std::string Subject;    // a term or a text, as the next two
    std::string Body;
    std::string Highlight;
    ItemCounts Reward;
    bool RewardClaimed = false;
    std::optional<DirectMessageAction> Action;

    static constexpr auto Fields() {
        return FieldList(Field("_id", &DirectMessage::Id), Field("a", &DirectMessage::Read),
                         Field("b", &DirectMessage::TimeStamp), Field("c", &DirectMessage::Subject),
                         Field("d", &DirectMessage::Body), Field("e", &DirectMessage::Highlight),
                         Field("f", &DirectMessage::Reward), Field("g", &DirectMessage::RewardClaimed),
                         Field("h", &DirectMessage::Action));
    }
};

class DirectMessages {
public:
    using Message = std::shared_ptr<DirectMessage>;

    void Set(std::vector<Message> messages);  // all of the server's; the client's own stay
    void Add(Message message) { Messages.Add(std::move(message)); }
    bool Delete(const DirectMessage& message);

    int Count() const { return Messages.Count(); }
    Message TryFind(std::string_view id) const;  // null when there is none
    int GetUnreadMessageCount() const;           // with those whose reward waits

    void AddFake(const Message& message);
    void ClearFakeMessages();
    bool IsFake(const DirectMessage& message) const;
    // One reminder for each, in place of the client's messages so far. Those for the same chests stay.
    void HandleUnclaimedLootChests();

    void ProcessMessagesForActions();
    static bool TryHandleDirectMessageAction(const Message& message);

    Utils::CallbackList<Message> Messages;

private:
    Utils::CallbackList<Message> _fauxMessages;  // each is in Messages too
};

}  // namespace Vantrell::Game
