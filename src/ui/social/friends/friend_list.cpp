// For scene files: the player's friends, narrowed down to those who fit what is being typed.
#include "model/social/friends_state.h"
#include "model/storage.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "ui/social/friends/friend_element.h"
#include "ui/social/friends/friend_search.h"
#include "ui/social/friends/friends.h"

namespace Vantrell::Game {

// The list of friends on the friends page. It remembers the selected player by id and not by row,
// because rows are rebuilt whenever the friends or the filter change.
class Friends::FriendList final : public PlayerList {
public:
    static const ObjectType<FriendList> Type;

    void SetSearchFilter(const std::string& input) {
        _filter = PlayerQuery::Split(input);
        Populate();
        // Results for new text are read from the start, while a change among the friends calls
        // only Populate and doesn't scroll from here.
        ScrollTo(0);
    }

private:
    void OnEnable() override {
        PlayerList::OnEnable();
        _changes = Storage::Friends->Friends.OnChangedEvent.Subscribe([this] { Populate(); });
        Populate();
        // Hands the parent the selected friend again, as the model knows them now. It comes after
        // Populate, which has forgotten the id if that player is no longer a friend.
        if (Storage::Friends->IsFriend(_selectedId)) _parent->Set(*Storage::Friends->GetFriendById(_selectedId));
    }
    void OnDisable() override {
        PlayerList::OnDisable();
        _changes.End();
    }

    void Populate() {
        auto friends = Storage::Friends->Friends.ToArray();
        // Must precede ShowPlayers, so that no row is taken for the selection of somebody who has
        // been removed.
        if (!Storage::Friends->IsFriend(_selectedId)) _selectedId.clear();
        // Tested before the filter: the message is for a player without friends. With 8 friends of
        // whom none fits the text, the list is just empty.
        if (friends.empty()) return ShowMessage("SOCIAL/NO_FRIENDS");
        std::erase_if(friends, [this](const auto& player) { return !_filter.Fits(*player); });
        ShowPlayers(Friend::SortWithoutConsideringState(std::move(friends)));
    }

    bool IsSelected(const Friend& player) const override { return player.PlayerId == _selectedId; }
    // The id is stored before the event is raised: the event lights the rows now in sight, and
    // IsSelected answers for those filled later.
    void OnClicked(const Friend& player) override {
        _parent->Set(player);
        _selectedId = player.PlayerId;
        FriendElement::OnSelectedFriendChange(player);
    }

    Ref<Friends> _parent;

    PlayerQuery _filter;
    std::string _selectedId;  // is chosen again when the player comes back from a search or the inbox
    Subscription _changes;
};

const ObjectType<Friends::FriendList> Friends::FriendList::Type{
    "FriendList",
    PlayerList::Type,
    Required<&FriendList::_parent>(),
    Operation<&FriendList::SetSearchFilter>(),
};

// Shows one of two buttons, by whether the player has a friend yet.
class FindFriendButtonVisibility final : public Component {
public:
    static const ObjectType<FindFriendButtonVisibility> Type;

private:
    void OnEnable() override {
        // Listens only while shown. The check that follows makes up for changes missed in the
        // meantime.
        _changes = Storage::Friends->Friends.OnChangedEvent.Subscribe([this] { CheckVisibility(); });
        CheckVisibility();
    }
    void OnDisable() override { _changes.End(); }

    void CheckVisibility() {
        // The two are opposites, so one button shows at a time: when the last friend is removed,
        // the count is 0 and they swap. Either may be absent from the scene.
        const bool hasFriends = Storage::Friends->Friends.Count() > 0;
        Utils::Extensions::SafeSetActive(_haveFriendsButton, hasFriends);
        Utils::Extensions::SafeSetActive(_noFriendsButton, !hasFriends);
    }

    Ref<SceneObject> _haveFriendsButton, _noFriendsButton;
    Subscription _changes;
};

const ObjectType<FindFriendButtonVisibility> FindFriendButtonVisibility::Type{
    "FindFriendButtonVisibility",
    Field<&FindFriendButtonVisibility::_haveFriendsButton>(),
    Field<&FindFriendButtonVisibility::_noFriendsButton>(),
};

}  // namespace Vantrell::Game
