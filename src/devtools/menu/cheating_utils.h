// What a tester may do to their own account. Each command is posted to a server that allows it, and once that has
// agreed the model takes the same step, so that screens show it without a new login.
// A task ends with that step. It fails when the server refuses or doesn't answer, which is logged here.
#pragma once

#include <string>
#include <vector>

#include "foundation/task.h"
#include "model/account/local_experiments.h"
#include "model/account/synced_settings.h"
#include "simulation/player_data/animal_state.h"

namespace Vantrell::Game::CheatingUtils {

Task<> GiveProducts(int productId, int amount);
Task<> GiveAllAnimals();
Task<> GiveAllPowerups();
Task<> GiveAllAccessories();
Task<> PurgeAllAnimals();   // but the first
Task<> RemoveAllPowerup();  // but the defaults
Task<> RemoveAccessories();
Task<> WipeInventory();

// These touch only animals that the player has.
Task<> SetTrophies(int value);
Task<> SetAnimalTrophies(int animalId, int trophies);
Task<> SetAnimalLevels(int value);
Task<> SetAnimalLevel(int animalId, int level);
Task<> SetPowerupLoadout(int animalId, const Qelm::PowerupLoadout& loadout);  // changes the model at once

Task<> SetAccountLevel(int newLevel);
Task<> SetAccountExperience(int experience);
Task<> IncrementGamesPlayed();
Task<> SetAllRunnersRoadIdsClaimed();
Task<> ClearClaimedRunnersRoadIds();

Task<> SetRunnerPassCompleted();
Task<> WipeRunnerPass();
Task<> WipeBattlePassQuests();

Task<> WipeOffers();
Task<> WipeDailyRewards();
Task<> SetGemBank(int daysSinceLastLogin);
Task<> SetPreviousCycleKey();

Task<std::vector<Experiment>> GetExperiments();
Task<> SetExperimentAssignment(const std::string& experimentId, int groupId);

// These go the way of any other setting.
void SetOnboarding(OnboardingSetting bits);
void WipeOnboarding();

// Runs the step as soon as the command has succeeded, and never otherwise.
void After(const Task<>& command, std::function<void()> step);

}  // namespace Vantrell::Game::CheatingUtils
