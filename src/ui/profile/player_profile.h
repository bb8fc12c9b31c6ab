// The profile of any player. It asks the server, keeps the answers in one ProfileData and hands that to its pages, of
// which the tab shows one. Until the first record is there, no tab can be chosen.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "app/online/question.h"
#include "app/screens/base_scene.h"
#include "foundation/event.h"
#include "ui/profile/profile_data.h"
#include "widgets/popups/popup.h"

namespace Vantrell::Game {

class PageBase;

class PlayerProfile final : public BaseScene {
public:
    static const ObjectType<PlayerProfile> Type;

    enum class Tab : int { Default, Stats, Animals, Teams, Loading };
    friend constexpr auto DeclaredNames(Tab) {
        return std::array{std::pair{Tab::Default, "Default"}, std::pair{Tab::Stats, "Stats"},
                          std::pair{Tab::Animals, "Animals"}, std::pair{Tab::Teams, "Teams"},
                          std::pair{Tab::Loading, "Loading"}};
    }

    // No id means the local player. With a back action the screen has a back button, which runs it. A profile that is
    // open already makes way.
    static void Load(std::string playerId, bool openedFromLeaderboards = false,
                     std::function<void()> defaultBackAction = {});

    const std::string& GetPlayerId() const { return _playerId; }
    bool IsSelf() const;
    ProfileData& GetProfileData() { return _data; }
    void UpdatePlayerProfileData();  // asks the server again
    void Show(ProfileData data);     // and goes to the statistics for the first time
    void Show(const GetPlayerProfileFor2v2TeamsResponse& teams);
    void RefreshPages();  // after the record was changed in place

    Tab GetActiveTab() const { return _tab; }
    void SetTab(Tab tab);
    void SetTitleTerm(const std::string& term);  // which may have the parameter PLAYER
    Popup& GetPopup() const { return *_popup; }
    void Report();

    bool IsProfileReady = false, IsTeamsReady = false;
    Event<const ProfileData&> OnProfileReadyEvent;
    Event<Tab> OnTabChangedEvent;

    Scene GetScene() const override { return Scene::PlayerProfile; }
    int DrawOrderPriority() const override { return DrawPriority::Overlay; }
    bool FullScreenBlocker() const override { return false; }

private:
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;
    void SuccessCallback(const Request* request, const Response& response) override;
    void ErrorCallback(const Request* request, const Response& response) override;
    std::string FormatUsername(const std::string& name, int code) const;

    Ref<Popup> _popup;
    std::vector<Ref<PageBase>> _pages;
    bool _forceSelf = false;  // without a connection it shows the local player's name
    Tab _tab = Tab::Default;
    bool _showUsernameCodeInTitle = false;
    std::optional<Color> _usernameCodeColorOverride;
    std::optional<std::string> _materialName;  // of the code

    std::string _playerId, _titleTerm;
    ProfileData _data;
    Question _profile;
};

// A page of the profile, shown while its tab is the chosen one.
class PageBase : public Component {
public:
    static const ObjectType<PageBase> Type;

    virtual void Set(const ProfileData& data);  // hands it to the receivers in the page, hidden ones too
    virtual void CheckVisibility(PlayerProfile::Tab tab);

protected:
    PlayerProfile& GetScreen() const;

    PlayerProfile::Tab _tab = PlayerProfile::Tab::Default;
    TermName _title;  // of the screen, while the page is shown
};

}  // namespace Vantrell::Game
