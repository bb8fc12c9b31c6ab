// Invitations to parties, received and sent, and the chat of the party that the player is in. An invitation is good for
// a minute.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "foundation/collections/callback_list.h"
#include "foundation/time/date_time.h"
#include "model/social/foreign_name.h"

namespace Vantrell::Game {

// What the entry point or a push message says of an invitation.
struct PartyInvite {
    bool operator==(const PartyInvite& other) const {
        return PlayerId == other.PlayerId && ServerAddress == other.ServerAddress && PartyId == other.PartyId;
    }

    std::string PlayerId;  // of who invites
    ForeignName InviterUsername;
    std::string ServerAddress;
    std::string PartyId;
    TimeSpan ReceivedAtTimestamp;  // on the steady clock

    static constexpr auto Fields() {
        return FieldList(Field("p", &PartyInvite::PlayerId), Field("n", &PartyInvite::InviterUsername),
                         Field("a", &PartyInvite::ServerAddress), Field("i", &PartyInvite::PartyId));
    }
};

class PendingInvite {
public:
    static constexpr int TimeoutDurationInSeconds = 60;

    explicit PendingInvite(std::string sentToPlayerId);  // is sent now
    bool HasTimedOut() const;
    TimeSpan GetTimeStamp() const { return _timeStamp; }

    std::string SentToPlayerId;
    bool HasArrived = false;  // the server has said so

private:
    TimeSpan _timeStamp;  // on the steady clock
};

// Beside each, its parameters.
enum class PartyMessageType : int {
    Chat,         // the sender's id, the text, the message's id
    Joined,       // a name
    Left,         // a name
    NewGameMode,  // the mode
    YouAreTheLeader,
    NotInAGroup,
    ChatDisabled,
    MutedPlayer  // the seconds that are left
};

struct ChatMessageBacklog {
    PartyMessageType MessageType = PartyMessageType::Chat;
    DateTime Timestamp;
    std::vector<std::string> Parameters;
};

class PartyState {
public:
    int GetUnseenChatCount() const;  // 0 for a player who wants no chat
    void MarkChatAsRead();

    // Unless the player joins that party at once. It replaces an older one of the same player, whose party may be over.
    void AddInvite(PartyInvite invite);
    void AddInvites(std::vector<PartyInvite> invites) { Invites.AddRange(std::move(invites)); }
    bool HasInviteFrom(std::string_view playerId) const;
    const PartyInvite& GetInvite(int index) const { return Invites[index]; }
    void RemoveAllInvitesFrom(std::string senderId);
    void RemoveTimedOutSentInvites();  // those that others have sent
    void RenewInvites();               // as if they came just now

    bool AddPendingSentInviteTo(std::string playerId);  // false for who is invited already
    void NoteArrivalOfInviteTo(std::string_view playerId);
    bool HasPendingInvite(std::string_view playerId) const;
    bool HasArrivedInvite(std::string_view playerId) const;
    bool RemovePendingSentInviteTo(std::string_view playerId);
    int RemoveTimedOutPendingSentInvites() { return PendingSentInvites.RemoveAll(&PendingInvite::HasTimedOut); }

    Utils::CallbackList<ChatMessageBacklog> Chat;
    Utils::CallbackList<PendingInvite> PendingSentInvites;
    Utils::CallbackList<PartyInvite> Invites;

private:
    int _lastSeenChatCount = 0;
};

}  // namespace Vantrell::Game
