// Brings an animal of the menus to life: its own controller, a little deed now and then, and its way to celebrate.
// Without a controller for it the animal stands still.
#pragma once

#include "avatars/catalogue/catalogue_objects.h"
#include "avatars/render/outline_factory.h"
#include "platform/animation/animator.h"

namespace Vantrell::Game {

class AvatarSceneAnimator final : public Component {
public:
    static const ObjectType<AvatarSceneAnimator> Type;
    static constexpr AnimationName AnimationIdleHash = "Idle", AnimationWinPreHash = "Win Pre",
                                   AnimationWinLoopHash = "Win Loop";
    static constexpr std::string_view AnimationClipWinPreName = "37000_PostGameWin_Default_Pre";
    static constexpr std::string_view AnimationClipWinLoopName = "37000_PostGameWin_Default_Loop";

    bool AllowIdleAnimations = true;

    void Set(int animalId);
    void PlayIdleAnimation();  // one of its deeds
    void ScheduleIdleAnimation();
    void SetStartIdleTimer(float seconds) { _idleTimer = _startIdleTimer = seconds; }

    void SetOverrideAnimations(AnimationClip* animationClip, std::string_view newAnimationName);
    void SetOverrideWinAnimations(const WinAnimationObject& winAnimation);

    std::vector<Animator*> GetAnimators() const;  // the animal's own first

private:
    void OnStart() override;
    void OnFrame() override;
    std::vector<Animator*> GetAnimatorsLikeTheFirst() const;
    void SetProps(const ModelRecipe* recipe);

    Ref<SceneObject> _props;
    Ref<const ModelRecipe> _propsRecipe;
    std::vector<MaterialSwapper> _propsMaterials;
    int _idleBlendCount = 0;
    bool _setOnce = false;
    float _idleTimer = 0, _startIdleTimer = 0;
};

}  // namespace Vantrell::Game
