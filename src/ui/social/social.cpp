/*
 * Runs the screen with the pages for friends and inbox. Load passes the wanted page on as
 * SocialArguments; OnCreate first chooses a page by itself, and OnStart then lets the wish
 * override it. ShowCategory switches the pages, and its event keeps the SocialTabButtons in step.
 * Answers from the server arrive in SuccessCallback and are handed on by their type.
 */
#include "ui/social/social.h"

#include "app/online/social_server.h"
#include "app/screens/modal_dialogue.h"
#include "app/services/analytic_call.h"
#include "foundation/text/durations.h"
#include "model/hooks.h"
#include "model/messages/friends.h"
#include "model/messages/profiles.h"
#include "platform/objects/object_fields.h"
#include "ui/animals/shown_animal.h"
#include "ui/profile/report_scene.h"
#include "ui/social/category.h"
#include "ui/social/chat/chat.h"
#include "ui/social/friends/friend_profile.h"
#include "ui/social/friends/friend_search.h"
#include "widgets/badges/notification_factory.h"
#include "widgets/button/qelm_button.h"
#include "widgets/labels/mobile_keyboard_controller.h"
#include "widgets/popups/popup.h"

namespace Vantrell::Game {

namespace {

bool IsAnythingWaitingInTheInbox() {
    using enum NotificationFlags;
    // The four counts are summed, so a single entry of one kind is enough. Messages count only
    // while unread.
    return NotificationFactory::GetNotificationCount(DirectMessages | FriendRequests | PartyInvites | ClanInvites) > 0;
}

// The screen of reports has asked. Who has closed it meanwhile is done with it.
void FollowReportStatus(const ReportStatus& status) {
    // A missing number counts as 0 and so leads to the dialogue.
    if (!SceneManager::IsSceneLoaded(Scene::Report) || status.RemainingReports.value_or(0) > 0) return;
    // Turns milliseconds into seconds: 90000 gives 90. A missing time gives a wait of 0.
    const std::string wait = Utils::StringUtils::FormatTime(status.TimeToNextUnlock.value_or(0) / 1000, true);
    ModalDialogue::Show("REPORT/NO_MORE_REPORTS_HEADER", "REPORT/NO_MORE_REPORTS_BODY",
                        ModalDialogue::DefaultAcceptButton(), {}, {}, {}, {{"TIME", wait}},
                        ModalDialogue::Style::White);
}

}  // namespace

const ObjectType<Social> Social::Type{
    "Social",
    BaseScene::Type,
    Required<&Social::_friends>(),
    Required<&Social::_inbox>(),
    Field<&Social::_category>(),
    Required<&Social::_friendProfile>(),
    Required<&Social::_friendSearch>(),
    Required<&Social::_popup>(),
    Operation<&Social::Close>(),
};

bool Social::Load(SocialCategory category, bool additive) {
    return OpenScreen(SocialArguments{category}, additive ? LoadMode::Additive : LoadMode::Single);
}

void Social::Close() { SceneManager::Unload(Scene::Friends); }

void Social::OnCreate() {
    _popup->SetDefaultAction([this] { Close(); });
    // _category still has its value from the scene's data here, or Friends by default. It goes
    // through ShowCategory too, so that both pages' active flags are set to match it.
    ShowCategory(IsAnythingWaitingInTheInbox() ? SocialCategory::Inbox : _category);
    SocialServer::Instance().SendRequest(GetDirectMessageInboxRequest());
    SocialServer::Instance().SendPlayerStateUpdate(PlayerOnlineState::Social);
    BaseAnalyticCall::LogEvent("enter_social", LogOnce::Yes);
}

// The wish counts once, so that it doesn't hold for a later link that names the scene alone.
void Social::OnStart() {
    const SocialCategory wanted = std::exchange(InWorld<SocialArguments>(), {}).Category;
    // None leaves the page that OnCreate has chosen.
    if (wanted != SocialCategory::None) ShowCategory(wanted);
}

void Social::OnDestroy() { ReportBackInMenu(); }

// A value other than Friends and Inbox hides both pages.
void Social::ShowCategory(SocialCategory category) {
    _friends->SetActive(category == SocialCategory::Friends);
    _inbox->SetActive(category == SocialCategory::Inbox);
    // Stored before the event, so that a listener that asks GetCurrentCategory gets the new page.
    _category = category;
    OnCategoryChangedEvent.Raise(category);
}

// The inbox needs no word: its sections follow the model.
void Social::SuccessCallback(const Request*, const Response& response) {
    // Answers of types not named here are passed over.
    if (const auto* details = response.As<GetPlayerDetailsResponse>()) {
        // The id goes along because the answer may concern another player than the one shown by
        // now.
        _friendProfile->CacheOutfit(details->PlayerId, details->Outfit);
    } else if (const auto* found = response.As<PlayerSearchResponse>()) {
        _friendSearch->OnResultsReceived(found->Matches);
    } else if (const auto* reports = response.As<RequestRemainingReportsResponse>()) {
        // If the answer has no status, a default one takes its place, and FollowReportStatus
        // decides from that.
        FollowReportStatus(reports->CurrentReportStatus.value_or(ReportStatus()));
    }
}

// For scene files: beside a tab of that screen.
class SocialTabButton final : public Component {
public:
    static const ObjectType<SocialTabButton> Type;

    void OnClick() {
        // _scene is null if OnStart found no Social screen, and a press then does nothing.
        if (_scene) _scene->ShowCategory(_tab);
    }

private:
    void OnStart() override {
        _scene = BaseScene::TryGetScene<Social>();
        if (!_scene) return SetEnabled(false);
        // The event tells only of changes after the subscription, so the present page is read
        // first. Otherwise the tab would stay undrawn until the next switch.
        UpdateGraphic(_scene->GetCurrentCategory());
        _changes = _scene->OnCategoryChangedEvent.Subscribe<&SocialTabButton::UpdateGraphic>(this);
    }

    void UpdateGraphic(SocialCategory shown) {
        if (auto* button = GetComponent<QelmButton>())
            shown == _tab ? button->ToggleSelect() : button->ToggleDeselect();
    }

    // Has to be set in the object's data: a press with None would hide both pages.
    SocialCategory _tab = SocialCategory::None;
    Ref<Social> _scene;
    Subscription _changes;
};

const ObjectType<SocialTabButton> SocialTabButton::Type{
    "SocialTabButton",
    Field<&SocialTabButton::_tab>(),
    Operation<&SocialTabButton::OnClick>(),
};

// To be called once per run: nothing here looks for an existing keyboard, so a second call would
// make another one that outlasts scene loads.
void ConnectSocialToModel(Hooks& hooks) {
    hooks.InClanChat = Chat::InClanChat;
    SceneObject* keyboard = SceneObject::Create("MobileKeyboard");
    keyboard->SurviveSceneLoads();
    keyboard->AddComponent<MobileKeyboardController>();
}

}  // namespace Vantrell::Game
