// What the model asks of the rooms above it: screens, sound, analytics and the connections to the servers. They fill in
// their hooks when the program starts, and the game's Wiring sees to it that none is forgotten. An empty hook does
// nothing and answers 0, false or null, so the model also lives without them:
//   Current<Hooks>().PlayUiSound("UpgradeAnimal");
#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "foundation/services/service.h"
#include "model/account/synced_settings.h"
#include "simulation/config/game_mode.h"

namespace Vantrell::Qelm {
struct AnimalState;
}
namespace Vantrell::Qelm::Network::PartyServer {
class PlayerLobbyState;
class SetGameMode;
}  // namespace Vantrell::Qelm::Network::PartyServer

namespace Vantrell::Game {

class Party;
struct DirectMessage;
struct ElitesRewardActionData;
struct PartyInvite;

// What a clan's banner is made of. One set of colours serves all of it.
enum class EmblemPart { Banner, Shape, Icon, Pattern, Color };

template <class Signature>
class Hook;

template <class Result, class... Args>
class Hook<Result(Args...)> {
public:
    template <std::invocable<Args...> Function>
    void operator=(Function function) {
        _function = std::move(function);
    }
    Result operator()(Args... args) const { return _function ? _function(std::forward<Args>(args)...) : Result(); }
    explicit operator bool() const { return static_cast<bool>(_function); }

private:
    std::function<Result(Args...)> _function;
};

using AnalyticsValue = std::variant<std::string, int64_t, double, bool>;
using AnalyticsParameters = std::vector<std::pair<std::string, AnalyticsValue>>;

struct Hooks {
    // Something changed that screens show.
    Hook<void()> RefreshOnboardingPrompts;
    Hook<void()> RefreshElitesNotification;
    Hook<void()> RefreshRunnerPassRewards;

    // How things stand on the screens.
    Hook<bool(OnboardingSetting)> QualifiesForPrompt;  // whatever other independent steps want
    Hook<bool(Qelm::GameMode)> IsGameModeLocked;
    Hook<bool()> InClanChat;
    Hook<bool(int)> IsPopupWaiting;  // one of this priority, for the main menu

    Hook<bool()> IsForTester;  // otherwise what a tester once chose on this device doesn't count

    Hook<int(EmblemPart)> CountEmblemOptions;  // pictures or colours that a clan can choose from

    // Shows something to the player.
    Hook<void(std::string_view)> ShowFloatMessage;      // a term
    Hook<void(int, std::function<void()>)> QueuePopup;  // its priority, and what opens it from the main menu
    Hook<void(const ElitesRewardActionData&, const DirectMessage&)> ShowElitesEndOfSeason;
    Hook<void(std::string_view)> PlayUiSound;

    // Events that are counted. Some are sent only once in a run of the program.
    Hook<void(std::string_view, AnalyticsParameters)> LogEvent;
    Hook<void(std::string_view)> LogEventOnce;
    Hook<void(OnboardingSetting)> LogOnboardingStep;
    // The currency, the amount, and category and item of its source.
    Hook<void(std::string_view, int, std::string_view, std::string_view)> LogCurrencyEarn;
    Hook<void(int, int)> LogAnimalRankUp;  // the new rank, the animal
    Hook<void(int)> LogTeamRankUp;
    Hook<void(int, int)> LogAnimalEnoughXPToLevelUp;  // the animal and its experience, whether that is enough or not
    Hook<void(std::string_view)> SetAnalyticsUser;    // the player's id

    // Requests to the entry point.
    Hook<void(SettingsType, int)> SendSettings;  // the whole set of bits
    Hook<void(const Qelm::AnimalState&)> SendAnimalPowerups;
    Hook<void()> RequestReferralStatus;

    // The party that the player is in; null outside one. Its first member leads.
    Hook<Party*()> CurrentParty;
    Hook<void(const Qelm::Network::PartyServer::PlayerLobbyState&)> SendLobbyState;  // the player's own card
    Hook<void()> RefreshLobbyCards;
    Hook<void(const Qelm::Network::PartyServer::SetGameMode&)> SendPartyGameMode;
    Hook<bool(const PartyInvite&)> TryJoinPartyAtOnce;

    static Hooks& Default();
};

inline Hooks& Hooks::Default() {
    static Hooks none;
    return none;
}

// Their names. In the whole game there are none.
std::vector<std::string_view> FindEmptyHooks(const Hooks& hooks);

}  // namespace Vantrell::Game
