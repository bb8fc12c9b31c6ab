#include "game/start/own_server.h"

#include <chrono>
#include <thread>

#include "app/online/social_server.h"
#include "app/online/social_server_module.h"
#include "model/config/network_config.h"
#include "model/config/server_notice.h"
#include "platform/frame/world.h"

namespace Vantrell::Game {

OwnServer::OwnServer(std::filesystem::path program, std::filesystem::path dataFolder, bool forTesters)
    : _program(std::move(program)), _dataFolder(std::move(dataFolder)), _forTesters(forTesters) {
    StartIfMissing();
}

// Where it runs, the old process keeps its pipe, or it would take the game for gone.
void OwnServer::StartIfMissing() {
    if (ServerNotice::Find(_dataFolder)) return;
    std::vector<std::string> arguments{"--data", _dataFolder};
    if (_forTesters) arguments.push_back("--testers");
    _process = std::make_unique<ServerProcess>(_program, arguments);
}

bool OwnServer::TryUse() {
    const auto server = ServerNotice::Find(_dataFolder);
    if (!server) return false;
    _forTesters |= server->ForTesters;  // also when this game has to start it again
    NetworkConfig& config = NetworkConfig::Instance();
    if (config.Ports == server->Ports) return true;
    config.UsePorts(server->Ports);
    SocialServer::Instance().TargetPort = server->Ports.Entry;  // from the next connection on
    SocialServer::Instance().TargetPostAddress = config.EntryPointPostUrl();
    return true;
}

ServerProcess::Start OwnServer::Join() {
    if (!_process) StartIfMissing();
    ServerProcess::Start start;
    if (_process) start = _process->WaitUntilListening();
    // Of two games that are opened at once, only one gets to start the server.
    for (int tries = 0; tries < 60 && !start.Failure.empty() && !TryUse(); ++tries) {
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
    }
    if (TryUse()) {
        start.Failure.clear();
    } else {
        _process.reset();  // for the next attempt
    }
    return start;
}

void OwnServer::KeepAlive() { _lookingAfter = SocialServerModule::OnUpdated.Subscribe<&OwnServer::LookAfter>(this); }

void OwnServer::LookAfter() {
    constexpr double untilNextLook = 1, untilNextStart = 5;
    const double now = FrameTime::Now().SinceLaunch;
    if (now < _nextLook) return;
    _nextLook = now + untilNextLook;
    const bool isStarting = _process && !_process->HasEnded();
    if (TryUse() || isStarting || now < _nextStart) return;
    _nextStart = now + untilNextStart;
    StartIfMissing();
}

}  // namespace Vantrell::Game
