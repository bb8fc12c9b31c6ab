// The game's own client at the local server, and Ben, who is another player there. A test compares what the client's
// model holds with what a fresh login would give it.
#pragma once

#include <gmock/gmock.h>

#include "app/online/social_server.h"
#include "app/online/social_server_module.h"
#include "backend/wire_player.h"
#include "game/start/wiring.h"
#include "model/account/player_account.h"
#include "model/account/progression.h"
#include "model/account/statistics.h"
#include "model/config/award_configuration.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/messages/friends.h"
#include "model/messages/purchases.h"
#include "model/messages/rewards.h"
#include "model/season/battle_pass_progression.h"
#include "model/social/clans.h"
#include "model/storage.h"
#include "model/store/store.h"
#include "support/log_capture.h"
#include "support/screens/test_game.h"
#include "support/test_server.h"

namespace Vantrell::Game {

// By the path of a value. Of other players it holds only what the server tells when it changes.
using Snapshot = std::map<std::string, std::string>;

// Writes one entry per owned thing, with the id in the key, so that a difference names the item it
// concerns.
inline void NoteBelongings(Snapshot& model) {
    for (const auto& [id, count] : Storage::Inventory->GetItems()) {
        // A count of zero is treated like a missing entry, so an item that is used up doesn't
        // differ from one that isn't listed.
        if (count != 0) model[Format("item {0}", id)] = ToText(count);
    }
    for (const auto& [id, animal] : Storage::Animals->AnimalStates())
        model[Format("animal {0}", id)] = WriteJson(animal);
    for (const int id : Storage::Inventory->Icons.GetAllAvailableIconIds()) model[Format("icon {0}", id)] = "owned";
    for (const auto& offer : Storage::Store->Offers) model["offer " + offer->Id] = WriteJson(*offer);
    model["chosen"] = Format("{0} {1}", Storage::Animals->AnimalId(), Storage::Inventory->Icons.ActiveIcon());
}

// Needs an active battle pass, since value() throws without one.
inline void NoteProgress(Snapshot& model) {
    const PlayerAccount& account = *Storage::Account;
    const Progression& progression = *Storage::Progression;
    model["account"] =
        Format("{0}#{1} {2} {3}", account.Username(), account.UsernameCode(), account.Level(), account.Experience());
    model["settings"] = ToText(account.GetAccountSetting(AccountSetting::ChatOptOut));
    model["games"] = ToText(Storage::Statistics->GetTotalGamesPlayed());
    model["paw tokens"] = Format("{0} {1}", progression.PawTokenBuffer(), progression.PawTokenTimer());
    model["gems"] = WriteJson(progression.DailyRewards) + WriteJson(progression.DailyGemBankState);
    model["elites"] = WriteJson(Storage::GameModeStorage->ElitesPlayerCycleState);
    for (const RunnersRoadStep& step : Config::Awards().RunnersRoad.Steps) {
        // Steps are noted whether claimed or not, so a claim shows up as a changed value and not
        // as a missing key.
        model["road " + step.Id] = ToText(account.HasClaimedRunnersRoadStep(step.Id));
    }
    for (const MapPool& pool : Storage::MapPoolStatus->GetCurrentMapPools()) {
        model[Format("maps {0}", pool.GameMode)] = pool.LastClaimedCycleKey;
    }
    const auto [pass, standing] = Storage::BattlePass->TryGetActiveBattlePass().value();
    model["pass"] = Format("{0} {1}", standing.GetTotalProgress(), standing.HasPremium());
    for (const auto& [tier, slot] : pass.track) {
        // The line starts with the repeatable claims, then come the free and the premium ones,
        // with {} where a tier has none: an untouched tier reads 0{}{}. The reference stays valid,
        // as a map doesn't move its values.
        std::string& line = model[Format("tier {0}", tier)] = ToText(standing.GetClaimedRepeatableForStep(tier));
        for (const auto* claims : {&standing.GetFreeClaimedRewards(), &standing.GetPremiumClaimedRewards()}) {
            line += claims->contains(tier) ? WriteJson(claims->at(tier)) : "{}";
        }
    }
    for (int day = 0; day < Storage::BattlePass->Quests.Count(); ++day) {
        const auto& entry = Storage::BattlePass->Quests[day].Entry;
        // A day whose quests haven't been loaded gets no entry, so two snapshots may differ in
        // which days they name.
        if (entry) model[Format("quest {0}", day)] = WriteJson(entry->quests);
    }
}

// Notes friends, letters and the clan by id, so the order of the lists makes no difference.
inline void NoteCompany(Snapshot& model) {
    for (const auto& one : Storage::Friends->Friends) {
        model["friend " + one->PlayerId] = Format("{0} {1}", one->Favorite, one->IsOnline());
    }
    for (const auto& one : Storage::Friends->FriendRequests) model["request " + one->PlayerId] = "open";
    // Letters that the client has made come only with a login.
    for (const auto& message : Storage::DirectMessages->Messages) {
        if (!message->IsFake()) model["message " + message->Id] = message->Subject;
    }
    const Clans& clan = *Storage::Clan;
    // Of the message about being kicked only its presence counts, not its contents.
    model["clan"] = WriteJson(clan.State) + WriteJson(clan.ClanRank) + ToText(clan.KickedMessage.has_value());
    for (const auto& member : clan.ClanMembers) model["member " + member->PlayerId] = WriteJson(member->Rank);
    for (const ClanInviteDetails& invite : clan.ClanInvites) model["invitation " + invite.ClanState.Id] = "open";
}

// Returns the pairs that are in just one of the two; an empty list means they are equal. A changed
// value appears twice, once from each side, and a missing key once. The algorithm needs sorted
// input, which a map provides.
inline std::vector<std::pair<std::string, std::string>> DifferencesOf(const Snapshot& one, const Snapshot& other) {
    std::vector<std::pair<std::string, std::string>> differences;
    std::ranges::set_symmetric_difference(one, other, std::back_inserter(differences));
    return differences;
}

// Sets up a client and a server in one process on one clock. Time and messages move only when a
// test moves them, mostly through Settle. The members are built in the order of their declaration,
// which matters: the server takes the clock of the game, and Ben takes the ports of the server.
class ClientAndServer : public testing::Test {
protected:
    explicit ClientAndServer(Backend::Settings settings = TestServer::ForTesters())
        : server(game.Clock, std::move(settings)) {
        game.Clock.Set(DateTime(2026, 3, 4, 12));  // within the season
        // Registers by a direct call to the server, because the client needs the id and the token
        // in its account before Initialize.
        const auto registered =
            ReadJson<RegisterResponse>(server.Server.Post(Request(RegisterRequest()).Serialize()), "");
        Storage::Account->SetPlayerId(me = registered.PlayerId);
        Storage::Account->SetAuthToken(registered.AuthToken);
        SocialServerModule::Instance().Initialize();
        Settle();
    }

    // Answers lead to further requests.
    void Settle() {
        // Each round lets the client send and the server answer, so a chain of four requests can
        // be followed. The update after the loop takes in the answers of the last round.
        for (int turn = 0; turn < 4; ++turn) {
            SocialServer::Instance().Update();
            server.Update();
        }
        SocialServer::Instance().Update();
    }
    void Send(Request request) {
        // Written to the log before the request is moved away.
        log.push_back(request.Serialize());
        SocialServer::Instance().SendRequest(std::move(request));
        Settle();
    }
    void LogInAfresh() {
        // The storage is emptied before connecting again, so what it holds afterwards comes from
        // this login and not from earlier answers.
        Storage::Clear();
        SocialServer::Instance().Disconnect();
        SocialServer::Instance().Connect();
        Settle();
        // A failed ASSERT leaves only this function; the test that called it goes on.
        ASSERT_TRUE(SocialServer::Instance().IsConnectedAndAuthenticated());
        // As who doesn't look back at seasons that have ended.
        BattlePassState& passes = *Storage::BattlePass;
        // Leaves each pass that has ended and lets the model choose the next, until the active one
        // is still running or there is none. Without marking it as left, the same pass could come
        // up again.
        while (const auto pass = passes.TryGetActiveBattlePass()) {
            if (!pass->Config.HasEnded()) break;
            passes.SetHasLeftBattlePass(pass->Config.id, true);
            passes.SetActiveBattlePass();
        }
        // Quests are loaded here so that a snapshot has them. This goes through Send and so adds a
        // line to the log.
        Send(GetBattlePassQuestsRequest{Economy::ActivePass()->id});
    }

    // Not a mere reading: it sends a request and settles, so news still on its way enters the
    // model before it is noted.
    Snapshot TakeSnapshot() {
        Send(GetReferralStatusRequest());  // brings what a login would
        Snapshot model;
        NoteBelongings(model);
        NoteProgress(model);
        NoteCompany(model);
        // Nothing can tell a client that a clan which has invited it is gone.
        for (const ClanInviteDetails& invite : Storage::Clan->ClanInvites) {
            // Asks the server's world directly and drops invitations of clans that no longer
            // exist. Every snapshot is treated this way, so neither side of a comparison keeps
            // them.
            if (!server.World().Clans.Find(invite.ClanState.Id)) model.erase("invitation " + invite.ClanState.Id);
        }
        return model;
    }

    LogCapture lines;
    TestGame game;
    Wiring wiring{game.Hooks};
    TestServer server;
    // While Ben waits for an answer only the server is updated. The client hears of his deeds at
    // the next Settle.
    Backend::WirePlayer ben{server.Server.GetPorts(), [this] { server.Update(); }, "Ben"};
    std::string me;
    std::vector<std::string> log;  // since the last login
};

}  // namespace Vantrell::Game
