// What the game asks of the system around it. Version, device id, memory and data folder are in
// foundation/services/device.h, and World::Quit ends the game.
#pragma once

#include <string>
#include <string_view>

#include "foundation/services/network_reachability.h"
#include "platform/device/mobile_services.h"

namespace Vantrell {

class Application : public OptionalService<Application> {
public:
    virtual std::string_view PlatformName() { return "None"; }
    virtual std::string SystemLanguage() { return "English"; }  // by its English name
    virtual std::string ProcessorType() { return "None"; }
    virtual std::string DeviceModel() { return "None"; }
    // A desktop always has a network, since its servers may run on the machine itself.
    virtual NetworkReachability Reachability() { return NetworkReachability::ViaLocalAreaNetwork; }

    // In the browser or the mail program. Addresses of other kinds are refused, since some come from servers.
    void OpenAddress(std::string_view address);
    virtual void CopyToClipboard(std::string_view /*text*/) {}
    virtual std::string ReadClipboard() { return {}; }
    virtual bool HasShareSheet() const { return false; }
    virtual void Share(std::string_view text) { CopyToClipboard(text); }
    virtual void KeepAwake() {}  // never dims the screen while the game runs
    virtual bool HasTouchScreen() { return false; }

protected:
    virtual void Open(std::string_view /*address*/) {}
};

// Needs an open window.
class DesktopApplication final : public Application {
public:
    bool IsAvailable() const override { return true; }
    std::string_view PlatformName() override;
    std::string SystemLanguage() override;
    std::string ProcessorType() override;
    std::string DeviceModel() override { return "Desktop"; }
    void CopyToClipboard(std::string_view text) override;
    std::string ReadClipboard() override;
    void KeepAwake() override;
    bool HasTouchScreen() override;

private:
    void Open(std::string_view address) override;
};

}  // namespace Vantrell
