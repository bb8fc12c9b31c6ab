/*
 * Simulates a player day by day against the economy's own functions and returns one record for
 * each day played. A Player owns the account, the rules, a seeded chance and a clock that it moves
 * itself, so the economy sees simulated time. A played day runs through season change, weekly
 * prizes, videos, offers, races, quests and shopping, and is summed up in the evening. The current
 * pass, claimed tiers and coins spent carry over from day to day, so days must be played in rising
 * order. A broken expectation ends the run with a std::runtime_error.
 */
#include "authoring/days_of_play.h"

#include <algorithm>
#include <functional>
#include <set>

#include "economy/calendar.h"
#include "economy/claims.h"
#include "economy/race_settlement.h"
#include "economy/season_pass.h"
#include "economy/seeded_chance.h"
#include "economy/shop.h"
#include "foundation/format.h"
#include "foundation/json/read_json.h"
#include "foundation/time/clock.h"
#include "foundation/whole_file.h"
#include "model/config/award_configuration.h"
#include "model/config/game_configuration.h"
#include "model/items/item_kinds.h"
#include "model/store/store_configuration.h"

namespace Vantrell::Authoring {

namespace {

using namespace Game;

// Each run of four races ends in every place once, an average of 2.5.
constexpr int evenPlaces[] = {3, 1, 4, 2};
// Ten races hold three first, three second, two third and two fourth places, an average of 2.3.
constexpr int goodPlaces[] = {1, 3, 2, 1, 4, 2, 1, 3, 2, 4};

// The answer changes with the time, which is how Play notices that a new season has begun.
// Throwing here spares the callers a null check.
const BattlePass& ActivePass() {
    const auto* pass = Economy::ActivePass();
    if (!pass) throw std::runtime_error("No season pass is open today");
    return *pass;
}

DateTime FirstMorning() { return ActivePass().startTime; }

// Player keeps this reference as a member, so a missing product has to stop the run here, before
// there is a player at all.
const Product& UpgradeOf(const BattlePass& pass) {
    const Product* upgrade = StoreConfiguration::TryGetBattlePassUpgradeProduct(pass.id, false);
    if (!upgrade) throw std::runtime_error(Format("The catalogue has no upgrade for season pass {0}", pass.id));
    return *upgrade;
}

// It is always noon, and the days pass as the player says.
class PlayedClock : public Clock {
public:
    // With the extra twelve hours, simulated time stays half a day clear of every day limit
    // counted from the start of the season.
    explicit PlayedClock(DateTime firstMorning) : _start(firstMorning + TimeSpan::FromHours(12)) {}

    // Day 2 gives the start plus two days and twelve hours.
    DateTime UtcNow() override { return _start + Steady(); }
    TimeSpan Steady() override { return TimeSpan::FromDays(Day); }
    // No offset, so local days and UTC days change together and results don't depend on the
    // machine's time zone.
    TimeSpan LocalOffset(DateTime) override { return {}; }

    // Counts from 0, while PlayedDay counts from 1: Play(3) sets 2.
    int Day = 0;

private:
    const DateTime _start;
    // Stands after _start, so that the start is set before anyone can ask this clock for the time.
    Use<Clock> _use{*this};
};

// What the local server knows beside Config: pulls of baskets, offers, weekends.
Economy::Rules ReadServersRules() {
    struct World {
        Economy::Rules Economy;
        static constexpr auto Fields() { return FieldList(Field<&World::Economy>()); }
    };
    constexpr std::string_view path = "standin/world.json";
    const auto text = ReadWholeFile(path);
    // Without this, the empty result would be dereferenced in the next step.
    if (!text) throw std::runtime_error(Format("{0}: there is no such file", path));
    return ReadJson<World>(*text, path).Economy;
}

// Has the habits; the economy has the rules.
class Player {
public:
    // The members are initialised before this body runs, so Today() is already the first simulated
    // day. The habits are kept by reference and must outlive the player.
    explicit Player(const PlayerHabits& habits) : _habits(habits) { _account.GemBankDay = Economy::Today(); }

    // The steps build on each other: prizes of past weeks and seasons are settled before new races
    // change the standings, and shopping comes last, when the day's income is in.
    PlayedDay Play(int day) {
        _clock.Day = day - 1;
        // Evening moved the previous record out, so every field starts afresh here.
        _today = {.day = day};
        // Read before any reward is taken, so that levels gained from last season's or the Elites'
        // rewards count for today too.
        const int levelBefore = _account.Level;
        if (ActivePass().id != _pass->id) BeginNextSeason();
        TakeElitesPrizes();
        WatchVideos();
        TakeOffers([](const StoreOffer& offer) { return offer.IsFree() && !offer.BehindAd; });
        for (int i = 0; i < _habits.racesADay; ++i) Race();
        FinishQuests();
        _today.goals += _account.Level - levelBefore;
        Spend();
        // Every piece of news counts as a goal as well, so this has to wait until Spend has added
        // its own.
        _today.goals += std::ssize(_today.news);
        return Evening();
    }

private:
    // Whatever they like to buy, nobody shall pay for what comes free within three days, or the next day for who races
    // far more than others.
    void NoteWhatIsForSale() {
        // Lists only what the account still lacks. Each evening overwrites the day, so an item
        // keeps the last day on which it could have been bought.
        for (const int id : CheapestFirst(ItemKinds::CheckRunnerPassRewardInInventory)) {
            _forSale[id] = _today.day;
        }
    }

    // Grants nothing; it only compares gifts with _forSale and throws when a purchase would have
    // been regretted.
    void ClaimGifts(const ItemCounts& gifts) const {
        // Six races a day give 18 / 6 = 3 days, and 25 races give 0, raised to 1. An item last
        // sold on day 5 and free on day 8 thus throws for the first player and passes for the
        // second. racesADay must not be 0.
        const int days = std::clamp(18 / _habits.racesADay, 1, 3);
        for (const auto& [id, count] : gifts) {
            const auto sold = _forSale.find(id);
            if (sold == _forSale.end() || _today.day - sold->second > days) continue;
            throw std::runtime_error(Format("{0} is sold on day {1} and comes free on day {2}",
                                            StoreConfiguration::GetProductConfigNameEnglish(id), sold->second,
                                            _today.day));
        }
    }

    // Opens the chests that have come, and notes what is new.
    void LookAtBelongings() {
        // Chests are opened before the inventory is walked, so that their contents are noted in
        // the same call.
        for (const Product* chest : StoreConfiguration::GetProducts(ProductKind::LootChest)) {
            while (_account.Has(chest->ProductId)) Economy::OpenOwnChest(_account, chest->ProductId, _rules);
        }
        for (const auto& [id, count] : _account.Inventory) {
            if (!_account.HasForGood(id) || StoreConfiguration::IsProductPreowned(id)) continue;
            // The insertion succeeds once for each item, so nothing is news twice, however often
            // this runs in a day.
            if (_known.insert(id).second) _today.news.push_back(StoreConfiguration::GetProductConfigNameEnglish(id));
        }
    }

    void WatchVideos() {
        int left = _habits.videosADay;
        // The gem bank takes the first video. With two a day, one is left for the offers below.
        if (left-- > 0) Economy::ClaimGemBank(_account);
        // BehindAd is tested first, so that offers without a video don't use up the count.
        TakeOffers([&](const StoreOffer& offer) { return offer.BehindAd && left-- > 0; });
    }

    void Race() {
        // The count runs on across days: with four places, the seventh race (_races is 6) takes
        // the third of them.
        const int place = _habits.places[_races % _habits.places.size()];
        const bool isAmongElites = MayRaceTheElites();
        const Qelm::GameMode mode = isAmongElites ? Qelm::GameMode::Elites : Qelm::GameMode::QuickPlay;
        // Among the Elites the selected animal runs, since MayRaceTheElites has judged the rank by
        // the account's current animal.
        const int animal = isAmongElites ? _account.SelectedAnimal : ChooseAnimal();
        Economy::SettleRace(_account, {.Mode = mode, .AnimalId = animal, .Place = place}, _rules);
        ++_races;
        for (const RunnersRoadStep& step : Config::Awards().RunnersRoad.Steps) {
            // All steps are tried after every race. The economy refuses those not yet reached or
            // already claimed, so no list of claimed steps is kept here.
            if (!Try([&] { Economy::ClaimRoadStep(_account, step.Id, _rules); })) continue;
            ++_today.goals;
            ClaimGifts(step.Reward.value_or(ItemCounts()));
            // A step without a reward in items is reported by its own id, since LookAtBelongings
            // would find nothing to name.
            if (!step.Reward) _today.news.push_back(step.Id);
        }
        LookAtBelongings();
    }

    // One race of each week is among the Elites, once the favourite has climbed there.
    bool MayRaceTheElites() const {
        // Points at 0 mean that this week's race is still to come; TakeElitesPrizes sets them back
        // when the week changes.
        return _habits.elitesPlace && _account.Elites.ElitesPoints == 0 &&
               GameConfiguration::IsEliteRank(_account.Animal().rank);
    }

    void TakeElitesPrizes() {
        const int week = Economy::ElitesCycle().ElitesCycleNumber;
        // The new week is stored in the same step as the comparison, so prizes are handled once a
        // week, on the first day played in it.
        if (std::exchange(_elitesWeek, week) == week) return;
        // Clears the standing for the new week and looks at the old points. Points come only from
        // races that MayRaceTheElites allowed, so elitesPlace has a value further down.
        if (std::exchange(_account.Elites, {}).ElitesPoints == 0) return;
        for (const ElitesLeagueType league : {ElitesLeagueType::Division, ElitesLeagueType::Global}) {
            const auto& elites = Config::Awards().GameModes.ElitesConfig;
            Economy::Receive(_account, elites.GetReward(league, *_habits.elitesPlace), _rules);
        }
    }

    // The first animal stays the favourite. Every other four races, which end in each place once, are for one that
    // still has more to learn.
    int ChooseAnimal() const {
        const int favourite = _account.SelectedAnimal;
        // Races 0 to 3 go to the favourite, 4 to 7 to another animal, 8 to 11 to the favourite
        // again.
        if (_races / 4 % 2 == 0) return favourite;
        for (const auto& [id, animal] : _account.Animals) {
            if (id != favourite && !GameConfiguration::AnimalIsMaxLevel(animal.level)) return id;
        }
        return favourite;
    }

    // Quests ask for a few races each, so who plays on a day finishes one of them.
    void FinishQuests() {
        if (!Economy::HasUnlockedPass(_account) || _questsDone >= _pass->QuestPickers.size()) return;
        const Qelm::BpQuestPickerDefinition& next = _pass->QuestPickers[_questsDone];
        // A quest with day 3 opens three days after the start: at noon of day 3 only two and a
        // half days have passed, so it is finished on day 4 at the earliest.
        if (UnixNow() < _pass->GetStartDateInMillis() + next.day * Economy::MillisecondsADay) return;
        // Moves on before the premium test, so a premium quest takes up the day of a player
        // without the upgrade but doesn't block the quests behind it.
        ++_questsDone;
        if (next.premium && !Season().IsPremium) return;
        ++_today.goals;
        _account.Grant(Items::PawTokens, _pass->progressPerQuest);
    }

    // _pass must still point to the ended season while its rewards are claimed. The second claim
    // has to be refused; if it succeeds, rewards would be paid twice.
    void BeginNextSeason() {
        ClaimSeason();
        if (Try([&] { Economy::ClaimAllPassRewards(_account, _pass->id, _rules); })) {
            throw std::runtime_error(Format("Season {0} pays its last rewards twice", _pass->id));
        }
        _pass = &ActivePass();
        // Quests are counted anew for each pass. _claimedTiers needs no reset, since its entries
        // carry the pass id.
        _questsDone = 0;
    }

    // Follows _pass, so in BeginNextSeason it means the ended season until the pointer moves.
    Economy::PassStanding& Season() { return _account.Passes[_pass->id]; }

    // Whether the economy allows it.
    static bool Try(const std::function<void()>& deed) try {
        // Only a Refusal becomes false. The errors that the checks of this simulation throw go
        // through and end the run.
        deed();
        return true;
    } catch (const Economy::Refusal&) {
        return false;
    }

    bool Buy(int productId) {
        if (!Try([&] { Economy::Buy(_account, productId, 1, _rules); })) return false;
        const ItemCounts& costs = *StoreConfiguration::GetProduct(productId)->Costs;
        // Coins are the only currency tallied, since Evening derives coinsEarned from them.
        if (costs.contains(Items::Coins)) _coinsSpent += costs.at(Items::Coins);
        return true;
    }

    // On the last day of a season the player doesn't look, and so leaves something for the first day after it.
    void ClaimSeason() {
        const int64_t timeLeft = _pass->GetEndDateInMillis() - UnixNow();
        // At noon of the last day twelve hours remain, so nothing is claimed. Once the season is
        // over the time left is no longer positive, and the claim from BeginNextSeason goes ahead.
        if (timeLeft > 0 && timeLeft < Economy::MillisecondsADay) return;
        const int progress = Season().Progress;
        for (const auto& [tier, slot] : _pass->track) {
            // The progress is tested first, so a tier enters the set only when it is reached, and
            // its gifts are compared with the shop once.
            if (!slot.HasRequiredProgress(progress) || !_claimedTiers.insert({_pass->id, tier}).second) continue;
            ClaimGifts(slot.GetFreeRewards());
            if (Season().IsPremium) ClaimGifts(slot.GetPremiumRewards());
        }
        // When there is nothing to claim, the refusal leaves the goals as they were.
        Try([&] { _today.goals += std::ssize(Economy::ClaimAllPassRewards(_account, _pass->id, _rules).Rewards); });
    }

    // Rewards come before purchases, so that nothing is bought that the season has just given.
    // Then the money goes to the upgrade, powerups, levels, wishes and experience, in this order.
    void Spend() {
        ClaimSeason();
        if (Economy::HasUnlockedPass(_account) && Buy(_upgrade.ProductId)) {
            _today.news.push_back(_upgrade.Title);
            // The upgrade opens the premium rewards of tiers already reached, so they are claimed
            // at once.
            ClaimSeason();
        }
        NoteWhatIsForSale();
        // any_of stops at the first purchase that succeeds, and the list is then built again,
        // because the account has changed. The loop ends when everything on it is refused.
        while (std::ranges::any_of(CheapestFirst(ItemKinds::IsPowerup), std::bind_front(&Player::Buy, this))) {
        }
        for (const auto& [id, animal] : _account.Animals) {
            // animal refers to the entry in the account, so its level rises with each purchase and
            // the next round asks for the next upgrade.
            while (!GameConfiguration::AnimalIsMaxLevel(animal.level) &&
                   Buy(ItemKinds::GetAnimalUpgradeId(id, animal.level + 1))) {
                ++_today.goals;
            }
        }
        // Chests are opened before wishes are chosen, so that the wishes are picked from what is
        // still missing.
        LookAtBelongings();
        while (BuyWish()) {
        }
        // Experience for sparks is always welcome; for other currencies it has to wait until no
        // animal or look is left to save for.
        const bool hasWishes = !CheapestFirst(ItemKinds::IsAnimal).empty() || !CheapestFirst(IsLook).empty();
        TakeOffers([&](const StoreOffer& offer) {
            return ItemKinds::IsAnimalExperience(offer.Product->ProductId) &&
                   (offer.Product->Currency == Items::Sparks || !hasWishes);
        });
        // Evening counts powerups and looks from _known, so the latest purchases must be noted
        // first.
        LookAtBelongings();
    }

    void TakeOffers(const std::function<bool(const StoreOffer&)>& isWanted) {
        for (const StoreOffer& offer : Economy::TodaysOffers(_account, _rules)) {
            // Takes the same offer again until isWanted declines or the economy refuses, so a
            // predicate that stays true relies on that refusal to end the loop.
            while (isWanted(offer) && Try([&] { Economy::BuyOffer(_account, offer.Id, _rules); })) {
                // Offers don't pass through Buy, so their coins are added here.
                if (offer.Product->Currency == Items::Coins) _coinsSpent += offer.Product->Price;
            }
        }
    }

    // Two things to wear, then an animal, and so on. Gems are kept for the next season pass; the others buy animals,
    // and then trunks.
    bool BuyWish() {
        const std::vector<int> animals = CheapestFirst(ItemKinds::IsAnimal), looks = CheapestFirst(IsLook);
        // The price of an upgrade stays in reserve. If an animal cost 300 gems and the upgrade
        // 500, the player would buy from 800 gems on.
        const bool hasGemsLeft = _account.Count(Items::Gems) >= Config::Store().AnimalGemPrice + _upgrade.Price;
        if (!animals.empty() && Season().IsPremium && hasGemsLeft) {
            return Buy(ItemKinds::GetAnimalBuyWithGemsId(animals.front()));
        }
        if (animals.empty() && Season().IsPremium &&
            _account.Count(Items::Gems) >= StoreConfiguration::GetProduct(Items::GoldChest)->Price + _upgrade.Price) {
            return Buy(Items::GoldChest);
        }
        // Wishes 0 and 1 are looks, wish 2 is an animal, 3 and 4 are looks again. Purchases with
        // gems return earlier and don't move this count.
        const bool wantsAnimal = !animals.empty() && _wishes % 3 == 2;
        if (!wantsAnimal && looks.empty()) return false;
        // A wish that is too dear ends the shopping and stays the same on the next evening, so
        // coins are saved up for it.
        if (!Buy(wantsAnimal ? ItemKinds::GetAnimalBuyWithCoinsId(animals.front()) : looks.front())) return false;
        ++_wishes;
        return true;
    }

    static constexpr OfKind<2000, 3000, 4000, 5000, 6000, 34000, 37000> IsLook{};

    // Of what is missing and for sale.
    template <class Kind>
    std::vector<int> CheapestFirst(Kind) const {
        // Kind is built anew inside the lambda, so it must be a function object without state; a
        // function pointer would be null here.
        std::vector<int> ids = Economy::WorthBuying(_account, [](int id) { return Kind()(id); });
        // Prices are compared without regard to currency. Items of equal price keep their order,
        // so runs repeat exactly.
        std::ranges::stable_sort(ids, {}, [](int id) { return StoreConfiguration::GetProduct(id)->Price; });
        return ids;
    }

    // What all that is missing costs, with every level of every animal.
    int PriceOfTheRest(int currency) const {
        int price = 0;
        for (const int id : Economy::MissingAndForSale(
                 _account, [](int id) { return IsLook(id) || ItemKinds::IsPowerup(id) || ItemKinds::IsAnimal(id); })) {
            // An animal counts with the product that sells it for coins, since it may be sold for
            // gems as well.
            const Product& product =
                *StoreConfiguration::GetProduct(ItemKinds::IsAnimal(id) ? ItemKinds::GetAnimalBuyWithCoinsId(id) : id);
            if (product.Currency == currency) price += product.Price;
        }
        if (currency != Items::Coins) return price;
        for (const Product* animal : StoreConfiguration::GetProducts(ProductKind::Animal)) {
            if (!animal->IsForSale() && !_account.Has(animal->ProductId)) continue;
            const auto state = _account.Animals.find(animal->ProductId);
            // Levels of an animal not yet owned are counted from 1. If the highest level were 10,
            // an animal at level 8 would add the steps from 8 and from 9. Experience already
            // gathered isn't deducted.
            int level = state == _account.Animals.end() ? 1 : state->second.level;
            for (; !GameConfiguration::AnimalIsMaxLevel(level); ++level) {
                price += StoreConfiguration::GetCostToLevelUp(level, Items::Coins) +
                         StoreConfiguration::GetAnimalExperienceRequiredToLevel(level) *
                             Config::Store().AnimalUpgradeConfig.GetAnimalExperienceCost().second;
            }
        }
        return price;
    }

    // Level and trophies are separate maxima and may come from two different animals.
    PlayedDay Evening() {
        for (const auto& [id, animal] : _account.Animals) {
            _today.bestAnimalLevel = std::max(_today.bestAnimalLevel, animal.level);
            _today.trophies = std::max(_today.trophies, animal.trophies);
        }
        _today.accountLevel = _account.Level;
        _today.season = _pass->id;
        // The tier stays 0 until the pass is unlocked.
        _today.seasonTier = Economy::HasUnlockedPass(_account) ? _pass->GetActiveSlot(Season().Progress)->StepId : 0;
        _today.coins = _account.Count(Items::Coins);
        _today.gems = _account.Count(Items::Gems);
        _today.sparks = _account.Count(Items::Sparks);
        // What is left plus what was spent, so coins that the account started with are included.
        _today.coinsEarned = _today.coins + _coinsSpent;
        _today.coinsWanted = PriceOfTheRest(Items::Coins);
        _today.sparksWanted = PriceOfTheRest(Items::Sparks);
        _today.animals = static_cast<int>(_account.Animals.size());
        _today.powerups = static_cast<int>(std::ranges::count_if(_known, ItemKinds::IsPowerup));
        _today.looks = static_cast<int>(std::ranges::count_if(_known, IsLook));
        // A member isn't moved on return by itself. Play fills _today anew before its next use.
        return std::move(_today);
    }

    const PlayerHabits& _habits;
    const Economy::Rules _rules = ReadServersRules();
    // A fixed seed makes chests and offers come out the same in every run, so figures can be
    // compared after a change to the tables.
    Economy::SeededChance _chance{"the same in every run"};
    const Use<Chance> _useChance{_chance};
    // The order of these members matters: the first morning is looked up before this clock exists,
    // and the pass and the account below are then set up in simulated time.
    PlayedClock _clock{FirstMorning()};
    const BattlePass* _pass = &ActivePass();
    const Product& _upgrade = UpgradeOf(*_pass);
    Economy::Account _account = Economy::Account::Open("player");
    std::set<int> _known;         // what has come since the start
    std::map<int, int> _forSale;  // the last day, by item
    // Pass id and tier.
    std::set<std::pair<int, int>> _claimedTiers;
    PlayedDay _today;
    int _races = 0;
    // 0 until the first played day stores the real week; there are no points then, so no prize is
    // paid.
    int _elitesWeek = 0;
    int _coinsSpent = 0;
    int _wishes = 0;
    size_t _questsDone = 0;
};

}  // namespace

const PlayerHabits ordinaryPlayer{"ordinary", 6, 6, 2, evenPlaces};
const PlayerHabits eagerPlayer{"eager", 25, 7, 3, goodPlaces};
// Forty-one residents race among the Elites, all of them on more than one day.
const PlayerHabits faithfulPlayer{"faithful", 3, 7, 2, evenPlaces, 41};

// One player lives through all the days. With six days a week, days 7 and 14 are left out of the
// result, but time passes on them all the same, since Play gets the true number of the day.
std::vector<PlayedDay> PlayFirstDays(const PlayerHabits& habits, int days) {
    std::vector<PlayedDay> played;
    Player player(habits);
    for (int day = 1; day <= days; ++day) {
        if ((day - 1) % 7 < habits.daysAWeek) played.push_back(player.Play(day));
    }
    return played;
}

}  // namespace Vantrell::Authoring
