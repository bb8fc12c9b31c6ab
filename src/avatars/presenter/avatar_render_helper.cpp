/*
 * Builds animals for screens in two ways. AvatarRenderHelper replaces its avatar within one call
 * and remembers the arguments, so that Rebuild can repeat them. AnimalRenderHelperAsync stores the
 * wanted animal and its targets, then lets Load create it, dress it and reveal the image with
 * frames in between. Once it is dressed, UpdateAnimal changes the outfit in place, and a different
 * animal or skin goes through Clear and a new load.
 */
#include "avatars/presenter/avatar_render_helper.h"

#include "avatars/motion/animator_followers.h"
#include "avatars/motion/avatar_scene_animator.h"
#include "avatars/render/model_image.h"
#include "foundation/log.h"
#include "model/items/outfit.h"
#include "model/tables/animal_effects.h"
#include "platform/objects/hierarchy.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<AvatarRenderHelper> AvatarRenderHelper::Type{"AvatarRenderHelper",
                                                              Field<&AvatarRenderHelper::DisableMeshCombine>()};

void AvatarRenderHelper::UpdateCharacter(const Qelm::AnimalState& character, bool allowIdleAnimations,
                                         bool sceneAnimationController, const std::function<void()>& onComplete) {
    AnimalBuilder builder(character);
    if (DisableMeshCombine) builder.DisableMeshCombine();
    if (_avatar) _avatar->DestroyNow();
    _avatar = builder.Build();
    // When nothing is built, the remembered arguments stay as they were, and neither the event nor
    // the callback is raised.
    if (!_avatar) return;
    _avatar->AddComponent<EyeBlink>();
    if (sceneAnimationController) {
        auto* animator = _avatar->AddComponent<AvatarSceneAnimator>();
        // GetMesh looks on the avatar, so this works only after the new one has been stored.
        animator->Set(GetMesh()->GetRigConfig().AnimalId);
        animator->AllowIdleAnimations = allowIdleAnimations;
    }
    TakeRenderersBelow(*_avatar);
    _avatar->SetParent(GetObject(), KeepPlace::InParent);
    Utils::Extensions::GetOrAddComponent<ModelImage>(*GetObject())->FitAnew();

    // Stored before the event, so a listener that asks for the previous outfit gets the one just
    // built.
    _prevOutfit = character;
    _allowedIdleAnimations = allowIdleAnimations;
    _hadSceneAnimator = sceneAnimationController;
    OnUpdateCharacter.Raise();
    if (onComplete) onComplete();
}

void AvatarRenderHelper::Rebuild() {
    // Works from a copy, because UpdateCharacter writes to the remembered outfit while still
    // holding a reference to its argument.
    if (const auto outfit = _prevOutfit) UpdateCharacter(*outfit, _allowedIdleAnimations, _hadSceneAnimator);
}

// The avatar is switched off but kept until the next build destroys it. Forgetting the outfit
// makes Rebuild do nothing.
void AvatarRenderHelper::RemoveCharacter() {
    if (_avatar) _avatar->SetActive(false);
    _prevOutfit.reset();
}

AvatarSceneAnimator* AvatarRenderHelper::GetSceneAnimator() const {
    return _avatar ? _avatar->GetComponent<AvatarSceneAnimator>() : nullptr;
}

void AvatarRenderHelper::PlayIdleAnimation() {
    if (AvatarSceneAnimator* animator = GetSceneAnimator()) animator->PlayIdleAnimation();
}

void AvatarRenderHelper::TriggerAnimators(AnimationName trigger) {
    if (_avatar) _avatar->GetComponent<Animator>()->SetTrigger(trigger);
}

void AvatarRenderHelper::SetColor(Color color) {
    const AnimalMesh* mesh = GetMesh();
    if (mesh) OutlineFactory::Tint(mesh->GetAllActiveRenderers(), color);
}

const ObjectType<AnimalRenderHelperAsync> AnimalRenderHelperAsync::Type{
    "AnimalRenderHelperAsync", Field<&AnimalRenderHelperAsync::UseSceneAnimations>()};

void AnimalRenderHelperAsync::SetCharacter(const Qelm::AnimalState& animal, MeshToImage& meshToImage,
                                           TextureImage& rawImage, std::function<void()> onComplete) {
    // This path keeps the image camera and image given earlier, and doesn't restart a load that is
    // under way.
    if (_animalState && _animalState->id == animal.id && _animalState->Skin() == animal.Skin()) {
        UpdateAnimal(animal);
        if (onComplete) onComplete();
        return;
    }
    const Qelm::AnimalState wanted = animal;  // it may be the one that is forgotten now
    Clear();
    _animalState = wanted;
    _meshToImage = &meshToImage;
    _rawImage = &rawImage;
    _onAnimalPresented = std::move(onComplete);
    // If the component isn't working now, OnEnable begins the load later from what was stored
    // above.
    if (IsWorking()) _loadRoutine = StartRoutine(Load());
}

// A load ends with the object's deactivation, and has to begin again.
void AnimalRenderHelperAsync::OnEnable() {
    if (!_animalState || _loadRoutine.IsRunning()) return;
    // An interrupted load starts from the beginning, and CreateAnimal destroys whatever instance
    // it left behind.
    if (!_isPresented) {
        _loadRoutine = StartRoutine(Load());
    } else if (auto* animator = _animalInstance ? _animalInstance->GetComponent<AvatarSceneAnimator>() : nullptr) {
        animator->Set(_animalState->id);
    }
}

Routine AnimalRenderHelperAsync::Load() {
    // While this is false, UpdateAnimal merely stores a new outfit, and SetOutfit picks it up
    // further down.
    _outfitInitialized = false;
    _rawImage->SetEnabled(false);
    co_await NextFrame();
    CreateAnimal();
    co_await NextFrame();
    SetOutfit();
    co_await NextFrame();
    _rawImage->SetEnabled(true);
    _isPresented = true;
    // The callback is taken out before it is called, so it runs once and may itself store a new
    // one through SetCharacter.
    if (const auto presented = std::exchange(_onAnimalPresented, {})) presented();
}

void AnimalRenderHelperAsync::CreateAnimal() {
    if (_animalInstance) _animalInstance->DestroyNow();
    _animalInstance = AnimalBuilder(*_animalState).Build();
    if (!_animalInstance) return;
    if (UseSceneAnimations) {
        _animalInstance->AddComponent<EyeBlink>();
        _animalInstance->AddComponent<AvatarSceneAnimator>()->Set(_animalState->id);
    }
    TakeRenderersBelow(*_animalInstance);
    _animalInstance->SetParent(_meshToImage->GetObject(), KeepPlace::InParent);
    _meshToImage->SetMesh(_animalInstance->GetComponent<AnimalMesh>());
}

// The outfit may have changed since the animal was built.
void AnimalRenderHelperAsync::SetOutfit() {
    if (!_animalInstance) return;
    const AnimalRigConfig wanted = AnimalRigConfig::Of(*_animalState);
    // The larger id stands for the look: skin 0 on animal 12 compares 12, and skin 340 on it
    // compares 340. It is read before Update, which works on the same instance.
    const bool isOtherSkin = std::max(wanted.SkinId, wanted.AnimalId) != _meshToImage->GetMesh()->GetRigConfig().SkinId;
    // The animal is built anew only if Update reports failure and the skin differs. With the same
    // skin, the present instance stays.
    if (!AnimalBuilder().Update(*_animalInstance, wanted) && isOtherSkin) CreateAnimal();
    // Comes after a possible rebuild, which gives the image camera another mesh.
    _meshToImage->SetupRenderImage(*_rawImage);
    _outfitInitialized = true;
}

void AnimalRenderHelperAsync::UpdateAnimal(const Qelm::AnimalState& newState) {
    if (!_animalState) return;
    if (newState.id != _animalState->id) {
        return Core::Log::Loggers::Engine.Warn(
            "Cannot update animal's outfit with a new animal. Use SetCharacter() instead to create a new rig.");
    }
    if (Utils::Extensions::HasSameOutfit(newState, *_animalState)) return;
    _animalState = newState;
    // Before the first dressing there may be no instance yet, so the running load is left to apply
    // the stored outfit.
    if (_outfitInitialized) SetOutfit();
}

void AnimalRenderHelperAsync::Clear() {
    // The load is stopped first, as its later steps use the pointers that are emptied below. A
    // callback still waiting is dropped without being called.
    _loadRoutine.Stop();
    if (_animalInstance) _animalInstance->DestroyNow();
    _animalState.reset();
    _meshToImage = nullptr;
    _rawImage = nullptr;
    _onAnimalPresented = {};
    _outfitInitialized = _isPresented = false;
}

void AnimalRenderHelperAsync::PlayIdleAnimation() {
    auto* animator = _animalInstance ? _animalInstance->GetComponent<AvatarSceneAnimator>() : nullptr;
    if (animator) animator->PlayIdleAnimation();
}

}  // namespace Vantrell::Game
