// The home of clans. Its layout switches between four contexts: the choice to find or to found a clan, each of these
// two, and the player's own clan. Its views see that clan through its routers, which follow what the members do.
#pragma once

#include <array>

#include "app/screens/open_screen.h"
#include "platform/tweens/tween.h"
#include "ui/social/clans/clan_routers.h"

namespace Vantrell::Game {

enum class ClanContext : int { FindCreateBase = 1, FindOpenClan = 2, CreateNewClan = 4, MyClan = 8 };
constexpr auto DeclaredNames(ClanContext) {
    using enum ClanContext;
    return std::array{std::pair{FindCreateBase, "FindCreateBase"}, std::pair{FindOpenClan, "FindOpenClan"},
                      std::pair{CreateNewClan, "CreateNewClan"}, std::pair{MyClan, "MyClan"}};
}

struct ClansArguments {
    static constexpr Scene Screen = Scene::Clans;
    ClanContext Context = ClanContext::FindCreateBase;
};

class ClansScreen final : public BaseScene,
                          public IHasDataRouter<RoutedClan>,
                          public IHasDataRouter<RoutedMembers>,
                          public IHasDataRouter<RoutedRunners> {
public:
    static const ObjectType<ClansScreen> Type;

    // A member always begins in the own clan, and nobody else does.
    static void Load(ClanContext withContext) { OpenScreen(ClansArguments{withContext}); }

    ClanContext GetContext() const { return _context; }
    void SetContext(ClanContext context);
    void Back();  // to the choice, or out of the screen

    void SuggestInvitees();  // the friends who aren't in the clan, in place of what a search has found
    void OpenChat();
    void InspectMyClan();
    void LeaveClan();

    Event<> OnContextChanged;
    ClanDetailsDataRouter DetailsRouter;
    ClanMemberDataRouter MemberRouter;
    ClanInviteRunnersRouter InviteRunnersRouter;

    ClanDetailsDataRouter& GetDataRouter(Of<RoutedClan>) override { return DetailsRouter; }
    ClanMemberDataRouter& GetDataRouter(Of<RoutedMembers>) override { return MemberRouter; }
    ClanInviteRunnersRouter& GetDataRouter(Of<RoutedRunners>) override { return InviteRunnersRouter; }
    Scene GetScene() const override { return Scene::Clans; }
    int DrawOrderPriority() const override { return DrawPriority::Overlay; }

private:
    void OnCreate() override;
    void OnStart() override;
    void SuccessCallback(const Request* request, const Response& response) override;
    void RequestAllMyClanInfo();
    void ShowDetails();
    void ShowMembers();
    void ShowInvitees();
    void RefreshSoon();
    void OnJoin();
    void OnLeave();

    ClanContext _context = ClanContext::FindCreateBase;
    std::optional<FriendList> _found;  // by a search
    Tween _refresh;
    std::vector<Subscription> _subscriptions;
};

// A part of that screen which needs it. Elsewhere it logs an error and disables itself.
class ClanSceneComponent : public Component {
protected:
    void OnCreate() override;

    Ref<ClansScreen> ClanScene;
};

}  // namespace Vantrell::Game
