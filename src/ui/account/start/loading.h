// The first screen of every run, and the one that a soft restart returns to. It asks for consent, starts the services,
// comes by an account (account_search.h), signs in, reads the configuration, and leaves for the main menu or, with a
// player who has just registered, for the tutorial. Every failure on the way ends in a dialogue.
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
#include "ui/account/start/account_search.h"
#include "widgets/bars/lag_progress_bar.h"

namespace Vantrell::Game {

class Loading final : public BaseScene {
public:
    static const ObjectType<Loading> Type;
    static constexpr std::string_view OnboardingStateKey = "Onboarding_State";  // 1 unless the tutorial is owed

    static void Load(bool additive);
    static void Quit();

    Scene GetScene() const override { return Scene::Loading; }

private:
    void OnCreate() override;
    void OnStart() override { StartRoutine(Begin()); }
    void OnFrame() override { ShowProgress(); }
    void SuccessCallback(const Request* request, const Response& response) override;
    void ErrorCallback(const Request* request, const Response& response) override;

    Routine Begin();
    Routine InitMobileServices();

    Routine RunLoadingSteps();  // once there is an account
    void ExpectSignIn();
    void AcceptAuthentication(const AuthenticationResponse& account);
    void OfferNewPlayer(const char* headerTerm, const char* reasonTerm);
    Routine UpdateConfiguration();
    Routine WaitForRemoteConfig();
    void Leave();

    void ShowProgress();

    Ref<LagProgressBar> _progressBar;
    Ref<AccountSearch> _accountSearch;
    float _networkWaitTimeout = 15;  // seconds
    float _remoteConfigTimeout = 4;

    float _loadingBarFillAmount = 0.05f;
    std::string _loadingBarPrefixLabel;
    std::string _username;  // also after the device's data were wiped
    Tween _timeout;         // of the sign-in
    std::optional<AuthenticationResponse> _account;
    bool _hasAppliedAccount = false;
    Subscription _searchProgress, _foundAccounts;
};

}  // namespace Vantrell::Game
