// What one player owns and has reached, as a plain record. A server keeps thousands; the client keeps one, as Storage,
// and hears only of differences. So every change here has to be the one that the client makes on hearing the answer.
// What is refused throws a Refusal and changes nothing.
#pragma once

#include <algorithm>
#include <map>
#include <string>
#include <vector>

#include "economy/refusal.h"
#include "model/items/item_counts.h"
#include "model/items/item_kinds.h"
#include "model/messages/animals.h"
#include "model/season/game_mode_storage.h"
#include "simulation/config/game_mode.h"
#include "simulation/player_data/animal_state.h"

namespace Vantrell::Game::Economy {

// Counts stay between 0 and the largest int.
inline void AddTo(int& count, int64_t more) {
    count = static_cast<int>(std::clamp<int64_t>(count + more, 0, INT32_MAX));
}

struct PassStanding {
    using Claims = std::map<int, ItemCounts>;  // by tier

    int Progress = 0;
    bool IsPremium = false;
    Claims FreeClaims, PremiumClaims;
    std::map<int, int> Repeats;              // that are claimed, by tier
    std::map<int, std::vector<int>> Quests;  // by quest day: how far each of its objectives is

    static constexpr auto Fields() {
        return FieldList(Field<&PassStanding::Progress>(), Field<&PassStanding::IsPremium>(),
                         Field<&PassStanding::FreeClaims>(), Field<&PassStanding::PremiumClaims>(),
                         Field<&PassStanding::Repeats>(), Field<&PassStanding::Quests>());
    }
};

struct Offer {
    std::string Category, Slot;
    ItemCounts Contents, Costs;
    bool BehindAd = false;
    int Charges = 1;  // how often it may be bought
    int Bought = 0;

    static constexpr auto Fields() {
        return FieldList(Field<&Offer::Category>(), Field<&Offer::Slot>(), Field<&Offer::Contents>(),
                         Field<&Offer::Costs>(), Field<&Offer::BehindAd>(), Field<&Offer::Charges>(),
                         Field<&Offer::Bought>());
    }
};

// What the profile shows. None of it ever falls.
struct Bests {
    int TrophySum = 0, AnimalTrophies = 0, Medals = 0, ElitesPoints = 0;
    int LegendaryTrophies = 0, LegendaryMedals = 0;  // all that the ends of league cycles have taken away

    static constexpr auto Fields() {
        return FieldList(Field<&Bests::TrophySum>(), Field<&Bests::AnimalTrophies>(), Field<&Bests::Medals>(),
                         Field<&Bests::ElitesPoints>(), Field<&Bests::LegendaryTrophies>(),
                         Field<&Bests::LegendaryMedals>());
    }
};

struct Account {
    static Account Open(std::string id);  // with what everybody has, and one change of name

    int Count(int itemId) const { return Inventory.contains(itemId) ? Inventory.at(itemId) : 0; }
    bool Has(int itemId) const;
    bool HasForGood(int itemId) const { return ItemKinds::CheckRunnerPassRewardInInventory(itemId) && Has(itemId); }
    const Qelm::AnimalState& Animal() const { return Animals.at(SelectedAnimal); }
    int SumTrophies() const;

    // As Product::Apply does it: chests stay shut, and what the catalogue lacks is passed over.
    void Grant(int itemId, int count);
    void Grant(const ItemCounts& items);
    void Pay(const ItemCounts& costs);
    void AddAnimalState(int animalId);

    LevelUpAnimalResponse LevelUp(int animalId, int targetLevel, int currency);  // its rewards are still to be received
    void SetTrophies(Qelm::AnimalState& animal, int trophies);                   // leaves the rank alone

    std::string Id;
    int Level = 1;
    int Experience = 0;  // within the level
    ItemCounts Inventory;
    OrderedMap<int, Qelm::AnimalState> Animals;  // the own ones, and those that are or were on loan
    int SelectedAnimal = Qelm::AnimalState().id;
    int Icon = Items::DefaultPlayerIcon;

    std::vector<std::string> ClaimedRoadSteps;
    std::map<int, PassStanding> Passes;  // by id
    int PawTokenBuffer = 0;
    int64_t PawTokensRefilledAt = 0;

    int OffersDay = -1;
    std::vector<Offer> Offers;
    std::vector<Offer> YesterdaysVideos;  // of the day before OffersDay
    int GemBankDay = 0;                   // when it was last emptied
    int GemVideosDay = -1, GemVideosLeft = 0;
    std::map<Qelm::GameMode, int> MapsClaimedOn;  // the day

    std::map<Qelm::GameMode, int> GamesPlayed;
    std::vector<int> LastMaps;  // on which it has raced, the latest first
    int LostInARow = 0;
    std::map<int, int> TeamRankUpsPaid;  // by rank, over all teams
    ElitesPlayerCycleState Elites;
    Economy::Bests Bests;

    static constexpr auto Fields() {
        return FieldList(Field<&Account::Id>(), Field<&Account::Level>(), Field<&Account::Experience>(),
                         Field<&Account::Inventory>(), Field<&Account::Animals>(), Field<&Account::SelectedAnimal>(),
                         Field<&Account::Icon>(), Field<&Account::ClaimedRoadSteps>(), Field<&Account::Passes>(),
                         Field<&Account::PawTokenBuffer>(), Field<&Account::PawTokensRefilledAt>(),
                         Field<&Account::OffersDay>(), Field<&Account::Offers>(), Field<&Account::YesterdaysVideos>(),
                         Field<&Account::GemBankDay>(), Field<&Account::GemVideosDay>(),
                         Field<&Account::GemVideosLeft>(), Field<&Account::MapsClaimedOn>(),
                         Field<&Account::GamesPlayed>(), Field<&Account::LastMaps>(), Field<&Account::LostInARow>(),
                         Field<&Account::TeamRankUpsPaid>(), Field<&Account::Elites>(), Field<&Account::Bests>());
    }
};

// Of two who race together on purpose.
struct TeamStanding {
    void SetMedals(int medals);

    int Medals = 0, Rank = 0, BestMedals = 0;
    int Wins = 0, Losses = 0;

    static constexpr auto Fields() {
        return FieldList(Field<&TeamStanding::Medals>(), Field<&TeamStanding::Rank>(),
                         Field<&TeamStanding::BestMedals>(), Field<&TeamStanding::Wins>(),
                         Field<&TeamStanding::Losses>());
    }
};

}  // namespace Vantrell::Game::Economy
