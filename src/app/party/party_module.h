// The client of the party server: it creates or joins a party, keeps the Party as the server describes it, and sends
// the player's own changes. A lost connection ends the party; nothing is tried again.
// Invitations travel through the entry point, and the first one brings the party into being.
// It lies on an object of its own that outlasts the screens, from its first use until the next soft restart.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/event.h"
#include "model/social/party.h"
#include "model/social/party_state.h"
#include "platform/objects/component.h"

namespace Vantrell::Game {

struct Hooks;
class PartyServerSocket;

class PartyModule final : public Component {
public:
    static const ObjectType<PartyModule> Type;
    static constexpr int MaxPartySize = 3;
    static constexpr int AutoJoinTime = 5;  // seconds

    using Card = PartyServer::PlayerLobbyState;
    using Message = PartyServer::PartyServerMessage;

    static PartyModule& Instance();
    static void Restart();  // ends the connection and the module, and tells nobody

    // How things stand. The first member leads.
    static Party* TryGetParty();  // null outside one
    static bool InParty() { return TryGetParty() != nullptr; }
    static bool IsPlayerInParty(std::string_view playerId);
    static bool IsPartyLeader();
    static bool IsPartyLeader(std::string_view playerId);
    static bool IsPartyFull();            // for its game mode
    static Qelm::GameMode GetGameMode();  // QuickPlay outside a party
    static bool RacesAmongItself();       // for fun, without rivals
    // Also of those who have left, whose chat lines still need a name. Null for who never was a member.
    const Card* TryGetPlayerLobbyStateFromHistory(std::string_view playerId) const;

    // Coming and going. While an attempt is under way, no other begins.
    void InviteFriendToParty(const std::string& friendId);
    void CreateParty(const std::string& address);
    bool JoinParty(const std::string& address, const std::string& partyId);  // whether an attempt has begun
    void LeaveParty();
    // A party that was made for an invitation alone ends where that one is refused.
    void OnInviteArrived(const std::string& friendId);
    void OnInviteRefused(const std::string& friendId);
    void AcceptInvite(const PartyInvite& invite);  // ends the party, or the attempt, that is in its way
    // Two who invite each other within AutoJoinTime needn't accept, unless that would part one from a party.
    bool TryJoinFriendsPartyBeforeSendingInvite(const std::string& friendId);
    bool TryJoinFriendsPartyAutomaticallyFromInvite(const PartyInvite& invite);

    // In a party; outside one they do nothing.
    void ChangeOwnCard(const std::function<void(Card&)>& change);  // and tells the others and the screens
    void UnReady();
    void ShowOwnTrophies();  // as they are in the model
    static void PlayerChangedBubbleState(PartyServer::PlayerState newState);
    void SendChatMessage(const std::string& text);  // it enters the chat when the server sends it back
    void SendReportedPlayer(const std::string& targetId);
    void SendUpdatePlayerLobbyState(const Card& card);
    bool TryStartGame();  // for the leader: whether all are ready, and have been told to search

    // On this device alone.
    void NotifyPlayerLobbyStateUpdate(Card card);
    void SetGameMode(Qelm::GameMode mode);
    static void ResetAllPartyMembersReady();

    void Send(const Message& message);  // any; it is dropped without a connection
    void Update();                      // runs by itself in each frame

    std::optional<std::string> MatchmakingTicketId;  // the leader's, for the members to join

    static inline Event<const Party&> OnPartyJoinedEvent;  // whenever the server describes the whole party
    static inline Event<const Card&> OnPlayerJoinedEvent;
    static inline Event<const Card*> OnPlayerLeftEvent;  // another player; null for one who was no member
    static inline Event<const Card&> OnPlayerLobbyStateChangedEvent;
    static inline Event<> OnLeavePartyEvent;
    static inline Event<> OnRemovedFromPartyEvent;
    static inline Event<> OnDisconnectEvent;
    static inline Event<std::string> OnFriendInviteSentEvent;
    static inline Event<const Message&> OnReceivePartyServerMessageEvent;  // each one, after it was acted on

    // For the main menu, and only raised while that is open.
    static inline Event<> OnLeaderMayStart;       // a card has changed: it is for the menu to TryStartGame
    static inline Event<> OnLeaderStartedSearch;  // a member follows to the matchmaking screen

    PartyModule();
    ~PartyModule() override;

private:
    void OnCreate() override;
    void OnFrame() override { Update(); }
    void OnDestroy() override { Disconnect(); }
    void OnQuit() override { Disconnect(); }

    bool TryConnect(const std::string& address, const std::string& partyId);
    void Disconnect();
    void SendInvite(const std::string& friendId);
    bool TryMoveTo(const PartyInvite& invite);
    void MindInvites();

    // party_messages.cpp
    void FlushIncomingMessageQueue();
    void Dispatch(const Message& message);
    static Routine TellAfterRace(std::string headerTerm, std::string bodyTerm);
    void OnRefused(const PartyServer::ConnectionRequest& refusal);
    void OnPartyState(const PartyServer::PartyState& state);
    void OnPlayerJoined(const Card& card);
    void OnPlayerLeft(const std::string& playerId);
    void OnCardChanged(const Card& card);
    void OnGameModeChanged(PartyServer::GameMode mode);
    void OnSearchStarted();

    std::unique_ptr<PartyServerSocket> _tcpSocket;  // of the current or the last attempt
    bool _disconnectCalled = false;
    bool _hidesInvites = false;  // behind a race
    bool _hasBeenOfUse = false;  // somebody has come to this party, or knows of it
    std::optional<Party> _party;
    Qelm::GameMode _gameModeBeforeParty = Qelm::GameMode::QuickPlay;
    std::map<std::string, Card, std::less<>> _playerLobbyStatesHistory;
    Subscription _userState;
};

// What the model asks of the party.
void ConnectPartyToModel(Hooks& hooks);

}  // namespace Vantrell::Game
