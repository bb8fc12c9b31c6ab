/*
 * Gives an animal the controller that the scene table has for its id, then plays idle actions
 * whenever a random timer runs out. Set does the preparation, either called from outside or by
 * OnStart if no earlier call succeeded. Win animations replace two named clips in the animators
 * and may bring props, which live until another recipe or none is asked for.
 */
#include "avatars/motion/avatar_scene_animator.h"

#include "avatars/builder/animal_mesh.h"
#include "avatars/builder/mesh_tools.h"
#include "avatars/motion/animator_followers.h"
#include "avatars/motion/bone_scale.h"
#include "foundation/log.h"
#include "foundation/services/chance.h"
#include "model/tables/scene_animation.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<AvatarSceneAnimator> AvatarSceneAnimator::Type{"AvatarSceneAnimator"};

std::vector<Animator*> AvatarSceneAnimator::GetAnimators() const {
    std::vector<Animator*> animators = GetObject()->GetComponentsInChildren<Animator>(Inactive::Include);
    std::erase_if(animators, [](const Animator* animator) { return animator->GetObject()->Tag == "Ignore"; });
    return animators;
}

// An animator below with a controller of its own is left out, so it is neither given the animal's
// controller nor its clips. The comparison uses the controllers of this moment.
std::vector<Animator*> AvatarSceneAnimator::GetAnimatorsLikeTheFirst() const {
    std::vector<Animator*> animators = GetAnimators();
    const AnimationController* first = animators.empty() ? nullptr : animators[0]->GetController();
    std::erase_if(animators, [&](const Animator* animator) { return animator->GetController() != first; });
    return animators;
}

void AvatarSceneAnimator::Set(int animalId) {
    // Taken before the loop below changes the controllers that it compares.
    const std::vector<Animator*> animators = GetAnimatorsLikeTheFirst();
    if (animators.empty()) return Core::Log::Loggers::Engine.Warn("No animator added to scene avatar.");
    const auto* entry = SceneAnimationConfig::TryGetAnimatorMap(animalId);
    if (!entry) return;

    constexpr float longestHeadStart = 10;  // so that the animals of a screen don't move in step
    const float headStart = Current<Chance>().Between(0.0f, longestHeadStart);
    for (Animator* animator : animators) animator->SetController(FindAsset<AnimationController>(entry->Animator));
    // The layer index belongs to the controller, so the scales follow its change. They precede the
    // update, which then already evaluates the scaling layer.
    if (auto* scale = GetComponent<BoneScale>()) scale->SetBoneScales();
    // One head start for all of them, or the parts of a single animal would drift apart.
    for (Animator* animator : animators) animator->Update(headStart);
    AnimatorFollower::BindAll(*animators[0]);
    _idleBlendCount = entry->IdleBlendCount;
    _setOnce = true;
}

void AvatarSceneAnimator::OnStart() {
    const auto* constructed = GetComponent<ConstructedAnimal>();
    if (!_setOnce && constructed) Set(constructed->Rig.AnimalId);
    // A start timer other than 0 has already filled the countdown, and a random time would
    // overwrite it.
    if (_startIdleTimer == 0) ScheduleIdleAnimation();
}

void AvatarSceneAnimator::OnFrame() {
    _idleTimer -= FrameTime::Now().Step;
    if (_idleTimer > 0) return;
    PlayIdleAnimation();
    ScheduleIdleAnimation();
}

void AvatarSceneAnimator::ScheduleIdleAnimation() {
    const auto [shortest, longest] = SceneAnimationConfig::GetIdleAnimationTimer();
    _idleTimer = Current<Chance>().Between(shortest, longest);
}

void AvatarSceneAnimator::PlayIdleAnimation() {
    // The count stays 0 until Set has found an entry, so no action is asked of a controller that
    // may have none.
    if (!AllowIdleAnimations || _idleBlendCount == 0) return;
    // Drawn once, so that all animators play the same action.
    const int action = Current<Chance>().Between(1, _idleBlendCount + 1);
    for (Animator* animator : GetAnimators()) {
        animator->SetFloat("Idle_Action Index", float(action));
        animator->SetTrigger("Idle_Action");
    }
}

void AvatarSceneAnimator::SetOverrideAnimations(AnimationClip* animationClip, std::string_view newAnimationName) {
    for (Animator* animator : GetAnimatorsLikeTheFirst()) {
        if (animator->Override(newAnimationName, animationClip)) continue;
        Core::Log::Loggers::Game.Info("Could not find clip with name {0}", newAnimationName);
    }
}

void AvatarSceneAnimator::SetProps(const ModelRecipe* recipe) {
    // The same recipe again keeps the props as they are. With null the code below only removes the
    // old ones.
    if (recipe == _propsRecipe) return;
    _propsRecipe = recipe;
    if (_props) _props->DestroyNow();
    _propsMaterials.clear();
    const auto* animal = GetComponent<AnimalMesh>();
    if (!recipe || !animal) return;
    SkinnedMeshRenderer* renderers[] = {&MeshTools::Instantiate(*recipe, GetObject())};
    OutlineFactory::AddOutline(renderers, animal->RenderingParams.OutlineColor, _propsMaterials);
    _props = renderers[0]->GetObject();
    _props->Name = "Props";
    // Hidden until a clip switches them on, so they don't show while the animal idles.
    _props->SetActive(false);
}

void AvatarSceneAnimator::SetOverrideWinAnimations(const WinAnimationObject& winAnimation) {
    // This runs even without props, to remove those of the animation before.
    SetProps(winAnimation.Props);
    SetOverrideAnimations(winAnimation.Pre, AnimationClipWinPreName);
    SetOverrideAnimations(winAnimation.Loop, AnimationClipWinLoopName);
}

}  // namespace Vantrell::Game
