/*
 * Turns an emblem into a list of numbers and back, both in the order of Emblem::Fields(), so
 * reordering those changes what an existing list means.
 */
#include "model/social/clan_state.h"

namespace Vantrell::Game {

Emblem::Emblem(const std::vector<int>& list) {
    // Any other length leaves the defaults of 0, and the check keeps the iterator below within the
    // list.
    if (list.size() != CountOfFields<Emblem>) return;
    auto number = list.begin();
    ForEachField<Emblem>([&](const auto& field) { this->*field.member = *number++; });
}

std::vector<int> Emblem::ToList() const {
    std::vector<int> list;
    ForEachField<Emblem>([&](const auto& field) { list.push_back(this->*field.member); });
    return list;
}

}  // namespace Vantrell::Game
