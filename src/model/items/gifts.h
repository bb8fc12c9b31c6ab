// Gifts from friends that wait to be opened, the newest first.
#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/json/write_json.h"
#include "model/social/foreign_name.h"

namespace Vantrell::Game {

struct GiftModel {
    bool BigGift() const { return GiftId == 11001; }

    std::string Id;
    int GiftId = 0;  // an item
    std::string FriendId;
    ForeignName FriendUsername;
    int Amount = 0;
    int FromChallenge = 0;
    // Left out of Fields, so ToString doesn't write it.
    bool RequestedToClaim = false;

    static constexpr auto Fields() {
        return FieldList(Field("_id", &GiftModel::Id), Field("i", &GiftModel::GiftId), Field("f", &GiftModel::FriendId),
                         Field("v", &GiftModel::FriendUsername), Field("a", &GiftModel::Amount),
                         Field("b", &GiftModel::FromChallenge));
    }
};

class GiftContainer {
public:
    // Replaces the whole list and turns it round: a, b, c from oldest to newest are stored as c,
    // b, a.
    void SetGifts(const std::vector<GiftModel>& oldestFirst) {
        _giftsReceived.assign(oldestFirst.rbegin(), oldestFirst.rend());
    }
    void Add(GiftModel gift) { _giftsReceived.insert(_giftsReceived.begin(), std::move(gift)); }

    int GetCount() const { return static_cast<int>(_giftsReceived.size()); }
    const std::vector<GiftModel>& GetAllGifts() const { return _giftsReceived; }

    // The oldest one of that id; null when there is none.
    GiftModel* GetGiftWithId(std::string_view id) {
        // The newest stand in front, so the search runs from the back and its first hit is the
        // oldest.
        const auto gift = std::find_if(_giftsReceived.rbegin(), _giftsReceived.rend(),
                                       [&](const GiftModel& gift) { return gift.Id == id; });
        // Points into the vector, so it is good only until gifts are next set, added or removed.
        return gift == _giftsReceived.rend() ? nullptr : &*gift;
    }
    // Erases all gifts with that id, not just the one that GetGiftWithId finds. The id is a copy,
    // so a caller may pass the Id of a stored gift, which erasing would otherwise change during
    // the comparison.
    void RemoveGiftWithId(std::string id) {
        std::erase_if(_giftsReceived, [&](const GiftModel& gift) { return gift.Id == id; });
    }

    std::string ToString() const { return WriteJson(_giftsReceived); }

private:
    std::vector<GiftModel> _giftsReceived;
};

}  // namespace Vantrell::Game
