/*
 * Lists the hooks with their names, so that a check at the start can tell which of them nobody has
 * filled in. FindEmptyHooks walks the list, and an assertion holds the list and the Hooks struct
 * together.
 */
#include "model/hooks.h"

#include "foundation/json/fields.h"

namespace Vantrell::Game {

namespace {

// A hook that is added to Hooks needs an entry here too; without one the build stops at the
// assertion below.
struct AllHooks {
    static constexpr auto Fields() {
        return FieldList(
            Field<&Hooks::RefreshOnboardingPrompts>(), Field<&Hooks::RefreshElitesNotification>(),
            Field<&Hooks::RefreshRunnerPassRewards>(), Field<&Hooks::QualifiesForPrompt>(),
            Field<&Hooks::IsGameModeLocked>(), Field<&Hooks::InClanChat>(), Field<&Hooks::IsPopupWaiting>(),
            Field<&Hooks::IsForTester>(), Field<&Hooks::CountEmblemOptions>(), Field<&Hooks::ShowFloatMessage>(),
            Field<&Hooks::QueuePopup>(), Field<&Hooks::ShowElitesEndOfSeason>(), Field<&Hooks::PlayUiSound>(),
            Field<&Hooks::LogEvent>(), Field<&Hooks::LogEventOnce>(), Field<&Hooks::LogOnboardingStep>(),
            Field<&Hooks::LogCurrencyEarn>(), Field<&Hooks::LogAnimalRankUp>(), Field<&Hooks::LogTeamRankUp>(),
            Field<&Hooks::LogAnimalEnoughXPToLevelUp>(), Field<&Hooks::SetAnalyticsUser>(),
            Field<&Hooks::SendSettings>(), Field<&Hooks::SendAnimalPowerups>(), Field<&Hooks::RequestReferralStatus>(),
            Field<&Hooks::CurrentParty>(), Field<&Hooks::SendLobbyState>(), Field<&Hooks::RefreshLobbyCards>(),
            Field<&Hooks::SendPartyGameMode>(), Field<&Hooks::TryJoinPartyAtOnce>());
    }
};
// This works because a Hook holds nothing but one std::function, and Hooks nothing but hooks. It
// compares numbers only, so each entry has to name a different hook.
static_assert(CountOfFields<AllHooks> * sizeof(Hook<void()>) == sizeof(Hooks), "this list names each hook");

}  // namespace

std::vector<std::string_view> FindEmptyHooks(const Hooks& hooks) {
    std::vector<std::string_view> empty;
    ForEachField<AllHooks>([&](const auto& hook) {
        // Calling an empty hook would just return a default value, so it is tested as a bool
        // instead.
        if (!(hooks.*hook.member)) empty.push_back(hook.key);
    });
    return empty;
}

}  // namespace Vantrell::Game
