/*
 * Runs the page of one clan, whose id comes with the screen's arguments. For the player's own clan
 * it shows what Storage::Clan holds and follows its changes; for another it asks the server, and
 * the answers arrive in SuccessCallback and ErrorCallback. Both ways end in the two routers, which
 * the views of the page read. Details pass through SetClanDetails, which swaps the spinner for the
 * pages and lets ShowDoor set the join button. JoinClan checks the refusal once more, lets one
 * request out at a time, and a success ends in OnJoined.
 */
#include "ui/social/clans/clan_inspect.h"

#include "app/online/answer_events.h"
#include "app/online/social_server.h"
#include "foundation/log.h"
#include "model/account/player_account.h"
#include "model/items/animals.h"
#include "model/messages/clans.h"
#include "model/social/clans.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "ui/profile/report_scene.h"
#include "ui/social/clans/clan_words.h"
#include "ui/social/clans/clans_screen.h"
#include "widgets/button/qelm_button.h"
#include "widgets/popups/float_message.h"

namespace Vantrell::Game {

const ObjectType<ClanInspect> ClanInspect::Type{
    "ClanInspect",
    BaseScene::Type,
    Required<&ClanInspect::_joinButton>(),
    Required<&ClanInspect::_joinButtonLocalize>(),
    Required<&ClanInspect::_pages>(),
    Required<&ClanInspect::_spinner>(),
    Required<&ClanInspect::_unreachable>(),
    Operation<&ClanInspect::JoinClan>(),
    Operation<&ClanInspect::ReportClan>(),
};

void ClanInspect::Load(std::string clanId) {
    // An open page has its id since OnCreate and doesn't change it, so another clan needs a new
    // page.
    if (SceneManager::IsSceneLoaded(Scene::Inspect_Clan)) SceneManager::Unload(Scene::Inspect_Clan);
    OpenScreen(ClanInspectArguments{std::move(clanId)});
}

void ClanInspect::OnCreate() { _clanId = ArgumentsOf<ClanInspectArguments>().ClanToInspect; }

void ClanInspect::OnStart() {
    SocialServer& server = SocialServer::Instance();
    // Stays off until there are details; ShowDoor then decides.
    _joinButton->SetIsInteractable(false);
    _subscriptions.push_back(SocialServer::OnRequestLost.Subscribe([this](const Request& lost) { OnLost(lost); }));
    if (Storage::Clan->SameClan(_clanId)) {
        // Asked although the stored data is shown at once below, so that the page is also brought
        // up to date.
        AskForOwnClan();
        _subscriptions.push_back(Clans::OnOutdated.Subscribe([] { AskForOwnClan(); }));
        for (Event<>* change : {&AnswerEvents::OnClanDetailsChanged, &AnswerEvents::OnClanMembersChanged})
            _subscriptions.push_back(change->Subscribe([this] { ShowOwnClan(); }));
        // The page's subscriptions are those for the own clan, so after leaving it is opened anew
        // instead of being changed in place. The handler has its own copy of the id, since Load
        // unloads this page before it opens the next.
        _subscriptions.push_back(Clans::OnLeaveClan.Subscribe([clanId = _clanId] { Load(clanId); }));
        return ShowOwnClan();
    }
    // An invitation that comes or goes can change whether the player may join.
    _subscriptions.push_back(Storage::Clan->ClanInvites.OnChangedEvent.Subscribe([this] { ShowDoor(); }));
    // No question is asked without an id or a connection, so the spinner has to be taken away
    // here.
    if (_clanId.empty() || !server.IsConnectedAndAuthenticated()) return ShowUnreachable();
    AskForClan();
}

void ClanInspect::AskForClan() {
    _details.Ask(GetClanDetailsRequest::CreateGetClanDetails(_clanId));
    _members.Ask(GetClanMembersRequest{_clanId});
}

void ClanInspect::ShowOwnClan() {
    // The events tell of whatever clan the player is in now, which may no longer be the one on
    // this page.
    if (!Storage::Clan->SameClan(_clanId)) return;
    SetClanDetails(Storage::Clan->MyClanDetails);
    MembersRouter.SetLiveData(CopyOwnClanMembers());
}

void ClanInspect::SetClanDetails(const RoutedClan& details) {
    // Drops details of another clan, so that a late or foreign answer can't replace what the page
    // is about.
    if (!details || details->ClanState.Id != _clanId) return;
    // Has to come before ShowDoor, which reads the details back from the router.
    DetailsRouter.SetLiveData(details);
    _spinner->SetActive(false);
    _unreachable->SetActive(false);
    _pages->SetActive(true);
    ShowDoor();
}

void ClanInspect::ShowDoor() {
    // Invitations can change before the details are there, and FindRefusal dereferences them
    // unchecked.
    if (!DetailsRouter.Get()) return;
    const auto refusal = FindRefusal();
    _joinButton->SetIsInteractable(!refusal);
    _joinButtonLocalize->SetTerm(ClanDoorTerm(refusal));
}

void ClanInspect::ShowUnreachable() {
    _spinner->SetActive(false);
    // If details are there already, a failed refresh leaves the pages in view.
    _unreachable->SetActive(!DetailsRouter.Get());
}

void ClanInspect::SuccessCallback(const Request* request, const Response& response) {
    // Whose members an answer holds is read from the request, so members without their request are
    // ignored.
    const auto* asked = request ? request->As<GetClanMembersRequest>() : nullptr;
    if (const auto* answer = response.As<GetClanDetailsResponse>()) {
        SetClanDetails(answer->Details);
    } else if (const auto* members = response.As<GetClanMembersResponse>(); members && asked) {
        if (asked->ClanId == _clanId) return MembersRouter.SetLiveData(members->ClanMembers);
        Core::Log::Loggers::Game.Info("Inspect clan members request response is not for the clan we are inspecting");
    } else if (response.As<JoinOpenClanResponse>() || response.As<AcceptClanResponse>()) {
        OnJoined();
    }
}

void ClanInspect::ErrorCallback(const Request* request, const Response&) {
    if (!request) return;
    // Failed details make the page unreachable; failed members don't.
    if (const auto* asked = request->As<GetClanDetailsRequest>(); asked && asked->ClanId == _clanId) ShowUnreachable();
    if (!request->As<JoinOpenClanRequest>() && !request->As<AcceptClanRequest>()) return;
    _isJoining = false;
    AskForClan();  // whose door has changed
}

// Whether it was heard tells the next login.
void ClanInspect::OnLost(const Request& lost) {
    // No answer will come to clear the flag, and while it is set JoinClan returns at once.
    if (lost.As<JoinOpenClanRequest>() || lost.As<AcceptClanRequest>()) _isJoining = false;
}

// After a race the player stays with its results.
void ClanInspect::OnJoined() {
    _isJoining = false;
    if (SceneManager::IsSceneLoaded(Scene::PostGame)) {
        // The page stays open here, so the button is switched off and tells the outcome itself.
        _joinButton->SetIsInteractable(false);
        return _joinButtonLocalize->SetTerm("SHARED/JOINED");
    }
    SceneManager::UnloadAllExcept({Scene::MainMenu});
    ClansScreen::Load(ClanContext::MyClan);
}

std::optional<ClanInvite> ClanInspect::FindInvitation() const {
    for (const ClanInviteDetails& invitation : Storage::Clan->ClanInvites) {
        if (invitation.ClanState.Id == _clanId) return ClanInvite::For(invitation);
    }
    return {};
}

std::optional<JoinRefusal> ClanInspect::FindRefusal() const {
    const ClanDetails& clan = *DetailsRouter.Get();
    // The first braces hold what the clan demands, the second what the player brings.
    return FindJoinRefusal({clan.Open, clan.TrophiesRequiredToJoin, clan.NumberOfMembers},
                           {.HasUnlockedClans = Storage::Account->HasUnlockedClans,
                            .IsMember = Storage::Clan->SameClan(_clanId),
                            .IsInAClan = Storage::Clan->IsInClan(),
                            .IsInvited = FindInvitation().has_value(),
                            .Trophies = Storage::Animals->GetSumTrophies()});
}

void ClanInspect::JoinClan() {
    if (!DetailsRouter.Get() || _isJoining) return;
    // Checked again at the tap, since trophies, invitations or membership may have changed after
    // ShowDoor last ran.
    if (const auto refusal = FindRefusal()) return FloatMessageScene::Load(ClanRefusalTerm(*refusal));
    _isJoining = true;
    if (DetailsRouter.Get()->Open) return SocialServer::Instance().QueueRequest(JoinOpenClanRequest{_clanId});
    // Dereferencing relies on the check above: a closed clan has to be refused to a player without
    // an invitation.
    SocialServer::Instance().QueueRequest(AcceptClanRequest{*FindInvitation()});
}

void ClanInspect::ReportClan() {
    if (!DetailsRouter.Get()) return Core::Log::Loggers::Clan.Info("No clan in inspect scene to report");
    ReportScene::LoadReportClan(DetailsRouter.Get()->ClanState);
}

}  // namespace Vantrell::Game
