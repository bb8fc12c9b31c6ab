/*
 * Turns each tester's command into a server request and, on a yes, into the matching change of the
 * model in Storage. A public function picks the ids or values and passes a request to Send,
 * AddItems or SendSecureRequest. The local step runs while the reply is being read and the task
 * ends after it, so whoever waits for the task finds the model already changed. SetPowerupLoadout
 * and SetOnboarding differ: they write the model first. Commands choose their items from Storage
 * at the moment of the call, so one that builds on another's result must wait for it, as After
 * does.
 */
#include "devtools/menu/cheating_utils.h"

#include <algorithm>

#include "app/online/social_server.h"
#include "foundation/services/preferences.h"
#include "model/account/player_account.h"
#include "model/account/progression.h"
#include "model/config/award_configuration.h"
#include "model/config/game_configuration.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/messages/account.h"
#include "model/messages/error_codes.h"
#include "model/messages/purchases.h"
#include "model/messages/rewards.h"
#include "model/messages/test_commands.h"
#include "model/season/battle_pass_state.h"
#include "model/storage.h"
#include "model/store/reward_map.h"
#include "model/store/store_configuration.h"
#include "simulation/config/qelm_config.h"
#include "ui/menu/onboarding/onboarding_prompter.h"
#include "ui/outfits/outfit_commit.h"
#include "widgets/popups/float_message.h"

namespace Vantrell::Game::CheatingUtils {

namespace {

using Core::Log::Loggers;
using Secure = RequestTypes::Secure;

// The id that a default-built state carries. PurgeAllAnimals spares this animal and WipeInventory
// leaves nothing else.
const int FirstAnimal = Qelm::AnimalState().id;

// Read anew for each request, so a command speaks for whichever account Storage holds at that
// moment.
CheatingRequest Me() { return {Storage::Account->PlayerId(), Storage::Account->AuthToken()}; }
// For commands whose type says everything and that need no further values.
Request Bare(Secure type) { return {type, Me()}; }

// onReply reads the text of a reply that says yes, and gives the task's value. A no is shown, as the button did
// nothing.
template <class T>
Task<T> SendSecureRequest(const Request& request, std::function<typename Task<T>::Value(const std::string&)> onReply) {
    // The callbacks below hold copies of the source, which lets them end the task long after this
    // function has returned.
    const TaskSource<T> source;
    // The reason goes to the screen only. The exception has the same text in each case, so a
    // waiter learns that the command failed but not why.
    const auto fail = [source](std::string_view reason) {
        FloatMessageScene::Load(reason);
        source.Fail(std::make_exception_ptr(std::runtime_error("A test command failed")));
    };
    const auto read = [=](const std::string& text) {
        // Stands for a refusal with any other code, and for a reply that can't be parsed.
        std::string_view reason = "SETTINGS/TEST_COMMAND_REFUSED";
        try {
            const auto reply = ReadJson<Response>(text, "the reply");
            // onReply is an argument of Complete and so runs before it, which is why the local
            // step is done when the task ends. A JsonError from onReply is caught below and fails
            // the task.
            if (reply.Success()) return source.Complete(onReply(text));
            if (reply.ErrorCode == SocialServerErrorCodes::NotImplemented) reason = "SETTINGS/SERVER_WITHOUT_TESTERS";
            Loggers::System.Warn("Error cheating: {0}", text);
        } catch (const JsonError& error) {
            Loggers::System.Error("Error cheating: {0}", error.what());
        }
        // Reached after a refusal and after a JsonError alike; only success has returned earlier.
        fail(reason);
    };
    if (!SocialServer::Instance().IsConnected()) {  // the coming login might know nothing of it, and undo it here
        // The task handed back has already failed, so callers need no separate case for being
        // offline.
        fail("SETTINGS/LOGIN_TIMEOUT_HEADER");
        return source.GetTask();
    }
    SocialServer::Instance().PostSecureText(request.Serialize(Omit::Nothing), read, [fail] {
        Loggers::System.Error("Error cheating: the server didn't answer");
        fail("SETTINGS/LOGIN_TIMEOUT_HEADER");
    });
    return source.GetTask();
}

// For commands whose reply matters only as a yes or no. Without a local step the model stays as it
// is.
Task<> Send(
    const Request& request, std::function<void()> localStep = [] {}) {
    return SendSecureRequest<void>(request, [localStep](const std::string&) {
        localStep();
        return std::monostate();
    });
}

// Gives a task that has already succeeded, so a step passed to After still runs when there was
// nothing to do. The reason is logged only if there is one.
Task<> NothingToSend(std::string_view why = {}) {
    if (!why.empty()) Loggers::System.Info("{0}", why);
    const TaskSource<> source;
    source.Complete();
    return source.GetTask();
}

// Result throws for a failed task, and the handler around the whole body turns that into false.
// The task must have ended, which holds inside ThenInline.
bool Succeeded(const Task<>& ended) try {
    ended.Result();
    return true;
} catch (const std::exception&) {
    return false;
}

// Items

// The local step gets what the server has really added.
Task<> AddItems(ItemCounts items, std::function<void(const ItemCounts&)> localStep) {
    // One request serves both ways: GiveAllAnimals asks for 1 of each id, PurgeAllAnimals for -1.
    // The text is parsed a second time here, because SendSecureRequest reads only the general part
    // of a reply.
    return SendSecureRequest<void>(AddItemsRequest{Me(), std::move(items)}, [localStep](const std::string& text) {
        localStep(ReadJson<AddItemsResponse>(text, "the reply").ProductsAdded);
        return std::monostate();
    });
}

// The source is kept as a bare pointer until the reply comes, so it must outlive the call, as
// string literals do.
Task<> Give(ItemCounts items, const char* source) {
    return AddItems(std::move(items),
                    [source](const ItemCounts& added) { ApplyRewardMap(added, source, "Cheating Panel"); });
}

Task<> TakeAway(ItemCounts items) {
    return AddItems(std::move(items), [](const ItemCounts& taken) {
        // The amounts in the reply aren't used: each id that it names ends at 0, however many
        // there were.
        for (const auto& [id, change] : taken) Storage::Inventory->SetItem(id, 0);
    });
}

// Owns and Lacks are plain functions because Each takes its test as a function pointer.
bool Owns(int id) { return Storage::Inventory->HasItem(id); }
bool Lacks(int id) { return !Owns(id); }

// That amount of each product of the catalogue that is of the kind and passes the test.
ItemCounts Each(int amount, auto isOfKind, bool (*test)(int)) {
    // Only the catalogue is walked, so an owned item that it doesn't list is passed over. With
    // animals 1 and 2 owned, an amount of -1 gives {1: -1, 2: -1}. The result may be empty.
    ItemCounts items;
    for (const auto& [id, product] : Config::Store().All) {
        if (isOfKind(id) && test(id)) items[id] = amount;
    }
    return items;
}

// Narrower than the set in GiveAllAccessories, which adds podium effects and win animations.
bool IsWorn(int id) { return ItemKinds::IsAccessory(id) || ItemKinds::IsSkin(id); }

// Animals

ItemCounts ForAllMyAnimals(int value) { return Each(value, ItemKinds::IsAnimal, Owns); }

Task<> SendTrophies(const ItemCounts& byAnimal) {
    // The map is captured by value, since callers pass temporaries that are gone when the reply
    // arrives.
    return Send(SetTrophiesRequest{Me(), byAnimal}, [byAnimal] {
        for (const auto& [id, trophies] : byAnimal) {
            Qelm::AnimalState& animal = Storage::Animals->Get(id);
            animal.trophies = trophies;
            // The request carries trophies alone, so the rank has to be derived here. Both are set
            // before the event is raised, so that listeners find them in agreement.
            animal.rank = GameConfiguration::GetRankFromTrophies(trophies);
            Storage::Animals->OnAnimalChanged.Raise(id);
        }
        ShowAnimalToParty(Storage::Animals->GetCurrent());
    });
}

Task<> SendLevels(const ItemCounts& byAnimal) {
    return Send(SetAnimalLevelRequest{Me(), byAnimal}, [byAnimal] {
        for (const auto& [id, level] : byAnimal) Storage::Animals->SetAnimalLevel(id, level);
        ShowAnimalToParty(Storage::Animals->GetCurrent());
    });
}

std::vector<std::string> GetRoadSteps(bool (*test)(const std::string&)) {
    std::vector<std::string> ids;
    for (const RunnersRoadStep& step : Config::Awards().RunnersRoad.Steps) {
        if (test(step.Id)) ids.push_back(step.Id);
    }
    return ids;
}

// The introduction must not point at a road that is gone.
void SetClaimedRoadSteps(const std::vector<std::string>& ids) {
    // The list replaces the former one, so it must hold every claimed step and not just the new
    // ones. The prompter is refreshed after that, to judge by the new list.
    Storage::Account->SetClaimedRunnersRoadSteps(ids);
    OnboardingPrompter::Refresh();
}

}  // namespace

void After(const Task<>& command, std::function<void()> step) {
    command.ThenInline([step](const Task<>& ended) {
        // A failure ends here without a word, as SendSecureRequest has already shown and logged
        // it.
        if (Succeeded(ended)) step();
    });
}

Task<> GiveProducts(int productId, int amount) { return Give({{productId, amount}}, "Give Products"); }

Task<> GiveAllAnimals() { return Give(Each(1, ItemKinds::IsAnimal, Lacks), "Give All Animals"); }

Task<> GiveAllPowerups() {
    const auto canBeHad = [](int id) {
        // Each offers every id of the catalogue, so a null product is expected here and must be
        // ruled out before its fields are read.
        const Product* powerup = StoreConfiguration::GetProduct(id, ProductKind::Powerup);
        return powerup && powerup->Category != Qelm::PowerupCategory::None && !powerup->Hidden &&
               Config::QelmConfig().TryGetPowerup(id);
    };
    return Give(Each(1, canBeHad, Lacks), "Give All PowerUp");
}

Task<> GiveAllAccessories() {
    const auto isAccessory = [](int id) {
        return IsWorn(id) || ItemKinds::IsPodiumEffect(id) || ItemKinds::IsWinAnimation(id);
    };
    const ItemCounts lacking = Each(1, isAccessory, Lacks);
    // An empty list is answered here without a request, and the task still counts as a success.
    return lacking.empty() ? NothingToSend("You already have every item.") : Give(lacking, "Give All Accessories");
}

Task<> PurgeAllAnimals() {
    const auto mayGo = [](int id) { return ItemKinds::IsAnimal(id) && id != FirstAnimal; };
    return AddItems(Each(-1, mayGo, Owns), [](const ItemCounts& changes) {
        // Comes before the removal below, or the chosen animal would be one whose state is gone.
        if (changes.contains(Storage::Animals->AnimalId())) Storage::Animals->SetAnimal(FirstAnimal);
        Storage::Inventory->AddItems(changes, true);
        for (const auto& [id, change] : changes) {
            // The reply may name an animal for which no state is kept.
            if (Storage::Animals->HasAnimalState(id)) Storage::Animals->RemoveAnimal(id);
        }
        SocialServer::Instance().AskForAccount();  // which brings back those on loan
    });
}

Task<> RemoveAllPowerup() {
    // The defaults are fetched once, when the lambda is made, and not for each product. Such a
    // capture is why Each takes this predicate as a template argument.
    const auto mayGo = [defaults = GameConfiguration::GetDefaultPowerupIds()](int id) {
        return Config::QelmConfig().TryGetPowerup(id) && std::ranges::count(defaults, id) == 0;
    };
    return TakeAway(Each(-1, mayGo, Owns));
}

Task<> RemoveAccessories() {
    const ItemCounts owned = Each(0, IsWorn, Owns);
    return owned.empty() ? NothingToSend("You do not have any items.") : TakeAway(owned);
}

Task<> WipeInventory() {
    const auto forgetAll = [] {
        Storage::Inventory->SetItemsOwned({{FirstAnimal, 1}}, false);
        Storage::Inventory->GetPendingItemNotifications().Clear();
        // The remaining animal starts again from a default state, which drops its trophies, rank
        // and loadout too.
        Storage::Animals->Set(FirstAnimal, {Qelm::AnimalState()});
        Current<Preferences>().DeleteKey("pendingNotifications");
        SocialServer::Instance().AskForAccount();  // likewise
    };
    // One task for two requests in a row. It ends as the second does, or as the first if that
    // fails.
    const TaskSource<> both;
    const auto end = [both](const Task<>& last) { both.EndLike(last); };
    PurgeAllAnimals().ThenInline([=](const Task<>& ended) {
        // After won't do here: it drops a failure, and then the joint task would never end.
        if (!Succeeded(ended)) return end(ended);
        Send(Bare(Secure::CheatingWipeInventory), forgetAll).ThenInline(end);
    });
    return both.GetTask();
}

// The animals are picked at the call, so one whose gift is still under way is left out.
Task<> SetTrophies(int value) { return SendTrophies(ForAllMyAnimals(value)); }

Task<> SetAnimalTrophies(int animalId, int trophies) {
    return Owns(animalId) ? SendTrophies({{animalId, trophies}}) : NothingToSend();
}

Task<> SetAnimalLevels(int value) { return SendLevels(ForAllMyAnimals(value)); }

Task<> SetAnimalLevel(int animalId, int level) {
    return Owns(animalId) ? SendLevels({{animalId, level}}) : NothingToSend();
}

Task<> SetPowerupLoadout(int animalId, const Qelm::PowerupLoadout& loadout) {
    Storage::Animals->Get(animalId).powerupLoadout = loadout;
    // The model is written already, so no local step is passed. The type needs its namespace
    // because this function has the same name and hides it.
    return Send(Game::SetPowerupLoadout{Me(), loadout, animalId});
}

Task<> SetAccountLevel(int newLevel) {
    return Send(SetAccountLevelRequest{Me(), newLevel}, [newLevel] {
        Storage::Account->SetLevel(newLevel);
        // Progress made within the old level doesn't carry over.
        Storage::Account->SetExperience(0);
    });
}

Task<> SetAccountExperience(int experience) {
    return Send(SetAccountExperienceRequest{Me(), experience},
                [experience] { Storage::Account->SetExperience(experience); });
}

Task<> IncrementGamesPlayed() { return Send(IncrementGamesPlayedRequest{Me()}); }

Task<> SetAllRunnersRoadIdsClaimed() {
    const auto open =
        GetRoadSteps([](const std::string& id) { return !Storage::Account->HasClaimedRunnersRoadStep(id); });
    if (open.empty()) return NothingToSend();
    // The server gets only the steps still open, but the model gets all of them, since its setter
    // replaces the list.
    return Send(SetRunnersRoadIdsClaimedRequest{Me(), open},
                [] { SetClaimedRoadSteps(GetRoadSteps([](const std::string&) { return true; })); });
}

Task<> ClearClaimedRunnersRoadIds() {
    return Send(Bare(Secure::CheatingClearClaimedRunnersRoadIds), [] { SetClaimedRoadSteps({}); });
}

Task<> SetRunnerPassCompleted() {
    return Send(Bare(Secure::CheatingSetRunnerPassCompleted), [] {
        const auto pass = Storage::BattlePass->TryGetActiveBattlePass();
        // Asking for the slot at the highest possible progress yields the last one. Its own
        // requirement then becomes the total, rather than INT32_MAX.
        const BattlePassSlot* last = pass ? pass->Config.GetActiveSlot(INT32_MAX) : nullptr;
        if (last) pass->Progression.SetTotalProgress(last->GetRequiredProgress());
    });
}

Task<> WipeRunnerPass() {
    return Send(Bare(Secure::CheatingWipeRunnerPass), [] {
        if (const auto pass = Storage::BattlePass->TryGetActiveBattlePass()) pass->Progression.Clear();
    });
}

Task<> WipeBattlePassQuests() {
    const auto pass = Storage::BattlePass->TryGetActiveBattlePass();
    if (!pass) return NothingToSend();
    // The id is captured instead of the pass, so the step doesn't depend on which pass is active
    // when the reply comes.
    return Send(WipeBattlePassQuestsRequest{Me(), pass->Config.id}, [id = pass->Config.id] {
        Storage::BattlePass->Quests.Clear();
        SocialServer::Instance().SendRequest(GetBattlePassQuestsRequest{id});
    });
}

Task<> WipeOffers() {
    // The reply carries no offers, so the new ones are requested once the old are wiped.
    return Send(Bare(Secure::CheatingWipeOffers),
                [] { SocialServer::Instance().SendRequest(GetStoreOffersRequest{}); });
}

Task<> WipeDailyRewards() {
    return Send(Bare(Secure::CheatingWipeDailyRewards), [] {
        // Replaces the whole record: what isn't named here returns to its default.
        Storage::Progression->DailyRewards = {.RemainingDailyGemVideos = 2};
        if (auto& bank = Storage::Progression->DailyGemBankState) bank->Claimed = false;
    });
}

Task<> SetGemBank(int daysSinceLastLogin) {
    return Send(SetGemBankRequest{Me(), daysSinceLastLogin}, [daysSinceLastLogin] {
        // The reply has no amount, so it's worked out from the local award configuration. The new
        // state also puts its other fields back to their defaults.
        const int gems = Config::Awards().DailyGemBank.GetValue(daysSinceLastLogin);
        Storage::Progression->DailyGemBankState = {.AccumulatedValue = gems};
    });
}

Task<> SetPreviousCycleKey() { return Send(Bare(Secure::CheatingSetPreviousCycleKey)); }

Task<std::vector<Experiment>> GetExperiments() {
    using All = std::vector<Experiment>;
    return SendSecureRequest<All>(Bare(Secure::CheatingGetExperiments), [](const std::string& text) {
        // The same text has already passed as a plain Response; this second reading takes out the
        // list.
        return ReadJson<SingleResponse<All>>(text, "the reply").Value;
    });
}

Task<> SetExperimentAssignment(const std::string& experimentId, int groupId) {
    // No local step: the override on this device is the caller's task, as in
    // ExperimentMenuEntry::Force.
    return Send(SetExperimentAssignmentRequest{Me(), experimentId, groupId});
}

void SetOnboarding(OnboardingSetting bits) {
    // All bits are replaced, not added to, and before the refresh, so that the prompter sees the
    // new ones. Nothing here waits for the server.
    Storage::Account->ReplaceOnboardingSettings(bits);
    OnboardingPrompter::Refresh();
    SocialServer::Instance().SendRequest(UpdateSettingsRequest{SettingsType::Onboarding, static_cast<int64_t>(bits)});
}

void WipeOnboarding() { SetOnboarding(OnboardingSetting::None); }

}  // namespace Vantrell::Game::CheatingUtils
