// What the party server's messages do. News about members counts only in a party.
#include "app/audio/ui_sounds.h"
#include "app/online/social_server.h"
#include "app/party/party_module.h"
#include "app/screens/modal_dialogue.h"
#include "app/screens/scene_manager.h"
#include "app/services/analytic_call.h"
#include "model/account/game_settings.h"
#include "model/account/player_account.h"
#include "model/social/quick_chat.h"
#include "model/storage.h"
#include "net/party/party_server_socket.h"

namespace Vantrell::Game {

namespace {

using Core::Log::Loggers;

void AddChatLine(PartyMessageType type, std::vector<std::string> parameters = {}) {
    Storage::Party->Chat.Add({type, Current<Clock>().UtcNow(), std::move(parameters)});
}

// The line joins the chat in either case; only the sound depends on the player's chat setting and
// on the main menu being loaded.
void AddChatLineWithSound(PartyMessageType type, std::vector<std::string> parameters) {
    const bool wantsChat = !Storage::Account->GetAccountSetting(AccountSetting::ChatOptOut);
    if (wantsChat && SceneManager::IsSceneLoaded(Scene::MainMenu)) PlayUiSound("NotificationChat");
    AddChatLine(type, std::move(parameters));
}

// The mode is remembered on the device, so one that this version doesn't know must not get there.
Qelm::GameMode ToGameMode(PartyServer::GameMode mode) {
    // The cast needs both enums to give a mode the same number; a number that
    // PartyServer::GameMode lacks becomes QuickPlay.
    return PartyServer::GameMode_IsValid(mode) ? static_cast<Qelm::GameMode>(mode) : Qelm::GameMode::QuickPlay;
}

}  // namespace

// Update calls this in each frame while connected and once more after the connection has ended.
// When a message makes Dispatch leave the party, Disconnect empties the queue, so frames already
// queued behind that message are not dispatched.
void PartyModule::FlushIncomingMessageQueue() {
    while (const std::optional<Socket::MessageReceived> frame = _tcpSocket->RemoveNextMessageInQueue()) {
        Message message;
        if (!message.ParseFromArray(frame->Bytes.data(), static_cast<int>(frame->Bytes.size()))) {
            // One unreadable frame is skipped, and the next ones are still handled.
            Loggers::Party.Error("Parse exception: {0}", "the frame holds no PartyServerMessage");
            continue;
        }
        Dispatch(message);
        // Subscribers come after Dispatch, so they find the party already changed; they hear of
        // the kinds that Dispatch ignores as well.
        OnReceivePartyServerMessageEvent.Raise(message);
    }
}

// The first part that is present says what a message is; only the last kind goes by its type.
void PartyModule::Dispatch(const Message& message) {
    if (message.has_connectionrequest()) {
        OnRefused(message.connectionrequest());
    } else if (message.has_partystate()) {
        OnPartyState(message.partystate());
    } else if (message.has_playerjoinedmessage()) {
        OnPlayerJoined(message.playerjoinedmessage().state());
    } else if (message.has_playerleftmessage()) {
        OnPlayerLeft(message.playerleftmessage().playerid());
    } else if (message.has_setplayerlobbystate()) {
        OnCardChanged(message.setplayerlobbystate().lobbystate());
    } else if (message.has_playerstateupdate()) {
        const PartyServer::PlayerStateUpdate& update = message.playerstateupdate();
        // Only the card in the party changes here. Neither the history nor
        // OnPlayerLobbyStateChangedEvent is told, so a subscriber learns of it from the raw
        // message event.
        if (InParty())
            _party->ChangePlayer(update.playerid(), [&](Card& card) { card.set_state(update.playerstate()); });
    } else if (message.has_chatmessage()) {
        const PartyServer::ChatMessage& line = message.chatmessage();
        // The return ends Dispatch alone: FlushIncomingMessageQueue still raises its event for
        // this line, though it doesn't enter the chat.
        if (QuickChat::Read(line.messagetext())) return;  // the race shows it
        AddChatLineWithSound(PartyMessageType::Chat,
                             {line.playerid(), WithoutTags(line.messagetext()), line.messagedbid()});
    } else if (message.has_mutedplayermessage()) {
        AddChatLineWithSound(PartyMessageType::MutedPlayer,
                             {std::to_string(message.mutedplayermessage().secondsleft())});
    } else if (message.has_setgamemode()) {
        OnGameModeChanged(message.setgamemode().gamemode());
    } else if (message.has_setpregamestatemessage()) {
        const auto phase = message.setpregamestatemessage().pregamestate();
        if (phase == PartyServer::SetPregameStateMessage::FIND_SERVER) OnSearchStarted();
    } else if (message.type() == PartyServer::START_MATCHMAKING && message.has_startmatchmakingmessage()) {
        MatchmakingTicketId = message.startmatchmakingmessage().ticketid();
    }
}

// Over a race the dialogue would take its keys.
Routine PartyModule::TellAfterRace(std::string headerTerm, std::string bodyTerm) {
    // The two strings are taken by value because a coroutine that waits outlives its caller's
    // arguments.
    const auto isBusy = [] {
        constexpr Scene fromSearchToResults[] = {Scene::PreGame, Scene::InGame, Scene::PostGame};
        return std::ranges::any_of(fromSearchToResults, &SceneManager::IsSceneLoaded);
    };
    if (isBusy()) co_await Until([=] { return !isBusy(); });
    ModalDialogue::Show(std::move(headerTerm), std::move(bodyTerm));
}

// It is for the server to close the connection.
void PartyModule::OnRefused(const PartyServer::ConnectionRequest& refusal) {
    // If joining was refused there is no party yet, so LeaveParty does nothing and Update notices
    // the end once the server hangs up. If there was a party, it is gone before the connection
    // ends, so Update adds no second dialogue.
    if (refusal.errorcode() == PartyServer::ConnectionRequest::PARTY_NOT_FOUND) {
        LeaveParty();
        StartRoutine(TellAfterRace("PARTY/PARTY_DISBANDED_HEADER", "PARTY/PARTY_DISBANDED_BODY"));
    } else if (refusal.errorcode() == PartyServer::ConnectionRequest::PARTY_FULL) {
        LeaveParty();
        StartRoutine(TellAfterRace("PARTY/PARTY_FULL_HEADER", "PARTY/PARTY_FULL_BODY"));
    } else {
        Loggers::Party.Warn("Received connectionRequest error code: {0}", static_cast<int>(refusal.errorcode()));
    }
}

void PartyModule::OnPartyState(const PartyServer::PartyState& state) {
    // TryGetParty takes an empty id for no party, so such a state must not replace one that has an
    // id.
    if (state.partyid().empty()) return Loggers::Party.Warn("The server has described a party without an id");
    // A state can also describe the party the player is already in. This must be read before the
    // emplace, after which InParty holds in both cases.
    const bool isNew = !InParty();
    // Tells whether anybody else has been here. A new party with one card starts at false, two
    // cards make it true, and a later state with one card keeps what was known. OnInviteRefused
    // leaves a party that is still at false once no invitation is pending.
    _hasBeenOfUse = (!isNew && _hasBeenOfUse) || state.players_size() > 1;
    _party.emplace(_tcpSocket->TargetIpAddress, state.partyid(),
                   std::vector<Card>(state.players().begin(), state.players().end()), ToGameMode(state.gamemode()));
    for (const Card& card : *_party) {
        // The history outlasts membership: OnPlayerLeft takes nothing out of it, and LeaveParty
        // clears it.
        _playerLobbyStatesHistory.emplace(card.playerid(), card);
        Storage::Party->RemoveAllInvitesFrom(card.playerid());  // to here, or to a party that is theirs no more
        Storage::Party->RemovePendingSentInviteTo(card.playerid());
    }
    Storage::GameSettings->SetGameMode(_party->GameMode);
    // Members were struck off the pending list above, so only guests who aren't here yet are
    // invited. _party must be set by now, since SendInvite puts its address and id into the
    // request. The loop runs over a copy, in case a lost request changes the list.
    if (isNew) {  // who is on the list by now has waited for it
        for (const PendingInvite& guest : Storage::Party->PendingSentInvites.ToArray())
            SendInvite(guest.SentToPlayerId);
    }
    SocialServer::Instance().SendPlayerStateUpdate(PlayerOnlineState::InParty);
    OnPartyJoinedEvent.Raise(*_party);
    BaseAnalyticCall::LogEvent("joined_party");
}

void PartyModule::OnPlayerJoined(const Card& card) {
    if (!InParty()) return;
    _hasBeenOfUse = true;
    _party->AddPlayer(card);
    const Card member = _party->Players.GetItems().back();  // whose names have lost their tags
    _playerLobbyStatesHistory.emplace(member.playerid(), member);
    AddChatLine(PartyMessageType::Joined, {member.username()});
    Storage::Party->RemovePendingSentInviteTo(member.playerid());
    Storage::Party->RemoveAllInvitesFrom(member.playerid());  // to the party that was left for this one
    OnPlayerJoinedEvent.Raise(member);
}

void PartyModule::OnPlayerLeft(const std::string& playerId) {
    if (!InParty()) return;
    // Leadership is read before the removal and again after it; the difference tells whether the
    // player has just inherited it.
    const bool wasLeader = IsPartyLeader();
    // The card is copied before RemovePlayer takes it out of the party. For an unknown id there is
    // none: no chat line is written, and subscribers get null.
    const Card* member = _party->GetPlayer(playerId);
    const std::optional<Card> card = member ? std::optional(*member) : std::nullopt;
    _party->RemovePlayer(playerId);

    // The server has removed the player. LeaveParty clears up, and OnRemovedFromPartyEvent takes
    // the place of OnPlayerLeftEvent.
    if (playerId == Storage::Account->PlayerId()) {
        StartRoutine(TellAfterRace("PARTY/KICKED_HEADER", "PARTY/KICKED_BODY"));
        LeaveParty();
        return OnRemovedFromPartyEvent.Raise();
    }
    if (card) AddChatLine(PartyMessageType::Left, {card->username()});
    if (!wasLeader && IsPartyLeader()) AddChatLine(PartyMessageType::YouAreTheLeader);
    // The pointer is to a local copy and lasts only for this call. A subscriber may leave the
    // party here, hence the InParty test below. If one of two members leaves, the count falls to
    // 1: a guest who was left behind goes too, but a leader stays.
    OnPlayerLeftEvent.Raise(card ? &*card : nullptr);

    // A guest doesn't stay in an empty party, unless somebody is still expected.
    if (!wasLeader && InParty() && _party->Count() <= 1 && Storage::Party->PendingSentInvites.Count() == 0)
        LeaveParty();
}

// League and version stay as they were when the member came.
void PartyModule::OnCardChanged(const Card& card) {
    if (!InParty()) return;
    // The result tells whether the id was found; only then may the card be fetched and
    // dereferenced below.
    const bool isMember = _party->ChangePlayer(card.playerid(), [&](Card& known) {
        known.set_readytoplay(card.readytoplay());
        *known.mutable_animalstate() = card.animalstate();
        known.set_state(card.state());
        known.set_level(card.level());
        known.set_username(card.username());
        known.set_usernamecode(card.usernamecode());
        known.set_icon(card.icon());
        known.set_trophies(card.trophies());
        known.set_clanname(card.clanname());
        *known.mutable_clanbadge() = card.clanbadge();
    });
    if (isMember) NotifyPlayerLobbyStateUpdate(*_party->GetPlayer(card.playerid()));
    // The event doesn't promise that all are ready: TryStartGame tests that itself.
    if (IsPartyLeader() && SceneManager::TryGetScene(Scene::MainMenu)) OnLeaderMayStart.Raise();
}

void PartyModule::OnGameModeChanged(PartyServer::GameMode mode) {
    // Both copies are set: the party's, which GetGameMode reads, and the setting, which LeaveParty
    // later puts back to the mode from before the party.
    SetGameMode(ToGameMode(mode));
    Storage::GameSettings->SetGameMode(ToGameMode(mode));
}

void PartyModule::OnSearchStarted() {
    if (!SceneManager::TryGetScene(Scene::MainMenu)) return;
    // The former search's ticket is dropped before subscribers hear, so that it can't be mistaken
    // for the one a START_MATCHMAKING message brings.
    MatchmakingTicketId.reset();
    OnLeaderStartedSearch.Raise();
}

}  // namespace Vantrell::Game
