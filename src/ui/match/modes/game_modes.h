// The screen on which the player chooses what to race: a card for each mode. It asks for the next maps when those of a
// mode have run out, and lets the reward for new maps fly into the season pass.
#pragma once

#include <optional>
#include <vector>

#include "app/screens/base_scene.h"
#include "app/screens/open_screen.h"
#include "ui/match/modes/game_mode_element.h"
#include "ui/menu/progress/runner_pass_button.h"

namespace Vantrell::Game {

struct Hooks;

class GameModes final : public BaseScene {
public:
    static const ObjectType<GameModes> Type;

    static void Load() { SceneManager::Load(Scene::GameModes); }
    Scene GetScene() const override { return Scene::GameModes; }

private:
    void OnStart() override;
    void SuccessCallback(const Request* request, const Response& response) override;
    void ErrorCallback(const Request* request, const Response& response) override;
    GameModeElement* FindClaimingCard(const Request* request) const;
    void ScheduleRefresh();
    Routine PlayClaimJuice(Ref<GameModeElement> card, int amount);

    std::vector<Ref<GameModeElement>> GameModeElements;
    Ref<RunnerPassButton> _runnerPassButton;  // only shown for the reward
    float _delayBeforeSetActiveOnClaim = 1, _delayBeforeDisable = 4;

    Tween _refresh;
    RoutineHandle _juiceRoutine;
    Subscription _losses;
};

// Tells the model which modes are locked, and looks after tickets that nobody waits for.
void ConnectMatchToModel(Hooks& hooks);

}  // namespace Vantrell::Game
