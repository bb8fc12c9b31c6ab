// The game's own client against the local server. It hears only of differences, and must still hold after any run of
// requests what a fresh login would give it. Where a screen changes the model before it asks, the test does the same.
#include "agreement/client_and_server.h"
#include "app/party/party_module.h"
#include "economy/seeded_chance.h"
#include "model/items/outfit.h"
#include "model/match/game_session_data.h"
#include "model/match/race_rewards.h"
#include "model/messages/account.h"
#include "model/messages/clans.h"
#include "model/messages/rewards.h"
#include "model/store/store_configuration.h"
#include "standin/backend/social/clan_life.h"

namespace Vantrell::Game {

namespace {

using Normal = RequestTypes::Normal;

// Does random things as the client or as Ben, all drawn from one generator, so that a seed can
// repeat a run. The helpers at the top pick ids and the deeds below make requests of them. Many
// requests are meant to be refusable: a refusal must leave the client's model in agreement with
// the server too.
class RandomDeeds : public ClientAndServer {
protected:
    template <class T>
    T OneOf(const std::vector<T>& choices) {
        // Nothing to choose from gives an empty value: 0 for an id, null for a pointer. Claim and
        // Choose test for these.
        return choices.empty() ? T() : Economy::DrawOne(choices, chance);
    }
    int AnyProduct(auto&& fits) {
        std::vector<int> ids;
        for (const auto& [id, product] : Config::Store().All) {
            if (fits(id)) ids.push_back(id);
        }
        return OneOf(ids);
    }
    // Now and then one that isn't the player's.
    int MostlyOwn(auto&& isOfKind) {
        // One time in eight the product is drawn from the whole store. Otherwise it is an owned
        // one, or 0 if none of the kind is owned.
        return chance.Next(8) == 0 ? AnyProduct(isOfKind) : OneOf(Storage::Inventory->GetKeysWhere(isOfKind));
    }
    std::string AnyPlayer() {
        // Ben fills twenty entries, so that the two meet often enough for friendships and clans to
        // come about. With ten accounts, Ben among them, and no known friends he has 21 of 30
        // entries. A friend who is also an account counts twice.
        std::vector<std::string> ids(20, ben.PlayerId);
        for (const auto& [id, player] : server.World().Players.All()) ids.push_back(id);
        for (const auto& known : Storage::Friends->AllFriends()) ids.push_back(known->PlayerId);
        return OneOf(ids);
    }
    std::string AnyClan() {
        // Five extra entries for the clan that Ben's account names make it likelier that both end
        // up in the same one.
        std::vector<std::string> ids(5, server.Account(ben.PlayerId).ClanId);
        for (const auto& [id, clan] : server.World().Clans.All()) ids.push_back(id);
        return OneOf(ids);
    }

    void Shop() {
        // Values 4 to 6 fall to the default, so three of seven deeds try to buy just any product.
        switch (chance.Next(7)) {
            case 0:
                return Send(PurchaseStoreOfferRequest{OneOf(Storage::Store->Offers)->Id});
            case 1:
                return Send(ApplyProductRequest{MostlyOwn(ItemKinds::IsLootChest)});
            case 2: {
                // The level asked for is the one after the present level. The animal must be
                // declared first, as the level is looked up by it.
                const int animal = MostlyOwn(ItemKinds::IsAnimal), level = Storage::Animals->GetLevel(animal) + 1;
                if (chance.Next(2) == 0) return Send(PurchaseItemRequest{ItemKinds::GetAnimalUpgradeId(animal, level)});
                return Send(LevelUpAnimalRequest{animal, level, OneOf<int>({Items::Coins, Items::Gems})});
            }
            case 3:
                return Send(
                    PurchaseItemRequest{AnyProduct(OfKind<200, 9000, 13000, 35000, 36000>()), 1 + chance.Next(2)});
            default:
                return Send(PurchaseItemRequest{AnyProduct([](int) { return true; })});
        }
    }

    void Claim() {
        const BattlePass& pass = *Economy::ActivePass();
        // Draws tiers 0 to 35, which the track must hold, since at() throws for a missing one.
        const BattlePassSlot& tier = pass.track.at(chance.Next(36));
        // A tier without free rewards is claimed as premium, because the first reward is taken
        // below and an empty free list would have none.
        const bool premium = tier.GetNumFree() == 0 || chance.Next(2) == 0;
        const auto message = OneOf(Storage::DirectMessages->Messages.ToArray());
        const ClaimBattlePassRewardRequest oneTier{pass.id, tier.StepId, premium,
                                                   tier.GetRewards(premium).begin()->first};
        const ClaimRunnersRoadRewardRequest step{OneOf(Config::Awards().RunnersRoad.Steps).Id};
        // One tier and one road step stand three times each, so together they make up six of the
        // 14 entries. All entries are built before one is drawn, so their own draws happen
        // whichever is picked.
        Send(OneOf<Request>({oneTier, oneTier, oneTier, step, step, step, ClaimAllBattlePassRewardsRequest{pass.id},
                             ClaimDailyRewardRequest::CreateClaimGemVideo(), ClaimElitesTicketsRequest(),
                             ClaimNewMapsRequest{static_cast<Qelm::GameMode>(chance.Next(4)), chance.Next(2) * pass.id},
                             ClaimDirectMessageRewardRequest{message ? message->Id : ""}, GetStoreOffersRequest(),
                             GetReferralStatusRequest(), ChangeUsernameRequest{OneOf<std::string>({"Ann", "Anna"})}}));
    }

    void Choose() {
        // A reference into the client's model: SetAccessory below changes what the snapshot will
        // later read.
        Qelm::AnimalState& animal = Storage::Animals->Get(OneOf(Storage::Inventory->GetKeysWhere(ItemKinds::IsAnimal)));
        switch (chance.Next(5)) {
            case 0:
                Storage::Animals->SetAnimalId(MostlyOwn(ItemKinds::IsAnimal));
                return Send(SelectAnimalRequest{Storage::Animals->AnimalId()});
            case 1:
                // If 0 comes back, the outfit stays as it is and is sent unchanged.
                if (const int item = MostlyOwn(OfKind<2000, 3000, 4000, 5000, 6000>())) {
                    Utils::Extensions::SetAccessory(animal, item);
                }
                return chance.Next(2) ? Send(SetAnimalOutfitRequest::For(animal)) : Send(SetOutfitRequest::For(animal));
            case 2: {
                auto request = SetAnimalPowerupsRequest::For(animal);
                const int own = MostlyOwn(ItemKinds::IsPowerup);  // a new inventory has none
                const Product& powerup = *StoreConfiguration::GetProduct(own ? own : AnyProduct(ItemKinds::IsPowerup));
                request.PowerupLoadout.SetSelectedPowerupForCategory(powerup.Category, powerup.ProductId);
                return Send(request);
            }
            case 3: {
                const int icon = AnyProduct([](int id) { return ItemKinds::IsPlayerIcon(id); });
                Storage::Inventory->Icons.SetActiveIcon(icon);
                return Send(ChangePlayerIconRequest{icon});
            }
            default:
                // This bypasses Send, so the deed doesn't show in the log that a failure prints.
                Storage::Account->SetAccountSetting(AccountSetting::ChatOptOut, chance.Next(2));
                return Settle();
        }
    }

    // Without the running, which the server's own tests have.
    void Race() {
        Economy::RaceOutcome race{
            OneOf<Qelm::GameMode>({Qelm::GameMode::QuickPlay, Qelm::GameMode::Elites, Qelm::GameMode::TwoVsTwo}),
            Storage::Animals->AnimalId(), 1 + chance.Next(4)};
        // Gives the mate a place other than the player's own: 1 becomes 2, 3 becomes 4 and 4
        // becomes 1.
        race.PlaceOfMate = race.Place % 4 + 1;
        race.HasWon = race.Place == 1;
        race.Deeds.emplace().Hits = race.Deeds->PowerupsUsed = chance.Next(3);
        Storage::ClearGameSessionData();
        // The race is settled once, on the server's account, and the outcome is put where the
        // client keeps its session data. That data is cleared beforehand, so nothing of an earlier
        // race is left in it when the rewards are applied.
        server.Edit(me, [&](Backend::Player& account) {
            Storage::GameSessionData->PlayerResultProgression =
                SettleRace(account, race, server.World().EconomyRules());
        });
        log.push_back(Format("a race in {0}", race.Mode));
        Storage::Statistics->IncGamesPlayed(race.Mode, false);
        ApplyRaceRewards();
    }

    // Either of the two does it.
    void Mingle() {
        // Ben aims at the client's player and at that player's clan; the client aims at anyone and
        // any clan. So Ben's deeds are ones the client must hear of without having asked.
        const bool isBen = chance.Next(2) == 0;
        const std::string other = isBen ? me : AnyPlayer(), clan = isBen ? server.Account(me).ClanId : AnyClan();
        const Request request = OneOf<Request>(
            {FriendRequest{other}, FriendRequest{other}, AcceptFriendInviteRequest{other}, RemoveFriendRequest{other},
             RemoveFriendInviteRequest{other}, FavoriteFriendRequest{other, true}, AddReferralFriendRequest{other},
             CreateClanRequest{isBen ? "Bens" : "Anns", {}, true, 0, {ClanTags::DUOS}}, JoinOpenClanRequest{clan},
             InviteToClanRequest{other}, AcceptClanRequest{{clan, other}}, RemoveClanInviteRequest{{clan, other}},
             Request(Normal::LeaveClan), ChangeClanRankRequest{other, static_cast<ClanRank>(chance.Next(3))},
             KickPlayerFromClanRequest{other}, SendClanChatRequest{"Hello"}, SetClanMotdRequest{"Run"}});
        if (!isBen) return Send(request);
        log.push_back("Ben: " + request.Serialize());
        // Sent over Ben's own connection and not through the client. The code that comes back is
        // ignored, since a refusal is fine here. Settle then lets the client take in the news.
        ben.Code(request);
        Settle();
    }

    // Of eight entries Shop, Claim and Mingle have two each, so each comes up a quarter of the
    // time, Choose and Race an eighth each.
    void DoSomething() {
        (this->*OneOf<void (RandomDeeds::*)()>({&RandomDeeds::Shop, &RandomDeeds::Shop, &RandomDeeds::Claim,
                                                &RandomDeeds::Claim, &RandomDeeds::Choose, &RandomDeeds::Race,
                                                &RandomDeeds::Mingle, &RandomDeeds::Mingle}))();
    }

    // Replaced at the start of the test by a generator with the seed of that run.
    Economy::SeededChance chance{""};
};

class Agreement : public RandomDeeds, public testing::WithParamInterface<int> {};

// Plays 40 evenings of 40 deeds. After each evening the model that has grown from the server's
// answers is compared with one that a new login has filled.
TEST_P(Agreement, TheClientsModelEqualsAFreshLogin) {
    chance = Economy::SeededChance(ToText(GetParam()));
    int refused = 0, granted = 0;
    const auto refusals =
        SocialServer::OnNetworkErrorEvent.Subscribe([&](const Request*, const Response&) { ++refused; });
    // Counts only successes that carry a PurchaseItemResponse; other answers add nothing.
    const auto grants = SocialServer::OnNetworkSuccessEvent.Subscribe(
        [&](const Request*, const Response& answer) { granted += answer.As<PurchaseItemResponse>() != nullptr; });
    for (const std::string& id : {me, ben.PlayerId})
        server.Edit(id, [](Backend::Player& account) { account.ClaimedRoadSteps.push_back("clans"); });
    for (int evening = 0; evening < 40; ++evening) {
        // Moves on by 0 to 2 days, so an evening may fall on the same day as the last or skip one.
        game.Clock.Set(game.Clock.UtcNow() + TimeSpan::FromDays(chance.Next(3)));
        for (const std::string& id : {me, ben.PlayerId}) {
            // Both get fresh means each evening, so that purchases don't run dry. It happens
            // before the login, which then brings the new counts into the model.
            server.Edit(id, [&](Backend::Player& account) {
                account.Grant({{101, 2000}, {102, 150}, {105, 100}, {8000, 100}, {104, 100}});
            });
        }
        LogInAfresh();
        // The login itself sends a logged request, so the log is emptied after it and starts with
        // the evening's first deed.
        log.clear();
        for (int deed = 0; deed < 40; ++deed) {
            DoSomething();
            game.Clock.Advance(TimeSpan::FromMilliseconds(100));
        }
        for (int second = 0; second < 6; ++second) {  // until the residents have done their part
            game.Clock.Advance(TimeSpan::FromSeconds(1));
            ben.Code(HeartbeatRequest());
            Settle();
        }

        // Must be taken before the login, which clears the storage; afterwards there would be
        // nothing left to compare with.
        const Snapshot held = TakeSnapshot();
        LogInAfresh();
        // Of this snapshot, quests are dropped only if the held one lacks them. A quest that both
        // hold with different contents still counts as a difference.
        Snapshot fresh = TakeSnapshot();
        // Quests that have opened meanwhile are asked for when they are shown.
        std::erase_if(
            fresh, [&](const auto& value) { return value.first.starts_with("quest") && !held.contains(value.first); });
        // Ends the run at the first evening that differs, as later ones would start from a server
        // state reached by the same fault. The seed, the evening and the log tell where to look.
        ASSERT_THAT(DifferencesOf(held, fresh), testing::IsEmpty())
            << "on evening " << evening << " after " << WriteJson(log);
    }
    // Guards against an empty success: if nearly all of the 1600 deeds were refused, or none, the
    // models could agree without having been put to the test.
    EXPECT_GT(granted, 50);
    EXPECT_GT(refused, 50);
}

// Ben renames himself after the client has logged in, so the new name can reach its member list
// only as news from the server.
TEST_F(ClientAndServer, AClanMatesNewNameReachesTheList) {
    // Clan, membership and Ben's item are set up in one transaction, before the login that loads
    // them.
    server.World().Transact([&] {
        Backend::World& world = server.World();
        Backend::Clan& clan = FoundClan(world, world.Players.Edit(ben.PlayerId), "Owls", {});
        JoinClan(world, clan, world.Players.Edit(me));
        world.Players.Edit(ben.PlayerId).Grant({{Items::NameChange, 1}});
    });
    LogInAfresh();
    EXPECT_EQ(ben.Code(ChangeUsernameRequest{"Benny"}), 0);
    Settle();
    EXPECT_EQ(Storage::Clan->GetClanMember(ben.PlayerId)->Username, "Benny");
}

TEST_F(ClientAndServer, AResidentWhoIsInvitedComesAndIsReadyForEveryRace) {
    // Runs 70 frames with a server update after each, so that requests and answers can go back and
    // forth several times.
    const auto wait = [&] {
        for (int frame = 0; frame < 70; ++frame) {
            game.RunFrames(1);
            server.Update();
        }
    };
    // Residents ask who knows the race.
    server.Edit(me, [](auto& account) { account.GamesPlayed[Qelm::GameMode::QuickPlay] = 2; });
    Send(HeartbeatRequest());
    wait();
    // Takes the first request in the list, so one must have arrived during the wait above.
    const std::string resident = Storage::Friends->FriendRequests[0]->PlayerId;
    Send(AcceptFriendInviteRequest{resident});
    PartyModule& party = PartyModule::Instance();
    party.InviteFriendToParty(resident);
    wait();
    ASSERT_TRUE(PartyModule::IsPlayerInParty(resident) && PartyModule::IsPartyLeader());
    // The second round is the point: everyone's readiness is reset after the first, so the
    // resident must declare itself ready again before the game can start.
    for (int race = 0; race < 2; ++race) {
        party.ChangeOwnCard([](PartyModule::Card& card) { card.set_readytoplay(true); });
        wait();
        EXPECT_TRUE(party.TryStartGame());
        PartyModule::ResetAllPartyMembersReady();
    }
}

// Each seed is a test of its own, with its own server and client.
INSTANTIATE_TEST_SUITE_P(Seeds, Agreement, testing::Values(1, 2, 3));

}  // namespace

}  // namespace Vantrell::Game
