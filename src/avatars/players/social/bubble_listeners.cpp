/*
 * Turns changes in friends, friend requests, party invites and the Elites window into bubbles on
 * screen. The base class switches its bubble off when enabled and then calls Listen, in which a
 * subclass subscribes or starts its routine. News that passes the subclass's checks goes through
 * Announce, is filled in by chained setters and ends with Show. HeardNews is shared through the
 * world, so a listener on a new screen carries on from what earlier ones have already told.
 */
#include "avatars/players/social/bubble_listeners.h"

#include <algorithm>

#include "app/party/party_module.h"
#include "app/screens/scene_manager.h"
#include "avatars/players/social/invitations.h"
#include "foundation/text/numbers.h"
#include "foundation/time/clock.h"
#include "model/account/game_settings.h"
#include "model/account/player_account.h"
#include "model/hooks.h"
#include "model/items/animals.h"
#include "model/season/game_mode_storage.h"
#include "model/social/friends_state.h"
#include "model/storage.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"
#include "platform/touch/touch_input.h"
#include "widgets/labels/player_words.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

namespace {

constexpr std::string_view elitesShownAtKey = "TIMESTAMP_ELITES_BUBBLES_SHOWN";

// What outlasts the screens.
struct HeardNews {
    // A reference here can be empty, which OnDisable allows for when it clears the list.
    std::vector<Ref<FriendOnlineBubbleListener>> friendListeners;  // in the order in which they were enabled
    // The ids found online by the last check that got past its guards, compared with the next one
    // to find who is new.
    std::vector<std::string> friendsOnline;
    bool hasCheckedFriends = false, hasCheckedQuestions = false;
};

// A set flag means that dropdowns are switched off, hence the negation.
bool WantsDropdowns() { return !Storage::Account->GetNotificationSetting(NotificationSetting::SocialDropdowns); }

Sprite* IconOf(const Friend& player) { return QelmSpriteMapper::Instance().GetPlayerIcon(player.Picture); }

// A window that began at 5000 is new if the last showing was at 4000, but not if it was at 6000,
// so one showing silences the rest of that window. A missing cycle preference reads as -1 and so
// counts as not having joined.
bool HasNewPlayWindowOpened(int64_t lastShownAt) {
    const GameModeStorage& elites = *Storage::GameModeStorage;
    const Utils::TimeWindow window = elites.GetElitesPlayWindow();
    return window.IsTimeWindowActive() && window.GetStartTimeMillisUtc() >= lastShownAt &&
           Storage::Animals->HasEliteAnimal() &&
           ReadPreference<int>("LAST_ELITES_CYCLE_JOINED", -1) == elites.ElitesCycleTimeData.ElitesCycleNumber;
}

// Runs when the bubble is accepted, which can be well after it appeared, so the loaded scenes are
// looked at here and not when it is announced.
void JoinElites() {
    if (SceneManager::IsSceneLoaded(Scene::PreGame)) return;  // a search that has just begun keeps its mode
    SceneManager::UnloadAllExcept({Scene::MainMenu});
    Storage::GameSettings->SetGameMode(Qelm::GameMode::Elites);
    Current<Hooks>().RefreshElitesNotification();
}

}  // namespace

const ObjectType<BubbleListener> BubbleListener::Type{
    "BubbleListener",
    Required<&BubbleListener::_bubble>(),
    Operation<&BubbleListener::Hide>(),
};

const ObjectType<FriendOnlineBubbleListener> FriendOnlineBubbleListener::Type{"FriendOnlineBubbleListener",
                                                                              BubbleListener::Type};

const ObjectType<SocialInviteActionBubbleListener> SocialInviteActionBubbleListener::Type{
    "SocialInviteActionBubbleListener", BubbleListener::Type};

const ObjectType<JoinElitesBubbleListener> JoinElitesBubbleListener::Type{
    "JoinElitesBubbleListener",
    BubbleListener::Type,
    Field<&JoinElitesBubbleListener::_icon>(),
};

// The bubble is switched off before Listen, because Listen may announce something at once and the
// reverse order would hide it again.
void BubbleListener::OnEnable() {
    _bubble->GetObject()->SetActive(false);
    Listen();
}

// The search covers the listeners on the same object, this one among them, so it has to skip
// itself.
BubbleListener* BubbleListener::FindSpeakingNeighbour() const {
    for (BubbleListener* neighbour : GetComponents<BubbleListener>()) {
        if (neighbour != this && neighbour->IsSpeaking()) return neighbour;
    }
    return nullptr;
}

// Whether a neighbour may be interrupted is for the caller to decide: friends and Elites look for
// a speaking neighbour first, questions don't. Nothing appears until the caller ends its chain
// with Show.
PopupBubble& BubbleListener::Announce() {
    if (const BubbleListener* neighbour = FindSpeakingNeighbour()) neighbour->_bubble->ForceHide();
    TouchInput::Get().NoteOpening(_bubble->GetObject());
    PlayUiSound("NotificationSocial");
    return _bubble->Refresh();
}

// A friend has come

void FriendOnlineBubbleListener::Listen() {
    HeardNews& heard = InWorld<HeardNews>();
    // Must come before CheckFriends, which reads the last entry of this list and would otherwise
    // find it empty or ending in another listener.
    heard.friendListeners.emplace_back(this);
    _news.push_back(Storage::Friends->Friends.OnChangedEvent.Subscribe([this] { CheckFriends(); }));
    // Just the first listener of the world checks at once. Later ones wait for a change, since the
    // remembered ids are still good.
    if (!std::exchange(heard.hasCheckedFriends, true)) CheckFriends();
}

// With this one gone, the listener enabled before it is last in the list again and takes over the
// announcements.
void FriendOnlineBubbleListener::OnDisable() {
    BubbleListener::OnDisable();
    std::erase_if(InWorld<HeardNews>().friendListeners,
                  [this](const FriendOnlineBubbleListener* listener) { return !listener || listener == this; });
}

// If A was online before and now A, B and C are, with B in the party, all three are remembered and
// C is shown. Several newcomers in one check yield one bubble, for the first in the list.
void FriendOnlineBubbleListener::CheckFriends() {
    HeardNews& heard = InWorld<HeardNews>();
    // Returning before the ids are replaced means that friends who come while dropdowns are off
    // still count as new at the first check after they are switched on.
    if (heard.friendListeners.back() != this || !WantsDropdowns()) return;
    // Starting from an empty list drops those who went offline, so their return is news again.
    const std::vector<std::string> before = std::exchange(heard.friendsOnline, {});
    const Friend* firstNew = nullptr;
    for (const auto& player : Storage::Friends->Friends) {
        if (!player->IsOnline()) continue;
        heard.friendsOnline.push_back(player->PlayerId);
        const bool isNew = std::ranges::count(before, player->PlayerId) == 0;
        if (!firstNew && isNew && !PartyModule::IsPlayerInParty(player->PlayerId)) firstNew = player.get();
    }
    // The ids are already stored, so news held back by a speaking neighbour isn't made up for
    // later.
    if (firstNew && !FindSpeakingNeighbour()) Show(*firstNew);
}

void FriendOnlineBubbleListener::Show(const Friend& player) {
    const TermParameters names{{"PLAYER", VerbatimName(player.Username)},
                               {"CODE", std::to_string(player.UsernameCode)}};
    PopupBubble& bubble = Announce().SetTitleTerm().SetDescriptionTerm().SetIcon(IconOf(player));
    bubble.SetTitleParams(names).SetDescriptionParams(names);
    // A member who doesn't lead the party gets the bubble without the invite action.
    if (!PartyModule::InParty() || PartyModule::IsPartyLeader()) {
        // The id is copied, as the action may run after the reference to the friend has ended.
        bubble.SetOptionAction([id = player.PlayerId] { PartyModule::Instance().InviteFriendToParty(id); });
    }
    bubble.Show();
}

// Somebody asks

void SocialInviteActionBubbleListener::Listen() {
    using Self = SocialInviteActionBubbleListener;
    FriendsState::List& requests = Storage::Friends->FriendRequests;
    Utils::CallbackList<PartyInvite>& invites = Storage::Party->Invites;
    _context = {};  // it may have been answered while nobody listened
    // Questions that were waiting before the first listener came are raised once. A friend request
    // goes first, and MayAsk then turns the invite away while that bubble is speaking.
    if (!std::exchange(InWorld<HeardNews>().hasCheckedQuestions, true)) {
        if (requests.Count() > 0) OnFriendRequest(requests[0]);
        if (invites.Count() > 0) OnPartyInvite(invites[0]);
    }

    _news.push_back(requests.OnItemAdded.Subscribe<&Self::OnFriendRequest>(this));
    _news.push_back(invites.OnItemAdded.Subscribe<&Self::OnPartyInvite>(this));
    // Friends are compared by value, so another object for the same sender matches too. If the
    // context holds an invite or nothing, the pointer is null and the bubble stays.
    _news.push_back(requests.OnItemRemoved.Subscribe([this](const std::shared_ptr<Friend>& sender) {
        const auto* asking = std::get_if<std::shared_ptr<Friend>>(&_context);
        if (!asking || !sender || **asking != *sender) return;
        _context = {};
        Hide();
    }));
    // Wrapping the invite in the variant makes a context of another kind compare as different.
    _news.push_back(invites.OnItemRemoved.Subscribe([this](const PartyInvite& invite) {
        if (_context != decltype(_context)(invite)) return;
        _context = {};
        Hide();
    }));
}

// A question that has left the screen unanswered keeps nobody else from asking; it waits in the inbox.
bool SocialInviteActionBubbleListener::MayAsk() const {
    // An empty context admits the next question even if the bubble still counts as speaking,
    // because the last one has been settled.
    return (std::holds_alternative<std::monostate>(_context) || !IsSpeaking()) && WantsDropdowns();
}

void SocialInviteActionBubbleListener::OnFriendRequest(const std::shared_ptr<Friend>& sender) {
    if (!sender || !MayAsk()) return;
    _context = sender;
    // The actions hold their own shared pointer, which keeps the sender alive after the request
    // has left the list.
    Announce()
        .SetTitleTerm("SOCIAL/FRIEND_REQUEST")
        .SetTitleParam("PLAYER", VerbatimName(sender->Username))
        .SetIcon(IconOf(*sender))
        .SetActions([=] { AcceptFriendRequest(sender); }, [=] { RejectFriendRequest(sender); }, {})
        .Show();
}

// The name comes from the invite itself, since the inviter needn't be a friend. The icon is known
// for friends alone.
void SocialInviteActionBubbleListener::OnPartyInvite(const PartyInvite& invite) {
    if (!MayAsk()) return;
    _context = invite;
    const FriendsState& friends = *Storage::Friends;
    const TermParameters name{{"PLAYER", VerbatimName(invite.InviterUsername)}};
    Announce()
        .SetTitleTerm("SOCIAL/PARTY_INVITE")
        .SetTitleParams(name)
        .SetDescriptionTerm("SOCIAL/PARTY_INVITE_SUBTEXT")
        .SetDescriptionParams(name)
        .SetIcon(friends.IsFriend(invite.PlayerId) ? IconOf(*friends.GetFriendById(invite.PlayerId)) : nullptr)
        .SetActions([=] { AcceptPartyInvite(invite); }, [=] { RejectPartyInvite(invite); }, {})
        .Show();
}

// The Elites are open

Routine JoinElitesBubbleListener::AwaitPlayWindow() {
    const int64_t lastShownAt = ParseNumber<int64_t>(ReadPreference<std::string>(elitesShownAtKey)).value_or(0);
    const auto isChoosing = [] { return SceneManager::IsSceneLoaded(Scene::GameModes); };
    // The conditions are tested together, so a window that closes while the player is choosing a
    // mode or a neighbour speaks isn't announced. The routine ends after one window, and the next
    // needs the listener to be enabled again.
    co_await Until(
        [=, this] { return HasNewPlayWindowOpened(lastShownAt) && !isChoosing() && !FindSpeakingNeighbour(); });

    // Written before the mode is looked at, so the window counts as told even when no bubble
    // follows.
    WritePreference(elitesShownAtKey, std::to_string(UnixNow()));
    const bool areChosen = Storage::GameSettings->GameMode() == Qelm::GameMode::Elites;
    WritePreference(GameSettings::HasHadElitesSelectedKey, areChosen);
    if (areChosen) co_return;  // their own panel tells it
    Announce()
        .SetTitleTerm("MENU/ELITES_NOTIFICATION_STARTED_HEADER")
        .SetDescriptionTerm("MENU/ELITES_NOTIFICATION_STARTED")
        .SetIcon(_icon)
        .SetAcceptAction(JoinElites)
        .Show();
    Current<Hooks>().RefreshElitesNotification();
}

}  // namespace Vantrell::Game
