#include "standin/backend/local_server.h"

#include "standin/backend/state/population.h"
#include "standin/backend/state/seasons.h"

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
        if (_world.Players.All().empty()) Populate(_world);
        CatchUpWithTheCalendar(_world);
    });
}

void LocalServer::Update() {
    _world.TryTransact([&] { CatchUpWithTheCalendar(_world); });
    _entryPoint.Update();
    _parties.Update();
    _residents.Update();
    _matchmaker.Update();
    _races.Update();
    _world.DeliverNews();
    if (!HasRaces()) _world.TidyUp();
}

Ports LocalServer::GetPorts() const {
    return {_entryPoint.Port(), _entryPoint.HttpPort(), _parties.Port(), _races.UdpPort(), _races.TcpPort()};
}

}  // namespace Vantrell::Game::Backend
