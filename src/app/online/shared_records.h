// Messages carry records as values. The model shares them with the screens, which see them change.
#pragma once

#include <algorithm>
#include <memory>
#include <vector>

#include "model/social/clan_records.h"

namespace Vantrell::Game {

template <class Record>
std::vector<std::shared_ptr<Record>> Shared(const std::vector<Record>& records) {
    std::vector<std::shared_ptr<Record>> shared;
    for (const Record& record : records) shared.push_back(std::make_shared<Record>(record));
    return shared;
}

// Equals keep the server's order.
inline std::vector<std::shared_ptr<ClanMember>> BestRatedFirst(std::vector<ClanMember> members) {
    std::ranges::stable_sort(members, std::greater(), &ClanMember::Rating);
    return Shared(members);
}

}  // namespace Vantrell::Game
