// An online race inside one test: an authority with bots, and clients that hear of it only through state messages over
// a link that delays, reorders and loses them. Time is counted, not read from a clock.
// After every step each client's confirmed frames are compared with the authority's, snapshot by snapshot.
#pragma once

#include <deque>

#include "simulation/online/rollback_driver.h"
#include "support/test_race.h"

namespace Vantrell::Qelm {

// Somebody who hammers on the buttons: holds each choice for a few frames, jumps a lot and aims anywhere.
class RestlessHands {
public:
    explicit RestlessHands(int seed) : _random(seed) {}

    QelmInput Next() {
        if (--_framesLeft > 0) return _held;
        _framesLeft = 2 + _random.NextInt(7);
        const auto oneIn = [&](int n) { return _random.NextInt(1000) < 1000 / n; };
        _held = {.Jump = oneIn(2),
                 .Action = oneIn(5),
                 .AbilityButton = oneIn(8),
                 .SpecialButton = oneIn(8),
                 .SlamButton = oneIn(10),
                 .HasAim = oneIn(3)};
        if (_held.HasAim) _held.Aim = _random.NextInt(73);
        return _held;
    }

private:
    NOX::NOXRandom _random;
    QelmInput _held;
    int _framesLeft = 0;
};

struct LinkQuality {
    int delay = 100;  // ms, one way
    int jitter = 0;   // ms, up to which a message takes longer
    int lossPercent = 0;
};

class OnlineRace {
public:
    using Bytes = std::vector<uint8_t>;

    class Peer : public RollbackDriver::Client {
    public:
        Peer(OnlineRace& online, const TestRaceSetup& setup, RemotePlayer::Detail detail)
            : race(setup),
              driver(race.Session(), *this, 6),
              remote(online.server.Session(), online.server.Runner(setup.localRunner), detail),
              _online(online),
              _hands(static_cast<int>(setup.seed) * 10 + setup.localRunner) {}
        virtual ~Peer() = default;

        TestRace race;
        RollbackDriver driver;
        RemotePlayer remote;
        std::function<void(int frame, Bytes& state)> tamper;  // a message that it empties is lost
        std::function<void(std::span<const QelmEvent>)> onEvents;
        int comparedUpTo = 0;
        int framesCompared = 0;

    private:
        QelmInput GatherInput(int) override { return _hands.Next(); }
        void HandleEvents(std::span<const QelmEvent> events) override {
            if (onEvents) onEvents(events);
        }
        void SendUpload(std::span<const uint8_t> control, std::span<const uint8_t> confirmed) override {
            _online.Send(
                [this, control = Bytes(control.begin(), control.end()),
                 confirmed = Bytes(confirmed.begin(), confirmed.end())] { remote.ReceiveUpload(control, confirmed); });
        }

        OnlineRace& _online;
        RestlessHands _hands;
    };

    // Each of the setup's runners is a client.
    explicit OnlineRace(TestRaceSetup setup, LinkQuality link = {},
                        RemotePlayer::Detail detail = RemotePlayer::Detail::Inputs)
        : server(setup), _link(link) {
        setup.isClient = true;
        for (setup.localRunner = 0; setup.localRunner < setup.runners; ++setup.localRunner) {
            peers.emplace_back(*this, setup, detail);
        }
    }

    // Until the server is at that frame or the race is over. Gives the first difference, or nothing.
    std::string RunTo(int frame) {
        while (server.Frame() < frame && !server.Session().GameOver()) {
            _now += MsPerStep;
            while (!_inFlight.empty() && _inFlight.begin()->first <= _now)
                _inFlight.extract(_inFlight.begin()).mapped()();
            while (server.Frame() * 100 <= _now * 3) StepServer();
            for (Peer& peer : peers) {
                peer.driver.RunFixedUpdate({.stopwatch = _now, .halfRtt = _link.delay + _link.jitter / 2});
                if (std::string difference = Compare(peer); !difference.empty()) return difference;
            }
        }
        return {};
    }

    TestRace server;
    std::deque<Peer> peers;

private:
    static constexpr int MsPerStep = 16;

    void Send(std::function<void()> arrive) {
        if (_chance.NextInt(1000) < 10 * _link.lossPercent) return;
        _inFlight.emplace(_now + _link.delay + _chance.NextInt(_link.jitter + 1), std::move(arrive));
    }

    void StepServer() {
        server.Session().FixedUpdate();
        for (Peer& peer : peers) {
            Bytes state = peer.remote.WriteStateMessage();
            if (peer.tamper) peer.tamper(server.Frame(), state);
            if (!state.empty()) Send([&peer, state] { peer.driver.ReceiveState(state); });
            if (server.Frame() % 30 != 0) continue;
            Send([&peer, vitals = peer.remote.TakeVitals()] { peer.driver.ReceiveVitals(vitals); });
        }
    }

    std::string Compare(Peer& peer) {
        const QelmSession &authority = server.Session(), &client = peer.race.Session();
        const int confirmed = std::min({client.GetInputHorizon() + 1, peer.race.Frame(), server.Frame()});
        const int oldest = std::max({peer.comparedUpTo + 1, client.GetLastResyncedFrame(),
                                     std::max(peer.race.Frame(), server.Frame()) - QelmSession::RollbackWindow});
        // Only the authority ends a race of teams for those who are still running.
        if (!peer.driver.IsInStep() || authority.GameOver()) return {};
        for (int frame = oldest; frame <= confirmed; ++frame) {
            const int serverOffset = server.Frame() - frame, clientOffset = peer.race.Frame() - frame;
            std::string difference = FirstDifference(authority, serverOffset, client, clientOffset, frame);
            if (!difference.empty()) {
                return Format("{0} (server / client {1}, last full state at {2})", difference,
                              peer.remote.GetRunner().PlayerIndex, client.GetLastResyncedFrame());
            }
            peer.comparedUpTo = frame;
            ++peer.framesCompared;
        }
        return {};
    }

    const LinkQuality _link;
    NOX::NOXRandom _chance{11};
    int64_t _now = 0;
    std::multimap<int64_t, std::function<void()>> _inFlight;  // by the time of arrival
};

}  // namespace Vantrell::Qelm
