// The page of any clan, over the screen that opened it: its details, its members, and the way to join it. A join button
// that can't be used tells why.
#pragma once

#include <string>

#include "app/online/question.h"
#include "app/screens/open_screen.h"
#include "model/social/clan_rules.h"
#include "ui/social/clans/clan_routers.h"

namespace Vantrell {
class LocalizedText;
}

namespace Vantrell::Game {

class QelmButton;

struct ClanInspectArguments {
    static constexpr Scene Screen = Scene::Inspect_Clan;
    std::string ClanToInspect;
};

class ClanInspect final : public BaseScene, public IHasDataRouter<RoutedClan>, public IHasDataRouter<RoutedMembers> {
public:
    static const ObjectType<ClanInspect> Type;

    static void Load(std::string clanId);  // a page that is open already makes way

    bool CanJoinClan() const { return DetailsRouter.Get() && !FindRefusal(); }
    void JoinClan();  // or tells why not
    void ReportClan();

    ClanDetailsDataRouter DetailsRouter;
    ClanMemberDataRouter MembersRouter;

    ClanDetailsDataRouter& GetDataRouter(Of<RoutedClan>) override { return DetailsRouter; }
    ClanMemberDataRouter& GetDataRouter(Of<RoutedMembers>) override { return MembersRouter; }
    Scene GetScene() const override { return Scene::Inspect_Clan; }
    int DrawOrderPriority() const override { return DrawPriority::Overlay; }
    bool FullScreenBlocker() const override { return false; }

private:
    void OnCreate() override;
    void OnStart() override;
    void SuccessCallback(const Request* request, const Response& response) override;
    void ErrorCallback(const Request* request, const Response& response) override;
    void OnLost(const Request& lost);
    void AskForClan();
    void ShowOwnClan();
    void SetClanDetails(const RoutedClan& details);
    void ShowDoor();
    void ShowUnreachable();
    void OnJoined();
    std::optional<JoinRefusal> FindRefusal() const;  // once there are details
    std::optional<ClanInvite> FindInvitation() const;

    Ref<QelmButton> _joinButton;
    Ref<LocalizedText> _joinButtonLocalize;
    Ref<SceneObject> _pages, _spinner, _unreachable;  // one of the three is shown

    std::string _clanId;
    bool _isJoining = false;  // a second request would be refused
    Question _details, _members;
    std::vector<Subscription> _subscriptions;
};

}  // namespace Vantrell::Game
