/*
 * Runs the page of friends by switching its panels and sending the player's wishes to the server.
 * A search passes from Search through PlayerQuery to the server, and its results go to the search
 * list. SetSearchView swaps that list with the player's own friends and drops the chosen friend
 * whenever it really switches. The text of the last search is kept so that a repeat isn't sent; it
 * must be forgotten whenever its results are lost.
 */
#include "ui/social/friends/friends.h"

#include "app/online/social_server.h"
#include "app/party/party_module.h"
#include "model/messages/friends.h"
#include "model/messages/profiles.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "ui/profile/player_profile.h"
#include "ui/social/friends/friend_profile.h"
#include "ui/social/friends/friend_search.h"
#include "ui/social/friends/search_bar.h"
#include "widgets/screens/network_warning.h"

namespace Vantrell::Game {

const ObjectType<Friends> Friends::Type{
    "Friends",
    Category::Type,
    Required<&Friends::_profile>(),
    Required<&Friends::_friendsList>(),
    Required<&Friends::_searchResults>(),
    Required<&Friends::_searchBar>(),
    Required<&Friends::_searchList>(),
    Required<&Friends::_friendReferralPanel>(),
    Required<&Friends::_friendReferralButton>(),
    Required<&Friends::_friendDetailsPanel>(),
    Operation<&Friends::Search>(),
    Operation<&Friends::ClearSearchResults>(),
};

void Friends::OnShow() {
    SetSearchView(false);
    // Needed besides the line above, which does nothing if the search was already closed and would
    // then leave an earlier friend chosen.
    ShowFriendInviteInfoPanel();
}

void Friends::OnEnable() {
    _answers.push_back(SocialServer::OnNetworkSuccessEvent.Subscribe([this](const Request* request, const Response&) {
        const auto* removal = request ? request->As<RemoveFriendRequest>() : nullptr;
        const Friend* shown = GetTargetFriend();
        // The player may have chosen someone else before the answer came, so the panel closes only
        // if it still shows the friend who was removed.
        if (removal && shown && shown->PlayerId == removal->PlayerId) ShowFriendInviteInfoPanel();
    }));
    _answers.push_back(SocialServer::OnNetworkErrorEvent.Subscribe([this](const Request* request, const Response&) {
        if (!request || !request->As<PlayerSearchRequest>()) return;
        _previousSearch.clear();  // may be tried again
        // An empty result also ends the loading state, which would otherwise stay after a failed
        // search.
        _searchList->OnResultsReceived({});
    }));
}

// The chosen friend

void Friends::Set(const Friend& player) {
    if (!player.IsFriend()) return PlayerProfile::Load(player.PlayerId);
    _friendDetailsPanel->SetActive(true);
    _profile->Set(*this, player);
    _friendReferralPanel->SetActive(false);
}

const Friend* Friends::GetTargetFriend() const { return _profile->GetTargetFriend(); }

void Friends::ShowFriendInviteInfoPanel() {
    _profile->Clear();
    _friendDetailsPanel->SetActive(false);
    _friendReferralPanel->SetActive(true);
}

void Friends::InspectSelected() {
    if (const Friend* shown = GetTargetFriend()) PlayerProfile::Load(shown->PlayerId);
}

// Searching

void Friends::Search(const std::string& searchString) {
    if (searchString.empty()) return SetSearchView(false);
    if (!NetworkWarning::RequireConnection()) return;
    // SetSearchView returns early when the results are already open, so a second search has to
    // drop the chosen friend here.
    ShowFriendInviteInfoPanel();
    SetSearchView(true);

    const std::string text = PlayerQuery::SanitizeInput(searchString);
    // The cleaned texts are compared, and the new one is stored in the same step. A repeat keeps
    // the results on show. An empty text must get past this test, because the remembered one is
    // empty too after a search was closed, and the message below would never appear.
    if (std::exchange(_previousSearch, text) == text && !text.empty()) return;
    const PlayerQuery query = PlayerQuery::Split(text);
    // Text such as "#12" has a code but no name. It is answered here as a search without results,
    // and no request goes out.
    if (query.Name.empty()) return _searchList->OnResultsReceived({});
    _searchList->SetLoading();
    _search.Ask(PlayerSearchRequest{query.Name, query.Code});
}

void Friends::ClearSearchResults() {
    _searchList->ClearResults();
    SetSearchView(false);
}

void Friends::SetSearchView(bool searchView) {
    if (_searchResults->IsActiveSelf() == searchView) return;
    ShowFriendInviteInfoPanel();
    _searchResults->SetActive(searchView);
    _friendsList->SetActive(!searchView);
    _friendReferralButton->SetActive(!searchView);
    if (searchView) return;
    // The search list empties itself when it is enabled again, so the same text must count as new
    // next time.
    _previousSearch.clear();
    _searchBar->Clear();
}

// What can be done with a friend

void Friends::SendFriendRequest(const Friend& player) {
    SocialServer::Instance().SendRequest(FriendRequest{player.PlayerId});
}

void Friends::Invite(const Friend& player) { PartyModule::Instance().InviteFriendToParty(player.PlayerId); }

void Friends::SetFavourite(const Friend& player, bool isFavourite) {
    SocialServer::Instance().SendRequest(FavoriteFriendRequest{player.PlayerId, isFavourite});
}

void Friends::Remove(const Friend& player) {
    if (!NetworkWarning::RequireConnection()) return;
    // Built before anything is removed, because the player passed in may belong to the very lists
    // that are cleared next. From here on only the request is used.
    const RemoveFriendRequest request{player.PlayerId, player.IsFacebookFriend};
    Storage::Party->RemoveAllInvitesFrom(request.PlayerId);
    Storage::Friends->RemoveFriendFromAllLists(request.PlayerId);
    SocialServer::Instance().SendRequest(request);
}

}  // namespace Vantrell::Game
