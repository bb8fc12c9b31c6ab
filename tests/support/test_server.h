// The local server inside a test's process: on a network in memory with the ports that the game expects, and on the
// test's clock. While it lives, the game's connections and posts reach it. Its program links `backend`.
//   TestGame game;
//   TestServer server(game.Clock);
//   server.Update();                 // with every frame of the game
//   server.Edit(id, [](auto& account) { account.Grant(101, 500); });   // counts from the next login on
#pragma once

#include <deque>

#include "foundation/services/http.h"
#include "model/config/config.h"
#include "standin/backend/local_server.h"
#include "support/memory_sockets.h"

namespace Vantrell::Game {

class TestServer : public Http {
public:
    // As shipped, but it obeys testers and keeps its data in memory.
    static Backend::Settings ForTesters() {
        Backend::Settings settings = Backend::Settings::Load();
        settings.ObeysTesters = true;
        return settings;
    }

    explicit TestServer(TestClock& clock, Backend::Settings settings = ForTesters(),
                        const Qelm::QelmConfig& raceRules = Config::QelmConfig())
        : Network(clock), Server(std::move(settings), raceRules) {}

    // Everything that is under way arrives and is answered. No time passes.
    void Update() {
        Network.RunFor({});
        Server.Update();
        for (const auto& [request, onFinished] : std::exchange(_posts, {})) {
            const bool isOurs = request.Url.find(Format(":{0}", Server.GetPorts().Http)) != request.Url.npos;
            onFinished(isOurs ? Server.Answer(request) : HttpResponse{"unavailable"});
        }
        Network.RunFor({});
    }

    // For tests in which nothing else moves the clock.
    void RunFor(double seconds) {
        for (int frame = 0; frame < seconds * 30; ++frame) {
            Network.RunFor(TimeSpan::FromSeconds(1.0 / 30));
            Update();
        }
    }

    Backend::World& World() { return Server.GetWorld(); }
    const Backend::Player& Account(const std::string& playerId) { return World().Players.At(playerId); }
    void Edit(const std::string& playerId, const std::function<void(Backend::Player&)>& change) {
        World().Transact([&] { change(World().Players.Edit(playerId)); });
    }

    void Send(HttpRequest request, OnFinished onFinished, OnProgress) override {
        _posts.emplace_back(std::move(request), std::move(onFinished));
    }

    Socket::MemorySockets Network;
    Backend::LocalServer Server;

private:
    std::deque<std::pair<HttpRequest, OnFinished>> _posts;
    Use<Http> _use{*this};
};

}  // namespace Vantrell::Game
