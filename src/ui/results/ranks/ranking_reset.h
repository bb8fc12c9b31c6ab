// The screen that tells what the end of a league's cycle has turned into legendary trophies and medals: a page for the
// animals and one for the teams, each only where there is something to make up for. The model has changed already.
#pragma once

#include "app/online/answer_events.h"
#include "app/screens/base_scene.h"
#include "ui/results/ranks/reset_summary.h"

namespace Vantrell::Game {

class RankingReset final : public BaseScene {
public:
    static const ObjectType<RankingReset> Type;

    static bool Load(const RankingResetData& data);  // the game's start has it follow AnswerEvents::OnRankingReset
    Scene GetScene() const override { return Scene::RankReset; }
    bool FullScreenBlocker() const override { return false; }

    void OnContinueClicked();

private:
    void OnStart() override;
    void ShowPage(RankKind page);
    std::vector<Ref<SceneObject>> InstantiateAnimals();
    std::vector<Ref<SceneObject>> InstantiateDuosTeams();

    Ref<SceneObject> _animalContent, _animalTemplate, _duosContent, _duosTemplate;
    std::vector<Ref<SceneObject>> _activeWhenInTrophiesReset, _activeWhenInMedalsReset;
    Ref<LocalizedText> _cycleInfo;
    Ref<RankResetSummaryView> _rankResetSummaryView;

    RankingResetData _data;
    RankKind _page = RankKind::Animal;
};

}  // namespace Vantrell::Game
