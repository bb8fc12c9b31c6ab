// Runs one race on this device: online as a client that predicts ahead of the server, or offline as its own authority.
// It waits until a track's scene is open, makes the session, and then simulates in each displayed frame the frames that
// are due. What comes into the race or leaves it gets or loses its view (actors/actor_factory.h).
// Views only read the session. It stays alive until the next race begins, so they may do so to their very end.
#pragma once

#include <functional>
#include <memory>
#include <span>

#include "model/hooks.h"
#include "net/gameserver/racing_client.h"
#include "platform/objects/component.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Game {

class Actor;
class FPSSampler;
class InputController;

enum class GameOverType { Finish, Disconnected, DisconnectReadTimeout };
constexpr auto DeclaredNames(GameOverType) {
    return std::array{std::pair{GameOverType::Finish, "Finish"}, std::pair{GameOverType::Disconnected, "Disconnected"},
                      std::pair{GameOverType::DisconnectReadTimeout, "DisconnectReadTimeout"}};
}

class GameController final : public Component, public Qelm::Network::RacingClient {
public:
    static const ObjectType<GameController> Type;
    static constexpr int FramesPerSecond = 30;
    static constexpr int PingThatIsConsideredBadConnection = 200;  // ms one way
    static constexpr int BadConnectionMeasurementsRequired = 150;  // displayed frames

    // Both are null until the session exists with all its runners and their views, and again after the race.
    static GameController* Instance();
    static Qelm::QelmSession* GetSession();
    static void GotoMainMenu(const std::function<void()>& then = {});  // without results
    // Without an account there is no menu to go to: a race without a server begins again. False where there is one.
    static bool TryRaceAgain();

    Qelm::QelmSession& Session() const { return *_session; }
    bool IsLocalGame() const { return _localGame; }
    int GetFrameCounter() const { return _session->GetFrameCounter(); }
    int GetFramesToStart() const { return _session->GetCountdownFrames() - GetFrameCounter(); }  // below 0 after it
    Qelm::GameMode GetGameMode() const { return _session->GetGameMode(); }
    bool HasLocalPlayerFinished(bool mustBeServerConfirmed) const;
    const Qelm::QelmTeam* GetWinningTeam() const;  // null while there is none
    int64_t GetHalfRTT() const;                    // ms; 0 offline
    int GetRTTInFrames() const;
    int GetLastResyncFrame() const;

    // The end of a race (race_end.cpp).
    void SendPrematureFinish();  // for testers: everybody is home
    void Leave();                // as the player wishes; online that counts as being last
    bool TryBreakOff();          // true once: whoever hears it takes the player out of the race and tells why

    // How smoothly it went (race_quality.cpp).
    void CheckForPingWarning() const;  // what it finds waits until the player is back in the menu
    static void CheckPerformanceWarning();
    void OnPlayerDiedOnScreen();
    void AttachQualityMetrics(AnalyticsParameters& parameters) const;

    Qelm::PlayerEntity* LocalPlayerEntity = nullptr;
    Ref<Actor> LocalPlayerActor;

    Event<> PreSimulationUpdate, PostSimulationUpdate;  // round the last frame that a displayed frame simulates
    Event<int> OnInputGathered;                         // with the frame that is being simulated
    Event<> OnServerResult;
    Event<GameOverType> OnGameOver;  // online only

private:
    void OnFrame() override;
    void OnDestroy() override;

    // The start (race_start.cpp).
    void Begin();  // once a track is open
    std::unique_ptr<Qelm::QelmSession> CreateOfflineSession(int mapId) const;
    std::unique_ptr<Qelm::QelmSession> CreateOnlineSession() const;
    void SetUpOnlineServices();
    void StartSound();

    void Take(std::unique_ptr<Qelm::QelmSession> session);
    void RunOfflineFrames();
    void SimulateOffline(bool takesInput);
    Qelm::QelmInput GatherInput(int frame) override;
    void HandleEvents(std::span<const Qelm::QelmEvent> events) override;
    void HandleCreate(const Qelm::QelmEvent& event);
    void LogBreadcrumb(std::string_view name) override;
    void BeforeMainFrame() override { PreSimulationUpdate.Raise(); }
    void AfterMainFrame() override { PostSimulationUpdate.Raise(); }

    void GameServerCallback(const Qelm::Network::GameServerMessage& message);
    Qelm::Network::GameServerModule* FindModule() const override;
    void OnGameResult(const Qelm::Network::GameServer::GameResultMessage& result) override;
    void OnPlayerStats(const Qelm::Network::GameServer::PostGamePlayerStatsMessage& stats) override;
    void OnTeamStats(const Qelm::Network::GameServer::PostGameTeamStatsMessage& stats) override;
    void OnDroppedByServer() override;
    void CheckOnlineEnd();
    void SaveOfflineResult();
    bool Forfeit(std::optional<GameOverType> reported);  // false where somebody else has broken off
    void Abandon(std::optional<GameOverType> reported, std::string_view headerTerm, std::string_view bodyTerm);
    void IncrementGamesPlayed();

    void WatchConnection();

    Ref<InputController> _input;
    Ref<FPSSampler> _fpsSampler;
    std::vector<Ref<SceneObject>> _activeInRace;  // wait inactive until Instance is there, so they may count on it

    Qelm::QelmSession* _session = nullptr;
    bool _localGame = true;
    double _localGameFrames = 0.5;  // half a frame in, so that jitter doesn't tip the count of due frames to and fro
    int64_t _stagedHalfRTT = 0;
    Subscription _messages;
    bool _hasBegun = false;
    bool _savedResult = false;
    bool _hasFinished = false;
    bool _isCounted = false;
    bool _isBrokenOff = false;
    int _badConnectionMeasurements = 0;
};

}  // namespace Vantrell::Game
