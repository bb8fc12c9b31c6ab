#include "model/social/direct_messages.h"

#include <algorithm>

#include "foundation/services/chance.h"
#include "foundation/time/clock.h"
#include "model/hooks.h"
#include "model/items/inventory.h"
#include "model/season/elites_reward.h"
#include "model/storage.h"

namespace Vantrell::Game {

using Core::Log::Loggers;

namespace {

using Message = DirectMessages::Message;

auto HasId(std::string id) {
    return [id = std::move(id)](const Message& message) { return message->Id == id; };
}

std::string NewGuid() {
    std::string guid = "xxxxxxxx-xxxx-4xxx-8xxx-xxxxxxxxxxxx";
    for (char& digit : guid) {
        if (digit == 'x') digit = "0123456789abcdef"[Current<Chance>().Next(16)];
    }
    return guid;
}

Message ChestReminder(int chestId) {
    auto message = std::make_shared<DirectMessage>();
    message->Id = NewGuid();
    message->TimeStamp = UnixNow();
    message->Subject = "DIRECT_MESSAGES/UNCLAIMED_CHEST_SUBJECT";
    message->Body = "DIRECT_MESSAGES/UNCLAIMED_CHEST_BODY";
    message->Highlight = "DIRECT_MESSAGES/UNCLAIMED_CHEST_HIGHLIGHT";
    message->Reward = {{chestId, 1}};
    return message;
}

std::optional<ElitesRewardActionData> TryReadElitesReward(const DirectMessage& message) {
    if (!message.Action || message.Action->ActionType != DirectMessageActionType::ElitesRewardPopup) return {};
    try {
        return ReadJson<std::optional<ElitesRewardActionData>>(message.Action->ActionData.json,
                                                               "message " + message.Id);
    } catch (const JsonError& error) {
        Loggers::System.Error("Failed to parse {0}: {1}", "ElitesRewardActionData", error);
        return {};
    }
}

int PopupPriority(ElitesLeagueType league) {
    return league == ElitesLeagueType::Global ? 820 : league == ElitesLeagueType::Division ? 810 : 0;
}

}  // namespace

bool DirectMessage::IsFake() const { return Storage::DirectMessages->IsFake(*this); }

void DirectMessages::Set(std::vector<Message> messages) {
    std::erase(messages, nullptr);
    messages.insert(messages.end(), _fauxMessages.begin(), _fauxMessages.end());
    Messages.ChangeTo(std::move(messages));
    ProcessMessagesForActions();
}

bool DirectMessages::Delete(const DirectMessage& message) {
    const auto isIt = HasId(message.Id);
    _fauxMessages.Remove(isIt);
    if (Messages.Remove(isIt)) return true;
    Loggers::System.Warn("Tried to delete unknown message of id: {0}", message.Id);
    return false;
}

Message DirectMessages::TryFind(std::string_view id) const {
    if (!id.empty()) return Messages.Find(HasId(std::string(id)));
    Loggers::System.Error("Tried to find message with empty id.");
    return nullptr;
}

int DirectMessages::GetUnreadMessageCount() const {
    return Messages.CountAll([](const Message& message) { return !message->Read || message->HasUnclaimedReward(); });
}

void DirectMessages::AddFake(const Message& message) {
    _fauxMessages.Add(message);
    Messages.Add(message);
}

void DirectMessages::ClearFakeMessages() {
    Messages.RemoveAll([&](const Message& message) { return IsFake(*message); });
    _fauxMessages.Clear();
}

bool DirectMessages::IsFake(const DirectMessage& message) const { return _fauxMessages.Contains(HasId(message.Id)); }

void DirectMessages::HandleUnclaimedLootChests() {
    constexpr int most = 100;  // whatever the server says, the inbox stays one that can be opened
    std::vector<Message> reminders;
    for (const int chestId : Storage::Inventory->GetKeysWhere(ItemKinds::IsLootChest)) {
        const int count = Storage::Inventory->GetItemCount(chestId);
        for (int i = 0; i < count && std::ssize(reminders) < most; ++i) reminders.push_back(ChestReminder(chestId));
    }
    const auto rewardOf = [](const Message& message) -> const ItemCounts& { return message->Reward; };
    if (std::ranges::equal(reminders, _fauxMessages, {}, rewardOf, rewardOf)) return;  // one may be open
    ClearFakeMessages();
    _fauxMessages.AddRange(reminders);
    Messages.AddRange(std::move(reminders));
}

void DirectMessages::ProcessMessagesForActions() {
    const std::vector<Message> messages = Messages.ToArray();
    std::for_each(messages.rbegin(), messages.rend(), TryHandleDirectMessageAction);
}

bool DirectMessages::TryHandleDirectMessageAction(const Message& message) {
    const auto reward = TryReadElitesReward(*message);
    if (!reward) return false;
    if (message->RewardClaimed) return true;
    const int priority = PopupPriority(reward->LeagueType);
    if (Current<Hooks>().IsPopupWaiting(priority)) return false;
    Current<Hooks>().QueuePopup(priority, [reward, id = message->Id] {
        // It may have been claimed meanwhile, or have come once more with another login.
        const Message current = Storage::DirectMessages->Messages.Find(HasId(id));
        if (current && !current->RewardClaimed) Current<Hooks>().ShowElitesEndOfSeason(*reward, *current);
    });
    return true;
}

}  // namespace Vantrell::Game
