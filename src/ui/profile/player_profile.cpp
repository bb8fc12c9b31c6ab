/*
 * Carries a profile from the request to the pages. Load leaves arguments for the new screen,
 * OnCreate takes the player's id from them, and OnStart asks the server or, when not
 * authenticated, shows what is at hand. Profile and teams are separate answers that may come in
 * either order; both end in _data, and the two ready flags tell which has arrived. Pages pass the
 * record down to the receivers inside them and show or hide themselves when the tab changes.
 */
#include "ui/profile/player_profile.h"

#include "app/online/answers/social_outcomes.h"
#include "app/online/social_server.h"
#include "app/screens/modal_dialogue.h"
#include "model/account/player_account.h"
#include "model/display/player_names.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "ui/profile/report_scene.h"
#include "widgets/labels/player_words.h"
#include "widgets/screens/screen_arguments.h"

namespace Vantrell::Game {

const ObjectType<PlayerProfile> PlayerProfile::Type{
    "PlayerProfile",
    BaseScene::Type,
    Required<&PlayerProfile::_popup>(),
    Field<&PlayerProfile::_pages>(),
    Field<&PlayerProfile::_forceSelf>(),
    Field<&PlayerProfile::_tab>(),
    Field<&PlayerProfile::_showUsernameCodeInTitle>(),
    Field<&PlayerProfile::_usernameCodeColorOverride>(),
    Field<&PlayerProfile::_materialName>(),
    Operation<&PlayerProfile::Report>(),
};
const ObjectType<PageBase> PageBase::Type{"PageBase", Field<&PageBase::_tab>(), Field<&PageBase::_title>()};

void PlayerProfile::Load(std::string playerId, bool openedFromLeaderboards, std::function<void()> defaultBackAction) {
    if (SceneManager::IsSceneLoaded(Scene::PlayerProfile)) SceneManager::Unload(Scene::PlayerProfile);
    OpenScreen(PlayerProfileArguments{std::move(playerId), openedFromLeaderboards, std::move(defaultBackAction)});
}

void PlayerProfile::OnCreate() {
    const PlayerProfileArguments& arguments = ArgumentsOf<PlayerProfileArguments>();
    _playerId = arguments.PlayerId.empty() ? Storage::Account->PlayerId() : arguments.PlayerId;
    _popup->SetDefaultAction(arguments.DefaultBackAction);
}

// A link brings no arguments, and must not find the last ones.
void PlayerProfile::OnDestroy() {
    // If the scene counts as loaded while this one goes, another profile has taken its place and
    // the arguments are now its own. Clearing them would lose its id, and an empty id means the
    // local player.
    const bool isReplaced = SceneManager::IsSceneLoaded(Scene::PlayerProfile);
    if (!isReplaced) InWorld<PlayerProfileArguments>() = {};
}

void PlayerProfile::OnStart() {
    if (SocialServer::Instance().Authenticated) return UpdatePlayerProfileData();
    if (_forceSelf) {
        _data.PlayerId = Storage::Account->PlayerId();
        _data.PlayerName = Storage::Account->Username();
        _data.PlayerCode = Storage::Account->UsernameCode();
    }
    // The id from OnCreate gives way to the one in _data, so that IsSelf fits the record shown.
    // Without _forceSelf that one is empty unless it was filled from outside.
    _playerId = _data.PlayerId;
    Show(_data);
}

bool PlayerProfile::IsSelf() const { return _playerId == Storage::Account->PlayerId(); }

void PlayerProfile::UpdatePlayerProfileData() { _profile.Ask(GetPlayerProfileRequest{_playerId}); }

void PlayerProfile::SuccessCallback(const Request* request, const Response& response) {
    if (const auto* teams = response.As<GetPlayerProfileFor2v2TeamsResponse>()) return Show(*teams);
    const auto* profile = response.As<GetPlayerProfileResponse>();
    if (!profile) return;
    const auto* asked = request ? request->As<GetPlayerProfileRequest>() : nullptr;
    // The id comes from the request that was answered, not from _playerId. Without a request, or
    // with an empty id in it, the record counts as the local player's.
    Show(ProfileData(*profile, asked && !asked->PlayerId.empty() ? asked->PlayerId : Storage::Account->PlayerId()));
}

void PlayerProfile::ErrorCallback(const Request* request, const Response& response) {
    if (request && IsSocialDeed(*request)) UpdatePlayerProfileData();  // the record was out of date
    // Only a failed load is reported here. After a failed deed the profile is just asked for
    // again.
    if (response.As<GetPlayerProfileResponse>() || response.As<GetPlayerProfileFor2v2TeamsResponse>()) {
        ModalDialogue::Show("SHARED/ERROR", "PLAYER_PROFILE/INFO_ERROR_VIEWPROFILE");
    }
}

void PlayerProfile::Show(ProfileData data) {
    // A new profile record brings no teams, so those that have already come are moved over before
    // _data is replaced.
    if (IsTeamsReady) data.Profile2V2Entries = _data.Profile2V2Entries;
    _data = std::move(data);
    RefreshPages();
    // The flag must be set before SetTab, which does nothing without it, and the pages are filled
    // before one is shown. The first record opens Stats, even if a listener of the event has just
    // chosen another tab; later ones keep the tab and only renew the title, as the name may have
    // changed.
    const bool wasReady = std::exchange(IsProfileReady, true);
    OnProfileReadyEvent.Raise(_data);
    wasReady ? SetTitleTerm(_titleTerm) : SetTab(Tab::Stats);
}

void PlayerProfile::Show(const GetPlayerProfileFor2v2TeamsResponse& teams) {
    _data.Append(teams);
    // Teams that come before the profile are only stored. The first Show of a profile then hands
    // them to the pages with the rest.
    if (IsProfileReady) RefreshPages();
    IsTeamsReady = true;
}

void PlayerProfile::RefreshPages() {
    for (PageBase* page : _pages) page->Set(_data);
}

void PlayerProfile::SetTab(Tab tab) {
    if (!IsProfileReady) return;
    _tab = tab == Tab::Default ? Tab::Stats : tab;
    // Every page is told, not just the chosen one, since the page shown before has to hide itself.
    for (PageBase* page : _pages) page->CheckVisibility(_tab);
    OnTabChangedEvent.Raise(_tab);
}

void PlayerProfile::SetTitleTerm(const std::string& term) {
    // Kept so that a later record can build the title again with its own name.
    _titleTerm = term;
    _popup->SetTitleTerm(term, {{"PLAYER", FormatUsername(Verbatim(_data.PlayerName), _data.PlayerCode)}});
}

std::string PlayerProfile::FormatUsername(const std::string& name, int code) const {
    using Utils::Extensions::FormatAsUsername;
    if (!_showUsernameCodeInTitle) return name;
    const std::optional<Color>& color = _usernameCodeColorOverride;
    // Color and material are optional independently of each other, hence four calls; what is unset
    // is left to the defaults of FormatAsUsername.
    if (color)
        return _materialName ? FormatAsUsername(name, code, *color, *_materialName)
                             : FormatAsUsername(name, code, *color);
    return _materialName ? FormatAsUsername(name, code, *_materialName) : FormatAsUsername(name, code);
}

void PlayerProfile::Report() { ReportScene::LoadReportPlayer(_data.PlayerId, _data.PlayerName); }

void PageBase::Set(const ProfileData& data) {
    // Receivers are looked up on each call, so a new one needs only to lie under the page. Hidden
    // ones are included because every page but the chosen one is inactive when the record comes.
    for (auto* receiver : GetObject()->GetComponentsInChildren<IProfileDataReceiver>(Inactive::Include)) {
        receiver->Set(data);
    }
}

void PageBase::CheckVisibility(PlayerProfile::Tab tab) {
    GetObject()->SetActive(tab == _tab);
    // A page without a title leaves the one that the screen has.
    if (tab == _tab && !_title.empty()) GetScreen().SetTitleTerm(_title);
}

PlayerProfile& PageBase::GetScreen() const {
    // Inactive parents are searched too, so a page finds its screen while hidden. It must lie
    // under a PlayerProfile.
    return *Ref(GetObject()->GetComponentInParent<PlayerProfile>(Inactive::Include));
}

}  // namespace Vantrell::Game
