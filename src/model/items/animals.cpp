/*
 * Keeps the states of the player's animals and the selection, and raises events when they change.
 * Changes are written first and announced afterwards, so handlers already read the new values. Get
 * hands out a state to change in place, and for an animal that the player lacks a spare one
 * outside the stored states. Ownership and experience are not in the states but in
 * Storage::Inventory, which therefore has to be up to date before Set or Get works out who can
 * level up.
 */
#include "model/items/animals.h"

#include <algorithm>

#include "foundation/within_int.h"
#include "model/account/player_account.h"
#include "model/config/game_configuration.h"
#include "model/hooks.h"
#include "model/items/inventory.h"
#include "model/items/loadout.h"
#include "model/season/events.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"

namespace Vantrell::Game {

using Core::Log::Loggers;

namespace {

// Such as AnimalLevelAnimation1000. What the player has seen is stored under these keys, so a
// changed prefix would make the device forget it.
std::string PathSeenKey(int animalId) { return Format("AnimalLevelAnimation{0}", animalId); }
std::string TryoutSeenKey(const Animals::AnimalTryoutEvent& event) { return "TryOutEventSeen" + event.key; }

// An animal without a product in the store can't level up, however much experience it has.
bool IsEnoughToLevelUp(int animalId, int level, int experience) {
    return StoreConfiguration::GetProduct(animalId) &&
           StoreConfiguration::CanLevelUpAnimal(animalId, level, experience);
}

// Who follows an animal hears of what a login brings as of any other news.
void TellOfChanges(const Animals& animals, const Animals::States& before) {
    for (const auto& [id, now] : Animals::States(animals.AnimalStates())) {  // a handler may change them
        const auto known = before.find(id);
        if (known != before.end() && known->second == now) continue;
        animals.OnAnimalChanged.Raise(id);
        // A new animal has no earlier level or outfit to compare with, so it raises only
        // OnAnimalChanged. One that is gone raises nothing here.
        if (known == before.end()) continue;
        if (known->second.level != now.level) animals.OnAnimalUpgraded.Raise(id);
        if (known->second.outfit != now.outfit) animals.OnOutfitChanged.Raise(id);
    }
}

}  // namespace

void Animals::Set(int animalId, std::vector<AnimalState> states) {
    States received;
    std::vector<int> upgradable;
    for (const AnimalState& state : states) {
        // If an animal comes twice, its last state stands.
        received[state.id] = state;
        if (EnoughExperienceToLevelUpAnimal(state.id, state.level)) upgradable.push_back(state.id);
    }
    // Edit leaves the stored selection alone, so LastChosenId still gives what was chosen on this
    // device.
    _animalId.Edit() = animalId;
    // The old states are kept for the comparison in TellOfChanges. States and upgradable animals
    // are both replaced before the first event about a selection or an animal.
    const States before = std::exchange(_animalStates.Edit(), std::move(received));
    UpgradableAnimals.ChangeTo(std::move(upgradable));
    // The selected animal is announced even if nothing about it changed. If something did,
    // TellOfChanges raises OnAnimalChanged for it again, so handlers have to bear repeats.
    AnnounceSelection();
    TellOfChanges(*this, before);
}

void Animals::SetAnimalId(int animalId) {
    _animalId.Set(animalId);
    AnnounceSelection();
    Current<Hooks>().RefreshOnboardingPrompts();
}

void Animals::AnnounceSelection() {
    SaveToPlayerPrefs();
    OnAnimalChanged.Raise(AnimalId());
    OnOutfitChanged.Raise(AnimalId());
}

void Animals::SetAnimal(int animalId) {
    if (!HasAnimalState(animalId)) return Loggers::System.Error("Tried to switch to an animal you don't own.");
    SetAnimalId(animalId);
}

std::vector<int> Animals::GetAllAnimalIdsInAnimalStates() const {
    std::vector<int> ids;
    for (const auto& [id, state] : AnimalStates()) ids.push_back(id);
    return ids;
}

Qelm::AnimalState& Animals::Get(int animalId) {
    if (!ItemKinds::IsAnimal(animalId)) {
        Loggers::System.Error("Tried to get an animal state for a non-animal of id: {0}", animalId);
        // Goes on with the id that a new state has, so that the caller still gets a valid
        // reference.
        animalId = AnimalState().id;
    }
    if (HasAnimalState(animalId)) {
        // Even a mere reading through Get brings UpgradableAnimals up to date. It goes by the
        // level before the caller changes it; a new level counts from the next Get.
        PostUpgradedAnimalCheckNotificationStatus(animalId, GetLevel(animalId));
        return _animalStates.Edit().at(animalId);
    }
    // References into a std::map outlast the insertion of other animals, but a second Get of the
    // same animal resets the state that was handed out before.
    AnimalState& state = _notOwned[animalId] = AnimalState();
    state.id = animalId;
    return state;
}

// Reads without going through Get, so it neither touches UpgradableAnimals nor makes a spare
// state.
int Animals::ValueOf(int animalId, int AnimalState::*member, int otherwise) const {
    return HasAnimalState(animalId) ? AnimalStates().at(animalId).*member : otherwise;
}

int Animals::GetSumTrophies() const {
    int sum = 0;
    for (const auto& [id, state] : AnimalStates()) sum = SumWithinInt(sum, state.trophies);
    return sum;
}

// Only a greater value replaces the best, so of ranks 3, 5 and 5 the second animal wins. The
// starting value is also the answer when nothing beats it: ranks start from -1 so that rank 0
// counts, and HasEliteAnimal asks about -1 for a player without animals.
Animals::Best Animals::Highest(int AnimalState::*member, int above) const {
    Best best{0, above};
    for (const auto& [id, state] : AnimalStates()) {
        if (state.*member > best.value) best = {id, state.*member};
    }
    return best;
}

bool Animals::HasEliteAnimal() const { return GameConfiguration::IsEliteRank(GetHighestAnimalRankReached()); }

// Without a product the answer is no, even for an animal in the inventory. An animal on loan
// counts only if the caller allows it, the account has unlocked the free rotation and an active
// tryout event includes the animal.
bool Animals::CanUseAnimal(int animalId, bool includeFreeRotationAnimals) const {
    const Product* product = StoreConfiguration::GetProduct(animalId);
    if (!product) return false;
    if (product->PreOwned || Storage::Inventory->HasItem(animalId)) return true;
    if (!includeFreeRotationAnimals || !Storage::Account->HasUnlockedFreeAnimalRotation) return false;
    const auto tryout = Storage::Events->TryGetActiveEventOfType<AnimalTryoutEvent>();
    return tryout && tryout->IsAnimalIdOnTryout(animalId);
}

bool Animals::CanRaceWith(int animalId) const {
    return HasAnimalState(animalId) && CanUseAnimal(animalId, /*includeFreeRotationAnimals=*/true);
}

bool Animals::HasProgression(int animalId) {
    const AnimalState& state = Get(animalId);
    return state.trophies > 0 || state.rank > 0 ||
           Storage::Inventory->HasItem(ItemKinds::GetAnimalExperienceProductId(animalId));
}

// Experience is an item in the inventory, under a product id of its own that is derived from the
// animal's.
int Animals::GetAnimalExperienceCount(int animalId) const {
    if (ItemKinds::IsAnimal(animalId))
        return Storage::Inventory->GetItemCount(ItemKinds::GetAnimalExperienceProductId(animalId));
    Loggers::System.Error("Tried to get an animal experience count for a non-animal of id: {0}", animalId);
    return 0;
}

// Without any experience the answer is no, whatever the next level costs. Ownership isn't asked
// here; CanLevelUpAnimal adds that.
bool Animals::EnoughExperienceToLevelUpAnimal(int animalId, int level) const {
    const int experience = GetAnimalExperienceCount(animalId);
    return experience > 0 && IsEnoughToLevelUp(animalId, level, experience);
}

bool Animals::CanLevelUpAnimal(int animalId, int level) const {
    return Storage::Inventory->HasItem(animalId) && EnoughExperienceToLevelUpAnimal(animalId, level);
}

bool Animals::CanLevelUpAnimalDeltaExperience(int delta) const {
    return IsEnoughToLevelUp(AnimalId(), GetLevel(AnimalId()),
                             SumWithinInt(GetAnimalExperienceCount(AnimalId()), delta));
}

void Animals::PostUpgradedAnimalCheckNotificationStatus(int animalId, int level) {
    if (EnoughExperienceToLevelUpAnimal(animalId, level)) {
        UpgradableAnimals.AddUnique(animalId);
    } else {
        UpgradableAnimals.Remove(animalId);
    }
}

// An animal that is already there keeps its level and trophies; only its powerups are checked
// again, and OnAnimalUnlocked isn't raised.
void Animals::AddAnimal(int animalId) {
    const auto [entry, isNew] = _animalStates.Edit().emplace(animalId);
    entry->second.id = animalId;
    ResetPowerupsNotOwned(entry->second);
    if (isNew) OnAnimalUnlocked.Raise(animalId);
}

// Only the state goes. Inventory and selection stay as they are, and no event is raised.
void Animals::RemoveAnimal(int animalId) {
    if (_animalStates.Edit().erase(animalId) == 0)
        Loggers::System.Error("Tried to remove an animal which you didn't already own.");
}

// For an animal that the player doesn't have, the level is lost with the spare state, yet sounds
// and events still follow.
void Animals::SetAnimalLevel(int animalId, int level) {
    Get(animalId).level = level;
    Current<Hooks>().PlayUiSound("UpgradeAnimal");
    Current<Hooks>().PlayUiSound("UpgradeAnimal2");
    OnAnimalChanged.Raise(animalId);
    OnAnimalUpgraded.Raise(animalId);
}

void Animals::SetOutfit(int animalId, std::vector<int> outfit) {
    Get(animalId).outfit = std::move(outfit);
    OnOutfitChanged.Raise(animalId);
    // Saving comes after the event, so that what handlers change in the states is stored as well.
    SaveToPlayerPrefs();
}

void Animals::ClampTrophies() {
    const int most = Config::Game().MaxProgressionPerAnimalAfterReset;
    // Only lowers: with a limit of 500, 720 becomes 500 and 300 stays. No event is raised for it.
    for (auto& [id, state] : _animalStates.Edit()) state.trophies = std::min(state.trophies, most);
}

void Animals::ResetPowerupsNotOwned(AnimalState& state) {
    // Game:: is needed here and in the two methods below, since the member of the same name would
    // otherwise hide the free function.
    Game::ResetPowerupsNotOwned(state.powerupLoadout, Storage::Inventory->GetItems());
}

bool Animals::OwnsPowerup(int powerupId) { return Game::OwnsPowerup(powerupId, Storage::Inventory->GetItems()); }

int Animals::GetDefaultPowerup(Qelm::PowerupCategory category) {
    return Game::GetDefaultPowerup(category, Storage::Inventory->GetItems());
}

bool Animals::HasSeenAnimalPath(int animalId) {
    // With a highest level of 10, animals from level 8 on count as having seen it, whatever the
    // device remembers.
    const bool isNearlyGrown = GameConfiguration::GetMaxLevel() - Get(animalId).level < 3;
    return isNearlyGrown || ReadPreference<bool, OneOrZero>(PathSeenKey(animalId));
}

void Animals::SetSeenAnimalPath(int animalId) { WritePreference(PathSeenKey(animalId), true); }

bool Animals::HasSeenAnimalTryoutSelections(const AnimalTryoutEvent& event) const {
    return ReadPreference<bool, OneOrZero>(TryoutSeenKey(event));
}

void Animals::SetHasSeenAnimalTryoutSelections(const AnimalTryoutEvent& event) {
    // Written before the event, so that a handler who asks HasSeenAnimalTryoutSelections already
    // finds it seen.
    WritePreference(TryoutSeenKey(event), true);
    OnSeenFreeAnimalTryout.Raise(event);
}

}  // namespace Vantrell::Game
