// What testers may do to their own account. The client takes the same step in its model.
#include "economy/wardrobe.h"
#include "model/account/local_experiments.h"
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/config/game_configuration.h"
#include "model/messages/account.h"
#include "model/store/store_configuration.h"
#include "standin/backend/routes.h"

namespace Vantrell::Game::Backend {

namespace {

using Secure = RequestTypes::Secure;

// Less than 0 takes away so many, 0 all. Tells the change as the client is to apply it.
int TakeAway(Player& player, int itemId, int amount) {
    // A default AnimalState carries the id of the first animal. That one stays in Animals even
    // when its item is taken, so there is something left to select.
    const int first = Qelm::AnimalState().id;
    // No more goes than is there: with 5 owned, -8 becomes -5, and -3 leaves 2. For 0 the count is
    // set to 0 and the change told is 0 too, which the client has to read as all.
    const int change = amount == 0 ? 0 : std::max(amount, -player.Count(itemId));
    player.Inventory[itemId] = amount == 0 ? 0 : player.Count(itemId) + change;
    // The order of the conditions matters: the animal is erased only once its item is gone, and
    // the selection falls back only if an animal was erased and it was the selected one.
    if (itemId != first && !player.Has(itemId) && player.Animals.erase(itemId) && player.SelectedAnimal == itemId) {
        player.SelectedAnimal = first;
    }
    return change;
}

AddItemsResponse AddItems(Call& call, const AddItemsRequest& request) {
    ItemCounts added;
    for (const auto& [id, amount] : request.ProductsToAdd) {
        // An id that is no product is skipped, and is missing from the answer as well.
        if (!StoreConfiguration::GetProduct(id)) continue;
        if (amount > 0) call.Me().Grant(id, amount);
        added[id] = amount > 0 ? amount : TakeAway(call.Me(), id, amount);
    }
    return {added};
}

void WipeInventory(Call& call, const CheatingRequest&) {
    const Qelm::AnimalState first;
    Player& me = call.Me();
    // The first animal stays in all three places, inventory, Animals and selection, so that they
    // agree with each other.
    me.Inventory = {{first.id, 1}};
    me.Animals = {{first.id, first}};
    me.SelectedAnimal = first.id;
}

// Asking first gives the client an error code where at() would throw. The reference points into
// the account, so what callers write to it is kept.
Qelm::AnimalState& AnimalWithId(Call& call, int id) {
    Require(call.Me().Animals.contains(id), Codes::PlayerDoNotOwnAnimal);
    return call.Me().Animals.at(id);
}

void SetTrophies(Call& call, const SetTrophiesRequest& request) {
    for (const auto& [id, trophies] : request.NewTrophies) {
        Qelm::AnimalState& animal = AnimalWithId(call, id);
        call.Me().SetTrophies(animal, trophies);
        // The rank follows the trophies read back from the animal, not the number asked for, so
        // that it fits what SetTrophies has stored.
        animal.rank = GameConfiguration::GetRankFromTrophies(animal.trophies);
    }
}

void SetAnimalLevels(Call& call, const SetAnimalLevelRequest& request) {
    for (const auto& [id, level] : request.NewLevels) {
        AnimalWithId(call, id).level = std::clamp(level, 1, GameConfiguration::GetMaxLevel());
    }
}

void SetLoadout(Call& call, const SetPowerupLoadout& request) {
    // The loadout is checked before the animal is looked up, so a bad one is refused with the
    // powerup error even for an animal the player lacks.
    Require(Economy::CanBeRaced(request.Loadout), Codes::PlayerDoNotHavePowerup);
    AnimalWithId(call, request.AnimalId).powerupLoadout = request.Loadout;
}

void ClaimRoadSteps(Call& call, const SetRunnersRoadIdsClaimedRequest& request) {
    std::vector<std::string>& claimed = call.Me().ClaimedRoadSteps;
    for (const std::string& id : request.RunnersRoadIds) {
        // Adds to the steps already claimed, leaves out unknown ids and enters none twice. No
        // reward is given for them here.
        if (Config::Awards().RunnersRoad.GetRunnersRoadStep(id) && std::ranges::count(claimed, id) == 0)
            claimed.push_back(id);
    }
}

void WipeDailyRewards(Call& call, const CheatingRequest&) {
    Player& me = call.Me();
    me.GemVideosDay = Economy::Today();
    me.GemVideosLeft = 2;
    // Moves the day back to yesterday at the latest, and leaves an older one alone: if today is
    // 100, then 100 becomes 99 and 95 stays.
    me.GemBankDay = std::min(me.GemBankDay, Economy::Today() - 1);
}

void CompletePass(Call& call, const CheatingRequest&) {
    const BattlePass* pass = Economy::ActivePass();
    // An empty track has no slot to read the progress from.
    if (!pass || pass->track.empty()) return;
    // With the largest int as progress, the slot found doesn't depend on how far the player has
    // come, and its requirement becomes the progress.
    call.Me().Passes[pass->id].Progress = pass->GetActiveSlot(INT32_MAX)->GetRequiredProgress();
}

void WipePass(Call& call, const CheatingRequest&) {
    const BattlePass* pass = Economy::ActivePass();
    // Everything except the quests goes back to its default. The right side is evaluated first, so
    // the quests are copied before the record is replaced.
    if (pass) call.Me().Passes[pass->id] = {.Quests = call.Me().Passes[pass->id].Quests};
}

// A negative group gives the player back the own one.
void ForceGroup(Call& call, const SetExperimentAssignmentRequest& request) {
    const std::vector<Experiment>& all = call.World.Settings.Rules.Experiments;
    const auto experiment = std::ranges::find(all, request.ExperimentId, &Experiment::Id);
    // The end is tested before the experiment is read. ssize is signed, so a negative group
    // passes; with size() it would turn into a huge number and be refused. Of two groups, 0 and 1
    // are allowed and 2 isn't.
    Require(experiment != all.end() && request.GroupId < std::ssize(experiment->Groups), Codes::InvalidMessage);
    auto& forced = call.Me().ForcedGroups;
    if (request.GroupId < 0) {
        forced.erase(request.ExperimentId);
    } else {
        forced[request.ExperimentId] = request.GroupId;
    }
    // Told after the change in both cases, so the client gets the groups that hold from now on.
    call.World.Tell(call.PlayerId, RequestTypes::Normal::GetExperimentAssignments,
                    GetExperimentAssignmentsResponse{call.World.ExperimentsOf(call.Me())});
}

}  // namespace

// Commands with a request type of their own are added by the function alone. Those that share
// CheatingRequest can't be told apart by it, so they name their route as well.
void AddTestRoutes(Routes& routes) {
    using Plain = const CheatingRequest&;
    routes.Add(AddItems);
    routes.Add(Secure::CheatingWipeInventory, WipeInventory);
    routes.Add(SetTrophies);
    routes.Add(SetAnimalLevels);
    routes.Add(SetLoadout);

    routes.Add(+[](Call& call, const SetAccountLevelRequest& request) {
        // Experience starts again at 0, so that none from the former level is carried into the new
        // one.
        call.Me().Level = std::clamp(request._newAccountLevel, 1, Config::Awards().MaxAccountLevel);
        call.Me().Experience = 0;
    });
    routes.Add(+[](Call& call, const SetAccountExperienceRequest& request) {
        call.Me().Experience = std::max(0, request._experience);
    });
    routes.Add(+[](Call& call, const IncrementGamesPlayedRequest&) {
        Economy::AddTo(call.Me().GamesPlayed[Qelm::GameMode::QuickPlay], 1);
    });
    routes.Add(ClaimRoadSteps);
    routes.Add(
        Secure::CheatingClearClaimedRunnersRoadIds, +[](Call& call, Plain) { call.Me().ClaimedRoadSteps.clear(); });

    routes.Add(
        Secure::CheatingWipeOffers, +[](Call& call, Plain) { call.Me().OffersDay = -1; });
    routes.Add(Secure::CheatingWipeDailyRewards, WipeDailyRewards);
    routes.Add(+[](Call& call, const SetGemBankRequest& request) {
        // 0 days means that yesterday was the last one: if today is 100, then 0 gives 99 and 3
        // gives 96. The clamp keeps the result from falling below -1.
        call.Me().GemBankDay = Economy::Today() - 1 - std::clamp(request._daysSinceLastLogin, 0, Economy::Today());
        call.Me().GemVideosDay = -1;
    });
    // Puts the account one league cycle behind the current one, for the next login to look at
    // through TellOfLeagueReset.
    routes.Add(
        Secure::CheatingSetPreviousCycleKey,
        +[](Call& call, Plain) { call.Me().LeagueCycle = Economy::LeagueCycle(call.Rules()) - 1; });
    // Forgets the invitees and the paid steps together, so a step that is reached anew pays again.
    routes.Add(
        Secure::CheatingWipeReferralState, +[](Call& call, Plain) { call.Me().Referrals = {}; });

    routes.Add(Secure::CheatingSetRunnerPassCompleted, CompletePass);
    routes.Add(Secure::CheatingWipeRunnerPass, WipePass);
    routes.Add(+[](Call& call, const WipeBattlePassQuestsRequest& request) {
        // Without the check, operator[] would add an empty record for any id that the request
        // names.
        if (call.Me().Passes.contains(request.BattlePassId)) call.Me().Passes[request.BattlePassId].Quests.clear();
    });

    routes.Add(
        Secure::CheatingGetExperiments, +[](Call& call, Plain) {
            return SingleResponse<std::vector<Experiment>>{call.World.Settings.Rules.Experiments};
        });
    routes.Add(ForceGroup);
}

}  // namespace Vantrell::Game::Backend
