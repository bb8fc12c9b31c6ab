// A living animal in a screen. It stands on the lower edge of the rectangle, whose shorter side it about fills.
//   {"template": "Avatars/Animal", "id": "animal", "rectangle": {"size": [500, 500]}}
//   _animal->Show(Storage::Animals->GetCurrent());
#pragma once

#include "avatars/presenter/avatar_render_helper.h"
#include "platform/objects/authored_event.h"

namespace Vantrell::Game {

class BaseScene;

class UIAnimal final : public Component {
public:
    static const ObjectType<UIAnimal> Type;

    Vector3 EulerStartRotation{0, 180, 0};  // this faces the player; less turns it to the right
    AuthoredEvent<> OnAnimalCreated;

    void Show(const Qelm::AnimalState& state) { GetAvatarRenderHelper().UpdateCharacter(state); }
    AvatarRenderHelper& GetAvatarRenderHelper();
    bool HasGeneratedAvatar() const { return _avatarRenderHelper && _avatarRenderHelper->GetAvatar(); }
    bool EnabledRendering() const { return _enableRendering; }

    void PlayIdleAnimation();
    void PlayWinAnimation(const WinAnimationObject* winAnimation);  // null: the one that its controller has
    void PlayRunAnimation(float pace);                              // for one that has the race's controller
    // Routines that wait until there is an animal.
    Routine PlayIdleAnimationScheduled();
    Routine PlayWinAnimationScheduled(int winAnimationId);

    // The effect of the animal's outfit, if it has one, where the animal stands. It goes with the next animal.
    void TryCreatePodiumEffect();
    void StopPodiumEffect();
    void FadeIn();  // out of the dark

    // Nothing rare or showy, for animals that only decorate a screen.
    static Qelm::AnimalState CreateRandomOutfit();

private:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { _hasBeenDisabled = true; }
    void OnResize() override { FitAnimal(); }
    void OnUpdateCharacter();
    void FitAnimal();
    void SetActiveMeshBasedOnSceneVisibility();
    void ForcePlayAnimation(AnimationName state);
    Routine Brighten();

    bool _disableMeshCombine = false;
    float _headroom = 0;  // hats that reach higher shrink the animal; 3 is its rectangle's height, 0 no limit

    Ref<AvatarRenderHelper> _avatarRenderHelper;
    Ref<BaseScene> _scene;
    Ref<SceneObject> _podiumEffect;
    bool _enableRendering = true, _hasBeenDisabled = false;
    std::vector<Subscription> _subscriptions;
};

// Has the UIAnimal beside it show an authored animal from the start.
class UIAnimalAutoCreate final : public Component {
public:
    static const ObjectType<UIAnimalAutoCreate> Type;

    void Refresh();
    // These show with the next Refresh.
    void SetAnimalState(const Qelm::AnimalState& state) { _animalState = state; }
    void SetPodiumEffect(int id) { _animalState.SetOutfitItem(Qelm::OutfitIndex::PodiumEffect, id); }
    void SetWinAnimation(int id) { _animalState.SetOutfitItem(Qelm::OutfitIndex::WinAnimation, id); }

private:
    void OnStart() override { Refresh(); }

    Ref<UIAnimal> _animal;  // none: the one beside it
    Qelm::AnimalState _animalState;
    float _pace = 0;  // above 0 it runs on the spot; 1 is a racer's top speed
};

// While it is enabled, the animals that the UIAnimal beside it builds are tinted or can be seen through.
class AnimalSilhouette final : public Component {
public:
    static const ObjectType<AnimalSilhouette> Type;

    bool MakeTransparent = false;
    std::optional<Color> Tint;

private:
    void OnCreate() override;
    void ApplySilhouette();

    Subscription _building;
};

}  // namespace Vantrell::Game
