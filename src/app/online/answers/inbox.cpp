/*
 * Keeps the stored inbox in step with the server's. A fetched inbox is first corrected by the
 * player's unanswered choices and then replaces the stored one, while a claim changes a single
 * message. Both ways end in DeleteServed, which removes popup messages whose reward is claimed.
 */
#include "app/online/answers/inbox.h"

#include "app/online/answer_table.h"
#include "app/online/answers/granting.h"
#include "app/online/player_choices.h"
#include "app/online/shared_records.h"
#include "app/online/social_server.h"
#include "model/messages/friends.h"
#include "model/storage.h"
#include "model/store/reward_map.h"

namespace Vantrell::Game {

namespace {

bool HasServed(const DirectMessage& message) {
    return message.RewardClaimed && message.Action &&
           message.Action->ActionType == DirectMessageActionType::ElitesRewardPopup;
}

void DeleteServed() {
    // Goes through a copy, because Delete changes the list during the loop.
    for (const DirectMessages::Message& message : Storage::DirectMessages->Messages.ToArray()) {
        if (!HasServed(*message)) continue;
        // The server is asked to delete only messages that aren't fake; fake ones are removed just
        // here.
        if (!message->IsFake()) SocialServer::Instance().SendRequest(DeleteDirectMessageRequest{message->Id});
        Storage::DirectMessages->Delete(*message);
    }
}

// What was asked for before the player had read a letter, or thrown it away, doesn't know of that.
void RefreshInbox(Answer<GetDirectMessageInboxResponse> inbox) {
    std::vector<DirectMessage>& letters = inbox->Messages;
    std::erase_if(letters,
                  [](const auto& letter) { return IsChoiceUnanswered(DeleteDirectMessageRequest{letter.Id}); });
    // With |= a message the server knows as read stays read.
    for (DirectMessage& letter : letters) letter.Read |= IsChoiceUnanswered(ReadDirectMessageRequest{letter.Id});
    TakeInbox(letters);
}

void ClaimGift(Answer<ClaimDirectMessageResponse> claim) {
    const DirectMessages::Message message = Storage::DirectMessages->TryFind(claim->DirectMessageId);
    ApplyRewardMap(claim->Reward, "Claim Direct Message", "DM");
    // The reward above is applied even if the message has gone from the inbox meanwhile.
    if (!message) return;
    message->RewardClaimed = true;
    Storage::DirectMessages->Messages.ForceNotifyChanged();
    DeleteServed();
}

}  // namespace

void TakeInbox(const std::vector<DirectMessage>& messages) {
    Storage::DirectMessages->Set(Shared(messages));
    DeleteServed();
}

void AddInboxAnswers(AnswerTable& table) {
    table.On<GetDirectMessageInboxResponse>({RefreshInbox});
    table.On<ClaimDirectMessageResponse>({ClaimGift});
}

}  // namespace Vantrell::Game
