// Two ways to have an animal built for a screen. Screens usually reach the first through a UIAnimal.
#pragma once

#include "avatars/builder/animal_builder.h"
#include "avatars/render/mesh_to_image.h"
#include "foundation/event.h"
#include "platform/animation/animator.h"
#include "platform/frame/routine.h"

namespace Vantrell::Game {

class AvatarSceneAnimator;

// The animal stands on this object's origin, in the canvas like any other look. The object has no look of its own.
class AvatarRenderHelper : public Component {
public:
    static const ObjectType<AvatarRenderHelper> Type;

    bool DisableMeshCombine = false;
    Event<> OnUpdateCharacter;  // after each build

    // Without the menus' controller it has the race's.
    virtual void UpdateCharacter(const Qelm::AnimalState& character, bool allowIdleAnimations = true,
                                 bool sceneAnimationController = true, const std::function<void()>& onComplete = {});
    void Rebuild();  // what it last built, if that wasn't removed
    virtual void RemoveCharacter();

    void PlayIdleAnimation();
    void TriggerAnimators(AnimationName trigger);
    void SetColor(Color color);

    SceneObject* GetAvatar() const { return _avatar; }
    AnimalMesh* GetMesh() const { return _avatar ? _avatar->GetComponent<AnimalMesh>() : nullptr; }
    AvatarSceneAnimator* GetSceneAnimator() const;
    const std::optional<Qelm::AnimalState>& GetPreviousOutfit() const { return _prevOutfit; }

private:
    std::optional<Qelm::AnimalState> _prevOutfit;
    bool _allowedIdleAnimations = true, _hadSceneAnimator = true;
    Ref<SceneObject> _avatar;
};

// Builds the animal for an image camera over four frames, and keeps the image hidden until then.
class AnimalRenderHelperAsync final : public Component {
public:
    static const ObjectType<AnimalRenderHelperAsync> Type;

    bool UseSceneAnimations = true;

    // With the animal and skin that it has already, only the outfit changes, and `onComplete` is called at once.
    void SetCharacter(const Qelm::AnimalState& animal, MeshToImage& meshToImage, TextureImage& rawImage,
                      std::function<void()> onComplete = {});
    void UpdateAnimal(const Qelm::AnimalState& newState);
    void Clear();
    void PlayIdleAnimation();

    const std::optional<Qelm::AnimalState>& GetOutfit() const { return _animalState; }

private:
    void OnEnable() override;
    Routine Load();
    void CreateAnimal();
    void SetOutfit();

    std::optional<Qelm::AnimalState> _animalState;
    std::function<void()> _onAnimalPresented;
    RoutineHandle _loadRoutine;
    Ref<SceneObject> _animalInstance;
    Ref<MeshToImage> _meshToImage;
    Ref<TextureImage> _rawImage;
    bool _outfitInitialized = false, _isPresented = false;
};

}  // namespace Vantrell::Game
