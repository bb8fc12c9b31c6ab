// The first screen of every run, and the one that a soft restart returns to. It asks for consent, starts the services,
// finds or registers an account, signs in, reads the configuration, and leaves for the main menu or, with a player who
// has just registered, for the tutorial. Every failure on the way ends in a dialogue.
// A program needs no more than this to start the game:
//   Desktop desktop;                   // after the window
//   DesktopServices services(link);    // what followed --link, if anything
//   HouseVideos videos;
//   World world;
//   ServicesForModel forModel(hooks);  // beside the other rooms' Connect…ToModel
//   Loading::Load(false);
#pragma once

#include <optional>
#include <string>

#include "app/screens/base_scene.h"
#include "model/messages/authentication.h"
#include "platform/frame/routine.h"
#include "ui/common/bars/lag_progress_bar.h"

namespace Vantrell::Game {

class Loading final : public BaseScene {
public:
    static const ObjectType<Loading> Type;
    static constexpr std::string_view OnboardingStateKey = "Onboarding_State";  // 1 unless the tutorial is owed

    static void Load(bool additive);
    static void Quit();

    Scene GetScene() const override { return Scene::Loading; }

private:
    // What the screen is waiting for. Only the answer that belongs to it moves it on.
    enum class Step { Services, GameServiceLogin, Registration, Player, Loading };

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void SuccessCallback(const Request* request, const Response& response) override;
    void ErrorCallback(const Request* request, const Response& response) override;

    Routine Begin();
    Routine InitMobileServices();

    // For a device without an account.
    void SignInToGameService();
    void LogInWithGameService();
    void Register();

    Routine RunLoadingSteps();
    Routine UpdateConfiguration();
    Routine WaitForRemoteConfig();
    void AcceptAuthentication(const AuthenticationResponse& account);
    void Leave();

    void OfferAnotherLogin();
    void OfferAnotherConnection();
    void OfferNewPlayer(const char* headerTerm, const char* reasonTerm);
    void ShowProgress();

    // A callback that may outlast the screen, or its step.
    template <class Callback>
    auto InThisStep(Callback callback);

    Ref<LagProgressBar> _progressBar;
    float _networkWaitTimeout = 15;  // seconds
    float _gameServiceTimeout = 20;
    float _remoteConfigTimeout = 4;

    Step _step = Step::Services;
    float _timeToLogIn = 0, _timeToConnect = 0;  // count down while above 0
    float _loadingBarFillAmount = 0.05f;
    std::string _loadingBarPrefixLabel;
    std::string _username;
    std::optional<AuthenticationResponse> _account;
    bool _hasAppliedAccount = false;
    bool _logNewUser = false;
};

}  // namespace Vantrell::Game
