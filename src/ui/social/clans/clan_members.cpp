// For scene files: the members of the screen's clan, and the players who could be invited to it. A tap on either opens
// that player's profile, which has the actions of the clan.
#include "app/online/social_server.h"
#include "model/account/player_account.h"
#include "model/items/inventory.h"
#include "model/messages/friends.h"
#include "model/social/clans.h"
#include "model/storage.h"
#include "platform/lists/row_models.h"
#include "platform/objects/object_fields.h"
#include "platform/scenes/scene_list.h"
#include "ui/profile/player_profile.h"
#include "ui/profile/profile_actions.h"
#include "ui/social/chat/chat_input.h"
#include "ui/social/clans/clan_routers.h"
#include "ui/social/clans/clan_words.h"
#include "ui/social/friends/friend_element.h"
#include "ui/social/friends/friend_search.h"
#include "widgets/labels/player_words.h"
#include "widgets/screens/network_warning.h"

namespace Vantrell::Game {

// Fills the lists of members and of players to invite, with the plus on an invite row, the label
// about free places and the search box. Both lists build on RoutedList, which finds the router of
// its scene by the type of its rows, sorts what it holds and shows a placeholder if that is
// nothing. Rows get their model through UpdateViewsHolder; a member's row then refreshes itself on
// events while it is enabled. The search box just queues a request, and its list changes when the
// router's data does.
class ClanMemberListElement final : public Component {
public:
    static const ObjectType<ClanMemberListElement> Type;

    // The member is copied, so that Refresh can run again on a later event without the list.
    void Set(const ClanMember& member, int place) {
        _member = member;
        _place->SetText(std::to_string(place));
        Refresh();
    }
    void Inspect() {
        // The id is empty on a row that hasn't been given a member yet.
        if (!_member.PlayerId.empty()) PlayerProfile::Load(_member.PlayerId);
    }

private:
    void OnEnable() override {
        // Takes whatever arguments an event passes and uses none, so one lambda serves all four
        // events.
        const auto refresh = [this](const auto&...) { Refresh(); };
        _changes.push_back(Clans::OnRankChanged.Subscribe(refresh));
        _changes.push_back(Clans::OnOnlineStateChanged.Subscribe(refresh));
        _changes.push_back(Storage::Account->OnUsernameChangedEvent.Subscribe(refresh));
        _changes.push_back(Storage::Inventory->Icons.OnActiveIconChangedEvent.Subscribe(refresh));
        // Catches up with changes that went unheard while the row was disabled.
        Refresh();
    }
    // Without this the next OnEnable would add a second set of subscriptions.
    void OnDisable() override { _changes.clear(); }

    // The model knows the own clan's members, and the local player, better than the list's copy.
    void Refresh() {
        const auto known = Storage::Clan->GetClanMember(_member.PlayerId);
        // For members of another clan the model has no entry, and the copy from the list is shown.
        // The reference may point into known, which therefore has to stay in scope.
        const ClanMember& member = known ? *known : _member;
        const bool isLocalPlayer = member.PlayerId == Storage::Account->PlayerId();
        // The local player's name and icon come from the account and the inventory, whose events
        // OnEnable follows, so a change shows without new data for the list.
        _name->SetText(isLocalPlayer ? InStyle(VerbatimName(Storage::Account->Username()), "Self")
                                     : VerbatimName(member.Username));
        _icon->SetPlayerIcon(isLocalPlayer ? Storage::Inventory->Icons.ActiveIcon() : member.Picture);
        _rank->SetTerm(ClanRankTerm(member.Rank));
        _crown->SetActive(member.Rank == ClanRank::Leader);
        _rating->SetText(std::to_string(member.Rating));
        // The local player counts as online whatever state the member's entry has.
        _onlineIcon->SetActive(isLocalPlayer || member.State != PlayerOnlineState::Offline);
    }

    Ref<Text> _place, _name, _rating;
    Ref<LocalizedText> _rank;
    Ref<PlayerIcon> _icon;
    Ref<SceneObject> _onlineIcon, _crown;

    ClanMember _member;
    std::vector<Subscription> _changes;
};

const ObjectType<ClanMemberListElement> ClanMemberListElement::Type{
    "ClanMemberListElement",
    Required<&ClanMemberListElement::_place>(),
    Required<&ClanMemberListElement::_name>(),
    Required<&ClanMemberListElement::_rating>(),
    Required<&ClanMemberListElement::_rank>(),
    Required<&ClanMemberListElement::_icon>(),
    Required<&ClanMemberListElement::_onlineIcon>(),
    Required<&ClanMemberListElement::_crown>(),
    Operation<&ClanMemberListElement::Inspect>(),
};

// A list of what its screen's router for such rows holds.
template <class Model>
class RoutedList : public RecyclingList {
protected:
    // Takes the rows by value, so a list sorts its own copy and the router's data keeps its order.
    virtual std::vector<Model> Sorted(std::vector<Model> rows) const = 0;

    Ref<SceneObject> _row;          // a template
    Ref<SceneObject> _placeholder;  // shown while there are no rows
    RowModels<Model> _data{*this};

private:
    using Rows = std::optional<std::vector<Model>>;

    void OnStart() override {
        auto* router = DataRouterView<Rows>::TryGetSceneDataRouter(GetObject()->GetScene()->GetName());
        // In a scene without such a router the list stays without rows, and the placeholder is as
        // the scene file left it.
        if (!router) return;
        // The handler keeps a bare pointer, which relies on the router living as long as this
        // list's subscription.
        _changes = router->OnDataChanged.Subscribe([this, router] { SetData(router->Get()); });
        // The event tells of later changes; what the router holds already has to be fetched once.
        SetData(router->Get());
    }
    void SetData(const Rows& rows) {
        // Data that hasn't arrived counts as no rows, so the placeholder also shows during the
        // wait.
        _data.Reset(Sorted(rows.value_or(std::vector<Model>())));
        _placeholder->SetActive(_data.GetCount() == 0);
    }
    std::unique_ptr<RowView> CreateViewsHolder(int) override { return MakeView(*_row); }

    Subscription _changes;
};

class ClanMemberList final : public RoutedList<ClanMember> {
public:
    static const ObjectType<ClanMemberList> Type;

private:
    std::vector<ClanMember> Sorted(std::vector<ClanMember> members) const override {
        // Highest rating first. The sort is stable, so equals keep the order they came in: 300,
        // 500, 300 becomes 500 and then the two 300s as they stood.
        std::ranges::stable_sort(members, std::greater(), &ClanMember::Rating);
        return members;
    }
    void UpdateViewsHolder(RowView& view) override {
        // The index counts from 0 and the place from 1. Members with equal ratings still get
        // different places.
        view.Root->GetComponent<ClanMemberListElement>()->Set(_data[view.ItemIndex], view.ItemIndex + 1);
    }
};

const ObjectType<ClanMemberList> ClanMemberList::Type{
    "ClanMemberList",
    RecyclingList::Type,
    Required<&ClanMemberList::_row>(),
    Required<&ClanMemberList::_placeholder>(),
};

// Beside a FriendElement. Its plus asks that player to join the clan, where there is room and the rank allows it.
class ClanInviteRow final : public Component {
public:
    static const ObjectType<ClanInviteRow> Type;

    void Invite() {
        const Friend* player = GetComponent<FriendElement>()->GetFriend();
        if (!player) return;
        ProfileData guest;
        // Just the id and the name are filled in; the rest of the profile keeps its defaults.
        guest.PlayerId = player->PlayerId;
        guest.PlayerName = player->Username;
        ProfileActions::InviteToClan(guest);
    }

private:
    void OnEnable() override {
        // Accepts any arguments or none, so the two events and the direct call below can share it.
        // Rank and number of members both bear on the answer, hence the two subscriptions.
        const auto refresh = [this](const auto&...) { _plus->SetActive(Storage::Clan->CanInviteToClan()); };
        _changes.push_back(Storage::Clan->ClanMembers.OnChangedEvent.Subscribe(refresh));
        _changes.push_back(Clans::OnRankChanged.Subscribe(refresh));
        refresh();
    }
    void OnDisable() override { _changes.clear(); }

    Ref<SceneObject> _plus;
    std::vector<Subscription> _changes;
};

const ObjectType<ClanInviteRow> ClanInviteRow::Type{
    "ClanInviteRow",
    Required<&ClanInviteRow::_plus>(),
    Operation<&ClanInviteRow::Invite>(),
};

// Beside a label: whether there is still a place in the player's clan.
class ClanRoomLabel final : public Component {
public:
    static const ObjectType<ClanRoomLabel> Type;

private:
    void OnEnable() override {
        const auto refresh = [this] {
            GetComponent<LocalizedText>()->SetTerm(Storage::Clan->IsClanFull() ? "CLANS/IS_FULL" : "CLANS/INVITE_ROOM");
        };
        _changes = Storage::Clan->ClanMembers.OnChangedEvent.Subscribe(refresh);
        // Sets the term at once, since the event speaks up only at the next change of members.
        refresh();
    }
    void OnDisable() override { _changes.End(); }

    Subscription _changes;
};

const ObjectType<ClanRoomLabel> ClanRoomLabel::Type{"ClanRoomLabel"};

class ClanInviteRunnersList final : public RoutedList<std::shared_ptr<Friend>> {
public:
    static const ObjectType<ClanInviteRunnersList> Type;

private:
    // FriendList has to be the same type as the base's vector of shared pointers, or this wouldn't
    // override Sorted.
    FriendList Sorted(FriendList players) const override {
        return Friend::SortWithoutConsideringState(std::move(players));
    }
    void UpdateViewsHolder(RowView& view) override {
        const Friend& player = *_data[view.ItemIndex];
        // The handler holds a copy of the id, as the list may have been reset by the time of the
        // tap and the reference to the player be gone.
        view.Root->GetComponent<FriendElement>()->Set(player, [id = player.PlayerId] { PlayerProfile::Load(id); });
    }
};

const ObjectType<ClanInviteRunnersList> ClanInviteRunnersList::Type{
    "ClanInviteRunnersList",
    RecyclingList::Type,
    Required<&ClanInviteRunnersList::_row>(),
    Required<&ClanInviteRunnersList::_placeholder>(),
};

// The search box of that list. The answer reaches it through the screen.
class ClanInviteRunnerController final : public ChatInputController {
public:
    static const ObjectType<ClanInviteRunnerController> Type;

private:
    // A search isn't a chat message, so neither the permission to chat nor opting out of it holds
    // the player back here.
    bool CanChat() const override { return true; }
    bool IsOptedOut() const override { return false; }
    bool AllowMultilineInput() const override { return false; }
    bool IsSoleField() const override { return false; }
    bool TrySend(const std::string& text) override {
        // Returns before anything is queued, and false tells the base class that the text wasn't
        // sent.
        if (!NetworkWarning::RequireConnection()) return false;
        const PlayerQuery query = PlayerQuery::Split(text);
        // With a code, the name that Split found is searched together with it. Without one the
        // text goes out as typed, not as Split left it. True means queued, not answered.
        SocialServer::Instance().QueueRequest(PlayerSearchRequest{query.Code ? query.Name : text, query.Code});
        return true;
    }
};

const ObjectType<ClanInviteRunnerController> ClanInviteRunnerController::Type{"ClanInviteRunnerController",
                                                                              ChatInputController::Type};

}  // namespace Vantrell::Game
