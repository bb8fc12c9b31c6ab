/*
 * Runs the clans screen: it keeps the current context, asks the server for the own clan's data and
 * hands what the model holds to three routers, from which the views read. OnCreate settles the
 * context before OnStart subscribes to the model's news and sends the first requests. Answers and
 * events then lead to the Show methods, which read the model afresh each time. Joining and leaving
 * change the context as well, and ClanSceneComponent gives the parts of the screen their way to
 * it.
 */
#include "ui/social/clans/clans_screen.h"

#include "app/online/answer_events.h"
#include "app/online/social_server.h"
#include "app/screens/modal_dialogue.h"
#include "foundation/log.h"
#include "foundation/time/clock.h"
#include "model/messages/clans.h"
#include "model/messages/friends.h"
#include "model/social/clans.h"
#include "model/social/friends_state.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "ui/profile/profile_actions.h"
#include "ui/social/chat/chat.h"
#include "ui/social/clans/clan_inspect.h"
#include "widgets/labels/player_words.h"
#include "widgets/popups/float_message.h"

namespace Vantrell::Game {

namespace {

void CheckKickedMessage() {
    // Taking the message out of the model makes sure that it is shown once, though both the start
    // of the screen and OnLeave look for it.
    const auto kick = std::exchange(Storage::Clan->KickedMessage, std::nullopt);
    if (!kick) return;
    const std::string& name = kick->Player.Username;
    ModalDialogue::Show("CLANS/MODAL_KICKED_HEADER", "CLANS/MODAL_KICKED_DESC", ModalDialogue::DefaultAcceptButton(),
                        {}, {}, {}, {{"NAME", name.empty() ? "?" : VerbatimName(name)}});
    SocialServer::Instance().QueueRequest(Request(RequestTypes::Normal::ClearClanKickState));
}

}  // namespace

const ObjectType<ClansScreen> ClansScreen::Type{
    "ClansScreen",
    BaseScene::Type,
    Operation<&ClansScreen::Back>(),
    Operation<&ClansScreen::SuggestInvitees>(),
    Operation<&ClansScreen::OpenChat>(),
    Operation<&ClansScreen::InspectMyClan>(),
    Operation<&ClansScreen::LeaveClan>(),
};

void ClansScreen::OnCreate() {
    // Each visit to the screen starts with a new random banner, which the form for a new clan and
    // its showcase share through the model.
    Storage::Clan->RandomEmblem = Clans::GetRandomEmblem();
    // The exchange leaves default arguments behind, so this wish can't carry over to a later
    // opening.
    const ClanContext wanted = std::exchange(InWorld<ClansArguments>(), {}).Context;
    // MyClan is taken from membership alone. Someone who asked for it but is in no clan stays at
    // FindCreateBase.
    if (wanted != ClanContext::MyClan) _context = wanted;
    if (Storage::Clan->IsInClan()) _context = ClanContext::MyClan;
}

void ClansScreen::OnStart() {
    _subscriptions.push_back(Clans::OnJoinedClan.Subscribe([this] { OnJoin(); }));
    _subscriptions.push_back(Clans::OnLeaveClan.Subscribe([this] { OnLeave(); }));
    _subscriptions.push_back(AnswerEvents::OnClanDetailsChanged.Subscribe([this] { ShowDetails(); }));
    _subscriptions.push_back(AnswerEvents::OnClanMembersChanged.Subscribe([this] { ShowMembers(); }));
    _subscriptions.push_back(Clans::OnMembersChanged.Subscribe([this] { ShowInvitees(); }));
    _subscriptions.push_back(Storage::Friends->Friends.OnChangedEvent.Subscribe([this] { ShowInvitees(); }));
    _subscriptions.push_back(Clans::OnOutdated.Subscribe([this] { RefreshSoon(); }));
    // This comes after the subscriptions, because a player without a clan may join one while the
    // screen is open, and OnJoin then does what is left out here.
    if (!Storage::Clan->IsInClan()) return CheckKickedMessage();

    RequestAllMyClanInfo();
    SuggestInvitees();
    ShowMembers();
}

void ClansScreen::SetContext(ClanContext context) {
    _context = context;
    // Raised even if the context is the same, after it is stored, since listeners read it through
    // GetContext.
    OnContextChanged.Raise();
}

void ClansScreen::Back() {
    if (_context == ClanContext::FindOpenClan || _context == ClanContext::CreateNewClan)
        return SetContext(ClanContext::FindCreateBase);
    SceneManager::Unload(Scene::Clans);
}

// What is known is shown meanwhile.
void ClansScreen::RequestAllMyClanInfo() {
    AskForOwnClan();
    Clans& clan = *Storage::Clan;
    // The feed may be ten minutes old before it is asked for again, against one minute for details
    // and members. A feed that has never been set is asked for whatever the time.
    if (!clan.Events.IsSet || !IsNewEnough(clan.EventsAskedAt, TimeSpan::FromMinutes(10))) {
        clan.EventsAskedAt = Current<Clock>().Steady();
        SocialServer::Instance().QueueRequest(GetClanEventsRequest());
    }
    ShowDetails();
}

void ClansScreen::ShowDetails() { DetailsRouter.SetLiveData(Storage::Clan->MyClanDetails); }
void ClansScreen::ShowMembers() { MemberRouter.SetLiveData(CopyOwnClanMembers()); }

void ClansScreen::SuggestInvitees() {
    // Dropping the search result is what makes ShowInvitees fall back to the friends.
    _found.reset();
    ShowInvitees();
}

// Of a friend the model knows more than a search tells, such as who is online.
void ClansScreen::ShowInvitees() {
    const Clans& clan = *Storage::Clan;
    const auto isMember = [&](const auto& player) {
        // Either sign is enough: the player is in the own list of members, or the player's own
        // clan state names the same clan. The second helps while the list is still on its way.
        return clan.IsInClan(player->PlayerId) || (player->ClanState && clan.SameClan(player->ClanState->Id));
    };
    FriendList players = _found ? *_found : Storage::Friends->Friends.ToArray();
    // Only the suggested friends are filtered. Someone searched for by name stays in the list even
    // as a member.
    if (!_found) std::erase_if(players, isMember);
    for (auto& player : players) {
        // Replaces the pointer in this copy of the list only; _found keeps what the search gave.
        if (player->IsFriend()) player = Storage::Friends->GetFriendById(player->PlayerId);
    }
    InviteRunnersRouter.SetLiveData(std::move(players));
}

// The model has taken what concerns the own clan by now.
void ClansScreen::SuccessCallback(const Request*, const Response& response) {
    if (const auto* answer = response.As<GetClanDetailsResponse>()) {
        // Details of other clans can be answered here too, and they must not appear as the own
        // clan's.
        if (answer->Details && Storage::Clan->SameClan(answer->Details->ClanState.Id)) ShowDetails();
    } else if (response.As<EditClanResponse>()) {
        ShowDetails();
    } else if (const auto* found = response.As<PlayerSearchResponse>()) {
        if (found->Matches.empty()) {
            // An empty result leaves the list as it was. The message is held back while another
            // screen lies in front.
            if (IsInFront()) FloatMessageScene::Load("SOCIAL/NO_SEARCH_RESULTS");
            return;
        }
        // Starts an empty list, so that a new search replaces the last one instead of adding to
        // it.
        _found.emplace();
        for (const Friend& player : found->Matches) _found->push_back(std::make_shared<Friend>(player));
        ShowInvitees();
    }
}

// Several news make one request.
void ClansScreen::RefreshSoon() {
    constexpr float secondsToGather = 0.3f;
    // News during the wait neither restarts nor lengthens it: events at 0, 0.1 and 0.2 seconds
    // lead to one refresh at 0.3.
    if (_refresh.IsAlive()) return;
    _refresh = CallAfter(*this, secondsToGather, [this] {
        // The player may have left the clan during the wait.
        if (Storage::Clan->IsInClan()) RequestAllMyClanInfo();
    });
}

void ClansScreen::OnJoin() {
    RequestAllMyClanInfo();
    SuggestInvitees();
    SetContext(ClanContext::MyClan);
}

void ClansScreen::OnLeave() {
    // Both routers are emptied before the context changes, so that views which react to it don't
    // find the old clan.
    DetailsRouter.SetLiveData({});
    MemberRouter.SetLiveData({});
    SetContext(ClanContext::FindCreateBase);
    CheckKickedMessage();
}

// The player may have come here from the chat, which then lies hidden below.
void ClansScreen::OpenChat() {
    if (SceneManager::IsSceneLoaded(Scene::Chat)) SceneManager::Unload(Scene::Chat);
    Chat::Load(Chat::Category::Clan);
}

void ClansScreen::InspectMyClan() {
    if (Storage::Clan->IsInClan()) ClanInspect::Load(Storage::Clan->State->Id);
}

void ClansScreen::LeaveClan() { ProfileActions::LeaveClan(); }

// A derived type that overrides OnCreate has to call this one, or its ClanScene stays unset. Those
// that use ClanScene without a check, as in OnStart, rely on being disabled here when there is no
// screen.
void ClanSceneComponent::OnCreate() {
    ClanScene = BaseScene::TryGetScene<ClansScreen>();
    if (ClanScene) return;
    Core::Log::Loggers::Clan.Error("ClanStateManager could not find Clans scene");
    SetEnabled(false);
}

}  // namespace Vantrell::Game
