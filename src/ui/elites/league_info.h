// The page that explains a mode's league. Its numbers and its tables of prizes come from the configuration, so the page
// stays true when that changes.
#pragma once

#include "app/screens/base_scene.h"
#include "app/screens/open_screen.h"
#include "simulation/config/game_mode.h"

namespace Vantrell::Game {

struct LeagueInfoArguments {
    static constexpr Scene Screen = Scene::LeagueInfo;
    Qelm::GameMode GameMode = Qelm::GameMode::QuickPlay;  // for one opening
};

class LeagueInfo final : public BaseScene {
public:
    static const ObjectType<LeagueInfo> Type;

    static void Load(Qelm::GameMode gameMode) { OpenScreen(LeagueInfoArguments{gameMode}); }

    Scene GetScene() const override { return Scene::LeagueInfo; }
    int DrawOrderPriority() const override { return DrawPriority::Overlay; }
    bool FullScreenBlocker() const override { return false; }

private:
    void OnStart() override;

    Ref<SceneObject> _dashContentContainer, _duosContentContainer, _elitesContentContainer;
};

}  // namespace Vantrell::Game
