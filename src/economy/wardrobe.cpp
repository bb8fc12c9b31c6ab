/*
 * Answers whether an account may use, wear, carry or show what a player picks, and keeps the
 * states of lent animals in step with the loans. The checks only read the account and return false
 * at the first thing that doesn't fit; RenewLoans alone changes it. Ids of 0 in outfits and
 * loadouts mean an empty place.
 */
#include "economy/wardrobe.h"

#include "economy/calendar.h"
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/store/store_configuration.h"

namespace Vantrell::Game::Economy {

// A state alone isn't enough: an animal that kept its state for its trophies is refused again
// after its loan, unless it is owned.
bool CanUseAnimal(const Account& account, int animalId, const Rules& rules) {
    if (!account.Animals.contains(animalId)) return false;
    if (account.Has(animalId)) return true;
    return Config::Awards().RunnersRoad.HasUnlockedFreeAnimalRotationStep(account.ClaimedRoadSteps) &&
           std::ranges::count(AnimalsOnLoan(rules), animalId) > 0;
}

bool CanWear(const Account& account, int animalId, const std::vector<int>& outfit) {
    const auto& places = Qelm::OutfitIndex::OutfitIndexToIdRange;
    if (outfit.size() > places.size()) return false;
    for (size_t place = 0; place < outfit.size(); ++place) {
        const int item = outfit[place];
        // The animal's own id in the skin place passes without being owned.
        const bool isOwnFur = place == Qelm::OutfitIndex::Skin && item == animalId;
        if (item == 0 || isOwnFur) continue;
        if (!places[place].Contains(item) || !account.Has(item)) return false;
        if (ItemKinds::IsSkin(item) && StoreConfiguration::GetAnimalIdFromSkinProduct(item) != animalId) return false;
    }
    return true;
}

bool CanBeRaced(const Qelm::PowerupLoadout& loadout) {
    if (loadout.size() > Qelm::AnimalState().powerupLoadout.size()) return false;
    for (int place = 0; place < std::ssize(loadout); ++place) {
        if (loadout[place] == 0) continue;
        const Product* powerup = StoreConfiguration::GetProduct(loadout[place], ProductKind::Powerup);
        // The category is the index of the one place that fits, so a powerup of category 1 passes
        // at index 1 alone and can't be taken twice.
        if (!powerup || static_cast<int>(powerup->Category) != place) return false;
    }
    return true;
}

bool CanCarry(const Account& account, const Qelm::PowerupLoadout& loadout) {
    return CanBeRaced(loadout) && std::ranges::all_of(loadout, [&](int id) { return id == 0 || account.Has(id); });
}

bool CanShowIcon(const Account& account, int iconId) {
    const Product* icon = StoreConfiguration::GetProduct(iconId, ProductKind::Icon);
    return icon && (icon->PreOwned || account.Has(iconId) || account.Has(icon->ItemReq));
}

void RenewLoans(Account& account, const Rules& rules) {
    const std::vector<int> loans = AnimalsOnLoan(rules);
    for (const int id : loans) {
        if (!account.Animals.contains(id)) account.AddAnimalState(id);
    }
    const int first = Qelm::AnimalState().id;
    // This needs the states added above, as CanUseAnimal refuses an animal without one. It also
    // comes before the erasing, so that the selection can't stay on an erased animal.
    if (!CanUseAnimal(account, account.SelectedAnimal, rules)) account.SelectedAnimal = first;
    for (auto entry = account.Animals.begin(); entry != account.Animals.end();) {
        const auto& [id, animal] = *entry;
        const bool stays = id == first || account.Has(id) || animal.trophies > 0 || std::ranges::count(loans, id) > 0;
        entry = stays ? std::next(entry) : account.Animals.erase(entry);
    }
}

}  // namespace Vantrell::Game::Economy
