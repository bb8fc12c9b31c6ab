/*
 * Turns a working copy of an animal's state, or a single product, into the choice that counts.
 * CommitOutfit first takes back what isn't owned, and EquipProduct first selects the right animal;
 * both then go through SendOutfit. The functions keep no state of their own but read and write
 * Storage::Animals and Storage::Inventory, which must be there before a call.
 */
#include "ui/outfits/outfit_commit.h"

#include "app/online/player_choices.h"
#include "app/party/party_module.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/items/outfit.h"
#include "model/messages/animals.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "ui/menu/onboarding/onboarding_prompter.h"

namespace Vantrell::Game {
namespace {

// The animal that has to be selected for the product to be worn. What is neither an animal nor a
// skin goes on the selected one, so EquipProduct then skips the switch.
int WearerOf(int productId) {
    if (ItemKinds::IsAnimal(productId)) return productId;
    if (ItemKinds::IsSkin(productId)) return StoreConfiguration::GetAnimalIdFromSkinProduct(productId);
    return Storage::Animals->AnimalId();
}

}  // namespace

bool OwnsLook(int itemId) {
    return itemId < 1 || ItemKinds::IsAnimal(itemId) || Storage::Inventory->HasItem(itemId) ||
           StoreConfiguration::IsProductPreowned(itemId);
}

void ReplaceNotOwnedAccessoriesWithStart(Qelm::AnimalState& currentState, const Qelm::AnimalState& startState) {
    if (!Storage::Inventory->HasItem(currentState.id)) currentState.id = startState.id;
    for (int place = 0; place < Qelm::OutfitIndex::OutfitIndexCount; ++place) {
        // Each place is judged alone: an owned item stays while an unowned one beside it goes
        // back.
        if (!OwnsLook(currentState.GetOutfitItem(place)))
            currentState.SetOutfitItem(place, startState.GetOutfitItem(place));
    }
}

void CommitOutfit(Qelm::AnimalState& workingCopy, const Qelm::AnimalState& saved, OutfitRequest request) {
    ReplaceNotOwnedAccessoriesWithStart(workingCopy, saved);
    // Compared after the replacement, so trying on nothing but unowned things sends nothing.
    if (!Utils::Extensions::HasSameOutfit(saved, workingCopy)) SendOutfit(workingCopy, request);
}

void SendOutfit(const Qelm::AnimalState& state, OutfitRequest request) {
    if (request == OutfitRequest::WithPowerups) {
        // Or the next request that is made from the model would take the choice back.
        Qelm::AnimalState& stored = Storage::Animals->Get(state.id);
        stored.powerupSelection = state.powerupSelection;
        stored.swappablePowerup = state.swappablePowerup;
    }
    Storage::Animals->SetOutfit(state.id, state.outfit);
    // Both arms are wrapped in Request because a conditional expression needs one common type.
    SendChoice(request == OutfitRequest::WithPowerups ? Request(SetOutfitRequest::For(state))
                                                      : Request(SetAnimalOutfitRequest::For(state)));
    ShowAnimalToParty(state);
}

bool EquipProduct(int productId, OutfitRequest request) {
    Animals& animals = *Storage::Animals;
    const int wearer = WearerOf(productId);
    if (wearer != animals.AnimalId()) {
        // Leaves before the model is touched, which is what lets false mean that nothing happened.
        if (!animals.CanRaceWith(wearer)) return false;
        animals.SetAnimal(wearer);
        SendSelectedAnimal();
    }
    // Read after SetAnimal, or the product would go on the animal that was selected before.
    Qelm::AnimalState state = animals.GetCurrent();
    Utils::Extensions::SetAccessory(state, ItemKinds::GetAccessoryIndex(productId), productId);
    SendOutfit(state, request);
    Storage::Inventory->RemoveItemNotification(productId, /*save=*/true);
    OnboardingPrompter::Refresh();
    return true;
}

void ShowAnimalToParty(const Qelm::AnimalState& state) {
    // The player's card shows the selected animal, so dressing another one must not overwrite it.
    if (!PartyModule::InParty() || state.id != Storage::Animals->AnimalId()) return;
    PartyModule::Instance().ChangeOwnCard(
        [&](PartyModule::Card& card) { *card.mutable_animalstate() = Utils::Extensions::ToProtoState(state); });
}

void SendSelectedAnimal() {
    SendChoice(SelectAnimalRequest{Storage::Animals->AnimalId()});
    ShowAnimalToParty(Storage::Animals->GetCurrent());
}

}  // namespace Vantrell::Game
