// What a desktop has in place of a phone's services, for as long as this lives. Nothing leaves the machine:
//   analytics, crash reports, notifications   go to the log at the level Debug
//   remote configuration                      remote_config.json in the persistent folder, if any: {"onboarding": 0}
//   links                                     the one that the program was started with; they are never shortened
//   the game service                          an account that is kept in the persistent folder
// It has no push messages and no store to be rated in. Its rewarded videos are a screen, ui/account/house_video.h.
#pragma once

#include <memory>
#include <string>

namespace Vantrell {

class DesktopServices {
public:
    explicit DesktopServices(std::string link = {});
    ~DesktopServices();

private:
    struct All;
    std::unique_ptr<All> _all;
};

}  // namespace Vantrell
