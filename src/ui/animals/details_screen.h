// One animal, and all that can be done with it: buy it, level it up, dress it, arm it, race with it. Which parts show
// follows from how the player stands to that animal, and is worked out anew from the model at each refresh.
#pragma once

#include "platform/frame/routine.h"
#include "ui/animals/shown_animal.h"

namespace Vantrell::Game {

class FARTLoadout;
class UIAnimal;

// Here an animal is owned while it is in the inventory.
struct AnimalStanding {
    static AnimalStanding Of(int animalId);

    bool IsOwned = false;
    bool IsOnLoan = false;  // by the free rotation, and not owned
    bool CanLevelUp = false;
    bool HasProgression = false;
    bool IsMaxLevel = false;
    bool CanBeDressed = false;
};

class AnimalUpgrade final : public AnimalScene {
public:
    static const ObjectType<AnimalUpgrade> Type;

    static bool Load(int animalId, bool openAdvancedStats = false, bool additive = true);
    static int AnimalInFocus();       // it stays after the screen has closed
    static inline Event<> onRefresh;  // after a purchase, and at a loan's end

    Scene GetScene() const override { return Scene::AnimalDetails; }
    Qelm::AnimalState& GetAnimalState() override;

    void OpenPowerPopup();
    void OpenOutfitPopup();
    void OpenAdvancedStatsPopup();
    void SelectAnimalButtonPress();
    void PoseAfterRewards() { StartRoutine(PoseOnceItemRewardIsDone()); }
    void TriggerAnimalPose();

private:
    using Objects = std::vector<Ref<SceneObject>>;

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;
    void SuccessCallback(const Request* request, const Response& response) override;
    void Refresh();
    void ApplyOwnershipPanels();
    Routine RefreshAtLoansEnd();
    Routine PoseOnceItemRewardIsDone();
    Routine ReturnToMenu(float seconds);

    Ref<UIAnimal> _uiAnimal;
    Ref<SceneObject> _celebration;
    float _deactivateParticlesAfterSeconds = 4;
    // An object in several of these lists shows when any of them says so.
    Objects _activeWhenAnimalNotOwned, _activeWhenAnimalFreeRotation, _activeWhenAnimalOwned,
        _activeWhenAnimalCanLevelUp, _activeWhenAnimalHasProgression;
    Ref<SceneObject> _FriendRefferalButton, _animalLevelBackgroundBig, _animalLevelBackgroundSmall;
    Ref<SceneObject> _outfitButton, _lockedOutfitButton, _characterImageLight;
    Ref<FARTLoadout> _fartLoadout;
    std::vector<Scene> _closeAllScenesExcept;  // after a selection; with none, the screen stays
    float _timeBeforeGotToMainMenuAfterSelectingAnimal = 0.6f;

    std::vector<Subscription> _changes;
};

}  // namespace Vantrell::Game
