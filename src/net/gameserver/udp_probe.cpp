/*
 * Measures round trips by sending timestamps to an echo server and turns the outcome into host
 * settings and analytics. A ProbeRun resolves the name, connects, then sends on one timer while
 * another limits the wait for echoes, until End or Fail settles its task. The contact probe is a
 * single run that decides about forcing TCP; the region probes run side by side and share a
 * RegionPass that collects their results. A task that completes with Success false means no way
 * through, while a failed task means that nothing was learned.
 */
#include "net/gameserver/udp_probe.h"

#include <limits>

#include "foundation/log.h"
#include "foundation/text/numbers.h"
#include "foundation/time/clock.h"
#include "net/gameserver/messages.h"
#include "net/sockets/serialize.h"

namespace Vantrell::Qelm::Network {

namespace {

using UdpProbe::Result;

constexpr int TimeoutMs = 5000;
// With 5000 ms of sending and 500 ms between sends, a probe sends at most ten datagrams, at about
// 0, 500 and so on up to 4500; the turn at 5000 sends nothing.
constexpr int IntervalMs = 500;

// Its handlers keep it alive until it has ended.
class ProbeRun : public std::enable_shared_from_this<ProbeRun> {
public:
    ProbeRun(int timeout, int interval, int port, int echoes)
        : _timeout(timeout), _interval(interval), _port(port), _missingEchoes(echoes) {}

    // The run must already be owned by a shared_ptr, as StartAsync sees to, because
    // shared_from_this throws without one.
    Task<Result> Start(const std::string& url) {
        const auto lock = _sockets.Lock();
        _resolution = _sockets.Resolve(url, std::bind_front(&ProbeRun::Connect, shared_from_this()));
        return _result.GetTask();
    }

private:
    void Connect(std::error_code error, const std::vector<std::string>& addresses) {
        // A name that can't be resolved counts as an outcome, Success false, and doesn't fail the
        // task. The same goes for a connection that can't be made below.
        if (error || addresses.empty()) return End(Result());
        try {
            _socket =
                _sockets.ConnectUdp({addresses[0], _port}, std::bind_front(&ProbeRun::OnEcho, shared_from_this()));
        } catch (const std::system_error&) {
            return End(Result());
        }
        // The countdown in OnEcho ends on exactly 0, so a start at 0 or below would step past it
        // and never succeed.
        if (_missingEchoes < 1) return Fail(std::invalid_argument("A probe needs at least one echo"));
        // Set before the first send, because each datagram carries the time elapsed since this
        // moment.
        _start = Current<Clock>().Steady();
        WaitForEcho();
        SendDatagram();
    }

    void SendDatagram() {
        if (ElapsedMs() >= _timeout) return;
        // One that can't be sent is like one that is lost.
        _socket->Send(Socket::Serialize::StringToByteArray(Format("I{0}", ElapsedMs())));
        _nextSend = After(_interval, [self = shared_from_this()] { self->SendDatagram(); });
    }

    // Replacing _wait starts the time-out over. With 5000 ms and a last echo at 1200, the run
    // gives up at 6200, though sending stops at 5000. Echoes that had come by then don't count:
    // the result is Success false with Rtt -1.
    void WaitForEcho() {
        _wait = After(_timeout, [self = shared_from_this()] { self->End(Result()); });
    }

    void OnEcho(std::error_code error, ByteView datagram, const Socket::Endpoint&) {
        if (error) return Fail(std::system_error(error));
        // "I1500" gives 1500, and if it arrives at 1540 the round trip is 40 ms. Each echo brings
        // its own sending time, so lost or overtaken ones don't disturb the measure. For an empty
        // datagram the subspan starts at 0, since 1 would lie beyond its end.
        const auto sentAt =
            ParseNumber<int>(Socket::Serialize::ParseString(datagram.subspan(datagram.empty() ? 0 : 1)));
        if (!sentAt) return Fail(std::invalid_argument("The answer to a probe is no echo"));
        _smallestRtt = static_cast<int>(std::min<int64_t>(_smallestRtt, ElapsedMs() - *sentAt));
        // Has to return before WaitForEcho: a new timer would keep the ended run alive and settle
        // its task a second time.
        if (--_missingEchoes == 0) return End({true, _smallestRtt});
        WaitForEcho();
    }

    void End(Result result) {
        Stop();
        _result.Complete(result);
    }
    void Fail(const auto& failure) {
        Stop();
        _result.Fail(std::make_exception_ptr(failure));
    }
    // The socket and the timers hold handlers that own this run, and the run owns them. Letting go
    // of them here breaks that circle.
    void Stop() {
        _socket.reset();
        _resolution = nullptr, _nextSend = nullptr, _wait = nullptr;
    }

    int64_t ElapsedMs() const { return static_cast<int64_t>((Current<Clock>().Steady() - _start).TotalMilliseconds()); }
    std::unique_ptr<Socket::Operation> After(int milliseconds, std::function<void()> work) {
        return _sockets.After(TimeSpan::FromMilliseconds(milliseconds), std::move(work));
    }

    Socket::Sockets& _sockets = Current<Socket::Sockets>();
    const int _timeout, _interval, _port;
    int _missingEchoes;
    int _smallestRtt = std::numeric_limits<int>::max();
    TimeSpan _start;
    std::unique_ptr<Socket::UdpSocket> _socket;
    std::unique_ptr<Socket::Operation> _resolution, _nextSend, _wait;
    TaskSource<Result> _result;
};

// Result() rethrows what the task failed with. So nullopt stands for a probe that says nothing,
// while an unreachable server still gives a Result.
std::optional<Result> ResultOf(const Task<Result>& probe) {
    try {
        return probe.Result();
    } catch (const std::exception& exception) {
        Core::Log::Loggers::NetworkUdp.Info("A probe ended without a result: {0}", exception);
        return std::nullopt;
    }
}

// Works on a copy, byte by byte: "eu-west" becomes "eu_west".
std::string ToAnalyticsParameterName(std::string name) {
    constexpr std::string_view allowed = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";
    std::replace_if(
        name.begin(), name.end(), [&](char c) { return allowed.find(c) == allowed.npos; }, '_');
    return name;
}

struct RegionPass {
    void OnProbeEnded(const std::string& region, std::optional<Result> result) {
        // Success has to be asked as well, because a probe without enough echoes has Rtt -1, which
        // is below a positive threshold. That -1 still goes into the report.
        if (result && result->Success && result->Rtt < Host.PreferredRegionRttThreshold()) {
            Host.TrySetPreferredRegion(region, result->Rtt);
        }
        if (result) Rtts.emplace_back(ToAnalyticsParameterName(region), int64_t{result->Rtt});
        if (Rtts.size() == Regions) Report();
    }

    void Report() {
        const std::string region = Host.PreferredRegion();
        Rtts.emplace_back("region", region.empty() ? "none" : region);
        Rtts.emplace_back("rtt", int64_t{Host.PreferredRegionRtt()});
        Host.LogEvent("udp_rtt_probe", Rtts);
    }

    GameServerHost& Host;
    size_t Regions;
    Game::AnalyticsParameters Rtts;  // stays short of the regions when a probe has no result; nothing is reported then
};

}  // namespace

Task<Result> UdpProbe::StartAsync(int timeout, int interval, const std::string& url, int port,
                                  int numPacketsToReceive) {
    return std::make_shared<ProbeRun>(timeout, interval, port, numPacketsToReceive)->Start(url);
}

void UdpProbe::Start(std::function<void(bool, int)> callback, int timeout, int interval, const std::string& url,
                     int port, int numPacketsToReceive) {
    StartAsync(timeout, interval, url, port, numPacketsToReceive).Then([callback](const Task<Result>& probe) {
        if (const auto result = ResultOf(probe)) callback(result->Success, result->Rtt);
    });
}

void UdpProbeUtils::SendContactProbe(GameServerHost& host, std::function<void()> onContact) {
    const auto onEnd = [&host, onContact](bool success, int rtt) {
        // Not reached when the probe's task failed, so both flags then keep their earlier values.
        host.SetForceTcpConnection(!success);
        host.SetLastUdpProbeSuccessful(success);
        Game::AnalyticsParameters parameters{{"contact", success}};
        if (success) parameters.emplace_back("rtt", int64_t{rtt});
        host.LogEvent("udp_probe", std::move(parameters));
        if (success && onContact) onContact();
    };
    UdpProbe::Start(onEnd, TimeoutMs, IntervalMs, host.DefaultEchoHost(), host.Ports().Udp, 1);
}

void UdpProbeUtils::SendRttProbesAndSetPreferredRegion(GameServerHost& host) {
    host.ResetPreferredRegion();
    const auto regions = host.GetEchoUrls();
    // The number of regions is fixed before the first probe starts, so an early result can't
    // complete the pass too soon.
    const auto pass = std::make_shared<RegionPass>(RegionPass{host, regions.size(), {}});
    // Without regions no probe will end and trigger the report, so it is made here.
    if (regions.empty()) pass->Report();
    for (const auto& entry : regions) {
        UdpProbe::StartAsync(TimeoutMs, IntervalMs, entry.second, host.Ports().Udp, host.EchoRttNumberOfSamples())
            .Then([pass, region = entry.first](const Task<Result>& probe) {
                pass->OnProbeEnded(region, ResultOf(probe));
            });
    }
}

}  // namespace Vantrell::Qelm::Network
