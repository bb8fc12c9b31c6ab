// While this lives, Config holds the files as they ship, whatever this device has downloaded.
#pragma once

#include "foundation/services/device.h"
#include "model/config/config.h"

namespace Vantrell::Game {

class ShippedConfiguration {
public:
    ShippedConfiguration() { Config::Reload(); }  // throws what is wrong with the files
    ~ShippedConfiguration() { Config::Reset(); }

private:
    class DeviceWithoutDownloads : public Device {
    public:
        std::string UniqueIdentifier() override { return {}; }
        int SystemMemoryInMegabytes() override { return 0; }
        std::string AppVersion() override { return Device::Default().AppVersion(); }
        std::filesystem::path PersistentFolder() override { return "no such folder"; }
    };

    DeviceWithoutDownloads _device;
    Use<Device> _use{_device};
};

}  // namespace Vantrell::Game
