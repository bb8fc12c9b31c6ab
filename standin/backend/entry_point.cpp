/*
 * Takes in requests as frames on a player's connection, as HTTP posts or straight from a caller
 * without a connection, and runs them all through Handle, which wraps the routes in one
 * transaction. Update drives both listeners, and these call back into OnFrame, Post and Get. News
 * that a request causes waits for DeliverNews after the transaction, and OnNews passes it on to
 * players who are connected. SignIn and OnClosed keep _connections, the PlayerId of each
 * connection and the world's sessions in step.
 */
#include "standin/backend/entry_point.h"

#include "foundation/log.h"
#include "foundation/time/clock.h"
#include "net/sockets/serialize.h"
#include "standin/backend/accounts/kept_answers.h"
#include "standin/backend/http_requests.h"
#include "standin/backend/social/friendships.h"

namespace Vantrell::Game::Backend {

namespace {

void SendAnswer(Connection& to, const Response& response) {
    to.Send(Socket::Serialize::StringToByteArrayWithLengthPrepend(response.Serialize()));
}

}  // namespace

EntryPoint::EntryPoint(Backend::World& world, Matchmaker& matchmaker, Parties& parties)
    : _world(world),
      _matchmaker(matchmaker),
      _parties(parties),
      _entry({world.Settings.Address, world.Settings.Ports.Entry},
             Listener::Frames(Socket::ReadBigEndianHeader, MaxFrameLength, std::bind_front(&EntryPoint::OnFrame, this)),
             std::bind_front(&EntryPoint::OnClosed, this)),
      _http({world.Settings.Address, world.Settings.Ports.Http},
            OneRequest({std::bind_front(&EntryPoint::Post, this), std::bind_front(&EntryPoint::Get, this)})) {
    for (const auto add : {AddSignInRoutes, AddLoginRoute, AddAccountRoutes, AddEconomyRoutes, AddLobbyRoutes,
                           AddFriendRoutes, AddClanRoutes, AddBoardRoutes}) {
        add(_routes);
    }
    if (world.Settings.ObeysTesters) AddTestRoutes(_routes);
}

void EntryPoint::Update() {
    _entry.Update();
    _http.Update();
}

std::string EntryPoint::Post(std::string_view json) {
    Call call{_world, _matchmaker, _parties};
    try {
        call.Envelope = ReadJson<Request>(json, "a post");
    } catch (const JsonError&) {
        // The envelope was never assigned here, so the answer refers to an empty request.
        return Response::To(call.Envelope, Codes::InvalidMessage).Serialize();
    }
    // Must follow the parse, which replaces the whole envelope: the channel decides this flag, not
    // the json.
    call.Envelope.IsSecure = true;
    const Response response = Handle(call, json);
    _world.DeliverNews();
    return response.Serialize();
}

Response EntryPoint::ActAs(const std::string& playerId, const Request& request) {
    Call call{_world, _matchmaker, _parties, request, playerId};
    const Response response = Handle(call, request.Serialize());
    _world.DeliverNews();
    return response;
}

void EntryPoint::OnFrame(Connection& from, Socket::ByteView frame) {
    const std::string json = Socket::Serialize::ParseString(frame);
    // PlayerId is empty until SignIn has run for this connection. A frame that can't be parsed
    // throws out of here, before there is an envelope to answer.
    Call call{_world, _matchmaker, _parties, ReadJson<Request>(json, "a request"), from.PlayerId};
    const Response response = Handle(call, json);
    // Goes out before SignIn and DeliverNews, so that the client has its answer before the news
    // that its own request causes.
    SendAnswer(from, response);
    if (response.Success() && call.NewSession) SignIn(from, call.PlayerId, *call.NewSession);
    _world.DeliverNews();
    // Asked after SignIn, so the request that signs a player in already counts as served.
    if (!from.PlayerId.empty()) OnServed.Raise(from.PlayerId);
}

Response EntryPoint::Handle(Call& call, std::string_view json) try {
    OnAsked.Raise();
    Response response;
    _world.Transact([&] {
        response = _routes.Run(call, json);
        // Kept within the same transaction as the changes that it reports, so that neither is
        // saved without the other.
        if (IsWorthKeeping(response)) KeepAnswer(call.Me(), response);
    });
    return response;
} catch (const Economy::Refusal& refusal) {
    return Response::To(call.Envelope, refusal.Code);
} catch (const JsonError&) {
    return Response::To(call.Envelope, Codes::InvalidMessage);
} catch (const std::exception& failure) {
    Core::Log::Loggers::System.Error(Format("A request of type {0} failed:", call.Envelope.RequestType), failure);
    return Response::To(call.Envelope, ErrorCodes::NotSaved);
}

void EntryPoint::SignIn(Connection& connection, const std::string& playerId, Session session) {
    // The map makes a null entry for a player it doesn't know, so "older" is null at a first
    // sign-in.
    Connection* older = std::exchange(_connections[playerId], &connection);
    if (older && older != &connection) {
        Response farewell = Response::To(Request(Normal::Authentication), ErrorCodes::PlayingElsewhere);
        SendAnswer(*older, farewell);
        // Must be emptied before the close: OnClosed then finds no session under the empty id and
        // leaves the new connection's entry and session alone.
        older->PlayerId.clear();
        older->Close();
    }
    connection.PlayerId = playerId;
    session.Address = connection.Address;
    session.Since = Current<Clock>().Steady();
    if (older == &connection) {  // that asks for its account anew, in the middle of whatever it does
        // Read before the assignment below overwrites the old session.
        session.Since = _world.Sessions[playerId].Since;
        session.State = _world.Sessions[playerId].State;
    }
    _world.Sessions[playerId] = std::move(session);
    AnnouncePresence(_world, _world.Players.At(playerId));
    TellWhoIsOnline(_world, _world.Players.At(playerId));
}

void EntryPoint::OnClosed(Connection& connection) {
    const std::string& id = connection.PlayerId;
    _connections.erase(id);
    // Nothing is left to do for a connection that never signed in, for one that was replaced, or
    // where the account has been erased meanwhile.
    if (!_world.Sessions.erase(id) || !_world.Players.Find(id)) return;
    _world.TryTransact([&] { _world.Players.Edit(id).LastSeenAt = UnixNow(); });
    AnnouncePresence(_world, _world.Players.At(id));
}

void EntryPoint::OnNews(const std::string& playerId, const Response& news) {
    if (const auto entry = _connections.find(playerId); entry != _connections.end()) SendAnswer(*entry->second, news);
}

}  // namespace Vantrell::Game::Backend
