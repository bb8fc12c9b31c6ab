// Finds out whether UDP reaches the servers and which region is nearest. A probe sends "I" and the milliseconds since
// it began; the server sends that text back, and the smallest round trip counts.
// Nothing blocks. Results come on the thread that asked for them, if it has a TaskContext.
#pragma once

#include "foundation/task.h"
#include "net/gameserver/game_server_host.h"

namespace Vantrell::Qelm::Network {

namespace UdpProbe {

struct Result {
    bool Success = false;
    int Rtt = -1;  // ms
    bool operator==(const Result&) const = default;
};

// Times in milliseconds; the time-out is for how long it sends, and for each wait for an echo.
// A broken socket or an answer that is no echo says nothing about the way: the task fails, the callback isn't called.
Task<Result> StartAsync(int timeout, int interval, const std::string& url, int port, int numPacketsToReceive);
void Start(std::function<void(bool success, int rtt)> callback, int timeout, int interval, const std::string& url,
           int port, int numPacketsToReceive);

}  // namespace UdpProbe

// The host must outlive the probes.
namespace UdpProbeUtils {

// Decides whether the next race tries UDP at all.
void SendContactProbe(GameServerHost& host, std::function<void()> onContact);

// Probes all regions at once and prefers the fastest one that is fast enough.
void SendRttProbesAndSetPreferredRegion(GameServerHost& host);

}  // namespace UdpProbeUtils

}  // namespace Vantrell::Qelm::Network
