/*
 * Shows what a reset has brought, in at most two pages, and then leads to the main menu. The data
 * is handed over through the world's state and taken out of it when the scene starts. Each page
 * makes its rows from that data and passes them to the summary view, which plays the show. The
 * continue button moves from the animals to the teams, or leaves the amounts for the menu's own
 * show and loads it.
 */
#include "ui/results/ranks/ranking_reset.h"

#include <map>

#include "app/online/answers/ranking_reset.h"
#include "app/screens/scene_manager.h"
#include "foundation/text/durations.h"
#include "model/account/player_account.h"
#include "model/items/inventory.h"
#include "model/storage.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"
#include "ui/menu/main_menu.h"
#include "ui/menu/progress/cycle_reset_juice.h"

namespace Vantrell::Game {

const ObjectType<RankingReset> RankingReset::Type{
    "RankingReset",
    BaseScene::Type,
    Required<&RankingReset::_animalContent>(),
    Required<&RankingReset::_animalTemplate>(),
    Required<&RankingReset::_duosContent>(),
    Required<&RankingReset::_duosTemplate>(),
    Field<&RankingReset::_activeWhenInTrophiesReset>(),
    Field<&RankingReset::_activeWhenInMedalsReset>(),
    Required<&RankingReset::_cycleInfo>(),
    Required<&RankingReset::_rankResetSummaryView>(),
    Operation<&RankingReset::OnContinueClicked>(),
};

bool RankingReset::Load(const RankingResetData& data) {
    // Stored before the scene is asked for, since OnStart reads it from there.
    InWorld<RankingResetData>() = data;
    return SceneManager::Load(Scene::RankReset);
}

void RankingReset::OnStart() {
    // Takes the data out, so that what one reset brought isn't left behind for a later start of
    // the scene.
    _data = std::exchange(InWorld<RankingResetData>(), {});
    // With nothing to make up for there is no page to show. The reset still counts as seen, though
    // nobody pressed a button.
    if (_data.TrophyCompensation < 1 && _data.MedalCompensation < 1) {
        CountRankingResetAsSeen();
        SceneManager::Unload(GetScene());
        return;
    }
    _cycleInfo->SetParameter("TIME", Utils::StringUtils::FormatTimeVerbose(_data.TimeUntilNextCycle));
    // With compensations of 30 for trophies and 40 for medals the animals come first and the teams
    // after a press. With 0 and 40 the teams come at once.
    ShowPage(_data.TrophyCompensation > 0 ? RankKind::Animal : RankKind::Team);
}

void RankingReset::ShowPage(RankKind page) {
    _page = page;
    for (const auto& object : _activeWhenInTrophiesReset) object->SetActive(page == RankKind::Animal);
    for (const auto& object : _activeWhenInMedalsReset) object->SetActive(page == RankKind::Team);
    _rankResetSummaryView->StartSummaryView(page,
                                            page == RankKind::Team ? InstantiateDuosTeams() : InstantiateAnimals());
}

// Clones new rows at every call and removes none. That works because either page is shown at most
// once in the life of the screen.
std::vector<Ref<SceneObject>> RankingReset::InstantiateAnimals() {
    std::vector<Ref<SceneObject>> rows;
    // Sorted by id, so the order of the rows doesn't depend on how the data holds them.
    const std::map<int, int> byId(_data.ResetTrophiesAnimals.begin(), _data.ResetTrophiesAnimals.end());
    for (const auto& [animalId, legendaryTrophies] : byId) {
        rows.push_back(_animalTemplate->Clone(_animalContent));
        rows.back()->GetComponent<RankResetRow>()->SetAnimal(animalId, legendaryTrophies);
    }
    return rows;
}

std::vector<Ref<SceneObject>> RankingReset::InstantiateDuosTeams() {
    std::vector<Ref<SceneObject>> rows;
    for (const DuosResetCompensation& team : _data.DuosResetTeams) {
        rows.push_back(_duosTemplate->Clone(_duosContent));
        rows.back()->GetComponent<RankResetRow>()->SetTeam(Storage::Account->Username(), team.DuosName,
                                                           Storage::Inventory->Icons.ActiveIcon(), team.playerIconId,
                                                           team.newLegendaryMedals);
    }
    return rows;
}

void RankingReset::OnContinueClicked() {
    // On the page of the teams this never holds, so the second press always leaves.
    if (_page == RankKind::Animal && _data.MedalCompensation > 0) return ShowPage(RankKind::Team);
    CountRankingResetAsSeen();
    // Filled before the menu is loaded, so the amounts are there when it comes up.
    CycleResetJuice::Waiting() = {.PawtokenJuice = _data.TrophyCompensation + _data.MedalCompensation,
                                  .LegendaryTrophyJuice = _data.NewLegendaryTrophies,
                                  .LegendaryMedalJuice = _data.NewLegendaryMedals};
    MainMenu::Load(false);
}

}  // namespace Vantrell::Game
