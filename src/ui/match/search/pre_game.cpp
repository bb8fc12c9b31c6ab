/*
 * Leads a search from asking for a ticket to loading the track, or back to the main menu.
 * StartMatchmaking creates or joins a ticket, and the answer starts a loop that asks for its
 * status once a second. When Poll sees a match, Connect opens the race connection, and the race
 * server's START message loads the track. Answers about the ticket are stored in _ticket for the
 * next Poll, and a reason to leave is stored for OnFrame, which does the leaving. _currentState
 * decides which answers and messages still count.
 */
#include "ui/match/search/pre_game.h"

#include <algorithm>

#include "app/audio/ui_sounds.h"
#include "app/online/social_server.h"
#include "app/screens/modal_dialogue.h"
#include "app/screens/open_screen.h"
#include "app/services/kv_analytics.h"
#include "foundation/log.h"
#include "foundation/time/clock.h"
#include "model/account/app_state.h"
#include "model/account/game_settings.h"
#include "model/account/player_account.h"
#include "model/items/item_kinds.h"
#include "model/match/game_session_data.h"
#include "model/messages/purchases.h"
#include "model/season/game_mode_storage.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "race/driver/game_controller.h"
#include "race/driver/race_connection.h"
#include "ui/match/search/tips.h"
#include "ui/match/search/track_loader.h"
#include "ui/menu/main_menu.h"
#include "widgets/labels/label_companions.h"
#include "widgets/labels/mobile_keyboard_controller.h"

namespace Vantrell::Game {

namespace {

using enum PreGame::FindingGameState;
using Qelm::Network::GameServerModule;

// Load hands the settings over in this, and OnCreate takes them out again.
struct PreGameArguments {
    static constexpr Scene Screen = Scene::PreGame;
    std::optional<MatchmakingSettings> Settings;
};

// Any pending status request counts, whichever ticket it asks about.
bool IsAskingForTicket() {
    return SocialServer::Instance().HasPendingRequestWhere<GetMatchTicketStatusRequest>(
        [](const auto&) { return true; });
}

std::string_view NameOf(PreGame::FindingGameState state) {
    constexpr std::string_view names[] = {"WaitingForPartyMatchmaking", "WaitingForInitialMatchmakingResponse",
                                          "Matchmaking", "ConnectingToGameServer", "WaitingForLobbyState"};
    // The state is the index, so the names must keep the order of the enum, and a new state needs
    // its name at the same place.
    return names[static_cast<int>(state)];
}

TimeSpan SteadyNow() { return Current<Clock>().Steady(); }

bool IsElitesSelected() { return Storage::GameSettings->GameMode() == Qelm::GameMode::Elites; }

void SetStatusTerm(LocalizedText& label, const char* term) {
    // The label may be hidden, as _statusSubText is until a long wait is told of.
    label.GetObject()->SetActive(true);
    label.SetTerm(term);
    if (auto* dots = label.GetComponent<DotAppender>()) dots->NotifyTextChanged();
}

}  // namespace

const ObjectType<PreGame> PreGame::Type{
    "PreGame",
    BaseScene::Type,
    Required<&PreGame::_statusText>(),
    Required<&PreGame::_statusSubText>(),
    Required<&PreGame::_elapsedTimeLabel>(),
    Field<&PreGame::_cancelButton>(),
    Operation<&PreGame::BUTTON_Cancel>(),
};

bool PreGame::Load(std::optional<MatchmakingSettings> settings) {
    // If the screen is already open, nothing is touched: clearing the session data would take it
    // from the search that is running.
    if (SceneManager::IsSceneLoaded(Scene::PreGame)) return false;
    // This comes before the session data is cleared in the next step.
    Tips::LearnFromLastRace();
    Storage::ClearGameSessionData();
    OpenScreen(PreGameArguments{std::move(settings)});
    PartyModule::ResetAllPartyMembersReady();
    return true;
}

void PreGame::OnCreate() {
    // The exchange leaves nothing behind, so a later screen can't take over old settings.
    _settings = std::exchange(InWorld<PreGameArguments>().Settings, {});
    _timeStarted = _lastStateUpdate = SteadyNow();
    if (KVAnalytics::ShouldLogTechnicalEvent()) BaseAnalyticCall::LogEvent("enter_finding_game");
    PartyModule::ResetAllPartyMembersReady();
}

void PreGame::OnStart() {
    OnAnimateOutComplete();
    MobileKeyboardController::Clear();
    // Leaves before any ticket is asked for, so there is nothing to cancel.
    if (Storage::AppState->UserTemporaryPaused()) return GotoMainMenu();

    // Someone in a party may open the screen after the ticket was made, and joins it right away.
    // If there is no ticket yet, _settings stays empty and the search begins with the message in
    // PartyServerCallback.
    if (!_settings && PartyModule::InParty() && PartyModule::Instance().MatchmakingTicketId)
        _settings = MatchmakingSettings::JoinParty(*PartyModule::Instance().MatchmakingTicketId);
    if (_settings) StartMatchmaking();

    _statusSubText->GetObject()->SetActive(false);
    SetStatusTerm(*_statusText, PartyModule::RacesAmongItself() ? "PRE_GAME/STARTING_RACE"
                                : IsElitesSelected()            ? "PRE_GAME/SEARCHING_FOR_PLAYERS_ELITE"
                                                                : "PRE_GAME/SEARCHING_FOR_PLAYERS");
    if (IsElitesSelected()) _longElitesWait = StartRoutine(TellOfLongElitesWait());

    _messages.push_back(
        GameServerModule::OnReceiveGameServerMessageEvent.Subscribe<&PreGame::GameServerCallback>(this));
    _messages.push_back(PartyModule::OnReceivePartyServerMessageEvent.Subscribe<&PreGame::PartyServerCallback>(this));
    SocialServer::Instance().SendPlayerStateUpdate(PlayerOnlineState::Playing);
}

void PreGame::OnAnimateOutComplete() {
    // Once the race is loaded this must not run, since InGame isn't among the scenes that are
    // spared.
    if (!SceneManager::IsSceneLoaded(Scene::InGame)) SceneManager::UnloadAllExcept({Scene::MainMenu});
}

Routine PreGame::TellOfLongElitesWait() {
    co_await Seconds(20);
    SetStatusTerm(*_statusSubText, "PRE_GAME/SEARCHING_FOR_PLAYERS_ELITE_LONG");
}

void PreGame::OnFrame() {
    _elapsedTimeLabel->SetParameter("SECONDS", static_cast<int64_t>((SteadyNow() - _timeStarted).TotalSeconds()));
    // The exchange makes sure that a reason is acted on once. It is looked at before a refusal, so
    // a friend's cancelling, found by the last look at the ticket, is told instead of a connection
    // fault.
    if (const auto result = std::exchange(_gotoMainMenuReason, {})) {
        GotoMainMenu();
        return ShowDialogueOf(*result);
    }
    // Waits until the status request sent by OnRefused is no longer pending.
    if (_tellOfRefusal && !IsAskingForTicket()) return GameController::GotoMainMenu(_tellOfRefusal);
    if (!SceneManager::IsSceneLoaded(Scene::InGame)) GiveUpIfStuck();
}

// Nobody who is away can race.
void PreGame::OnPause() {
    // BUTTON_Cancel ignores the call once the game is connecting, so going away then doesn't end
    // the search.
    if (IsElitesSearch()) BUTTON_Cancel();
}

void PreGame::OnDestroy() {
    // When a GameController exists, the race uses the connection and it must outlive this screen.
    if (!GameController::Instance()) RaceConnection::Close();
}

void PreGame::SetState(FindingGameState state) {
    _currentState = state;
    // Each state starts its own waiting time, which Poll and GiveUpIfStuck measure from here.
    _lastStateUpdate = SteadyNow();
}

// The ticket

void PreGame::PartyServerCallback(const PartyModule::Message& message) {
    // The state check keeps a party message from replacing a ticket that this game has already
    // asked for or joined.
    if (message.type() != PartyServer::START_MATCHMAKING || _currentState != WaitingForPartyMatchmaking) return;
    _settings = MatchmakingSettings::JoinParty(message.startmatchmakingmessage().ticketid());
    StartMatchmaking();
}

void PreGame::StartMatchmaking() {
    SetState(WaitingForInitialMatchmakingResponse);
    // Only settings for joining bring an id. Otherwise this clears the old one, and
    // SuccessCallback fills it in from the answer.
    _ticketId = _settings->ticketId;
    _ticketRequest = _ticketId ? Request(JoinMatchTicketRequest{*_ticketId})
                               : Request(CreateMatchTicketRequest{_settings->ToTicketRequest()});
    SocialServer::Instance().SendRequest(_ticketRequest);
}

// The last answers to a search that was given up may reach the next one.
bool PreGame::IsOfThisSearch(const Request* request) const {
    if (!request) return false;
    // A request to create has no ticket id to compare, so it is recognized by identity: the
    // request in the answer must share its content with the one kept in _ticketRequest.
    if (const auto* created = request->As<CreateMatchTicketRequest>())
        return created == _ticketRequest.As<CreateMatchTicketRequest>();
    if (const auto* joined = request->As<JoinMatchTicketRequest>()) return joined->TicketId == _ticketId;
    const auto* polled = request->As<GetMatchTicketStatusRequest>();
    return polled && polled->TicketId == _ticketId;
}

void PreGame::CancelAbandonedTicket(const Response& response) {
    const auto* created = response.As<CreateMatchTicketResponse>();
    // A new ticket is wanted only if an enabled search already holds its id. The search's
    // SuccessCallback must therefore have stored the id before this runs, or a wanted ticket would
    // be cancelled. A player who left before the answer came has no such search, and the ticket is
    // given back.
    const auto* search = TryGetScene<PreGame>();
    if (!created || (search && search->IsEnabled() && search->_ticketId == created->TicketId())) return;
    SocialServer::Instance().SendRequest(CancelMatchTicketRequest{created->TicketId()});
}

void PreGame::SuccessCallback(const Request* request, const Response& response) {
    // GotoMainMenu empties _settings, so answers that come after leaving are dropped here.
    if (!_settings || !IsOfThisSearch(request)) return;
    if (_currentState > Matchmaking) return LeaveIfCalledOff(response);
    if (const auto* created = response.As<CreateMatchTicketResponse>()) {
        _ticketId = created->TicketId();
        // The leader passes the id on, and the others join that ticket in PartyServerCallback.
        // With a single player there is nobody to tell.
        if (PartyModule::IsPartyLeader() && _settings->playerIds.size() > 1) {
            PartyModule::Message message;
            message.set_type(PartyServer::START_MATCHMAKING);
            message.mutable_startmatchmakingmessage()->set_ticketid(*_ticketId);
            PartyModule::Instance().Send(message);
        }
        // The answer brings an id but no status, so Poll has no ticket to judge until the first
        // status answer.
        _ticket.reset();
        StartPolling();
    } else if (const auto* joined = response.As<JoinMatchTicketResponse>()) {
        _ticket = joined->MatchTicket;
        // Who joins takes over the mode of the ticket, whatever was chosen on this device.
        if (_ticket) Storage::GameSettings->SetGameMode(_ticket->gameMode);
        StartPolling();
    } else if (const auto* status = response.As<GetMatchTicketStatusResponse>()) {
        _ticket = status->MatchTicket;
    }
}

// The last look at the ticket may tell that a friend has cancelled since the match was found.
void PreGame::LeaveIfCalledOff(const Response& response) {
    const auto* status = response.As<GetMatchTicketStatusResponse>();
    if ((_currentState != ConnectingToGameServer && !_tellOfRefusal) || !status || !status->MatchTicket) return;
    // A ticket that still has its match gives no result, and then the connection or the refusal
    // takes its course.
    if (const auto result = ResultOf(*status->MatchTicket, Storage::Account->PlayerId())) FlagGotoMainMenu(*result);
}

void PreGame::ErrorCallback(const Request* request, const Response& response) {
    // After a match is found, a failed request about the ticket no longer ends the search; the
    // race connection decides.
    if (_currentState > Matchmaking || !IsOfThisSearch(request)) return;
    // Only a refused creation has error codes with messages of their own. A failed join or status
    // request counts as OtherError.
    FlagGotoMainMenu(response.Is(RequestTypes::Normal::CreateMatchTicket) ? ResultOfRefusal(response.ErrorCode)
                                                                          : MatchmakingResult::OtherError);
}

void PreGame::StartPolling() {
    // Stops a former loop, so that two never ask side by side. The state is set before the new
    // loop starts, because the loop runs only while it is Matchmaking.
    _polling.Stop();
    SetState(Matchmaking);
    _polling = StartRoutine(WaitForMatchAsync());
}

Routine PreGame::WaitForMatchAsync() {
    // The loop ends by itself when Connect changes the state, when a reason to leave is flagged,
    // or when the screen is disabled.
    while (_currentState == Matchmaking && !_gotoMainMenuReason && IsEnabled()) {
        try {
            Poll();
        } catch (const std::exception& exception) {
            Core::Log::Loggers::Scene.Error("Matchmaking failed:", exception);
            FlagGotoMainMenu(MatchmakingResult::OtherError);
        }
        co_await RealSeconds(1);
    }
}

// It looks at the answer to the request before, and asks for the next one.
void PreGame::Poll() {
    // Until a ticket is known, an Elites search has the time limit as well.
    const bool mayWaitForEver = _ticket && _ticket->gameMode == Qelm::GameMode::Elites;
    // The limit counts from the last change of status, not from the start of the search, so a
    // ticket that makes progress may take longer in total.
    if (!mayWaitForEver && SteadyNow() - _lastStateUpdate > MaxUnchangedStatus)
        return FlagGotoMainMenu(MatchmakingResult::MatchmakingTimeout);
    // This goes out before the stored answer is judged, so even the round that connects has asked
    // once more. LeaveIfCalledOff makes use of that late answer.
    SocialServer::Instance().SendRequest(GetMatchTicketStatusRequest{_ticketId.value()});

    // Stores the new status and compares the old one with it. Going from WaitingForMatch to
    // WaitingForGameServer restarts the limit; the same status again doesn't.
    if (_ticket && std::exchange(_status, _ticket->status) != _ticket->status) _lastStateUpdate = SteadyNow();
    // A button that is held down counts too. Otherwise Connect could hide it before the press
    // becomes a cancel.
    const bool isCancelling = _cancelledAt || (_cancelButton && _cancelButton->IsPressed());
    // MatchFound without match data falls through. It has no result either, so the next round
    // looks again.
    if (_ticket && _status == TicketStatus::MatchFound && _ticket->match && !isCancelling)
        return Connect(*_ticket->match);
    if (const auto result = _ticket ? ResultOf(*_ticket, Storage::Account->PlayerId()) : std::nullopt)
        return FlagGotoMainMenu(*result);
    // Usually the cancelled ticket itself ends the search above. This is for when no such status
    // arrives in time.
    if (_cancelledAt && SteadyNow() - *_cancelledAt > MaxCancelTime) FlagGotoMainMenu(MatchmakingResult::SelfCancel);
}

// The server may have found the match just now. It calls that off too, as nobody has come to it from here.
void PreGame::BUTTON_Cancel() {
    if (_cancelledAt || (_currentState != WaitingForInitialMatchmakingResponse && _currentState != Matchmaking)) return;
    _cancelledAt = SteadyNow();
    if (_cancelButton) _cancelButton->SetIsInteractable(false);
    BaseAnalyticCall::LogEvent("player_cancel_matchmaking");

    SocialServer& server = SocialServer::Instance();
    // Without an id there is no ticket to name yet; if its creation is answered later,
    // CancelAbandonedTicket sees to it. Otherwise the screen stays open until Poll learns of the
    // cancelling.
    if (!_ticketId || !server.IsConnectedAndAuthenticated()) return GotoMainMenu();
    server.SendRequest(CancelMatchTicketRequest{*_ticketId});
}

// The race server

void ProcessDuosPlayers(Match& match, std::string_view localPlayerId) {
    auto& players = match.matchPlayers;
    if (match.gameMode != Qelm::GameMode::TwoVsTwo || players.size() <= 2) return;
    // Brings the local player's pair to the front by moving the last two there: C, D, A, B with A
    // as the local player becomes A, B, C, D. The order within a pair stays, so the local player
    // may be second.
    if (players[0].playerId != localPlayerId && players[1].playerId != localPlayerId)
        std::rotate(players.begin(), players.end() - 2, players.end());
}

void PreGame::Connect(Match match) {
    // This counts down only the local number. If the search still ends in the menu, GotoMainMenu
    // asks the server for the amount.
    if (IsElitesSelected()) --Storage::GameModeStorage->ElitesPlayerCycleState.CurrentElitesTickets;
    ProcessDuosPlayers(match, Storage::Account->PlayerId());
    // The target is copied out first, because the match is moved away below.
    const GameServerTarget target{match.gameServer, match.matchId};
    GameSessionData& data = *Storage::GameSessionData;
    data.Ticket = _ticket;
    data.SetMatch(std::move(match));

    // Leaving Matchmaking ends the polling loop and shuts off BUTTON_Cancel.
    SetState(ConnectingToGameServer);
    SetStatusTerm(*_statusText, "PRE_GAME/STARTING_RACE");
    // Otherwise the note about the long wait could still appear and show the label hidden next.
    _longElitesWait.Stop();
    _statusSubText->GetObject()->SetActive(false);
    if (_cancelButton) _cancelButton->GetObject()->SetActive(false);
    PlayUiSound("MatchFound");

    RaceConnection& connection = RaceConnection::Open();
    // Set before Connect, so that an early refusal finds its handler. The connection may outlast
    // this screen, so the reference is checked at the time of the call.
    connection.OnRefused = [search = Ref(this)](std::function<void()> tellOfEnd) {
        search ? search->OnRefused(std::move(tellOfEnd)) : GameController::GotoMainMenu(tellOfEnd);
    };
    connection.Module.Connect(target);
    data.GameServerTarget = target;
}

// A friend may have called the match off as this game came to it. The ticket is asked once more before it counts as a
// fault.
void PreGame::OnRefused(std::function<void()> tellOfEnd) {
    // The request has to be pending by the next frame, or OnFrame would tell of the refusal
    // without waiting for the answer.
    SocialServer::Instance().SendRequest(GetMatchTicketStatusRequest{_ticketId.value()});
    _tellOfRefusal = std::move(tellOfEnd);
}

void PreGame::GameServerCallback(const Qelm::Network::GameServer::GameServerMessage& message) {
    namespace Server = Qelm::Network::GameServer;
    // The first message of any type shows that the server has answered, and starts a new waiting
    // time.
    if (_currentState == ConnectingToGameServer) SetState(WaitingForLobbyState);
    if (_currentState != WaitingForLobbyState || SceneManager::IsSceneLoaded(Scene::InGame)) return;

    GameSessionData& data = *Storage::GameSessionData;
    const Server::GameStateUpdate& update = message.gamestateupdate();
    if (message.type() == Server::LOBBY_STATE) data.LobbyState = message.lobbystate();
    if (message.type() != Server::GAME_STATE_CHANGE || update.state() != Server::GameStateUpdate::START) return;

    if (KVAnalytics::ShouldLogTechnicalEvent())
        BaseAnalyticCall::LogEvent("start_game_message", "game_id", data.GameServerTarget->MatchId);
    data.LocalGame = false;
    data.SessionSeed = update.sessionseed();
    // The lobby's map goes first; the one in the START message serves if no lobby state has come.
    // Load has cleared the session data, so the lobby state isn't left from an earlier race.
    TrackLoader::LoadMap(data.LobbyState ? data.LobbyState->mapid() : update.mapid());
}

// The way back

void PreGame::GiveUpIfStuck() {
    const TimeSpan waited = SteadyNow() - _lastStateUpdate;
    // Matchmaking is left out because Poll has its own limit there, and none for Elites.
    const bool waitedTooLong = _currentState != Matchmaking && waited > MaxWaitTime;
    // From connecting on, there should be an open connection. A refusal that waits to be told is
    // left out, as OnFrame ends the search for it in its own way.
    const bool isCutOff = _currentState > Matchmaking && !_tellOfRefusal &&
                          GameServerModule::IsClosedOrGone(RaceConnection::FindModule());
    if (!waitedTooLong && !isCutOff) return;

    Core::Log::Loggers::Scene.Info(
        "Finding game timed out. State: {0}, waited for {1:0.0}s, badGameServerConnection: {2}", NameOf(_currentState),
        waited.TotalSeconds(), isCutOff);
    // Has to come before GotoMainMenu, which clears the match that is logged here.
    LogTossedOut(waitedTooLong, isCutOff);
    GotoMainMenu();
    // If both causes apply, the player is told of the timeout.
    if (waitedTooLong) return ModalDialogue::Show("PRE_GAME/NETWORK_TIMEOUT_HEADER", "PRE_GAME/NETWORK_TIMEOUT_BODY");
    ModalDialogue::Show("PRE_GAME/NETWORK_ERROR_HEADER", "PRE_GAME/NETWORK_ERROR_BODY",
                        ModalDialogue::DefaultAcceptButton(), {}, {}, {}, {{"ERROR_CODE", "0"}});
}

void PreGame::LogTossedOut(bool waitedTooLong, bool badServerConnection) const {
    if (waitedTooLong) BaseAnalyticCall::LogBreadcrumb("matchmaking_waited_too_long");
    if (badServerConnection) BaseAnalyticCall::LogBreadcrumb("bad_server_connection");
    AnalyticsParameters parameters{{"state", std::string(NameOf(_currentState))},
                                   {"waitedTooLong", waitedTooLong},
                                   {"badServerConnection", badServerConnection},
                                   {"goToMainMenuReason", std::string(NameOf(MatchmakingResult::OtherError))},
                                   {"ticketStatus", std::string(NameOf(_status))},
                                   {"ticketId", _ticketId.value_or("")},
                                   {"preferredRegion", Storage::GameSettings->PreferredRegion()},
                                   {"preferredRegionRtt", int64_t{Storage::GameSettings->PreferredRegionRtt()}}};
    // There is no match if the search got stuck before Connect, so these two are added only when
    // known.
    if (const Match* match = Storage::GameSessionData->GetMatch()) {
        parameters.emplace_back("matchId", match->matchId);
        parameters.emplace_back("gameServer", match->gameServer.Address);
    }
    BaseAnalyticCall::LogEvent("tossed_to_main_from_finding_game", parameters);
}

// The screen lives until the frame's end, and must do nothing more in that time.
void PreGame::GotoMainMenu() {
    if (IsElitesSearch()) SocialServer::Instance().SendRequest(GetCurrencyAmountRequest{Items::ElitesTickets});
    // Disabling ends the polling loop and lets CancelAbandonedTicket treat a ticket that arrives
    // now as unwanted.
    SetEnabled(false);
    _messages.clear();
    _settings.reset();
    SceneManager::Unload(Scene::PreGame);
    RaceConnection::Close();
    PartyModule::ResetAllPartyMembersReady();
    // Without this the match that came to nothing would stay in the session data.
    Storage::GameSessionData->SetMatch({});
    if (auto* menu = TryGetScene<MainMenu>()) menu->OnMatchmakingFailed();
}

}  // namespace Vantrell::Game
