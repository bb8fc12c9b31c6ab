// The device that the game runs on, and the game as it is installed there.
#pragma once

#include <filesystem>
#include <string>

#include "foundation/services/service.h"

namespace Vantrell {

class Device {
public:
    virtual ~Device() = default;

    // Stays the same for as long as the game is installed. It says nothing about the person or the machine.
    virtual std::string UniqueIdentifier() = 0;
    virtual int SystemMemoryInMegabytes() = 0;
    virtual std::string AppVersion() = 0;  // major.minor.patch

    // Where the game may write files that last. The folder exists.
    virtual std::filesystem::path PersistentFolder() = 0;

    // The folder is the one that VANTRELL_HOME names, or the user's own for data of programs.
    static Device& Default();
};

}  // namespace Vantrell
