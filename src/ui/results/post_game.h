// The screen after every race: the podium, the times, and what was earned. Its creation is the moment at which the
// race's gains enter the model, once for each race; its views only tell how they came about.
#pragma once

#include <memory>

#include "app/screens/base_scene.h"
#include "foundation/event.h"
#include "model/match/results.h"

namespace Vantrell::Game {

class PostGame final : public BaseScene {
public:
    static const ObjectType<PostGame> Type;

    // The race, which lies in a lower room, puts its results into GameSessionData and loads the scene itself.
    static bool Load(Results results, bool additive);
    Scene GetScene() const override { return Scene::PostGame; }

    // Of the open screen; null without one. Where nothing was earned there is no progression.
    static const Results* GetResults();
    static const ProgressionStats* GetProgression();
    static bool HasTeamResult();  // the player came with a partner, and the server has counted their medals

    void GoToMenu();

    static inline Event<const Results&> OnOpenedEvent;

private:
    void OnCreate() override;
    void OnStart() override;

    Ref<SceneObject> _nothingEarned;  // stands in for the panels

    std::shared_ptr<const Results> _results;
    bool _hasTeamResult = false;
};

}  // namespace Vantrell::Game
