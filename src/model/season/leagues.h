// The leagues and the rows of leaderboards, as servers send them.
#pragma once

#include <string>

#include "model/social/foreign_name.h"

namespace Vantrell::Game {

// The values run from 0 for Wood to 17 for Elite, from lowest to highest, and within a metal the
// smaller number is the higher league: Silver4 is 3 and Silver1 is 6. Leaderboard rows carry a
// league as one of these, so inserting or reordering names would change the meaning of the data.
enum class League : int {
    Wood,
    Bronze2,
    Bronze1,
    Silver4,
    Silver3,
    Silver2,
    Silver1,
    Gold5,
    Gold4,
    Gold3,
    Gold2,
    Gold1,
    Diamond5,
    Diamond4,
    Diamond3,
    Diamond2,
    Diamond1,
    Elite
};

struct LeagueModel {
    int Id = 0;
    std::string Name;
    int RatingNeeded = 0;
    int DemotionThreshold = 0;
    float XpMultiplier = 0;

    // The strings are the names in the data and have to match it, while the members can be renamed
    // freely.
    static constexpr auto Fields() {
        return FieldList(Field("id", &LeagueModel::Id), Field("name", &LeagueModel::Name),
                         Field("ratingNeeded", &LeagueModel::RatingNeeded),
                         Field("demotionThreshold", &LeagueModel::DemotionThreshold),
                         Field("xpMultiplier", &LeagueModel::XpMultiplier));
    }
};

struct RankedPlayer {
    std::string RowId;
    ForeignName Username;
    int UsernameCode = 0;
    int Rating = 0;
    int LegendaryRating = 0;
    int Level = 0;
    int Prestige = 0;
    // The type needs its namespace here because the member of the same name hides it inside the
    // struct.
    Game::League League = League::Wood;
    ForeignName ClanName;
    int Icon = 0;
    int MasterLevel = 0;

    static constexpr auto Fields() {
        return FieldList(Field("_id", &RankedPlayer::RowId), Field("u", &RankedPlayer::Username),
                         Field("t", &RankedPlayer::UsernameCode), Field("r", &RankedPlayer::Rating),
                         Field("gh", &RankedPlayer::LegendaryRating), Field("fg", &RankedPlayer::Level),
                         Field("fs", &RankedPlayer::Prestige), Field("gg", &RankedPlayer::League),
                         Field("go", &RankedPlayer::ClanName), Field("x", &RankedPlayer::Icon),
                         Field("im", &RankedPlayer::MasterLevel));
    }
};

}  // namespace Vantrell::Game
