// Which clan somebody is in: its name, its banner and the member's rank. Clan, friends, matches and parties all carry
// it.
#pragma once

#include <string>
#include <vector>

#include "foundation/json/fields.h"
#include "model/social/foreign_name.h"

namespace Vantrell::Game {

enum class ClanRank : int { Member, Recruiter, Officer, CoLeader, Leader };

// The banner: places in the tables of symbols, patterns and colours.
struct Emblem {
    Emblem() = default;
    explicit Emblem(const std::vector<int>& list);  // eight numbers in the order of the fields; otherwise all are 0
    std::vector<int> ToList() const;

    bool operator==(const Emblem&) const = default;

    int BannerSymbol = 0;
    int BannerColor = 0;
    int ShapeSymbol = 0;
    int ShapeColor = 0;
    int IconSymbol = 0;
    int IconColor = 0;
    int PatternSymbol = 0;
    int PatternColor = 0;

    static constexpr auto Fields() {
        return FieldList(Field("a", &Emblem::BannerSymbol), Field("b", &Emblem::BannerColor),
                         Field("c", &Emblem::ShapeSymbol), Field("d", &Emblem::ShapeColor),
                         Field("e", &Emblem::IconSymbol), Field("f", &Emblem::IconColor),
                         Field("g", &Emblem::PatternSymbol), Field("h", &Emblem::PatternColor));
    }
};

struct ClanState {
    std::string Id;
    ForeignName Name;
    Game::Emblem Emblem;

    static constexpr auto Fields() {
        return FieldList(Field("_id", &ClanState::Id), Field("name", &ClanState::Name),
                         Field("emblem", &ClanState::Emblem));
    }
};

}  // namespace Vantrell::Game
