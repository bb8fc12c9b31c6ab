// For scene files: the way to the clans screen, and what switches its parts by context and by the player's rank.
#include "model/account/player_account.h"
#include "model/social/clans.h"
#include "model/storage.h"
#include "platform/objects/authored_event.h"
#include "platform/objects/object_fields.h"
#include "platform/text/text.h"
#include "ui/social/clans/clans_screen.h"

namespace Vantrell::Game {

// Shows how many members are online, once the player isn't the only one.
class ClanMainMenuButton final : public Component {
public:
    static const ObjectType<ClanMainMenuButton> Type;

    // The context is only a wish: ClansScreen::OnCreate checks membership again and has the last
    // word.
    void OnClick() { ClansScreen::Load(Storage::Clan->IsInClan() ? ClanContext::MyClan : ClanContext::FindCreateBase); }

private:
    // Counts anew in each frame, so no event has to tell of members who come and go. Every state
    // but Offline counts as online. With three such members the indicator shows 3; with one, or
    // outside a clan, where the count is 0, it is hidden.
    void OnFrame() override {
        const auto isOnline = [](const auto& member) { return member->State != PlayerOnlineState::Offline; };
        const int online = Storage::Clan->IsInClan() ? Storage::Clan->ClanMembers.CountAll(isOnline) : 0;
        _onlineIndicator->SetActive(online > 1);
        _onlineMembers->SetText(std::to_string(online));
    }

    Ref<SceneObject> _onlineIndicator;
    Ref<Text> _onlineMembers;  // lies in the indicator
};

const ObjectType<ClanMainMenuButton> ClanMainMenuButton::Type{
    "ClanMainMenuButton",
    Required<&ClanMainMenuButton::_onlineIndicator>(),
    Required<&ClanMainMenuButton::_onlineMembers>(),
    Operation<&ClanMainMenuButton::OnClick>(),
};

// Moves the screen from the choice to one of its two forms. The way back is ClansScreen::Back.
class ClanSetContextButton final : public ClanSceneComponent {
public:
    static const ObjectType<ClanSetContextButton> Type;

    void SetFindClanContext() { Set(ClanContext::FindOpenClan); }
    void SetCreateClanContext() { Set(ClanContext::CreateNewClan); }

private:
    void Set(ClanContext context) {
        // Without the clans screen the component has disabled itself, but ClanScene is then null,
        // and a click may still call the operation.
        if (ClanScene) ClanScene->SetContext(context);
    }
};

const ObjectType<ClanSetContextButton> ClanSetContextButton::Type{
    "ClanSetContextButton",
    Operation<&ClanSetContextButton::SetFindClanContext>(),
    Operation<&ClanSetContextButton::SetCreateClanContext>(),
};

// Raises one of two authored events, by whether the screen's context is in the list. It raises on
// each context change, even if the result is the same as before.
class ClanStateManagerMacro final : public ClanSceneComponent {
public:
    static const ObjectType<ClanStateManagerMacro> Type;

private:
    void OnStart() override {
        _changes = ClanScene->OnContextChanged.Subscribe([this] { CheckContext(); });
        // The screen sets its first context without raising OnContextChanged, so the starting
        // state has to be read here.
        CheckContext();
    }
    void CheckContext() const {
        const bool matches = std::ranges::count(ContextToMatch, ClanScene->GetContext()) > 0;
        (matches ? MatchingContext : MisMatchingContext).Raise();
    }

    // A list compared by equality. The values 1, 2, 4 and 8 aren't combined into a mask, so a part
    // shown in two contexts needs two entries.
    std::vector<ClanContext> ContextToMatch;
    AuthoredEvent<> MatchingContext, MisMatchingContext;
    Subscription _changes;
};

const ObjectType<ClanStateManagerMacro> ClanStateManagerMacro::Type{
    "ClanStateManagerMacro",
    Field<&ClanStateManagerMacro::ContextToMatch>(),
    Field<&ClanStateManagerMacro::MatchingContext>(),
    Field<&ClanStateManagerMacro::MisMatchingContext>(),
};

class ClanStateManagerRank final : public Component {
public:
    static const ObjectType<ClanStateManagerRank> Type;

private:
    void OnCreate() override {
        // The event tells of any player's change of rank, hence the comparison with the own id.
        _changes = Clans::OnRankChanged.Subscribe([this](const std::string& playerId, ClanRank rank) {
            if (playerId == Storage::Account->PlayerId()) CheckRank(rank);
        });
    }
    // The subscription tells only of changes, so the rank held now is checked each time the
    // component is enabled.
    void OnEnable() override { CheckRank(Storage::Clan->ClanRank); }
    // Ranks compare by their number, and the required one itself suffices: with 2 required, 1 is
    // insufficient while 2 and 3 are sufficient.
    void CheckRank(ClanRank rank) const { (rank < RequiredRank ? InsufficientRank : SufficientRank).Raise(); }

    ClanRank RequiredRank = ClanRank::Member;
    AuthoredEvent<> SufficientRank, InsufficientRank;
    Subscription _changes;
};

const ObjectType<ClanStateManagerRank> ClanStateManagerRank::Type{
    "ClanStateManagerRank",
    Field<&ClanStateManagerRank::RequiredRank>(),
    Field<&ClanStateManagerRank::SufficientRank>(),
    Field<&ClanStateManagerRank::InsufficientRank>(),
};

}  // namespace Vantrell::Game
