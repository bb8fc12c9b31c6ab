// How the model knows another player: friends, requests and invitations all carry this record, and the local player has
// one too (PlayerAccount::GetSelfAsFriend). Two records of the same player are equal.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "foundation/json/fields.h"
#include "model/social/clan_state.h"
#include "model/social/online_state.h"

namespace Vantrell::Game {

struct Friend;
using FriendList = std::vector<std::shared_ptr<Friend>>;

struct Friend {
    // Favourites first, then who isn't offline, then by LastOnline, name and code.
    static FriendList SortWithoutConsideringState(FriendList friends);

    bool IsFriend() const;
    bool IsSelf() const;
    bool IsOnline() const { return Game::IsOnline(State); }
    bool operator==(const Friend& other) const { return PlayerId == other.PlayerId; }
    std::string ToString() const { return Username + "#" + std::to_string(UsernameCode); }

    int64_t GetSupporterSecondsLeft(float secondsPassed) const;  // since the record came
    void SetNowIsSupporter() { ClanSupporter = 3 * 24 * 60 * 60; }

    std::string PlayerId;
    ForeignName Username;
    int UsernameCode = 0;
    int Picture = 0;  // a player icon
    bool Pushable = false;
    int64_t FacebookId = 0;
    int64_t LastOnline = 0;  // 0 for who is online now
    bool Favorite = false;
    std::optional<Game::ClanState> ClanState;
    std::optional<int64_t> ClanSupporter;  // seconds left when the record came
    bool IsFacebookFriend = false;
    PlayerOnlineState State = PlayerOnlineState::Offline;

    static constexpr auto Fields() {
        return FieldList(Field("p", &Friend::PlayerId), Field("n", &Friend::Username),
                         Field("t", &Friend::UsernameCode), Field("i", &Friend::Picture), Field("u", &Friend::Pushable),
                         Field("f", &Friend::FacebookId), Field("l", &Friend::LastOnline),
                         Field("m", &Friend::Favorite), Field("fm", &Friend::ClanState),
                         Field("gj", &Friend::ClanSupporter));
    }
};

}  // namespace Vantrell::Game
