#include "standin/common/program_loop.h"

#include <csignal>
#include <iostream>

namespace Vantrell::StandIn {

namespace {

volatile std::sig_atomic_t toldToQuit = 0;

}  // namespace

ProgramLoop::ProgramLoop(CommandLine& commandLine)
    : _speed(commandLine.Number("--speed", 1.0, 0.01, 1000.0)), _stepped(commandLine.Flag("--stepped")) {
    struct sigaction quit {};
    quit.sa_handler = [](int) { toldToQuit = 1; };
    // A reader of the output that has gone away is no reason to leave without a goodbye, either.
    for (const int signal : {SIGTERM, SIGINT, SIGHUP, SIGPIPE}) sigaction(signal, &quit, nullptr);
}

// At its own pace it keeps the machine's date, which goes on while the machine sleeps.
DateTime ProgramLoop::UtcNow() { return _stepped || _speed != 1 ? _startedAt + Steady() : Default().UtcNow(); }

TimeSpan ProgramLoop::Steady() { return _stepped ? _turnBegan : (Default().Steady() - _machineAtStart) * _speed; }

bool ProgramLoop::WaitForNextTurn(TimeSpan interval) {
    if (_stepped && !ReadStep()) return false;
    if (!_stepped) _turnBegan = std::max(_turnBegan + interval, Steady());
    _sockets->RunFor((_turnBegan - Steady()) * (1 / _speed));
    return !toldToQuit;
}

bool ProgramLoop::ReadStep() {
    PrintLine("waiting");
    double milliseconds = 0;
    if (toldToQuit || !(std::cin >> milliseconds)) return false;
    _turnBegan += TimeSpan::FromMilliseconds(std::max(milliseconds, 0.0));
    return true;
}

void PrintLine(std::string_view line) { std::cout << line << std::endl; }

}  // namespace Vantrell::StandIn
