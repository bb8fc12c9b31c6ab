/*
 * Builds the server's starting state and runs its turns. The constructor brings the stored world
 * up to date in one transaction, once all members exist. After that, Update gives the parts their
 * turns one after another and sends out the news they left in the world. CatchUp runs within each
 * Update, and also when the entry point is asked something.
 */
#include "standin/backend/local_server.h"

#include "standin/backend/life/loose_ends.h"
#include "standin/backend/life/population.h"
#include "standin/backend/life/seasons.h"

namespace Vantrell::Game::Backend {

LocalServer::LocalServer(Backend::Settings settings, Qelm::QelmConfig raceRules)
    : _raceRules(std::move(raceRules)),
      _world(settings),
      _races({.Address = settings.Address,
              .UdpPort = settings.Ports.Udp,
              .TcpPort = settings.Ports.Tcp,
              .ObeysTesters = settings.ObeysTesters},
             _raceRules) {
    _world.Transact([&] {
        // A chronicle that is there but unreadable counts as missing, so it is begun anew.
        const bool hasChronicle =
            _world.Chronicles.Find(Chronicle::Id) && !_world.Chronicles.IsUnreadable(Chronicle::Id);
        if (!hasChronicle) BeginChronicle(_world);
        TieLooseEnds(_world);
        Populate(_world);
        CatchUpWithTheCalendar(_world);
    });
}

void LocalServer::Update() {
    _races.Update();
    CatchUp();
    _entryPoint.Update();
    _parties.Update();
    _residents.Update();
    _matchmaker.Update();
    // Comes after the parts, so that news from this turn needn't wait for the next.
    _world.DeliverNews();
    if (!HasRaces()) _world.TidyUp();
    _world.KeepCopy();
}

void LocalServer::CatchUp() {
    // Where the disk is full at midnight, there is no use in trying with every turn.
    constexpr TimeSpan untilNextTry = TimeSpan::FromMinutes(1);
    const TimeSpan now = Current<Clock>().Steady();
    if (now < _catchUpAt) return;
    // Only a failure moves the time: one at 00:00:10 blocks further tries until 00:01:10, while
    // after a success the next call runs again.
    if (!_world.TryTransact([&] { CatchUpWithTheCalendar(_world); })) _catchUpAt = now + untilNextTry;
    _world.DeliverNews();
}

HttpResponse LocalServer::Answer(const HttpRequest& request) {
    if (request.Method == HttpRequest::Verb::Post) return {{}, 200, Post(request.Body)};
    constexpr std::string_view scheme = "http://";
    const size_t path = request.Url.find('/', scheme.size());
    const std::string* file = path == request.Url.npos ? nullptr : _entryPoint.Get(request.Url.substr(path));
    return file ? HttpResponse{{}, 200, *file} : HttpResponse{{}, 404, {}};
}

Ports LocalServer::GetPorts() const {
    return {_entryPoint.Port(), _entryPoint.HttpPort(), _parties.Port(), _races.UdpPort(), _races.TcpPort()};
}

}  // namespace Vantrell::Game::Backend
