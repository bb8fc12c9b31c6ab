// The local server that keeps this player's world. Games with the same data folder share it: the first one starts it,
// and whichever misses it starts it again. Others on this machine have their own, on other ports.
#pragma once

#include <memory>

#include "foundation/event.h"
#include "game/start/server_process.h"

namespace Vantrell::Game {

class OwnServer {
public:
    OwnServer(std::filesystem::path program, std::filesystem::path dataFolder, bool forTesters);

    // Waits until it can be used. May be called again after a failure.
    ServerProcess::Start Join();

    // Looks after it from then on, without ever waiting.
    void KeepAlive();

private:
    void StartIfMissing();
    bool TryUse();
    void LookAfter();

    const std::filesystem::path _program, _dataFolder;
    bool _forTesters;
    std::unique_ptr<ServerProcess> _process;  // if this game has started it
    double _nextLook = 0, _nextStart = 0;
    Subscription _lookingAfter;
};

}  // namespace Vantrell::Game
