// For scene files: what a party of two has won together, shown while it is about to race as a team.
#include "app/online/social_server.h"
#include "app/party/party_module.h"
#include "avatars/players/bars/trophy_bar.h"
#include "model/account/game_settings.h"
#include "model/match/teams_state.h"
#include "model/messages/profiles.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "ui/match/lobby/party_changes.h"
#include "ui/match/search/team_name.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {

class DuosTeamInfo final : public Component {
public:
    static const ObjectType<DuosTeamInfo> Type;

    static inline Event<> OnPopupShow, OnPopupHide;  // a moment after the panel has begun to move

private:
    void OnEnable() override {
        _subscriptions = FollowPartyAndMode([this] { CheckShowDuosTeamInfoPanel(); });
        _subscriptions.push_back(Storage::Teams->OnTeamChangeEvent.Subscribe([this](const Team&) { ShowTeam(); }));

        // The record is asked for with the invitation, so that it is there when the friend is.
        _subscriptions.push_back(PartyModule::OnFriendInviteSentEvent.Subscribe(RequestTeamInfoInitially));
        _subscriptions.push_back(Storage::Party->Invites.OnItemAdded.Subscribe(
            [](const PartyInvite& invite) { RequestTeamInfoInitially(invite.PlayerId); }));
    }
    void OnDisable() override { _subscriptions.clear(); }
    void OnStart() override {
        _content->SetActive(false);
        CheckShowDuosTeamInfoPanel();
    }

    static void RequestTeamInfoInitially(const std::string& teammateId) {
        SocialServer::Instance().SendRequest(GetTeamInfoForPopupRequest{teammateId});
    }

    static const Party* FindDuo() {
        const Party* party = PartyModule::TryGetParty();
        return party && party->Count() == 2 && Storage::GameSettings->IsTeamGameMode() ? party : nullptr;
    }

    void CheckShowDuosTeamInfoPanel() {
        const bool shows = FindDuo() != nullptr;
        CallAfter(*this, 0.1f, [shows] { (shows ? OnPopupShow : OnPopupHide).Raise(); });
        _closeSequencer->CompleteCurrentSequence();
        if (!shows) {
            if (_content->IsActiveSelf()) _closeSequencer->Play();
            return;
        }
        _content->SetActive(true);
        for (SceneObject* bubble : {_winsInfoBubble, _trophiesInfoBubble}) bubble->SetActive(false);
        ShowTeam();
    }

    // Two who never raced together have no record, and see zeros.
    void ShowTeam() {
        const Party* duo = FindDuo();
        if (!duo) return;
        const Team* known = Storage::Teams->GetTeam(duo->GetPlayerIds());
        const Team team = known ? *known : Team();
        _teamNameText->SetText(GetTeamName(duo->Players[0].username(), duo->Players[1].username()));
        _bar->SetStanding(std::max(team.Rank, 1), team.Medals);
        _bestMedalsAmount->SetText(std::to_string(team.BestMedals));
        _winsAmount->SetText(std::to_string(team.Wins));
    }

    Ref<SceneObject> _content, _winsInfoBubble, _trophiesInfoBubble;
    Ref<Text> _teamNameText, _bestMedalsAmount, _winsAmount;
    Ref<PlayerTrophyBar> _bar;
    Ref<Core::Sequencer> _closeSequencer;  // ends by hiding the content

    std::vector<Subscription> _subscriptions;
};

const ObjectType<DuosTeamInfo> DuosTeamInfo::Type{
    "DuosTeamInfo",
    Required<&DuosTeamInfo::_content>(),
    Required<&DuosTeamInfo::_winsInfoBubble>(),
    Required<&DuosTeamInfo::_trophiesInfoBubble>(),
    Required<&DuosTeamInfo::_teamNameText>(),
    Required<&DuosTeamInfo::_bestMedalsAmount>(),
    Required<&DuosTeamInfo::_winsAmount>(),
    Required<&DuosTeamInfo::_bar>(),
    Required<&DuosTeamInfo::_closeSequencer>(),
};

// A button that can't be used while the team's panel is open. Put it on an object that stays active.
class AddFriendButton final : public Component {
public:
    static const ObjectType<AddFriendButton> Type;

private:
    void OnEnable() override {
        if (!_target) _target = GetComponent<QelmButton>();
        if (!_target) return;
        _shows = DuosTeamInfo::OnPopupShow.Subscribe([this] { _target->SetIsInteractable(false); });
        _hides = DuosTeamInfo::OnPopupHide.Subscribe([this] { _target->SetIsInteractable(true); });
    }
    void OnDisable() override {
        _shows.End();
        _hides.End();
    }

    Ref<QelmButton> _target;  // none: the one beside it
    Subscription _shows, _hides;
};

const ObjectType<AddFriendButton> AddFriendButton::Type{"AddFriendButton", Field<&AddFriendButton::_target>()};

}  // namespace Vantrell::Game
