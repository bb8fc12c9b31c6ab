// The player's clan: its members, chat and news.
#pragma once

#include "foundation/event.h"
#include "model/social/clan_state.h"
#include "model/social/online_state.h"

namespace Vantrell::Game {

class Clans {
public:
    static inline Event<> OnJoinedClan;
    static inline Event<> OnLeaveClan;
    static inline Event<std::string, ClanRank> OnRankChanged;                  // of the player with this id
    static inline Event<std::string, PlayerOnlineState> OnOnlineStateChanged;  // likewise
    static inline Event<> OnMembersChanged;
    static inline Event<> OnClanDiscoverChanged;
};

}  // namespace Vantrell::Game
