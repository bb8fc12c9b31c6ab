// The page on which a profile opens. Which buttons it has is authored: it raises a yes or a no for each fact about the
// player, and again whenever friends, clan or party change. The own profile has two more views, for name and picture.
#include "app/online/answer_events.h"
#include "app/online/social_server.h"
#include "app/party/party_module.h"
#include "model/account/player_account.h"
#include "model/messages/clans.h"
#include "model/social/clans.h"
#include "model/social/friends_state.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "ui/profile/player_profile.h"
#include "ui/profile/profile_actions.h"

namespace Vantrell::Game {

namespace {

// A fact as two authored events. Each Raise fires exactly one of them, so a button can be shown by
// the one and hidden by the other without any code here.
struct YesNoEvent {
    void Raise(bool value) const { (value ? Yes : No).Raise(); }

    AuthoredEvent<> Yes, No;
    static constexpr auto Fields() { return FieldList(Field<&YesNoEvent::Yes>(), Field<&YesNoEvent::No>()); }
};

class StatsPage final : public PageBase {
public:
    static const ObjectType<StatsPage> Type;

    // The events are raised last, so what is wired to them acts after the containers and the base
    // have been set.
    void Set(const ProfileData& data) override {
        for (SceneObject* area : _selfContainers) area->SetActive(data.IsSelf());
        for (SceneObject* area : _otherContainers) area->SetActive(!data.IsSelf());
        PageBase::Set(data);
        TriggerStates(data);
    }

    // Goes back to the default view first, so a view for name or picture that was left open isn't
    // there when the player returns to the tab.
    void CheckVisibility(PlayerProfile::Tab tab) override {
        SetTab(_defaultView);
        PageBase::CheckVisibility(tab);
    }

    // Shows one of the three views and hides the other two, by comparing each with the one asked
    // for.
    void SetTab(SceneObject* view) {
        const std::pair<SceneObject*, std::string> views[] = {{_changeNameView, "PLAYER_PROFILE/HEADER_CHANGE_NAME"},
                                                              {_changeIconView, "PLAYER_PROFILE/HEADER_CHANGE_ICON"},
                                                              {_defaultView, _title}};
        for (const auto& [one, title] : views) {
            one->SetActive(one == view);
            // The title belongs to the whole screen, so a page that isn't active must not put its
            // own over that of another tab.
            if (one == view && GetObject()->IsActive()) GetScreen().SetTitleTerm(title);
        }
        const std::function<void()> goBack = [this] { SetTab(_defaultView); };
        // In the two changing views, going back returns to the default view. In the default view
        // the action is cleared, because the one set earlier would otherwise remain.
        GetScreen().GetPopup().SetBackAction(view == _defaultView ? nullptr : goBack);
    }

    // Makes a method without arguments from an action that needs the record, since an authored
    // button has no record to pass. The record is read at the press, so the action gets the player
    // who is shown by then.
    template <void (*deed)(const ProfileData&)>
    void Do() {
        deed(GetScreen().GetProfileData());
    }
    // Takes no record, so it doesn't fit the template above.
    void LeaveClan() { ProfileActions::LeaveClan(); }

private:
    // A new fact needs three things: a member here, an entry in Fields so that it can be authored,
    // and a Raise in TriggerStates.
    struct States {
        YesNoEvent OpenedFromLeaderboard, MyProfileLoadedEvent, AreFriends, LocalPlayerInClan, InClan, InSameClan,
            CanInviteToClan, CanPromote, CanDemote, CanKick, IHaveClanActions, CanInviteToParty, CanKickFromParty,
            IHavePartyActions;
        static constexpr auto Fields() {
            return FieldList(Field<&States::OpenedFromLeaderboard>(), Field<&States::MyProfileLoadedEvent>(),
                             Field<&States::AreFriends>(), Field<&States::LocalPlayerInClan>(),
                             Field<&States::InClan>(), Field<&States::InSameClan>(), Field<&States::CanInviteToClan>(),
                             Field<&States::CanPromote>(), Field<&States::CanDemote>(), Field<&States::CanKick>(),
                             Field<&States::IHaveClanActions>(), Field<&States::CanInviteToParty>(),
                             Field<&States::CanKickFromParty>(), Field<&States::IHavePartyActions>());
        }
    };

    void OnCreate() override {
        // Accepts any arguments, so one handler fits events of different signatures.
        const auto refresh = [this](const auto&...) { Refresh(); };
        _changes = {SocialServer::OnNetworkSuccessEvent.Subscribe<&StatsPage::FollowAnswer>(this),
                    Storage::Friends->Friends.OnChangedEvent.Subscribe([this] {
                        // The redraw uses what is known locally and is immediate; FollowClan then
                        // checks whether the change calls for a new profile from the server.
                        Refresh();
                        FollowClan();
                    }),
                    Clans::OnMembersChanged.Subscribe<&StatsPage::FollowClan>(this),
                    AnswerEvents::OnClanMembersChanged.Subscribe<&StatsPage::FollowClan>(this),
                    Clans::OnLeaveClan.Subscribe<&StatsPage::OnLeftClan>(this),
                    Clans::OnRankChanged.Subscribe(refresh),
                    PartyModule::OnPartyJoinedEvent.Subscribe(refresh),
                    PartyModule::OnPlayerJoinedEvent.Subscribe(refresh),
                    PartyModule::OnPlayerLeftEvent.Subscribe(refresh),
                    PartyModule::OnLeavePartyEvent.Subscribe(refresh),
                    Storage::Account->OnUsernameChangedEvent.Subscribe([this](const std::string&) {
                        if (!IsWorking()) return;
                        // A finished renaming closes the view for it, and the profile is then
                        // asked for again, as the record still has the old name.
                        SetTab(_defaultView);
                        GetScreen().UpdatePlayerProfileData();
                    })};
    }

    // Raises the facts as they stand in the record, apart from the local player's own membership,
    // which is read from the storage. The flags must therefore be up to date before the call. The
    // own-profile event comes last, so what it triggers has the final say.
    void TriggerStates(const ProfileData& data) const {
        _states.OpenedFromLeaderboard.Raise(data.OpenedFromLeaderboard);
        _states.AreFriends.Raise(data.IsFriend);
        _states.LocalPlayerInClan.Raise(Storage::Clan->IsInClan());
        _states.InClan.Raise(data.HasClan());
        _states.InSameClan.Raise(data.InSameClan);
        _states.CanInviteToClan.Raise(data.CanInviteToClan);
        _states.CanPromote.Raise(data.CanPromoteInClan);
        _states.CanDemote.Raise(data.CanDemoteInClan);
        _states.CanKick.Raise(data.CanKickFromClan);
        _states.IHaveClanActions.Raise(data.IHaveClanActions);
        _states.CanInviteToParty.Raise(data.CanInviteToParty);
        _states.CanKickFromParty.Raise(data.CanKickFromParty);
        _states.IHavePartyActions.Raise(data.IHavePartyActions);
        _states.MyProfileLoadedEvent.Raise(data.IsSelf());
    }

    // Hears the success of every request, whoever sent it, and picks out those that change the
    // rank or membership of the player shown. The new state is taken from the request itself, so
    // the page changes without asking for the profile again.
    void FollowAnswer(const Request* request, const Response&) {
        if (!request) return;
        ProfileData& data = GetScreen().GetProfileData();
        // The ids are compared because the request may concern another member, whose new rank must
        // not end up in this record.
        if (const auto* change = request->As<ChangeClanRankRequest>(); change && change->PlayerId == data.PlayerId) {
            data.ClanRank = change->TargetRank;
            Refresh();
        }
        if (const auto* kick = request->As<KickPlayerFromClanRequest>(); kick && kick->PlayerId == data.PlayerId) {
            ShowWithoutClan();
        }
    }

    // Friends and the own clan's members tell who is in another clan by now. The profile has the rest of it.
    void FollowClan() {
        const ProfileData& data = GetScreen().GetProfileData();
        // Before the first record there is no id to look up, and the own profile learns of its
        // clan through the other handlers.
        if (data.PlayerId.empty() || data.IsSelf()) return;
        const auto idOf = [](const std::optional<ClanState>& clan) { return clan ? clan->Id : ""; };
        const auto player = Storage::Friends->GetFriendById(data.PlayerId);
        // Asks for the profile anew if the player's membership in the own clan no longer matches
        // the record, or if the friends list has another clan than the record. For a friend listed
        // in clan B whose record still says clan A, the second test holds. Comparing ids and not
        // whole clans avoids a request for each small change in a clan.
        if (Storage::Clan->IsInClan(data.PlayerId) != data.InSameClan ||
            (player && idOf(player->ClanState) != idOf(data.ClanState)))
            GetScreen().UpdatePlayerProfileData();
    }

    // On the own profile the clan disappears. On another's it stays, and only what the local
    // player may do there has to be worked out again.
    void OnLeftClan() { GetScreen().GetProfileData().IsSelf() ? ShowWithoutClan() : Refresh(); }

    void ShowWithoutClan() {
        GetScreen().GetProfileData().ClanState.reset();
        // The rank goes back to the lowest default together with the clan, so the flags that
        // Refresh works out don't rest on a rank in a clan that was left.
        GetScreen().GetProfileData().ClanRank = ClanRank::Member;
        Refresh();
    }

    // The flags have to be computed before Set, because TriggerStates raises them as it finds
    // them.
    void Refresh() {
        ProfileData& data = GetScreen().GetProfileData();
        data.SetStateBooleans();
        Set(data);
    }

    Ref<SceneObject> _changeIconView, _changeNameView, _defaultView;
    std::vector<Ref<SceneObject>> _selfContainers, _otherContainers;
    States _states;

    // The size has to keep up with the list in OnCreate: one entry more there doesn't compile,
    // while one fewer leaves an empty subscription.
    std::array<Subscription, 11> _changes;
};

// The instances of Do share one method name, so each is registered under a name of its own, by
// which the authored buttons find it.
const ObjectType<StatsPage> StatsPage::Type{
    "StatsPage",
    PageBase::Type,
    Required<&StatsPage::_changeIconView>(),
    Required<&StatsPage::_changeNameView>(),
    Required<&StatsPage::_defaultView>(),
    Field<&StatsPage::_selfContainers>(),
    Field<&StatsPage::_otherContainers>(),
    Field<&StatsPage::_states>(),
    Operation<&StatsPage::SetTab>(),
    Operation("AddFriend", &StatsPage::Do<ProfileActions::AddFriend>),
    Operation("ToggleFavoriteFriend", &StatsPage::Do<ProfileActions::ToggleFavoriteFriend>),
    Operation("RemoveFriend", &StatsPage::Do<ProfileActions::RemoveFriend>),
    Operation("InviteToParty", &StatsPage::Do<ProfileActions::InviteToParty>),
    Operation("KickFromParty", &StatsPage::Do<ProfileActions::KickFromParty>),
    Operation("InspectClan", &StatsPage::Do<ProfileActions::InspectClan>),
    Operation("InviteToClan", &StatsPage::Do<ProfileActions::InviteToClan>),
    Operation("PromoteInClan", &StatsPage::Do<ProfileActions::PromoteInClan>),
    Operation("DemoteInClan", &StatsPage::Do<ProfileActions::DemoteInClan>),
    Operation("KickFromClan", &StatsPage::Do<ProfileActions::KickFromClan>),
    Operation<&StatsPage::LeaveClan>(),
};

}  // namespace

}  // namespace Vantrell::Game
