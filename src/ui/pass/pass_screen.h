// The screen of the season pass: the track of tiers on one tab, the quests on the other, and a close look at one reward
// beside both. Its widgets know little of each other; all redraw on the track's one event (reward_track.h).
#pragma once

#include "app/screens/base_scene.h"
#include "foundation/event.h"

namespace Vantrell::Game {

class PassAdvanceTiers;
class QelmButton;
struct Hooks;

class Pass final : public BaseScene {
public:
    static const ObjectType<Pass> Type;

    Scene GetScene() const override { return Scene::Pass; }
    int DrawOrderPriority() const override { return DrawPriority::Overlay; }

    void OpenAdvanceTiersOverlay(bool clickedFromRewardItem);

private:
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

    Ref<QelmButton> _questTabButton;
    Ref<PassAdvanceTiers> _passAdvanceTiers;

    Subscription _advanceClicks, _topOffs;
};

// Fills RefreshRunnerPassRewards.
void ConnectPassToModel(Hooks& hooks);

}  // namespace Vantrell::Game
