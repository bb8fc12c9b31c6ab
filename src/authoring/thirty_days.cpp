/*
 * Plays a season's first thirty days for a made-up player, using the live game's configuration, so
 * that the pace of rewards can be read day by day. PlayThirtyDays keeps one Player and calls Play
 * for the days on which the habits let him play. Within a day, videos, races and a quest bring
 * items in through Receive, Spend turns them into upgrades, and Evening writes down what he then
 * has. Nothing is random: finishing places come from a fixed list, and ties are settled by the
 * order of the catalogue. The result still depends on today's date, which picks the season pass.
 */
#include "authoring/thirty_days.h"

#include <algorithm>
#include <map>
#include <set>
#include <utility>

#include "foundation/format.h"
#include "foundation/time/clock.h"
#include "model/config/award_configuration.h"
#include "model/config/game_configuration.h"
#include "model/season/battle_pass_configuration.h"
#include "model/store/store_configuration.h"
#include "simulation/config/progression/progression_tables.h"
#include "simulation/config/qelm_config.h"

namespace Vantrell::Authoring {

namespace {

using namespace Game;

constexpr int evenPlaces[] = {3, 1, 4, 2};
// Ten races bring three first, three second, two third and two fourth places.
constexpr int goodPlaces[] = {1, 3, 2, 1, 4, 2, 1, 3, 2, 4};

constexpr Qelm::GameMode mode = Qelm::GameMode::QuickPlay;

// Throws between seasons, since there is no track to climb then.
const BattlePass& ActivePass() {
    const auto* pass = Config::BattlePassConfig().GetActiveBattlePass(Current<Clock>().UtcNow().UnixMilliseconds());
    if (!pass) throw std::runtime_error("No season pass is open today");
    return *pass;
}

const Product& UpgradeOf(const BattlePass& pass) {
    const Product* upgrade = StoreConfiguration::TryGetBattlePassUpgradeProduct(pass.id, false);
    if (!upgrade) throw std::runtime_error(Format("The catalogue has no upgrade for season pass {0}", pass.id));
    return *upgrade;
}

class Player {
public:
    // ChooseAnimal reads the first entry of _animals, so the catalogue must have at least one
    // animal that is owned from the start.
    explicit Player(const PlayerHabits& habits) : _habits(habits) {
        for (const auto& [id, product] : Config::Store().All) {
            if (product.PreOwned && ItemKinds::IsAnimal(id)) _animals[id] = {};
        }
    }

    // The order matters. Videos need _lastDay before it is set to today, and spending comes last
    // so that the day's whole income counts. The paw token buffer is filled anew, so what was left
    // of it on the day before is lost.
    PlayedDay Play(int day) {
        _today = {};
        _today.day = day;
        _pawTokenBuffer = Config::Game().PawTokensBufferCap;
        WatchVideos();
        for (int i = 0; i < _habits.racesADay; ++i) Race();
        // Quests count days from 0, so day 1 is passed as 0.
        FinishQuests(day - 1);
        Spend();
        _lastDay = day;
        return Evening();
    }

private:
    struct AnimalProgress {
        int level = 1;
        int trophies = 0;
        int rank = 1;
    };

    void Receive(const ItemCounts& items, int times = 1) {
        for (const auto& [id, count] : items) Receive(id, count * times);
    }
    void Receive(int id, int count) {
        const Product& product = Config::Store().All.at(id);
        // A chest is never kept: its contents are received at once, as often as there are chests,
        // and chests within it are opened in the same way.
        if (ItemKinds::IsLootChest(id)) return Receive(product.Contents, count);
        // Paw tokens are progress on the season track and nothing else, so they don't enter
        // _items.
        if (id == Items::PawTokens) {
            _seasonProgress += count;
            return;
        }
        if (id == Items::Coins) _coinsEarned += count;
        // Must be asked before the count is added, which creates the entry.
        const bool isNew = !_items.contains(id);
        if (isNew && ItemKinds::CheckRunnerPassRewardInInventory(id)) _today.news.push_back(product.Title);
        _items[id] += count;
        if (ItemKinds::IsAnimal(id)) _animals.try_emplace(id);
    }

    void WatchVideos() {
        int left = _habits.videosADay;
        // Takes the placements in the order of the configuration, so a player with two videos a
        // day sees the same first two each day.
        for (const auto& [name, placement] : Config::Awards().AdPlacements) {
            if (left-- == 0) return;
            if (placement.type == "gemVideo") {
                // The index is the number of days missed. Who played on day 5 and comes back on
                // day 8 gets the value at 8 - 5 - 1 = 2; on the first day it is 1 - 0 - 1 = 0.
                Receive(Items::Gems, Config::Awards().DailyGemBank.GetValue(_today.day - _lastDay - 1));
            } else {
                Receive(placement.reward);
            }
        }
    }

    void Race() {
        // The list of places starts over when it ends, and must not be empty.
        const int place = _habits.places[_races % _habits.places.size()];
        const int animal = ChooseAnimal();
        // ChooseAnimal tells favourite races from the others by this count, so it goes up only
        // after the choice.
        ++_races;

        EarnTrophies(_animals[animal], place);
        _items[ItemKinds::GetAnimalExperienceProductId(animal)] +=
            _rewards.GetAnimalExperienceForPlacement(mode, place);
        EarnPawTokens(_rewards.GetPawTokensForPlacement(mode, place));
        _experience += _rewards.GetExperienceForPlacement(mode, place);
        // _experience holds only what was gained since the last level, as each level takes its
        // price out of it. One race may bring several levels.
        while (_level < Config::Awards().MaxAccountLevel &&
               _experience >= Config::Awards().GetXpRequiredToLevel(_level)) {
            _experience -= Config::Awards().GetXpRequiredToLevel(_level++);
            // Asked before ClaimRoad, so the level that unlocks the season pass brings no tokens
            // itself. These tokens don't use up the buffer.
            Receive(Items::PawTokens, _hasSeasonPass ? _rewards.PawTokensOnLevelUp : 0);
            ClaimRoad();
        }
    }

    // The first animal stays the favourite. Every other race is for one that still has more to learn.
    int ChooseAnimal() const {
        // The map is sorted, so this is the animal with the lowest id. The others learn in the
        // order of their ids, one until it is at its highest level, then the next.
        const int favourite = _animals.begin()->first;
        if (_races % 2 == 0) return favourite;
        for (const auto& [id, animal] : _animals) {
            if (id != favourite && !GameConfiguration::AnimalIsMaxLevel(animal.level)) return id;
        }
        return favourite;
    }

    void EarnTrophies(AnimalProgress& animal, int place) {
        // Lost races can take trophies away, but not below 0. The rank doesn't fall with them, so
        // no rank is rewarded twice.
        animal.trophies = std::max(0, animal.trophies + _rewards.TrophiesForPlacement(mode, place, animal.trophies));
        while (animal.rank < GameConfiguration::GetRankFromTrophies(animal.trophies)) {
            // The rank goes up first, so the reward is that of the rank reached. From rank 3 to 5,
            // those of 4 and 5 are paid.
            const auto* rankUp = _rewards.TryGetRankUpReward(++animal.rank, Qelm::GameConfig::RankCategory::Animal);
            if (rankUp) Receive(rankUp->Reward);
        }
    }

    void EarnPawTokens(int tokens) {
        if (!_hasSeasonPass) return;
        // With 20 left in the buffer, 30 tokens become 20. Five doublers then add 5, which makes
        // 25; the buffer loses only the 20.
        tokens = std::min(tokens, _pawTokenBuffer);
        _pawTokenBuffer -= tokens;
        int& doublers = _items[202];
        const int doubled = std::min(tokens, doublers);
        doublers -= doubled;
        Receive(Items::PawTokens, tokens + doubled);
    }

    void ClaimRoad() {
        for (const RunnersRoadStep& step : Config::Awards().RunnersRoad.Steps) {
            // Called once for each level reached, so comparing for equality claims each of its
            // steps once.
            if (step.AccountLevelRequired != _level) continue;
            if (step.Reward) {
                Receive(*step.Reward);
            } else {
                // A step without a reward opens a part of the game, and is told as news by its id.
                _today.news.push_back(step.Id);
            }
            _hasSeasonPass |= step.UnlocksRunnerPass;
            _hasSpecialSlot |= step.UnlocksSpecial;
        }
    }

    // Quests ask for a few races each, so who plays on a day finishes one of them.
    void FinishQuests(int dayOfSeason) {
        if (!_hasSeasonPass || _questsDone >= _pass.QuestPickers.size()) return;
        const Qelm::BpQuestPickerDefinition& next = _pass.QuestPickers[_questsDone];
        if (next.day > dayOfSeason) return;
        // The quest counts as done even if it is a premium one and the player isn't; it then pays
        // nothing, and isn't paid later either.
        ++_questsDone;
        if (!next.premium || _isPremium) Receive(Items::PawTokens, _pass.progressPerQuest);
    }

    // May be called as often as one likes: it pays only what hasn't been claimed yet. The call
    // after the upgrade therefore hands out the premium rewards of all the tiers reached before.
    void ClaimSeason() {
        for (const auto& [step, slot] : _pass.track) {
            if (!_hasSeasonPass || !slot.HasRequiredProgress(_seasonProgress)) continue;
            _seasonTier = std::max(_seasonTier, step);
            if (_claimedFree.insert(step).second) Receive(slot.GetFreeRewards());
            if (!_isPremium) continue;
            const int claims = slot.GetAvailableClaims(_seasonProgress);
            // A tier can be claimed more than once. If 3 claims are open and 1 was paid, this pays
            // 2 and remembers 3.
            Receive(slot.GetPremiumRewards(), claims - std::exchange(_premiumClaims[step], claims));
        }
    }

    // Takes the whole price or nothing, so callers can use it as a condition.
    bool Pay(int currency, int price) {
        if (_items[currency] < price) return false;
        _items[currency] -= price;
        return true;
    }

    void Spend() {
        // Rewards of the season come first, as they may pay for what follows. Powerups and levels
        // go before wishes, which get what is left.
        ClaimSeason();
        BuyPowerups();
        LevelUpAnimals();
        if (_hasSeasonPass && !_isPremium && Pay(_upgrade.Currency, _upgrade.Price)) {
            _isPremium = true;
            _today.news.push_back(_upgrade.Title);
            ClaimSeason();
        }
        // Ends because each purchase makes a product owned, and owned ones are no longer offered.
        while (BuyWish()) {
        }
    }

    void BuyPowerups() {
        // Searches again after each purchase, since owning more powerups can unlock further ones.
        // If the cheapest is too dear, nothing else is bought and the coins stay.
        while (const Product* powerup = CheapestMissing(ItemKinds::IsPowerup)) {
            if (!Pay(powerup->Currency, powerup->Price)) return;
            Receive(powerup->ProductId, 1);
        }
    }

    void LevelUpAnimals() {
        // A reward may add an animal to _animals or an item to _items during the loop. Maps leave
        // iterators and references valid then, which this code relies on.
        for (auto& [id, animal] : _animals) {
            int& experience = _items[ItemKinds::GetAnimalExperienceProductId(id)];
            // Pay must come second, or coins would be gone for a level that can't be reached yet.
            while (StoreConfiguration::CanLevelUpAnimal(id, animal.level, experience) &&
                   Pay(Items::Coins, StoreConfiguration::GetCostToLevelUp(animal.level, Items::Coins))) {
                experience -= StoreConfiguration::GetAnimalExperienceRequiredToLevel(animal.level);
                // Cost and experience are those of the old level, the reward is that of the new
                // one.
                if (const ItemCounts* reward = StoreConfiguration::TryGetRewardAtLevel(id, ++animal.level))
                    Receive(*reward);
            }
        }
    }

    // Two things to wear, then an animal, and so on. Gems are kept for the next season pass; the others buy animals.
    bool BuyWish() {
        const StoreConfiguration& store = Config::Store();
        const Product* animal = CheapestMissing(ItemKinds::IsAnimal);
        // If an animal cost 90 gems and the pass 170, he would buy one only from 260 gems on. Such
        // a purchase doesn't count in _wishes, so the turns of the coins stay as they are.
        const bool hasGemsLeft = _items[Items::Gems] >= store.AnimalGemPrice + _upgrade.Price;
        if (animal && _isPremium && hasGemsLeft && Pay(Items::Gems, store.AnimalGemPrice)) {
            Receive(animal->ProductId, 1);
            return true;
        }
        // Wishes 0 and 1 are looks, 2 is an animal, and so on. Without an animal left to buy, its
        // turn goes to a look.
        const bool wantsAnimal = animal && _wishes % 3 == 2;
        const Product* wish = wantsAnimal ? animal : CheapestMissing(IsLook);
        // A wish that is too dear isn't replaced by a cheaper one. It returns on the next day, so
        // coins are saved for it.
        if (!wish || !Pay(Items::Coins, wantsAnimal ? store.AnimalCoinPrice : wish->Price)) return false;
        Receive(wish->ProductId, 1);
        ++_wishes;
        return true;
    }
    static constexpr OfKind<2000, 3000, 4000, 5000, 6000, 34000, 37000> IsLook{};

    // Null if nothing of the kind is left for this player. At equal prices, the first in the
    // catalogue wins.
    const Product* CheapestMissing(auto&& isKind) const {
        const Product* cheapest = nullptr;
        const int powerups = Count(ItemKinds::IsPowerup);
        for (const auto& [id, product] : Config::Store().All) {
            if (!isKind(id) || _items.contains(id) || !product.IsForSale()) continue;
            if (product.RequiredPowerupOwnedUnlockCount > powerups) continue;
            if (product.Category == Qelm::PowerupCategory::Special && !_hasSpecialSlot) continue;
            if (!cheapest || product.Price < cheapest->Price) cheapest = &product;
        }
        return cheapest;
    }
    int Count(auto&& isKind) const {
        // Counts different items, not how many there are of each.
        return std::count_if(_items.begin(), _items.end(), [&](const auto& item) { return isKind(item.first); });
    }

    PlayedDay Evening() {
        for (const auto& [id, animal] : _animals) {
            // The best level and the most trophies may belong to different animals.
            _today.bestAnimalLevel = std::max(_today.bestAnimalLevel, animal.level);
            _today.trophies = std::max(_today.trophies, animal.trophies);
        }
        _today.accountLevel = _level;
        _today.seasonTier = _seasonTier;
        _today.coins = _items[Items::Coins];
        _today.gems = _items[Items::Gems];
        _today.sparks = _items[105];
        // All coins received since day 1, while coins is what he has left.
        _today.coinsEarned = _coinsEarned;
        _today.animals = static_cast<int>(_animals.size());
        _today.powerups = Count(ItemKinds::IsPowerup);
        _today.looks = Count(IsLook);
        // Leaves _today emptied; Play starts each day with a fresh one.
        return std::move(_today);
    }

    // Only referred to, so the habits must outlive the player.
    const PlayerHabits& _habits;
    const Qelm::GameConfig& _rewards = *Config::QelmConfig().GameConfig;  // what the servers pay
    const BattlePass& _pass = ActivePass();
    // Made from _pass, so it must be declared after it.
    const Product& _upgrade = UpgradeOf(_pass);
    std::map<int, int> _items;
    std::map<int, AnimalProgress> _animals;
    PlayedDay _today;
    int _lastDay = 0;
    int _races = 0;
    int _level = 1;
    int _experience = 0;
    int _coinsEarned = 0;
    int _wishes = 0;
    int _pawTokenBuffer = 0;
    int _seasonProgress = 0;
    int _seasonTier = 0;
    size_t _questsDone = 0;
    bool _hasSeasonPass = false;
    bool _hasSpecialSlot = false;
    bool _isPremium = false;
    std::set<int> _claimedFree;
    std::map<int, int> _premiumClaims;  // by tier
};

}  // namespace

const PlayerHabits ordinaryPlayer{"ordinary", 6, 6, 2, evenPlaces};
const PlayerHabits eagerPlayer{"eager", 25, 7, 3, goodPlaces};

std::vector<PlayedDay> PlayThirtyDays(const PlayerHabits& habits) {
    std::vector<PlayedDay> days;
    Player player(habits);
    for (int day = 1; day <= 30; ++day) {
        // Days are played from the start of each week: with 5 days a week, 1 to 5 and 8 to 12, but
        // not 6 and 7. Skipped days are missing from the result, so its index is not the day.
        if ((day - 1) % 7 < habits.daysAWeek) days.push_back(player.Play(day));
    }
    return days;
}

}  // namespace Vantrell::Authoring
