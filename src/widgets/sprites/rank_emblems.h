// The emblems of the ranks: of an animal by its trophies, and of a team by its medals.
#pragma once

#include <algorithm>
#include <optional>
#include <vector>

#include "platform/art/sprite.h"

namespace Vantrell::Game {

struct RankEmblem {
    int RankId = 0;
    Ref<Sprite> Emblem;
    Ref<Sprite> EmblemBig;

    static constexpr auto Fields() {
        return FieldList(Field<&RankEmblem::RankId>(), Field<&RankEmblem::Emblem>(), Field<&RankEmblem::EmblemBig>());
    }
};

// Null where there is none. Of two emblems of one rank the later holds.
class RankEmblemConfig {
public:
    const RankEmblem* GetMedalEmblem(int rank) const { return FindLast(_medalRankEmblems, rank); }
    const RankEmblem* GetTrophyRankEmblem(int rank) const { return FindLast(_trophyRankEmblems, rank); }
    const RankEmblem* GetReigningChampionEmblem() const {
        return _reigningChampionEmblem ? &*_reigningChampionEmblem : nullptr;
    }

    static constexpr auto Fields() {
        return FieldList(Field<&RankEmblemConfig::_medalRankEmblems>(), Field<&RankEmblemConfig::_trophyRankEmblems>(),
                         Field<&RankEmblemConfig::_reigningChampionEmblem>());
    }

private:
    static const RankEmblem* FindLast(const std::vector<RankEmblem>& emblems, int rank) {
        const auto last = std::ranges::find(emblems.rbegin(), emblems.rend(), rank, &RankEmblem::RankId);
        return last == emblems.rend() ? nullptr : &*last;
    }

    std::vector<RankEmblem> _medalRankEmblems, _trophyRankEmblems;
    std::optional<RankEmblem> _reigningChampionEmblem;
};

}  // namespace Vantrell::Game
