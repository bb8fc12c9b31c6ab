// What a member's rank in a clan allows, and towards whom.
#pragma once

#include "model/social/clan_state.h"

namespace Vantrell::Utils::Extensions {

using Game::ClanRank;

constexpr ClanRank Promote(ClanRank rank) {
    return rank >= ClanRank::Leader ? ClanRank::Leader : static_cast<ClanRank>(static_cast<int>(rank) + 1);
}
constexpr ClanRank Demote(ClanRank rank) {
    return rank <= ClanRank::Member ? ClanRank::Member : static_cast<ClanRank>(static_cast<int>(rank) - 1);
}

constexpr bool CanChangeMOTD(ClanRank rank) { return rank == ClanRank::CoLeader || rank == ClanRank::Leader; }
constexpr bool CanInvite(ClanRank rank) { return rank != ClanRank::Member; }
constexpr bool CanKick(ClanRank rank, ClanRank otherRank) { return rank >= ClanRank::Officer && otherRank < rank; }
constexpr bool CanDemote(ClanRank rank, ClanRank otherRank) {
    return CanKick(rank, otherRank) && otherRank != ClanRank::Member;
}

// Nobody raises another to the own rank, but the leader can hand over the clan.
constexpr bool CanPromote(ClanRank rank, ClanRank otherRank) {
    return CanKick(rank, otherRank) && (rank == ClanRank::Leader || Promote(otherRank) < rank);
}

}  // namespace Vantrell::Utils::Extensions
