// The clock and the sockets of a program that is one loop on one thread; they count for as long as it lives.
//   --speed 10   time passes ten times as fast
//   --stepped    time stands still. Between its turns the program prints "waiting" and reads from standard input how
//                many milliseconds have passed. Who steps several programs in turn makes their race independent of how
//                fast and how busy the machine is.
#pragma once

#include "foundation/command_line.h"
#include "foundation/time/clock.h"
#include "net/sockets/sockets.h"

namespace Vantrell::StandIn {

class ProgramLoop : public Clock {
public:
    explicit ProgramLoop(CommandLine& commandLine);

    // Serves the sockets until one interval after the last turn began.
    // False when the program is to end: on SIGTERM, SIGINT and SIGHUP, and at the end of a stepped program's input.
    bool WaitForNextTurn(TimeSpan interval);

    DateTime UtcNow() override;
    TimeSpan Steady() override;
    TimeSpan LocalOffset(DateTime utc) override { return Default().LocalOffset(utc); }

private:
    bool ReadStep();

    const double _speed;
    const bool _stepped;
    const DateTime _startedAt = Default().UtcNow();
    const TimeSpan _machineAtStart = Default().Steady();
    TimeSpan _turnBegan;
    const std::unique_ptr<Socket::SocketLoop> _sockets = Socket::SocketLoop::Create();
    Use<Clock> _useClock{*this};
    Use<Socket::Sockets> _useSockets{*_sockets};
};

// To standard output, at once.
void PrintLine(std::string_view line);

}  // namespace Vantrell::StandIn
