/*
 * Flies a picture of the reward to one of two tabs and lights that tab up for a second. The start
 * has to be set before Send; the sequencer then moves the icon, and its end calls back to start
 * the shine.
 */
#include "ui/customize/reward_juice.h"

#include "app/audio/ui_sounds.h"
#include "avatars/render/product_picture.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<RewardJuice> RewardJuice::Type{
    "RewardJuice",
    Required<&RewardJuice::_juiceIcon>(),
    Required<&RewardJuice::_juiceSequencerAnimal>(),
    Required<&RewardJuice::_juiceSequencerOutfit>(),
    Required<&RewardJuice::_shineAnimal>(),
    Required<&RewardJuice::_shineOutfit>(),
    Operation<&RewardJuice::OnJuiceCompleteAnimal>(),
    Operation<&RewardJuice::OnJuiceCompleteOutfit>(),
};

void RewardJuice::Send(const LevelReward& reward) {
    if (reward.Is == LevelReward::Kind::Error) return;
    // Both flights share one icon, so a running one is finished first. Its end hides the icon, and
    // must therefore come before the icon is shown again.
    _juiceSequencerAnimal->CompleteCurrentSequence();
    _juiceSequencerOutfit->CompleteCurrentSequence();
    _juiceIcon->GetObject()->SetActive(true);
    _juiceIcon->Show(reward.ProductId);
    _juiceIcon->GetTransform().SetPosition(_start);
    PlayUiSound("Whoosh");
    (reward.Is == LevelReward::Kind::Ability ? _juiceSequencerAnimal : _juiceSequencerOutfit)->Play();
}

void RewardJuice::HideJuice() {
    _juiceIcon->GetObject()->SetActive(false);
    _shineAnimal->SetActive(false);
    _shineOutfit->SetActive(false);
}

// Hiding everything first removes the icon that has landed and a shine left on the other tab.
Routine RewardJuice::Shine(Ref<SceneObject> shine) {
    HideJuice();
    shine->SetActive(true);
    co_await Seconds(1);
    shine->SetActive(false);
}

}  // namespace Vantrell::Game
