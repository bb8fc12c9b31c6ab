// What the game asks of the system around it. Version, device id, memory and data folder are in
// foundation/services/device.h, and World::Quit ends the game.
#pragma once

#include <string_view>

#include "platform/device/mobile_services.h"

namespace Vantrell {

class Application : public OptionalService<Application> {
public:
    virtual std::string_view PlatformName() { return "None"; }
    // In the browser or the mail program. Addresses of other kinds are refused, since some come from servers.
    void OpenAddress(std::string_view address);
    virtual void Share(std::string_view /*text*/) {}
    virtual void KeepAwake(bool /*isOn*/) {}

protected:
    virtual void Open(std::string_view /*address*/) {}
};

// Needs an open window. A desktop has no sheet for sharing, so the text goes to the clipboard.
class DesktopApplication final : public Application {
public:
    bool IsAvailable() const override { return true; }
    std::string_view PlatformName() override;
    void Share(std::string_view text) override;
    void KeepAwake(bool isOn) override;

private:
    void Open(std::string_view address) override;
};

}  // namespace Vantrell
