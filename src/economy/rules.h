// The numbers that only a server knows; those that the client knows too are in Config. As constructed they add nothing
// to Config: no pulls, no offers, no events.
#pragma once

#include <map>
#include <vector>

#include "foundation/json/fields.h"
#include "model/items/item_counts.h"

namespace Vantrell::Game::Economy {

// What a chest holds besides its certain contents: an accessory, or else experience for an animal.
struct ChestPull {
    int AccessoryPercent = 0;
    int AnimalExperience = 0;

    static constexpr auto Fields() {
        return FieldList(Field<&ChestPull::AccessoryPercent>(), Field<&ChestPull::AnimalExperience>());
    }
};

struct Rules {
    std::map<int, ChestPull> ChestPulls;  // by chest

    // What one is worth to who has all that sparks buy. 0 leaves everybody the sparks.
    int CoinsForASpark = 0;

    // The shop of one day.
    std::vector<ItemCounts> FreeGifts;  // one of them
    int VideosOnOffer = 2;              // of those in Config that the player has a use for
    int AnimalExperienceOnOffer = 0;
    int TrainingsADay = 1;  // how often that may be bought
    int AccessoriesOnOffer = 0;
    int SkinsOnOffer = 0;
    int AnimalsOnOffer = 0;
    std::vector<ItemCounts> ChestsOnOffer;  // one of them, as often as it says
    std::vector<int> Discounts;             // in percent: one of them for each bargain

    int MapPoolsADay = 1;  // Elites always has one
    int PawTokensForNewMaps = 0;
    int AnimalsOnLoan = 0;  // each week
    bool WeekendsDoublePawTokens = false;
    int LeagueCycleDays = 1;

    static constexpr auto Fields() {
        return FieldList(Field<&Rules::ChestPulls>(), Field<&Rules::CoinsForASpark>(), Field<&Rules::FreeGifts>(),
                         Field<&Rules::VideosOnOffer>(), Field<&Rules::AnimalExperienceOnOffer>(),
                         Field<&Rules::TrainingsADay>(), Field<&Rules::AccessoriesOnOffer>(),
                         Field<&Rules::SkinsOnOffer>(), Field<&Rules::AnimalsOnOffer>(), Field<&Rules::ChestsOnOffer>(),
                         Field<&Rules::Discounts>(), Field<&Rules::MapPoolsADay>(),
                         Field<&Rules::PawTokensForNewMaps>(), Field<&Rules::AnimalsOnLoan>(),
                         Field<&Rules::WeekendsDoublePawTokens>(), Field<&Rules::LeagueCycleDays>());
    }
};

}  // namespace Vantrell::Game::Economy
