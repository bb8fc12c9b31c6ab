/*
 * Checks that the game already knows what a login would tell it. The state kept in Storage is
 * written down as texts under readable names, once before and once after the account is asked for
 * again, and the two are compared entry by entry. A difference points to something the client
 * missed or worked out differently while it was playing.
 */
#include "journeys/login_check.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

#include "app/online/social_server.h"
#include "foundation/json/write_json.h"
#include "model/account/player_account.h"
#include "model/account/progression.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/season/battle_pass_state.h"
#include "model/season/events.h"
#include "model/season/game_mode_storage.h"
#include "model/season/map_pool_status.h"
#include "model/social/clans.h"
#include "model/social/direct_messages.h"
#include "model/social/friends_state.h"
#include "model/storage.h"
#include "model/store/store.h"

namespace Vantrell::Game {

namespace {

using Knowledge = std::map<std::string, std::string>;  // by what it is about

// Items with a count of zero are left out, so that one used up equals one never listed. An offer
// without a number of charges reads as -1 left.
void AddBelongings(Knowledge& known) {
    for (const auto& [id, count] : Storage::Inventory->GetItems()) {
        if (count > 0) known[Format("item {0}", id)] = ToText(count);
    }
    for (const auto& [id, animal] : Storage::Animals->AnimalStates())
        known[Format("animal {0}", id)] = WriteJson(animal);
    for (const Store::Offer& offer : Storage::Store->Offers)
        known["offer " + offer->Id] = Format("{0} left", offer->ChargesLeft.value_or(-1));
    for (const DirectMessages::Message& letter : Storage::DirectMessages->Messages.GetItems()) {
        if (!letter->IsFake()) known["letter " + letter->Id] = WriteJson(*letter);
    }
}

void AddProgress(Knowledge& known) {
    const PlayerAccount& account = *Storage::Account;
    known["level"] = Format("{0}, {1}", account.Level(), account.Experience());
    known["step of the road"] = account.GetCurrentRunnersRoadId();
    constexpr int seasons = 100;
    // Passes are looked up by number, so the first hundred seasons are tried, and those without a
    // pass or progression leave no entry.
    for (int season = 1; season <= seasons; ++season) {
        const auto* pass = Storage::BattlePass->GetContainer(season);
        // Parsing and dumping puts the keys in order; otherwise equal progress could differ in its
        // text.
        if (pass && pass->progression->HasProgression())
            known[Format("pass {0}", season)] = nlohmann::json::parse(WriteJson(*pass->progression)).dump();  // sorted
    }
    const GameModeStorage& elites = *Storage::GameModeStorage;
    known["Elites"] = WriteJson(elites.ElitesPlayerCycleState);
    known["Elites' week"] = ToText(elites.ElitesCycleTimeData.ElitesCycleNumber);
    known["Elites' champion"] = elites.GetElitesReigningChampion();
}

// Parts that aren't there yet leave no entry, and so one that a login brings shows up as a change
// from nothing.
void AddToday(Knowledge& known) {
    const Progression& today = *Storage::Progression;
    if (today.DailyRewards) known["videos"] = WriteJson(*today.DailyRewards);
    if (today.DailyGemBankState) known["gem bank"] = WriteJson(*today.DailyGemBankState);
    for (const MapPool& pool : Storage::MapPoolStatus->GetCurrentMapPools())
        known[Format("tracks of {0}", pool.GameMode)] = Format("{0}, {1}", pool.CycleKey, pool.LastClaimedCycleKey);
    // Events are compared by their presence alone.
    for (const auto& event : Storage::Events->AllEvents) known["event " + event->key] = "";
}

void AddCompany(Knowledge& known) {
    for (const auto& one : Storage::Friends->Friends.GetItems()) known["friend " + one->PlayerId] = one->Username;
    for (const auto& one : Storage::Friends->FriendRequests.GetItems()) known["request of " + one->PlayerId] = "";
    const Clans& clans = *Storage::Clan;
    for (const ClanInviteDetails& invitation : clans.ClanInvites.GetItems())
        known["invitation to " + invitation.ClanState.Id] = "";
    // Stays below whatever doesn't need a clan, since a player without one leaves here.
    if (!clans.State) return;
    known["clan"] = Format("{0}, {1}", clans.State->Name, static_cast<int>(clans.ClanRank));
    for (const auto& member : clans.ClanMembers.GetItems()) known["member " + member->PlayerId] = member->Username;
}

Knowledge ReadKnowledge() {
    Knowledge known;
    for (const auto add : {AddBelongings, AddProgress, AddToday, AddCompany}) add(known);
    return known;
}

}  // namespace

// Needs a game that is online or about to be. It takes 36 seconds of the game's time beyond the
// wait for the connection.
void ExpectALoginToBringNothingNew(Journey& game) {
    game.WaitForConnection();
    // A little over the 30 seconds between two such questions, so at least one falls within.
    game->RunFor(35);  // an answer may still be on its way, and a new day is asked for twice a minute
    Knowledge before = ReadKnowledge();
    SocialServer::Instance().AskForAccount();
    game->RunFor(1);
    Knowledge after = ReadKnowledge();
    // Adds what the login took away, which the loop over the later state would otherwise miss. An
    // item held twice before and gone after is reported as 2 against (nothing).
    for (const auto& [what, value] : before) after.try_emplace(what, "(nothing)");
    for (const auto& [what, value] : after) {
        const auto known = before.find(what);
        // An expectation rather than an assertion, so that one run lists every difference.
        EXPECT_EQ(known == before.end() ? "(nothing)" : known->second, value) << "of " << what;
    }
}

}  // namespace Vantrell::Game
