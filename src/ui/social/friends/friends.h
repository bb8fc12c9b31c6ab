// The page of friends. On the left lies either the list of friends or what a search has found; on the right either the
// friend who is chosen or, while there is none, the invitation to bring one.
#pragma once

#include <string>
#include <vector>

#include "app/online/question.h"
#include "foundation/event.h"
#include "model/social/friend.h"
#include "ui/social/category.h"

namespace Vantrell::Game {

class FriendProfile;
class FriendSearchList;
class SearchBar;

class Friends final : public Category {
public:
    static const ObjectType<Friends> Type;
    class FriendList;

    void Set(const Friend& player);  // who is no friend gets the screen of profiles instead
    const Friend* GetTargetFriend() const;
    void ShowFriendInviteInfoPanel();  // in place of the chosen friend
    void InspectSelected();

    void Search(const std::string& searchString);  // among all players; the same text isn't sent twice in a row
    void ClearSearchResults();

    static void SendFriendRequest(const Friend& player);
    static void Invite(const Friend& player);
    static void SetFavourite(const Friend& player, bool isFavourite);
    static void Remove(const Friend& player);  // from the model at once; offline nothing changes

private:
    void OnShow() override;
    void OnEnable() override;
    void OnDisable() override { _answers.clear(); }
    void SetSearchView(bool searchView);

    Ref<FriendProfile> _profile;
    Ref<SceneObject> _friendsList, _searchResults;
    Ref<SearchBar> _searchBar;
    Ref<FriendSearchList> _searchList;
    Ref<SceneObject> _friendReferralPanel, _friendReferralButton, _friendDetailsPanel;

    std::string _previousSearch;
    Question _search;
    std::vector<Subscription> _answers;
};

}  // namespace Vantrell::Game
