// Where requests come in, over the connection of a player who has signed in or as a post, and where news go out.
// Each request is one transaction: it is saved before its answer leaves, and one that is refused changes nothing.
#pragma once

#include <map>
#include <string>

#include "standin/backend/routes.h"
#include "standin/common/listener.h"

namespace Vantrell::Game::Backend {

using StandIn::Connection;
using StandIn::Listener;

class EntryPoint {
public:
    static constexpr size_t MaxFrameLength = 256 << 10;  // the longest request holds a race's inputs

    EntryPoint(Backend::World& world, Matchmaker& matchmaker, Parties& parties);

    void Update();

    std::string Post(std::string_view json);
    const std::string* Get(std::string_view path) const { return _world.Season.Find(path); }
    Response ActAs(const std::string& playerId, const Request& request);  // for players without a connection

    int Port() const { return _entry.Port(); }
    int HttpPort() const { return _http.Port(); }
    bool IsIdle() const { return _entry.IsIdle() && _http.IsIdle(); }
    bool HasWaitingRequests() const { return _entry.HasWaitingRequests() || _http.HasWaitingRequests(); }

    Event<> OnAsked;                     // before each request
    Event<const std::string&> OnServed;  // a request of this player, over a connection

private:
    void OnFrame(Connection& from, Socket::ByteView frame);
    Response Handle(Call& call, std::string_view json);
    void SignIn(Connection& connection, const std::string& playerId, Session session);
    void OnClosed(Connection& connection);
    void OnNews(const std::string& playerId, const Response& news);

    Backend::World& _world;
    Matchmaker& _matchmaker;
    Parties& _parties;
    Routes _routes;
    std::map<std::string, Connection*> _connections;  // by player
    Listener _entry, _http;
    Subscription _hearingNews = _world.OnNews.Subscribe<&EntryPoint::OnNews>(this);
};

}  // namespace Vantrell::Game::Backend
