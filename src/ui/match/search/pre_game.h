// The search for a race, shown over the main menu's animals. It makes or joins a ticket and asks for it once a second;
// a match leads to the race server, whose start message loads the track. Every other end leads back to the menu.
// An end is only flagged where it is found; the next frame acts on it.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/online/matchmaking_settings.h"
#include "app/party/party_module.h"
#include "app/screens/base_scene.h"
#include "platform/frame/routine.h"
#include "platform/text/localized_text.h"
#include "protocol/GameNetworking.pb.h"
#include "ui/match/search/matchmaking_result.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {

class PreGame final : public BaseScene {
public:
    static const ObjectType<PreGame> Type;

    static constexpr TimeSpan MaxWaitTime = TimeSpan::FromSeconds(14);         // in each state but Matchmaking
    static constexpr TimeSpan MaxUnchangedStatus = TimeSpan::FromSeconds(20);  // an Elites ticket may wait for ever
    static constexpr TimeSpan MaxCancelTime = TimeSpan::FromSeconds(4);

    enum class FindingGameState : int {
        WaitingForPartyMatchmaking,
        WaitingForInitialMatchmakingResponse,
        Matchmaking,
        ConnectingToGameServer,
        WaitingForLobbyState
    };

    // Without settings it waits for the ticket of the party's leader. False when it is open already.
    static bool Load(std::optional<MatchmakingSettings> settings);

    // A search can be given up before its ticket has come. Left alone, that one would find a match, and keep others
    // waiting.
    static void CancelAbandonedTicket(const Response& response);

    void BUTTON_Cancel();
    void OnAnimateOutComplete();  // of the main menu

    Scene GetScene() const override { return Scene::PreGame; }
    bool FullScreenBlocker() const override { return false; }

private:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnPause() override;
    void OnDestroy() override;
    void SetState(FindingGameState state);
    Routine TellOfLongElitesWait();
    bool IsElitesSearch() const { return _settings && _settings->gameMode == Qelm::GameMode::Elites; }

    // The ticket
    void PartyServerCallback(const PartyModule::Message& message);
    void StartMatchmaking();
    bool IsOfThisSearch(const Request* request) const;
    void SuccessCallback(const Request* request, const Response& response) override;
    void LeaveIfCalledOff(const Response& response);
    void ErrorCallback(const Request* request, const Response& response) override;
    void StartPolling();
    Routine WaitForMatchAsync();
    void Poll();

    // The race server
    void Connect(Match match);
    void OnRefused(std::function<void()> tellOfEnd);
    void GameServerCallback(const Qelm::Network::GameServer::GameServerMessage& message);

    // The way back
    void FlagGotoMainMenu(MatchmakingResult result) { _gotoMainMenuReason = result; }
    void GiveUpIfStuck();
    void LogTossedOut(bool waitedTooLong, bool badServerConnection) const;
    void GotoMainMenu();

    Ref<LocalizedText> _statusText, _statusSubText, _elapsedTimeLabel;
    Ref<QelmButton> _cancelButton;

    std::optional<MatchmakingSettings> _settings;
    Request _ticketRequest;
    FindingGameState _currentState = FindingGameState::WaitingForPartyMatchmaking;
    // On the steady clock. The first one also moves with each new status of the ticket.
    TimeSpan _lastStateUpdate, _timeStarted;
    std::optional<TimeSpan> _cancelledAt;

    std::optional<std::string> _ticketId;
    std::optional<MatchTicket> _ticket;                    // as last heard
    TicketStatus _status = TicketStatus::WaitingForParty;  // as last acted on
    std::optional<MatchmakingResult> _gotoMainMenuReason;
    std::function<void()> _tellOfRefusal;  // by the race server, once the ticket knows of no other reason

    RoutineHandle _polling, _longElitesWait;
    std::vector<Subscription> _messages;
};

// Brings the local player's pair to the front, where banners and the race expect it.
void ProcessDuosPlayers(Match& match, std::string_view localPlayerId);

}  // namespace Vantrell::Game
