// Carries the reward of a new level from its row to the tab under which it is found from now on, and lets that tab
// shine for a moment. The flights are sequencers, which end in the two OnJuiceComplete.
#pragma once

#include "platform/frame/routine.h"
#include "ui/customize/level_reward.h"
#include "widgets/sequencer/sequencer.h"

namespace Vantrell::Game {

class ProductPicture;

class RewardJuice final : public Component {
public:
    static const ObjectType<RewardJuice> Type;

    void SetJuiceRewardPosition(const Transform& from) { _start = from.GetPosition(); }
    void Send(const LevelReward& reward);
    void OnJuiceCompleteAnimal() { StartRoutine(Shine(_shineAnimal)); }
    void OnJuiceCompleteOutfit() { StartRoutine(Shine(_shineOutfit)); }
    void HideJuice();

private:
    Routine Shine(Ref<SceneObject> shine);

    Ref<ProductPicture> _juiceIcon;
    Ref<Core::Sequencer> _juiceSequencerAnimal, _juiceSequencerOutfit;
    Ref<SceneObject> _shineAnimal, _shineOutfit;

    Vector3 _start;
};

}  // namespace Vantrell::Game
