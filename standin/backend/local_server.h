// Everything that the client talks to, on one machine and one thread: entry point, parties, matchmaking and races.
// It uses the current clock, sockets and Config, so a test can run it inside its own process (support/test_server.h).
// The sockets must call their handlers on the thread that calls Update.
#pragma once

#include "foundation/services/http.h"
#include "standin/backend/entry_point.h"
#include "standin/backend/life/residents.h"
#include "standin/backend/lobby/matchmaker.h"
#include "standin/backend/lobby/parties.h"
#include "standin/race/race_server.h"

namespace Vantrell::Game::Backend {

class LocalServer {
public:
    // Throws std::runtime_error when a port is taken, or the data is unreadable or in use.
    LocalServer(Backend::Settings settings, Qelm::QelmConfig raceRules);

    // Requests are answered as they arrive; this does what time brings. Races need it at least 30 times a second.
    void Update();
    void Close() { _races.Close(); }  // tells those who race

    // For a game in the same process.
    HttpResponse Answer(const HttpRequest& request);
    std::string Post(std::string_view json) { return _entryPoint.Post(json); }

    Backend::Ports GetPorts() const;  // that it has got
    bool HasRaces() const { return _races.CountMatches() > 0; }
    bool IsInAHurry() const { return HasRaces() || _entryPoint.HasWaitingRequests() || _parties.HasWaitingRequests(); }
    bool IsIdle() const { return _entryPoint.IsIdle() && _parties.IsIdle(); }  // no game is connected
    Backend::World& GetWorld() { return _world; }

private:
    void CatchUp();

    const Qelm::QelmConfig _raceRules;
    TimeSpan _catchUpAt = TimeSpan::MinValue;
    Backend::World _world;
    StandIn::RaceServer _races;
    Parties _parties{_world};
    Matchmaker _matchmaker{_world, _parties, _races, _raceRules};
    EntryPoint _entryPoint{_world, _matchmaker, _parties};
    // A login just after midnight already knows the new day.
    Subscription _requests = _entryPoint.OnAsked.Subscribe<&LocalServer::CatchUp>(this);
    Residents _residents{_world, _entryPoint, _parties};
};

}  // namespace Vantrell::Game::Backend
