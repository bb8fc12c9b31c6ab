/*
 * Finds the handler for a request and holds the checks that handlers share, each of which refuses
 * with a code.
 */
#include "standin/backend/routes.h"

#include "standin/common/secrets.h"

namespace Vantrell::Game::Backend {

Player& Call::Other(const std::string& playerId, int codeWithoutOne) {
    // Look goes first, so that an unknown id is refused before anything is edited.
    return World.Players.Edit(Look(playerId, codeWithoutOne).Id);
}

const Player& Call::Look(const std::string& playerId, int codeWithoutOne) const {
    const Player* player = World.Players.Find(playerId);
    Require(player, codeWithoutOne);
    return *player;
}

void Call::Authenticate(const std::string& playerId, std::string_view token, int codeOtherwise) {
    Require(Look(playerId, codeOtherwise).Keys.Tokens.Holds(StandIn::HashSecret(token)), codeOtherwise);
    // Set only once the token has matched; Me depends on it.
    PlayerId = playerId;
}

Response Routes::Run(Call& call, std::string_view json) const {
    const Request& request = call.Envelope;
    // Secure requests pass without a player, since Add authenticates those whose record holds
    // credentials.
    Require(request.IsSecure || request.Is(Normal::Authentication) || !call.PlayerId.empty(),
            Codes::AuthenticateInvalidAuth);
    const auto handler = _handlers.find({request.IsSecure, request.RequestType});
    Require(handler != _handlers.end(), Codes::NotImplemented);
    return handler->second(call, json);
}

}  // namespace Vantrell::Game::Backend
