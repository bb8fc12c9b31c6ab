#include "model/social/friend.h"

#include <algorithm>
#include <tuple>

#include "foundation/text/unicode.h"
#include "model/account/player_account.h"
#include "model/social/friends_state.h"
#include "model/storage.h"

namespace Vantrell::Game {

bool Friend::IsFriend() const { return Storage::Friends->IsFriend(PlayerId); }

bool Friend::IsSelf() const { return PlayerId == Storage::Account->PlayerId(); }

int64_t Friend::GetSupporterSecondsLeft(float secondsPassed) const {
    if (ClanSupporter.value_or(0) <= 0) return 0;
    const auto all = static_cast<float>(*ClanSupporter), left = all - secondsPassed;
    return left >= all ? *ClanSupporter : static_cast<int64_t>(std::max(0.0f, left));
}

FriendList Friend::SortWithoutConsideringState(FriendList friends) {
    const auto place = [](const Friend& player) {
        return std::tuple(!player.Favorite, player.State == PlayerOnlineState::Offline, player.LastOnline,
                          ToUpperAscii(player.Username), player.UsernameCode);
    };
    std::stable_sort(friends.begin(), friends.end(),
                     [&](const auto& a, const auto& b) { return place(*a) < place(*b); });
    return friends;
}

}  // namespace Vantrell::Game
