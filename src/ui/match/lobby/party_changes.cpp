/*
 * Subscribes one callback to the party's joins and leaves, the change of mode and the main menu's
 * entry, whatever arguments those events carry. The caller holds the returned subscriptions and
 * clears them to stop listening.
 */
#include "ui/match/lobby/party_changes.h"

#include "app/party/party_module.h"
#include "model/account/game_settings.h"
#include "model/storage.h"
#include "ui/menu/main_menu.h"

namespace Vantrell::Game {

std::vector<Subscription> FollowPartyAndMode(const std::function<void()>& onChange) {
    std::vector<Subscription> subscriptions;
    // Each handler keeps its own copy of onChange, because the reference may be to a temporary
    // that is gone when an event comes.
    const auto follow = [&](auto&... events) {
        (subscriptions.push_back(events.Subscribe([onChange](auto&&...) { onChange(); })), ...);
    };
    follow(PartyModule::OnPartyJoinedEvent, PartyModule::OnLeavePartyEvent, PartyModule::OnPlayerJoinedEvent,
           PartyModule::OnPlayerLeftEvent, Storage::GameSettings->OnGameModeChanged, MainMenu::OnAnimInEvent);
    return subscriptions;
}

}  // namespace Vantrell::Game
