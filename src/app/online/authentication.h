// The first exchange of every connection. Its answer carries the whole account, and is the one place that fills the
// whole model. It does so when it arrives; only the loading screen, which has to read the configuration first, keeps
// the answer and applies it itself.
#pragma once

#include <functional>

#include "model/messages/authentication.h"
#include "model/messages/sign_in.h"

namespace Vantrell::Game {

Credentials StoredCredentials();  // for the secure requests, most of which begin with them
LoginWithGoogleGamesRequest GameServiceLogin(std::string authCode);

// The request. What still waits for the authentication before it is dropped.
AuthenticationRequest BeginAuthentication();

// The server wants a newer app. The answer has told the player so, and must not be applied.
bool ForcedToUpdate(const AuthenticationResponse& account);
void OpenAppStore();

// From here on the client is authenticated.
void ApplyAccountData(const AuthenticationResponse& account);

// Runs the action once the account is in the model, the newest one first; at once where it is there already.
void AddToOnAuthenticated(std::function<void()> action);

inline constexpr std::string_view LastElitesCycleJoinedKey = "LAST_ELITES_CYCLE_JOINED";  // a preference

}  // namespace Vantrell::Game
