/*
 * Keeps the player's one party and the connection to its server, from the first greeting to the
 * clearing up. TryConnect opens a socket and greets the server, but the party exists only once a
 * state message has filled _party. Update then drives everything frame by frame: it ages
 * invitations, handles what has arrived, sends heartbeats, and notices the end of a connection
 * once. Changes to the own card go into the party first, then to the server and to subscribers.
 * LeaveParty undoes what the party changed in the model, and hooks let the model reach all this
 * without knowing the module.
 */
#include "app/party/party_module.h"

#include "app/online/social_server.h"
#include "app/screens/modal_dialogue.h"
#include "app/screens/scene_manager.h"
#include "app/services/analytic_call.h"
#include "model/account/app_state.h"
#include "model/account/game_settings.h"
#include "model/account/player_account.h"
#include "model/hooks.h"
#include "model/items/animals.h"
#include "model/storage.h"
#include "net/party/party_server_socket.h"
#include "platform/frame/routine.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

namespace {

// A reference to the world's slot itself, so that OnCreate can fill it and Restart can empty it.
Ref<PartyModule>& LiveModule() { return InWorld<Ref<PartyModule>>(); }

PartyModule::Message MessageOfType(PartyServer::MessageType type) {
    PartyModule::Message message;
    message.set_type(type);
    return message;
}

// Without a party's id it asks for a new party.
PartyModule::Message ConnectionMessage(const std::string& partyId) {
    PartyModule::Message message = MessageOfType(PartyServer::CONNECT);
    PartyServer::ConnectionRequest& request = *message.mutable_connectionrequest();
    request.set_playerid(Storage::Account->PlayerId());
    if (partyId.empty()) {
        // Only a new party is told a mode. Who joins takes over the party's mode from the state
        // message in OnPartyState.
        request.set_gamemode(static_cast<PartyServer::GameMode>(Storage::GameSettings->GameMode()));
    } else {
        request.set_requesttype(PartyServer::ConnectionRequest::JOIN);
        request.set_partyid(partyId);
    }
    return message;
}

}  // namespace

const ObjectType<PartyModule> PartyModule::Type{"PartyModule"};

// Defined here, where PartyServerSocket is a complete type, which destroying a std::unique_ptr to
// it requires.
PartyModule::PartyModule() = default;
PartyModule::~PartyModule() = default;

PartyModule& PartyModule::Instance() {
    // Adding the component runs OnCreate, which fills the slot; without that the next line would
    // dereference null.
    if (!LiveModule()) SceneObject::Create("Party")->AddComponent<PartyModule>();
    return *LiveModule();
}

void PartyModule::OnCreate() {
    // A second module removes itself and leaves the slot with the first, which holds the party and
    // the connection.
    if (LiveModule()) {
        Core::Log::Loggers::Party.Warn("PartyModule Already exists! Minor crisis.");
        return Destroy();
    }
    LiveModule() = this;
    GetObject()->SurviveSceneLoads();
    // Who is away for a moment can't start a race, so the others must not see them as ready.
    _userState = Storage::AppState->OnUserStateChangedEvent.Subscribe([this](UserState) {
        if (Storage::AppState->UserTemporaryPaused()) UnReady();
    });
}

void PartyModule::Restart() {
    // Unlike Instance, this creates no module. It ends the connection without LeaveParty, so the
    // mode from before isn't put back and OnLeavePartyEvent isn't raised.
    if (!LiveModule()) return;
    LiveModule()->Disconnect();
    LiveModule()->GetObject()->Destroy();
    LiveModule() = nullptr;
}

// How things stand

Party* PartyModule::TryGetParty() {
    // Null without a module, without a party, or with a party that has no id. It creates nothing,
    // so it can be asked at any time.
    PartyModule* module = LiveModule();
    return module && module->_party && !module->_party->PartyId.empty() ? &*module->_party : nullptr;
}

bool PartyModule::IsPlayerInParty(std::string_view playerId) { return InParty() && TryGetParty()->GetPlayer(playerId); }
bool PartyModule::IsPartyLeader() { return IsPartyLeader(Storage::Account->PlayerId()); }
bool PartyModule::IsPartyLeader(std::string_view playerId) { return InParty() && TryGetParty()->IsLeader(playerId); }
bool PartyModule::IsPartyFull() {
    // Two versus two is full at 2 members, whatever MaxPartySize allows in the other modes.
    return InParty() && TryGetParty()->Count() >= (GetGameMode() == Qelm::GameMode::TwoVsTwo ? 2 : MaxPartySize);
}
Qelm::GameMode PartyModule::GetGameMode() { return InParty() ? TryGetParty()->GameMode : Qelm::GameMode::QuickPlay; }
bool PartyModule::RacesAmongItself() {
    // Outside a party GetGameMode gives QuickPlay, so the first test fails and the null from
    // TryGetParty isn't dereferenced.
    return GetGameMode() == Qelm::GameMode::CustomGame && TryGetParty()->Count() > 1;
}

const PartyModule::Card* PartyModule::TryGetPlayerLobbyStateFromHistory(std::string_view playerId) const {
    const auto entry = _playerLobbyStatesHistory.find(playerId);
    // The pointer leads into the history, which LeaveParty clears, so it must not be kept.
    return entry == _playerLobbyStatesHistory.end() ? nullptr : &entry->second;
}

// The connection

void PartyModule::CreateParty(const std::string& address) {
    if (!InParty()) TryConnect(address, "");
}

bool PartyModule::JoinParty(const std::string& address, const std::string& partyId) {
    if (!InParty()) return TryConnect(address, partyId);
    Core::Log::Loggers::Party.Warn("Trying to join party while in a party.");
    return false;
}

bool PartyModule::TryConnect(const std::string& address, const std::string& partyId) {
    // A connection that is open or still being made isn't replaced. Who wants to move must end it
    // first, as AcceptInvite does with Disconnect even when there is no party to leave.
    if (_tcpSocket && !_tcpSocket->IsDisconnected()) return false;
    // Remembered now, because OnPartyState overwrites the setting with the party's mode;
    // LeaveParty restores it.
    _gameModeBeforeParty = Storage::GameSettings->GameMode();
    // Lets Update look at the socket again, after it had finished with the one before.
    _disconnectCalled = false;
    _tcpSocket = std::make_unique<PartyServerSocket>(address, SocialServer::Instance().GetSockets());
    // The message is made here, since the network thread must not read the model.
    _tcpSocket->Connect([socket = _tcpSocket.get(), hello = ConnectionMessage(partyId)] { socket->SendData(hello); });
    // True means that an attempt has begun, not that the party was joined: OnPartyState or
    // OnRefused tells that later.
    return true;
}

// On the way to a race, in it and at its results nobody can see who invites, so the minute begins afterwards.
void PartyModule::MindInvites() {
    constexpr Scene busy[] = {Scene::PreGame, Scene::InGame, Scene::PostGame};
    if (std::ranges::any_of(busy, SceneManager::IsSceneLoaded)) {
        // Stays set until the main menu is there, so invitations don't run out between the results
        // and the menu either. They are renewed before the removal below, which would otherwise
        // drop those that aged meanwhile.
        _hidesInvites = true;
    } else if (_hidesInvites && SceneManager::TryGetScene(Scene::MainMenu)) {
        _hidesInvites = false;
        Storage::Party->RenewInvites();
    }
    if (!_hidesInvites) Storage::Party->RemoveTimedOutSentInvites();
}

void PartyModule::Update() {
    MindInvites();
    // Comes before the return, since invitations can be pending while there is no connection yet.
    Storage::Party->RemoveTimedOutPendingSentInvites();
    if (!_tcpSocket || _disconnectCalled) return;
    if (_tcpSocket->IsConnected()) {
        FlushIncomingMessageQueue();
        if (_tcpSocket->ShouldSendKeepAlivePing()) Send(MessageOfType(PartyServer::HEARTBEAT));
    } else if (_tcpSocket->IsDisconnected()) {
        // Makes this branch run once for each connection; without it every later frame would
        // announce the same end again.
        _disconnectCalled = true;
        // Must come before LeaveParty, whose Disconnect throws the queue away. A refusal handled
        // here has already left the party, so the dialogue below isn't shown on top of its own.
        FlushIncomingMessageQueue();  // such as the reason
        if (InParty() && _party->Count() > 1)
            StartRoutine(TellAfterRace("PARTY/PARTY_DISBANDED_HEADER", "PARTY/PARTY_LOST_BODY"));
        LeaveParty();
        // LeaveParty has cleared the list if there was a party, so what is left belongs to a
        // connection that ended before one came into being.
        if (Storage::Party->PendingSentInvites.Count() > 0) {  // they have waited for a party
            Storage::Party->PendingSentInvites.Clear();
            Current<Hooks>().ShowFloatMessage("SOCIAL/NO_ANSWER");
        }
        OnDisconnectEvent.Raise();
    }
}

void PartyModule::LeaveParty() {
    // A second call does nothing, and a connection that is still being made goes on.
    if (!InParty()) return;
    Disconnect();
    // The party is gone before anybody is told, so subscribers to OnLeavePartyEvent find none.
    _party.reset();
    Storage::Party->PendingSentInvites.Clear();
    Storage::Party->Chat.Clear();
    Storage::Party->MarkChatAsRead();  // the next party's lines count from 0
    SocialServer::Instance().SendPlayerStateUpdate(PlayerOnlineState::Online);
    Storage::GameSettings->SetGameMode(_gameModeBeforeParty);
    _playerLobbyStatesHistory.clear();
    OnLeavePartyEvent.Raise();
}

// What the server has still said is about a party that is none of the player's any more.
void PartyModule::Disconnect() {
    if (!_tcpSocket) return;
    // The socket object is kept: Update still has to notice its end and raise OnDisconnectEvent.
    _tcpSocket->Disconnect();
    while (_tcpSocket->RemoveNextMessageInQueue()) {
    }
}

void PartyModule::Send(const Message& message) {
    if (_tcpSocket) _tcpSocket->SendData(message);
}

// In a party

void PartyModule::ChangeOwnCard(const std::function<void(Card&)>& change) {
    const std::string& playerId = Storage::Account->PlayerId();
    // ChangePlayer fails if the player isn't on the list; then nothing is sent and nobody is told.
    // Otherwise the change counts here at once, without waiting for the server.
    if (!InParty() || !_party->ChangePlayer(playerId, change)) return;
    SendUpdatePlayerLobbyState(*_party->GetPlayer(playerId));
    NotifyPlayerLobbyStateUpdate(*_party->GetPlayer(playerId));
}

void PartyModule::UnReady() {
    const Card* own = InParty() ? _party->GetPlayer(Storage::Account->PlayerId()) : nullptr;
    // Sends nothing if the player wasn't ready, since this runs at each change of user state
    // during a pause.
    if (own && own->readytoplay()) ChangeOwnCard([](Card& card) { card.set_readytoplay(false); });
}

void PartyModule::ShowOwnTrophies() {
    // A card holds the trophies twice, by itself and in its animal state, and the two must agree.
    ChangeOwnCard([trophies = Storage::Animals->GetCurrent().trophies](Card& card) {
        card.set_trophies(trophies);
        card.mutable_animalstate()->set_trophies(trophies);
    });
}

void PartyModule::SendUpdatePlayerLobbyState(const Card& card) {
    if (!InParty()) return;
    Message message = MessageOfType(PartyServer::UPDATE_STATE);  // the server doesn't expect SET_PLAYER_LOBBY_STATE
    *message.mutable_setplayerlobbystate()->mutable_lobbystate() = card;
    Send(message);
}

// Taken by value, because callers pass a card that lies in the party, which a subscriber may
// change. Only a known player's entry is renewed; none is added.
void PartyModule::NotifyPlayerLobbyStateUpdate(Card card) {
    const auto known = _playerLobbyStatesHistory.find(card.playerid());
    if (known != _playerLobbyStatesHistory.end()) known->second = card;
    OnPlayerLobbyStateChangedEvent.Raise(card);
}

void PartyModule::PlayerChangedBubbleState(PartyServer::PlayerState newState) {
    if (!InParty()) return;
    Message message = MessageOfType(PartyServer::UPDATE_STATE);
    // Shares its type with SendUpdatePlayerLobbyState; the part that is filled tells the two
    // apart. The own card in _party isn't touched.
    message.mutable_playerstateupdate()->set_playerid(Storage::Account->PlayerId());
    message.mutable_playerstateupdate()->set_playerstate(newState);
    Instance().Send(message);
}

void PartyModule::SendChatMessage(const std::string& text) {
    if (!InParty()) return;
    // Nothing enters Storage::Party->Chat here; chat lines get there through Dispatch.
    Message message = MessageOfType(PartyServer::CHAT);
    message.mutable_chatmessage()->set_playerid(Storage::Account->PlayerId());
    message.mutable_chatmessage()->set_messagetext(text);
    Send(message);
    BaseAnalyticCall::LogEvent("send_chat_message", LogOnce::Yes);
}

void PartyModule::SendReportedPlayer(const std::string& targetId) {
    if (!InParty()) return;
    Message message = MessageOfType(PartyServer::REPORTED_PLAYER);
    message.mutable_reportedplayermessage()->set_targetplayer(targetId);
    Send(message);
}

bool PartyModule::TryStartGame() {
    // TrueForAll holds for an empty list, so the count is tested first; Players[0] below needs a
    // member as well.
    if (!InParty() || _party->Count() == 0 || !_party->Players.TrueForAll(&Card::readytoplay)) return false;
    const std::string& version = _party->Players[0].version();
    // All are compared with the first member: one card that differs is enough to stop the start.
    // Confirming the dialogue takes back the player's own readiness, not that of the others.
    if (!_party->Players.TrueForAll([&](const Card& card) { return card.version() == version; })) {
        ModalDialogue::Show("PARTY/PARTY_VERSION_MISMATCH_HEADER", "PARTY/PARTY_VERSION_MISMATCH_BODY", {}, {},
                            ModalDialogue::Option("MISC/OK", [] { Instance().UnReady(); }));
        return false;
    }
    Message message = MessageOfType(PartyServer::SET_PREGAME_STATE);
    message.mutable_setpregamestatemessage()->set_pregamestate(PartyServer::SetPregameStateMessage::FIND_SERVER);
    Send(message);
    return true;
}

void PartyModule::SetGameMode(Qelm::GameMode mode) {
    // Changes only the party's copy; the setting and the server are the caller's business.
    if (_party) _party->GameMode = mode;
}

void PartyModule::ResetAllPartyMembersReady() {
    Party* party = TryGetParty();
    if (!party) return;
    party->Players.ForEach([](Card& card) { card.set_readytoplay(false); });
    // All cards are reset before the first subscriber hears, so none sees a party that is half
    // ready. The loop takes a copy, as a subscriber may change the list. The server isn't told.
    for (const Card& card : party->Players.ToArray()) Instance().NotifyPlayerLobbyStateUpdate(card);
}

void ConnectPartyToModel(Hooks& hooks) {
    hooks.CurrentParty = PartyModule::TryGetParty;
    hooks.SendLobbyState = [](const PartyModule::Card& card) {
        PartyModule::Instance().SendUpdatePlayerLobbyState(card);
    };
    hooks.RefreshLobbyCards = [] {
        const Party* party = PartyModule::TryGetParty();
        const PartyModule::Card* own = party ? party->GetPlayer(Storage::Account->PlayerId()) : nullptr;
        // Raises the event with the card as it is, so that screens draw it anew; nothing is sent.
        if (own) PartyModule::Instance().NotifyPlayerLobbyStateUpdate(*own);
    };
    hooks.SendPartyGameMode = [](const PartyServer::SetGameMode& choice) {
        PartyModule::Message message = MessageOfType(PartyServer::SET_GAME_MODE);
        *message.mutable_setgamemode() = choice;
        // Goes out first, and the own copy follows without waiting for an answer.
        PartyModule::Instance().Send(message);
        PartyModule::Instance().SetGameMode(static_cast<Qelm::GameMode>(choice.gamemode()));
    };
    hooks.TryJoinPartyAtOnce = [](const PartyInvite& invite) {
        return PartyModule::Instance().TryJoinFriendsPartyAutomaticallyFromInvite(invite);
    };
}

}  // namespace Vantrell::Game
