// A new world on a Wednesday noon, with the shipped economy and tracks of a few seconds.
#pragma once

#include <gmock/gmock.h>

#include "backend/wire_player.h"
#include "economy/seeded_chance.h"
#include "model/config/shipped_configuration.h"
#include "standin/local_race.h"
#include "support/log_capture.h"
#include "support/test_server.h"

namespace Vantrell::Game::Backend {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

// Tests talk to the server through WirePlayer, as a client would, and reach into its world with
// Give, AccountOf and Resident. Calendar time moves only when a test moves the clock.
class BackendTest : public testing::Test {
protected:
    static Qelm::QelmConfig WithShortTracks() {
        Qelm::QelmConfig rules = Config::QelmConfig();
        for (const Qelm::MapHeader& map : Config::QelmConfig().Maps) {
            // Maps outside the pool keep their real tracks.
            if (map.mapPool > 0) rules.SetMap(map.mapId, Qelm::FlatTrack(80));
        }
        return rules;
    }

    void Start(const Settings& settings) {
        // The old server is gone before the new one opens, so both can use one data folder. The
        // clock isn't reset.
        server.reset();
        server.emplace(clock, settings, raceRules);
    }

    Pump Turn() {
        // Looks the server up at each call, so a Pump made before Start drives the new one
        // afterwards.
        return [this] { server->Update(); };
    }
    WirePlayer Register(std::string name) { return {server->Server.GetPorts(), Turn(), std::move(name)}; }
    void Give(const WirePlayer& player, const ItemCounts& items) {
        server->Edit(player.PlayerId, [&](Player& account) { account.Grant(items); });
    }
    const Player& AccountOf(const WirePlayer& player) { return server->Account(player.PlayerId); }
    const Player& Resident(std::string_view name) {
        for (const auto& [id, player] : server->World().Players.All()) {
            if (player.Name == name) return player;
        }
        throw std::invalid_argument("There is no such resident");
    }
    // Without any time on the steady clock, so connections stay.
    void SkipDays(double days) {
        // Takes fractions and negative days. However long the jump, the server gets a single
        // update to catch up.
        clock.Set(clock.UtcNow() + TimeSpan::FromDays(days));
        server->Update();
    }

    // Members are built in this order and destroyed in reverse: chance, clock and configuration
    // are there before the rules are read and the server starts, and they outlive it.
    Economy::SeededChance chance{"the same in every run"};
    const Use<Chance> useChance{chance};
    TestClock clock{DateTime(2026, 3, 4, 12)};
    LogCapture log;
    const ShippedConfiguration shipped;
    const Qelm::QelmConfig raceRules = WithShortTracks();
    std::optional<TestServer> server{std::in_place, clock, TestServer::ForTesters(), raceRules};
};

}  // namespace Vantrell::Game::Backend
