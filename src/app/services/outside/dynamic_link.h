// Links, both ways: those that open the game with an invitation, a screen to show or a code that recovers an account,
// and the one with which the player invites friends.
#pragma once

#include <map>
#include <optional>
#include <string>

#include "platform/device/mobile_services.h"
#include "platform/frame/routine.h"

namespace Vantrell::Game {

class DynamicLink {
public:
    static DynamicLink& Instance();

    void Init();  // listens from now on, if the mobile services are available
    void OnPause() { _listening.End(); }
    void OnResume();
    void OnDynamicLinkReceived(const std::string& link);

    // A campaign's link is made once in a run. The task never fails: without the service it ends with nothing.
    Task<std::optional<std::string>> GetDownloadLink(const std::string& campaign, int referralRequest,
                                                     int shareTextVersion);

private:
    bool Listen();

    bool _configStarted = false;
    Subscription _listening;
    RoutineHandle _referral;
    std::map<std::string, std::string> _shortUriLinks;  // by what they lead to, which differs from account to account
};

}  // namespace Vantrell::Game
