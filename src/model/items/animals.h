// The player's animals, and which of them is selected. The device remembers both, so that menus can show the animal
// before the server answers. Only a login, a selection and a new outfit are saved at once; other changes go with the
// next of these.
#pragma once

#include <map>
#include <vector>

#include "foundation/collections/callback_list.h"
#include "foundation/collections/ordered_map.h"
#include "model/preference.h"
#include "model/season/live_events.h"
#include "simulation/player_data/animal_state.h"

namespace Vantrell::Game {

class Animals {
public:
    using AnimalState = Qelm::AnimalState;
    using AnimalTryoutEvent = Qelm::LiveEvents::AnimalTryoutEvent;
    using States = OrderedMap<int, AnimalState>;  // by animal

    // What the server knows. The device goes on remembering the selection that was made on it.
    void Set(int animalId, std::vector<AnimalState> states);
    void SaveToPlayerPrefs() { _animalStates.Save(); }

    int AnimalId() const { return _animalId; }
    int LastChosenId() const { return ReadPreference<int>(_animalId.Key(), AnimalId()); }  // on this device
    void SetAnimalId(int animalId);  // any animal, such as one on loan
    void SetAnimal(int animalId);    // only one of the player's

    const States& AnimalStates() const { return _animalStates; }
    bool HasAnimalState(int animalId) const { return AnimalStates().contains(animalId); }
    int CountAnimalsOwned() const { return static_cast<int>(AnimalStates().size()); }
    std::vector<int> GetAllAnimalIdsInAnimalStates() const;

    // To read or change, until the next Set. An animal that the player doesn't have is new each time, and what is
    // changed in it is lost.
    AnimalState& Get(int animalId);
    AnimalState& GetCurrent() { return Get(AnimalId()); }

    // Those of an animal that the player doesn't have are 1, 1 and 0.
    int GetLevel(int animalId) const { return ValueOf(animalId, &AnimalState::level, 1); }
    int GetRank(int animalId) const { return ValueOf(animalId, &AnimalState::rank, 1); }
    int GetTrophies(int animalId) const { return ValueOf(animalId, &AnimalState::trophies, 0); }
    int GetSumTrophies() const;

    // The first of the best animals; 0 for a player without any.
    int GetHighestRanked() const { return Highest(&AnimalState::rank, -1).animalId; }
    int GetHighestAnimalRankReached() const { return Highest(&AnimalState::rank, -1).value; }
    int GetHighestLevelAnimalId() const { return Highest(&AnimalState::level, 0).animalId; }
    int GetHighestAnimalLevelReached() const { return Highest(&AnimalState::level, 0).value; }
    bool HasEliteAnimal() const;

    bool CanUseAnimal(int animalId, bool includeFreeRotationAnimals) const;
    bool CanRaceWith(int animalId) const;  // one of the player's, or on loan; of a past loan only the progress is left
    bool HasProgression(int animalId);
    bool CheckViewedAnimalAbilityAvailable(int) const { return true; }

    int GetAnimalExperienceCount(int animalId) const;
    bool EnoughExperienceToLevelUpAnimal(int animalId, int level) const;
    bool CanLevelUpAnimal(int animalId, int level) const;
    bool CanLevelUpAnimalDeltaExperience(int delta) const;  // the selected one, with so much more
    void PostUpgradedAnimalCheckNotificationStatus(int animalId, int level);

    void AddAnimal(int animalId);
    void RemoveAnimal(int animalId);
    void SetAnimalLevel(int animalId, int level);
    void SetOutfit(int animalId, std::vector<int> outfit);
    void SetCurrentOutfit(std::vector<int> outfit) { SetOutfit(GetCurrent().id, std::move(outfit)); }
    void ClampTrophies();  // at a season's end

    // A place that is empty, or holds what the player doesn't own, gets the default of its category.
    static void ResetPowerupsNotOwned(AnimalState& state);
    static bool OwnsPowerup(int powerupId);
    static int GetDefaultPowerup(Qelm::PowerupCategory category);  // else the lowest that the player has had, else 0

    bool HasSeenAnimalPath(int animalId);
    void SetSeenAnimalPath(int animalId);
    bool HasSeenAnimalTryoutSelections(const AnimalTryoutEvent& event) const;
    void SetHasSeenAnimalTryoutSelections(const AnimalTryoutEvent& event);

    void InvokeOnOutfitChanged(int animalId) { OnOutfitChanged.Raise(animalId); }
    void NotifySwappablePowerupChanged(int animalId, int powerupId) {
        OnAnimalSwappablePowerupChanged.Raise(animalId, powerupId);
    }

    // Each with the animal's id.
    Event<int> OnOutfitChanged;  // or another animal is shown
    Event<int> OnAnimalChanged;  // the selection, how far one has come, or all
    Event<int> OnAnimalUnlocked;
    Event<int> OnAnimalUpgraded;
    Event<int, int> OnAnimalSwappablePowerupChanged;
    Event<const AnimalTryoutEvent&> OnSeenFreeAnimalTryout;

    // Those with enough experience for their next level, as of the last Get of each.
    Utils::CallbackList<int> UpgradableAnimals;

private:
    struct Best {
        int animalId;
        int value;
    };
    Best Highest(int AnimalState::*member, int above) const;
    int ValueOf(int animalId, int AnimalState::*member, int otherwise) const;
    void AnnounceSelection();

    Preference<States> _animalStates{"AnimalStates"};
    Preference<int> _animalId{"AnimalId", 1000};
    std::map<int, AnimalState> _notOwned;  // what Get hands out for them
};

}  // namespace Vantrell::Game
