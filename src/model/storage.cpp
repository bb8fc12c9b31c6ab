/*
 * Builds, replaces and wipes the objects behind the storage slots. The first access to an empty
 * slot runs Clear, which fills them all in one go, so they are always renewed as a set, except for
 * the session data, which can be renewed alone. Renew constructs its object, which is why the full
 * type behind each slot has to be included here.
 */
#include "model/storage.h"

#include "foundation/services/device.h"
#include "foundation/services/preferences.h"
#include "model/account/app_state.h"
#include "model/account/dev_settings.h"
#include "model/account/device_settings.h"
#include "model/account/experiments.h"
#include "model/account/friend_referral_manager.h"
#include "model/account/game_settings.h"
#include "model/account/network_status.h"
#include "model/account/player_account.h"
#include "model/account/progression.h"
#include "model/account/statistics.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/match/game_session_data.h"
#include "model/match/teams_state.h"
#include "model/season/battle_pass_state.h"
#include "model/season/events.h"
#include "model/season/game_mode_storage.h"
#include "model/season/map_pool_status.h"
#include "model/social/clans.h"
#include "model/social/direct_messages.h"
#include "model/social/friends_state.h"
#include "model/social/party_state.h"
#include "model/store/store.h"

namespace Vantrell::Game {

std::string Storage::DeviceUniqueIdentifier() { return Current<Device>().UniqueIdentifier(); }

void Storage::Clear() {
    // Each slot needs its line here, or Keep would return null even after Clear. During the first
    // build the later slots are still empty, so a constructor that reached for one would start
    // Clear again from within.
    Account.Renew();
    Animals.Renew();
    AppState.Renew();
    BattlePass.Renew();
    Clan.Renew();
    DirectMessages.Renew();
    Friends.Renew();
    Inventory.Renew();
    Party.Renew();
    Progression.Renew();
    Statistics.Renew();
    Store.Renew();
    Teams.Renew();
    GameSessionData.Renew();
    GameSettings.Renew();
    Events.Renew();
    DeviceSettings.Renew();
    NetworkStatus.Renew();
    MapPoolStatus.Renew();
    DevSettings.Renew();
    FriendReferralManager.Renew();
    Abba.Renew();
    GameModeStorage.Renew();
    // The flags are no slot, so they need a reset of their own.
    FeatureFlags = FeatureFlag::None;
}

void Storage::ClearGameSessionData() {
    GameSessionData.Keep();  // builds the model now if this is its first use; later, that would replace the match
    GameSessionData.Renew();
}

void Storage::Delete() {
    // The preferences go first, so that an object which reads them while Clear builds it finds
    // nothing of the old player.
    DeletePreferences();
    Clear();
}

void Storage::DeletePreferences() {
    Current<Preferences>().DeleteAll();
    // The login token lies in a store apart from the preferences, so it takes its own deletion.
    Current<ProtectedStore>().Delete(PlayerAccount::AuthTokenName);
    Current<Preferences>().SaveAndWait();
}

}  // namespace Vantrell::Game
