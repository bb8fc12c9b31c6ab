// The table of requests. A handler takes the call and the request's record, and returns the answer's record, nothing,
// or a whole Response. It refuses by throwing a Refusal, which undoes all that it has done to the world.
//   routes.Add(+[](Call& call, const GetCurrencyAmountRequest& request) { return GetCurrencyAmountResponse{...}; });
// A record that holds credentials is checked before its handler runs, and every request of a connection but the login
// needs a player who has signed in.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

#include "model/messages/sign_in.h"
#include "model/messages/test_commands.h"
#include "standin/backend/state/world.h"

namespace Vantrell::Game::Backend {

class Matchmaker;
class Parties;

struct Call {
    Player& Me() { return World.Players.Edit(PlayerId); }
    Player& Other(const std::string& playerId, int codeWithoutOne);
    const Player& Look(const std::string& playerId, int codeWithoutOne = Codes::FriendRequestNoSuchPlayer) const;
    const Economy::Rules& Rules() const { return World.EconomyRules(); }
    void Authenticate(const std::string& playerId, std::string_view token,
                      int codeOtherwise = Codes::AuthenticateInvalidAuth);

    Backend::World& World;
    Backend::Matchmaker& Matchmaker;
    Backend::Parties& Parties;
    Request Envelope;
    std::string PlayerId;               // of the caller; empty for a stranger
    std::optional<Session> NewSession;  // a login leaves it
};

struct Bare {};  // the record of a request that has none

class Routes {
public:
    template <class Record, class Answer>
    void Add(Answer (*handle)(Call&, const Record&)) {
        Add(Record::RequestType, handle);
    }

    template <class Record, class Answer>
    void Add(MessageType type, Answer (*handle)(Call&, const Record&)) {
        _handlers[{type.IsSecure, type.Number}] = [handle](Call& call, std::string_view json) {
            Record request{};
            if constexpr (IsRecord<Record>) request = ReadJson<Record>(json, "a request");
            if constexpr (std::derived_from<Record, Credentials> || std::derived_from<Record, CheatingRequest>) {
                // The screen that completes a link knows a bad caller by a code of its own.
                call.Authenticate(
                    request.PlayerId, request.AuthToken,
                    std::same_as<Record, CompleteLinkDeviceRequest> ? 1 : int{Codes::AuthenticateInvalidAuth});
            }
            if constexpr (std::is_void_v<Answer>) {
                handle(call, request);
                return Response::To(call.Envelope);
            } else if constexpr (std::same_as<Answer, Response>) {
                return handle(call, request);
            } else {
                return Response::To(call.Envelope, handle(call, request));
            }
        };
    }

    Response Run(Call& call, std::string_view json) const;

private:
    std::map<std::pair<bool, int>, std::function<Response(Call&, std::string_view json)>> _handlers;
};

// Each has the source that it is named after, in the folder of its matter.
void AddSignInRoutes(Routes& routes);
void AddLoginRoute(Routes& routes);
void AddAccountRoutes(Routes& routes);
void AddEconomyRoutes(Routes& routes);
void AddLobbyRoutes(Routes& routes);
void AddFriendRoutes(Routes& routes);
void AddClanRoutes(Routes& routes);
void AddBoardRoutes(Routes& routes);
void AddTestRoutes(Routes& routes);

}  // namespace Vantrell::Game::Backend
