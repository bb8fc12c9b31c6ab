/*
 * Turns answers into a queue for the reward screen and keeps track of what has been seen. Reveal
 * and RevealMissed break an answer down with ListReveals and pass it to Add, which appends to
 * Waiting; RevealWhatWaits moves this to OnScreen and raises OnRewards once no scene stands in the
 * way; CountAsSeen takes entries off and calls EndReveal after a request's last one. What is left
 * when the reward screen closes goes back to Waiting. This state is shared in one Revelations,
 * which belongs to one player at a time.
 */
#include "app/online/reveals.h"

#include <algorithm>
#include <numeric>

#include "app/online/answer_events.h"
#include "app/online/missed_answers.h"
#include "app/screens/scene_manager.h"
#include "model/account/player_account.h"
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/items/item_kinds.h"
#include "model/messages/animals.h"
#include "model/messages/friends.h"
#include "model/messages/request_kinds.h"
#include "model/messages/rewards.h"
#include "model/social/direct_messages.h"
#include "model/storage.h"
#include "model/store/store.h"
#include "model/store/store_configuration.h"
#include "platform/frame/world_state.h"

namespace Vantrell::Game {

namespace {

using Bringers = RequestKinds<PurchaseItemRequest, PurchaseStoreOfferRequest, ApplyProductRequest, LevelUpAnimalRequest,
                              ClaimBattlePassRewardRequest, ClaimAllBattlePassRewardsRequest,
                              ClaimRunnersRoadRewardRequest, ClaimDirectMessageRewardRequest, ClaimDailyRewardRequest>;

const RunnersRoadStep* FindStep(const Request& request) {
    const auto* claim = request.As<ClaimRunnersRoadRewardRequest>();
    return claim ? Config::Awards().RunnersRoad.GetRunnersRoadStep(claim->Id) : nullptr;
}

// Worked out from the request, the configuration and the model, without an answer. An offer, level
// or letter that isn't found falls through to the end, where FindStep gives null for it, and so
// the result is empty.
ItemCounts ListPromised(const Request& request) {
    if (const auto* purchase = request.As<PurchaseItemRequest>()) return {{purchase->ProductId, 1}};
    if (const auto* opening = request.As<ApplyProductRequest>()) return {{opening->ProductId, 1}};
    if (const auto* tier = request.As<ClaimBattlePassRewardRequest>()) return {{tier->RewardProductId, 1}};
    if (const auto* bargain = request.As<PurchaseStoreOfferRequest>()) {
        const Store::Offer offer = Storage::Store->TryGetOffer(bargain->OfferId);
        if (offer && offer->Product) return offer->Product->Contents;
    }
    if (const auto* level = request.As<LevelUpAnimalRequest>()) {
        if (const auto* rewards = StoreConfiguration::TryGetRewardAtLevel(level->AnimalId, level->TargetLevel))
            return *rewards;
    }
    if (const auto* letter = request.As<ClaimDirectMessageRewardRequest>()) {
        if (const auto message = Storage::DirectMessages->TryFind(letter->Id)) return message->Reward;
    }
    const RunnersRoadStep* step = FindStep(request);
    // A step that unlocks something promises just that; its reward counts only where GetUnlock
    // gives 0.
    if (const int unlock = step ? step->GetUnlock() : 0) return {{unlock, 1}};
    return step ? step->Reward.value_or(ItemCounts()) : ItemCounts();
}

struct Arrival {
    ItemCounts Rewards;  // all of it, also what the baskets held
    std::vector<UnpackOperation> Baskets;
};

Arrival ReadArrival(const Request& request, const Response& answer) {
    if (const auto* purchase = answer.As<PurchaseItemResponse>())
        return {purchase->RewardMap, purchase->UnpackOperations};
    if (const auto* opened = answer.As<ApplyProductResponse>()) return {opened->RewardMap, opened->UnpackOperations};
    if (const auto* tier = answer.As<ClaimBattlePassRewardResponse>()) return {tier->RewardMap, tier->UnpackOperations};
    if (const auto* tiers = answer.As<ClaimAllBattlePassRewardsResponse>())
        return {tiers->RewardMap, tiers->UnpackOperations};
    if (const auto* level = answer.As<LevelUpAnimalResponse>()) return {level->Rewards, {}};
    if (const auto* letter = answer.As<ClaimDirectMessageResponse>()) return {letter->Reward, {}};
    if (const auto* video = answer.As<ClaimDailyRewardResponse>()) return {video->RewardMap, {}};
    if (const auto* claim = answer.As<ClaimRunnersRoadRewardResponse>()) {
        // An unlock is taken from the configured step and not from the answer's reward, which is
        // used only without one.
        const RunnersRoadStep* step = FindStep(request);
        if (const int unlock = step ? step->GetUnlock() : 0) return {{{unlock, 1}}, {}};
        return {claim->Reward, {}};
    }
    return {};
}

// Levels and tiers show on their own screens, and aren't things.
bool IsThing(int id) {
    return !ItemKinds::IsAnimalUpgrade(id) && !ItemKinds::IsBattlePassTier(id) && !ItemKinds::IsBattlePassUpgrade(id);
}

// The Elites' ceremony shows its prize after a while, and ends the reveal then.
bool IsForCeremony(const Request& request) {
    return request.As<ClaimDirectMessageRewardRequest>() && SceneManager::IsSceneLoaded(Scene::ElitesEndOfSeason);
}

// Some screens count money up or celebrate a purchase themselves.
bool HasScreenOfItsOwn(const Request& request, const std::vector<UnpackOperation>& reveals) {
    // A screen of its own can stand in only for a single batch that isn't a chest. Two baskets, or
    // none, give false.
    if (reveals.size() != 1 || ItemKinds::IsLootChest(reveals.front().UnpackedProductId)) return false;
    const ItemCounts& rewards = reveals.front().Rewards;
    if (const auto* purchase = request.As<PurchaseItemRequest>()) {
        return (ItemKinds::IsPowerupCoinPurchaseProduct(purchase->ProductId) ||
                ItemKinds::IsPowerupGemPurchaseProduct(purchase->ProductId)) &&
               SceneManager::IsSceneLoaded(Scene::AnimalDetails_Loadout);
    }
    if (request.As<ClaimDirectMessageRewardRequest>()) return IsForCeremony(request);
    if (request.As<PurchaseStoreOfferRequest>() && rewards.size() == 1 &&
        ItemKinds::IsPawTokenDoubler(rewards.begin()->first)) {
        return true;
    }
    // Money that comes for something else, which the player has already, is news.
    const ItemCounts promised = ListPromised(request);
    return RequestKinds<PurchaseStoreOfferRequest, ClaimBattlePassRewardRequest,
                        ClaimRunnersRoadRewardRequest>::Include(request) &&
           StoreOffer::AvoidShowItemReward(&promised);
}

// Not every answer tells of the basket in which its rewards were.
int FindOpenedBasket(const Request& request, const ItemCounts& rewards) {
    // If chest 40 was promised and the rewards are {7: 3}, the result is 40. If the rewards
    // contain 40 itself, it came as a thing and isn't named as their basket. 0 means no basket.
    for (const auto& [id, count] : ListPromised(request)) {
        if (ItemKinds::IsLootChest(id) && !rewards.contains(id)) return id;
    }
    return 0;
}

struct Revelation {
    // Shared by all baskets of one answer; 0 where the request had no number.
    int RequestNumber = 0;
    UnpackOperation Operation;
};

struct Revelations {
    std::string PlayerId;
    // Heard of, but not yet handed to the reward screen.
    std::vector<Revelation> Waiting;
    // Whether the next OnRewards asks for a summary. It gathers over several answers until that is
    // raised.
    bool HaveSummary = false;
    // Set if something in Waiting came from a missed answer or was taken back from a closed reward
    // screen. It then waits for the post-game scene to go, too.
    bool WereMissed = false;
    std::vector<Revelation> OnScreen;  // until they have been seen
};

bool Contain(const std::vector<Revelation>& reveals, int request) {
    return std::ranges::count(reveals, request, &Revelation::RequestNumber) > 0;
}

// What comes while the reward screen is open follows the rest there.
bool MustWait(bool wasMissed) {
    const auto isOpen = [](Scene scene) { return SceneManager::IsSceneLoaded(scene); };
    if (isOpen(Scene::ItemReward)) return false;
    constexpr Scene busy[] = {Scene::Loading, Scene::SoftRestart,       Scene::PreGame,
                              Scene::InGame,  Scene::InGame_Onboarding, Scene::AnimalDetails_Info};
    return std::ranges::any_of(busy, isOpen) || (wasMissed && isOpen(Scene::PostGame));
}

void Add(const Request& request, std::vector<UnpackOperation> operations, bool wasMissed) {
    Revelations& reveals = InWorld<Revelations>();
    const std::string& playerId = Storage::Account->PlayerId();
    // Entries and flags of another player are dropped here, not shown to this one.
    if (reveals.PlayerId != playerId) reveals = {playerId};
    const auto countItems = [](size_t sum, const UnpackOperation& one) { return sum + one.Rewards.size(); };
    // Counts kinds of things, not amounts: baskets {7: 3} and {7: 1, 9: 2} give 1 + 2 = 3, so
    // there is a summary, while a lone {7: 50} gives 1 and has none unless a product was opened.
    reveals.HaveSummary |= request.As<ApplyProductRequest>() ||
                           std::accumulate(operations.begin(), operations.end(), size_t{0}, countItems) > 1;
    reveals.WereMissed |= wasMissed;
    for (UnpackOperation& one : operations)
        reveals.Waiting.push_back({request.SequenceNumber.value_or(0), std::move(one)});
    // Tried at once, so that nothing waits for the next frame when no scene is in the way.
    RevealWhatWaits();
}

void TakeBackUnseen(Revelations& reveals) {
    reveals.WereMissed |= !reveals.OnScreen.empty();
    // Put in front, since they were due before whatever has come since.
    reveals.Waiting.insert(reveals.Waiting.begin(), reveals.OnScreen.begin(), reveals.OnScreen.end());
    reveals.OnScreen.clear();
}

}  // namespace

std::vector<UnpackOperation> ListReveals(const Request& request, const Response& answer) {
    auto [rewards, reveals] = ReadArrival(request, answer);
    ItemCounts loose;  // in no basket
    for (const auto& [id, count] : rewards) {
        // Rewards include what the baskets hold, so that part is taken off: 5 of a thing with 2
        // and 1 in baskets leaves 2 loose. Zero or less leaves nothing to add.
        int left = count;
        for (const UnpackOperation& basket : reveals) left -= basket.Rewards.contains(id) ? basket.Rewards.at(id) : 0;
        if (left > 0 && IsThing(id)) loose[id] = left;
    }
    if (!loose.empty()) {
        // The promised basket is looked up only if the answer names none itself; otherwise loose
        // things are marked with 0.
        const int basket = reveals.empty() ? FindOpenedBasket(request, loose) : 0;
        reveals.insert(reveals.begin(), {basket, UnpackOperation::Normal, loose});
    }
    return reveals;
}

void Reveal(const Request& request, const Response& answer) {
    if (!CanBringSomething(request)) return;
    std::vector<UnpackOperation> reveals = ListReveals(request, answer);
    if (!reveals.empty() && !HasScreenOfItsOwn(request, reveals))
        return Add(request, std::move(reveals), /*wasMissed=*/false);
    // Nothing will reach CountAsSeen for this request, so its reveal ends here. A claim for the
    // ceremony stays remembered until that has shown the prize.
    if (!IsForCeremony(request)) EndReveal(request.SequenceNumber.value_or(0));
    AnswerEvents::OnNothingToReveal.Raise(request);
}

// The request must carry the same number as the answer: Add files the entries under the request's,
// while the check for duplicates looks for the answer's.
void RevealMissed(const Request& request, const Response& answer) {
    const Revelations& reveals = InWorld<Revelations>();
    // The lists may still be those of another player, whose request numbers could be the same.
    if (reveals.PlayerId == Storage::Account->PlayerId() &&
        (Contain(reveals.Waiting, answer.SequenceNumber) || Contain(reveals.OnScreen, answer.SequenceNumber))) {
        return;  // it was heard, and is still to be seen
    }
    std::vector<UnpackOperation> operations = ListReveals(request, answer);
    if (operations.empty()) return EndReveal(answer.SequenceNumber);
    Add(request, std::move(operations), /*wasMissed=*/true);
}

void RevealWhatWaits() {
    Revelations& reveals = InWorld<Revelations>();
    if (!SceneManager::IsSceneLoaded(Scene::ItemReward)) {
        if (SceneManager::TryGetScene(Scene::ItemReward)) return;  // in its last frame, a card may still be left
        // The reward scene is gone, so whatever is still in OnScreen wasn't seen.
        TakeBackUnseen(reveals);
    }
    if (reveals.Waiting.empty() || MustWait(reveals.WereMissed)) return;
    if (reveals.PlayerId != Storage::Account->PlayerId()) return void(reveals = {});
    std::vector<UnpackOperation> due;
    // Copies, because OnScreen keeps the operations in case the screen closes early.
    for (const Revelation& reveal : reveals.Waiting) due.push_back(reveal.Operation);
    // Waiting is emptied before the event is raised, so a listener that leads back here doesn't
    // get the same things twice. If the screen is open already, they are appended to what it has.
    std::ranges::move(std::exchange(reveals.Waiting, {}), std::back_inserter(reveals.OnScreen));
    reveals.WereMissed = false;
    AnswerEvents::OnRewards.Raise(due, std::exchange(reveals.HaveSummary, false));
}

void CountAsSeen() {
    Revelations& reveals = InWorld<Revelations>();
    if (reveals.OnScreen.empty()) return;
    // The screen has to show entries in the order it got them, with one call for each. With
    // requests 8, 8 and 9 on screen, the first call ends nothing, the second ends 8 and the third
    // ends 9.
    const int request = reveals.OnScreen.front().RequestNumber;
    reveals.OnScreen.erase(reveals.OnScreen.begin());
    if (!Contain(reveals.OnScreen, request)) EndReveal(request);
}

bool IsToBeRevealed(const Request& request) {
    // Asks as if the promised contents came in one batch without a basket, so a request that
    // promises several things at once may still be judged by them together.
    return !HasScreenOfItsOwn(request, {{0, UnpackOperation::Normal, ListPromised(request)}});
}

bool CanBringSomething(const Request& request) { return Bringers::Include(request); }
Request ReadBringer(const std::string& text) { return Bringers::Read(text); }

}  // namespace Vantrell::Game
