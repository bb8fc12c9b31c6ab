/*
 * Decides whether an object is shown, by testing a list of reasons against the account, the clan
 * and the battle pass. One reason that holds is enough to hide it, and an empty list hides
 * nothing. The test runs at creation and again when the account reports a new step or a finished
 * road.
 */
#include "ui/menu/progress/runners_road_hide_element.h"

#include <algorithm>

#include "model/account/player_account.h"
#include "model/season/battle_pass_state.h"
#include "model/social/clans.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<RunnersRoadHideElement> RunnersRoadHideElement::Type{
    "RunnersRoadHideElement",
    Field<&RunnersRoadHideElement::_hideIf>(),
};

bool RunnersRoadHideElement::ShouldHide(RunnersRoadHideIf reason) {
    const PlayerAccount& account = *Storage::Account;
    if (reason == RunnersRoadHideIf::GameModesNotUnlockedYet) return !account.HasUnlocked2v2;
    // Being in a clan counts as unlocked, even while the account's own flag is unset.
    if (reason == RunnersRoadHideIf::ClansNotUnlockedYet)
        return !account.HasUnlockedClans && !Storage::Clan->IsInClan();
    // What is left is the runner pass. There may be no active pass, so the pointer is tested
    // before its progression is read.
    const auto pass = Storage::BattlePass->TryGetActiveBattlePass();
    return !account.HasUnlockedRunnerPass && !(pass && pass->Progression.HasProgression());
}

bool RunnersRoadHideElement::ShouldHide() const {
    return std::ranges::any_of(_hideIf, [](RunnersRoadHideIf reason) { return ShouldHide(reason); });
}

void RunnersRoadHideElement::OnCreate() {
    _stepChanges = Storage::Account->OnCurrentRunnersRoadStepChangedEvent.Subscribe([this](auto&&) { Refresh(); });
    _completion = Storage::Account->OnCompletedRunnersRoadEvent.Subscribe([this] { Refresh(); });
    Refresh();
}

}  // namespace Vantrell::Game
