/*
 * Opens accounts, settles residents in the world and lets them win trophies, medals and Elites
 * points as days pass. A resident's place in the list of names sets its career, and from that
 * follow level, trophies and belongings, so the order of the names matters. Populate equips the
 * residents, pairs them in duos and, in a world that had none, founds their clans. The daily draws
 * are seeded with an id and a day, so the same day gives the same number however often it is asked
 * for.
 */
#include "standin/backend/life/population.h"

#include <set>

#include "economy/chests.h"
#include "economy/seeded_chance.h"
#include "economy/wardrobe.h"
#include "foundation/time/clock.h"
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/config/game_configuration.h"
#include "model/items/outfit.h"
#include "model/social/clans.h"
#include "model/store/store_configuration.h"
#include "standin/backend/accounts/inbox.h"
#include "standin/backend/accounts/names.h"
#include "standin/backend/social/clan_life.h"
#include "standin/backend/social/friendships.h"

namespace Vantrell::Game::Backend {

namespace {

using Economy::Draw;
using Economy::DrawOne;
using Economy::MissingAndForSale;

// Rounds down: half of 5 is 2, and the full amount comes only with a share of 1.
int ShareOf(int most, double share) { return static_cast<int>(most * share); }

// Of the one at that place among the names: from 0 for the weakest to 1 for the best.
double CareerOf(const ResidentRules& rules, size_t index) {
    // Among five names, the one at index 2 gets 2 / 4 = 0.5.
    return static_cast<double>(index) / static_cast<double>(rules.Names.size() - 1);
}
int FirstTrophies(const ResidentRules& rules, double career) {
    // The cube keeps most residents low: with 1000 as the most, a career of 0.5 begins at 125
    // trophies and one of 0.9 at 729.
    return ShareOf(rules.MostTrophies, career * career * career);
}

// Towards what one began with: what is missing is won back bit by bit, and what came from players goes within days, or
// all residents would climb away from whoever is weak.
int Return(int now, int first, int gain) { return now > first ? (now + first) / 2 : std::min(first, now + gain); }

int DrawOfDay(const std::string& residentId, int day, int least, int most) {
    // The upper bound of Between is exclusive, hence the one added to let "most" itself be drawn.
    return Economy::SeededChance(Format("{0} {1}", residentId, day)).Between(least, most + 1);
}

// How far the resident has come is a number from 0 to 1. Level and powerups follow it too, so that a beginner's rivals
// are beginners.
void Equip(const World& world, Player& resident, double career, Chance& chance) {
    auto animals = MissingAndForSale(resident, [](int id) { return ItemKinds::IsAnimal(id); });
    // The animal that the resident already owns isn't missing, so it has to be added to have a
    // chance too.
    animals.push_back(resident.SelectedAnimal);
    // Runs from 1 to the highest level: with 10 levels, a career of 0.5 gives 1 + 4 = 5.
    const int level = 1 + ShareOf(GameConfiguration::GetMaxLevel() - 1, career);
    const Qelm::AnimalState drawn = Qelm::AnimalState::GenerateRandom(animals, level, {}, chance);
    resident.Inventory[drawn.id] = 1;
    resident.AddAnimalState(resident.SelectedAnimal = drawn.id);
    // Taken after AddAnimalState, which provides the entry. Only id and level come from the drawn
    // animal.
    Qelm::AnimalState& animal = resident.Animals.at(drawn.id);
    animal.level = drawn.level;
    resident.Level = 1 + ShareOf(Config::Awards().MaxAccountLevel - 1, career);
    resident.SetTrophies(animal, FirstTrophies(world.Settings.Rules.Residents, career));
    // The rank follows from the trophies, so it is set after them. RaceResidentsInElites goes by
    // it.
    animal.rank = GameConfiguration::GetRankFromTrophies(animal.trophies);

    const auto powerups = MissingAndForSale(resident, [](int id) { return ItemKinds::IsPowerup(id); });
    // A career of 1 draws as many powerups as are missing. Where two share a category, the later
    // one is selected.
    for (const int id : Draw(powerups, ShareOf(static_cast<int>(powerups.size()), career), chance)) {
        resident.Grant(id, 1);
        animal.powerupLoadout.SetSelectedPowerupForCategory(StoreConfiguration::GetProduct(id)->Category, id);
    }
    const auto accessories = MissingAndForSale(resident, [](int id) { return ItemKinds::IsAccessory(id); });
    // One accessory at least, and six only for a career of 1.
    for (const int id : Draw(accessories, 1 + ShareOf(5, career), chance)) {
        resident.Grant(id, 1);
        Utils::Extensions::SetAccessory(animal, id);
    }
    // Starts with the present icon, so that there is something to draw even if no other can be
    // shown. The others are checked last, against the resident as equipped by then.
    std::vector<int> icons{resident.Icon};
    for (const Product* icon : StoreConfiguration::GetProducts(ProductKind::Icon)) {
        if (Economy::CanShowIcon(resident, icon->ProductId)) icons.push_back(icon->ProductId);
    }
    resident.Icon = DrawOne(icons, chance);
}

// The other animals, for who looks at the resident's profile. None comes near the one that races.
void Collect(Player& resident, double career) {
    // A chance of its own, seeded by name, leaves the sequence that Populate shares among all
    // residents untouched.
    Economy::SeededChance chance(resident.Name);
    // A copy, since the states in the map are added to and changed below while the favourite
    // remains the measure.
    const Qelm::AnimalState favourite = resident.Animal();
    const auto missing = MissingAndForSale(resident, [](int id) { return ItemKinds::IsAnimal(id); });
    // The square lets collections grow late: of 20 missing animals, a career of 0.5 draws 5.
    for (const int id : Draw(missing, ShareOf(static_cast<int>(missing.size()), career * career), chance)) {
        resident.Inventory[id] = 1;
        resident.AddAnimalState(id);
    }
    for (auto& [id, animal] : resident.Animals) {
        // An animal may have a state without being owned; such a one stays as it is.
        if (id == favourite.id || !resident.Has(id)) continue;
        animal.level = 1 + chance.Next(favourite.level);
        // With 500 trophies on the favourite, the others get 100 at most.
        resident.SetTrophies(animal, chance.Next(1 + favourite.trophies / 5));
        animal.rank = GameConfiguration::GetRankFromTrophies(animal.trophies);
    }
}

// The best of its members leads it.
void FoundResidentsClan(World& world, const ResidentClan& plan, std::span<Player* const> members, Chance& chance) {
    // The members come from the weakest to the best, and there must be at least one.
    Clan& clan = FoundClan(world, *members.back(), plan.Name, Emblem(plan.Emblem));
    clan.Open = plan.Open;
    clan.TrophiesRequired = plan.TrophiesRequired;
    clan.Tags = plan.Tags;
    clan.Motd = plan.Motd;
    clan.Languages.emplace_back(Clans::LANGUAGE_LIST[0]);
    for (Player* member : members.first(members.size() - 1)) {
        JoinClan(world, clan, *member);
        // Must follow JoinClan, whose rank it replaces. The draw stays below CoLeader.
        clan.Members[member->Id] = static_cast<ClanRank>(chance.Next(static_cast<int>(ClanRank::CoLeader)));
    }
}

// Rivals are those with about as many trophies. So that they come from different clans, each takes its members from all
// levels that it admits, and at most every fourth of them. Some of each level stay without a clan, for players to
// invite. The residents come from the weakest to the best.
void FoundResidentsClans(World& world, std::vector<Player*> residents, Chance& chance) {
    std::vector<ResidentClan> plans = world.Settings.Rules.Residents.Clans;
    // Three quarters of the residents, spread over the clans: 100 residents and 5 clans make 15
    // places each. The max avoids a division by zero without clans.
    const size_t places = residents.size() * 3 / 4 / std::max<size_t>(1, plans.size());
    const auto admitted = [&](const ResidentClan& plan, const std::vector<Player*>& all) {
        return std::ranges::count_if(all, [&](Player* one) { return one->Animal().trophies >= plan.TrophiesRequired; });
    };
    std::vector<Player*> free = residents;
    // Clans that ask for the most choose first, before others use up the few residents whom they
    // admit. Those that ask for the same keep their order.
    std::ranges::stable_sort(plans, std::greater(), &ResidentClan::TrophiesRequired);
    for (const ResidentClan& plan : plans) {
        // The quarter is taken of all residents, not of those still free. With fewer than four
        // admitted it is zero, and the clan isn't founded.
        const size_t size = std::min<size_t>(places, admitted(plan, residents) / 4);
        // As the free ones are sorted by strength, the admitted are the last "choice" of them.
        const size_t choice = admitted(plan, free);
        std::vector<Player*> members;
        for (size_t i = size; i > 0; --i) {
            // Steps evenly through the admitted: with 12 to choose from and a size of 3, it takes
            // the 9th, the 5th and the 1st from the end, so the best comes last, as
            // FoundResidentsClan expects.
            const auto member = free.end() - static_cast<ptrdiff_t>(1 + (i - 1) * choice / size);
            members.push_back(*member);
        }
        if (members.empty()) continue;
        // Keeps the order of the rest, on which the next clan's choice depends.
        std::erase_if(free, [&](Player* one) { return std::ranges::count(members, one) > 0; });
        FoundResidentsClan(world, plan, members, chance);
    }
}

}  // namespace

void Populate(World& world) {
    const ResidentRules& rules = world.Settings.Rules.Residents;
    // Residents are recognised by name, so a name that is new in the rules gets an account in an
    // old world too.
    std::set<std::string> settled;
    for (const auto& [id, player] : world.Players.All()) {
        if (player.IsResident) settled.insert(player.Name);
    }
    Economy::SeededChance chance("residents");
    std::vector<Player*> residents;
    for (size_t index = 0; index < rules.Names.size(); ++index) {
        if (settled.contains(rules.Names[index])) continue;
        Player& resident = OpenAccount(world, rules.Names[index]);
        resident.IsResident = true;
        // Goes by the place in the full list, not among the newcomers, so a late one fits in where
        // its name stands.
        const double career = CareerOf(rules, index);
        Equip(world, resident, career, chance);
        Collect(resident, career);
        // These pointers are used after more accounts have been opened, so adding a player must
        // not move the others.
        residents.push_back(&resident);
    }
    // Neighbours in the list are about equally strong. With an odd number the last one stays
    // without a duo.
    for (size_t i = 0; i + 1 < residents.size(); i += 2) {
        Player &a = *residents[i], &b = *residents[i + 1];
        Duo& duo = world.Duos.EditOrAdd(Duo::IdOf(a.Id, b.Id)) = {{}, a.Id, b.Id};
        duo.SetMedals(a.Animal().trophies / 2);
        a.Bests.Medals = b.Bests.Medals = duo.Medals;
    }
    // Founded only when no resident was there before; those who are added later join no clan here.
    if (settled.empty()) FoundResidentsClans(world, std::move(residents), chance);
}

void RaceResidentsInElites(World& world, int64_t now) {
    const ResidentRules& rules = world.Settings.Rules.Residents;
    const int today = static_cast<int>(now / Economy::MillisecondsADay);
    for (const auto& [id, player] : world.Players.All()) {
        if (!player.IsResident || !GameConfiguration::IsEliteRank(player.Animal().rank)) continue;
        // Who has more trophies is better, or races more.
        const int best = std::min(player.Bests.AnimalTrophies, rules.MostTrophies);
        // With 300 points a day at most and a best of 500 out of 1000 trophies, this is 150, and
        // each day draws between 75 and 150.
        const int most = rules.MostElitesPointsADay * best / rules.MostTrophies;
        int points = 0;
        // Goes back from today to the first day of the same cycle. The sum is made anew each time
        // instead of added to, so missed or repeated calls do no harm.
        for (int day = today; Economy::ElitesCycleNumber(day) == Economy::ElitesCycleNumber(today); --day) {
            points += ShareOf(DrawOfDay(id, day, most / 2, most), Economy::ShareOfElitesWindow(day, now));
        }
        // Points never go down here, and a resident without a gain isn't edited.
        if (points <= player.Elites.ElitesPoints) continue;
        Player& resident = world.Players.Edit(id);
        resident.Elites.ElitesPoints = points;
        resident.Bests.ElitesPoints = std::max(resident.Bests.ElitesPoints, points);
    }
}

// Moves on from the present trophies and medals, so it has to run once for each day: a second call
// would count the day twice.
void PlayResidentsDay(World& world, int day) {
    const ResidentRules& rules = world.Settings.Rules.Residents;
    std::map<std::string, int> firstTrophies;  // by name
    for (size_t index = 0; index < rules.Names.size(); ++index) {
        firstTrophies[rules.Names[index]] = FirstTrophies(rules, CareerOf(rules, index));
    }
    for (const auto& [id, player] : world.Players.All()) {
        if (!player.IsResident) continue;
        Player& resident = world.Players.Edit(id);
        resident.LastSeenAt = Economy::StartOf(day);
        // What the end of a league cycle takes is won back within the next one. Who isn't listed stays.
        Qelm::AnimalState& animal = resident.Animals.at(resident.SelectedAnimal);
        // Who isn't in the rules gets the present trophies as the goal, and Return then changes
        // nothing.
        const int first = firstTrophies.try_emplace(resident.Name, animal.trophies).first->second;
        // The draw averages half its maximum: for 700 trophies and a cycle of 7 days it goes up to
        // 201, which wins back about 700 in a cycle.
        const int gain = DrawOfDay(id, day, 0, 1 + 2 * first / world.EconomyRules().LeagueCycleDays);
        resident.SetTrophies(animal, Return(animal.trophies, first, gain));
    }
    for (const auto& [id, duo] : world.Duos.All()) {
        const Player &a = world.Players.At(duo.A), &b = world.Players.At(duo.B);
        // Duos with a player in them are left to what that player wins.
        if (!a.IsResident || !b.IsResident) continue;
        const int gain = DrawOfDay(id, day, 0, rules.MostMedalsADay);
        // Half the trophies is also what Populate gives a duo. The loop above has entered every
        // resident's name, so "at" finds it.
        world.Duos.Edit(id).SetMedals(Return(duo.Medals, firstTrophies.at(a.Name) / 2, gain));
    }
}

Player& OpenAccount(World& world, const std::string& name) {
    const std::string id = NewObjectId();
    Player& player = world.Players.EditOrAdd(id) = {Economy::Account::Open(id)};
    player.Grant(world.Settings.Rules.Purse);
    GiveName(world, player, name);
    player.LeagueCycle = Economy::LeagueCycle(world.EconomyRules());
    player.LastSeenAt = UnixNow();
    return player;
}

void Welcome(World& world, Player& newcomer) {
    SendMessage(world, newcomer, "WELCOME", world.Settings.Rules.WelcomeGift);
    // Residents::OnServed clears this when it sends the first friend requests.
    newcomer.AwaitsResidents = true;
}

std::vector<std::string> DrawStrangers(const World& world, const Player& newcomer) {
    std::vector<std::string> sociable;
    for (const auto& [id, player] : world.Players.All()) {
        const bool isFree =
            std::ssize(player.Friends) < world.Settings.Rules.MaxFriends && !newcomer.Friends.contains(id);
        // A resident whose list of friends is full would have no room for the newcomer.
        if (player.IsResident && isFree && IsOnline(PresenceOf(world, player))) sociable.push_back(id);
    }
    return Draw(sociable, 2, Current<Chance>());
}

}  // namespace Vantrell::Game::Backend
