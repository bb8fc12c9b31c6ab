// The player's account with the device's own service for games. The entry point takes a code of it as the proof of who
// signs in; each code is good for one request, and is never logged. On a device without the service everything fails.
// Callbacks may be empty, and run in a later frame unless the answer is known at once.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "platform/device/mobile_services.h"

namespace Vantrell::Game {

class GameService {
public:
    using Callback = std::function<void()>;
    using CodeCallback = std::function<void(const std::string& code)>;

    static GameService& Instance();
    GameService();

    // Succeeds also where the device's player isn't the one whom the entry point knows; it is invalidated then.
    void Authenticate(Callback onSuccess = {}, Callback onFailure = {});
    void SetStoredBackEndPlayerId(std::string id) { _storedBackEndValue = std::move(id); }
    bool IsValid() const { return _localPlayer && !_invalidated; }
    bool IsInvalidated() const { return _invalidated; }

    void GetIdForServerLogin(CodeCallback onSuccess, Callback onFailure);
    void GetIdForRegistration(std::function<void(std::optional<std::string>)> callback);  // nothing unless it is valid
    void GetServerAuthTokenWhenInvalid(CodeCallback onSuccess, Callback onFailure);       // alone makes it valid again

    // While it isn't valid these log an error, and answer nothing.
    std::string GetPlayerId() const;
    std::string GetUsername() const;
    void UnlockAchievement(const std::string& achievementId);
    void SetAchievementProgression(const std::string& achievementId, float progression);  // from 0 to 1
    void ShowAchievements();

    void Invalidate();
    void Logout();
    void OnResumed();  // the player may have signed out meanwhile
    std::string ToString() const;

private:
    void SignIn(std::function<void()> then);
    bool RequireValid(std::string_view attempt) const;

    std::optional<GameAccounts::Player> _localPlayer;  // while the last sign-in has succeeded
    bool _invalidated = false;
    std::string _storedBackEndValue;
};

}  // namespace Vantrell::Game
