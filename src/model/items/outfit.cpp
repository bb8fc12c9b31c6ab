/*
 * Reads, changes and compares what an animal wears, and turns its state into the party message and
 * back. The wardrobe's places and the slots of the outfit are numbered differently, so
 * GetAccessory and SetAccessory go through PlaceInOutfit, except for the animal itself, which is
 * the id of the state.
 */
#include "model/items/outfit.h"

#include "foundation/log.h"
#include "protocol/PartyNetworking.pb.h"

namespace Vantrell::Utils::Extensions {

using Game::AccessoryIndex;
using Game::ItemKinds;
using Qelm::AnimalState;
using Qelm::OutfitIndex;

namespace {

// -1 for what isn't a part of the outfit.
int PlaceInOutfit(AccessoryIndex accessory) {
    for (int place = 0; place < OutfitIndex::OutfitIndexCount; ++place) {
        // The two numberings meet in the category code: a slot fits when its id range begins with
        // the code of the place, as 3000 for Head.
        if (OutfitIndex::OutfitIndexToIdRange[place].Min == ItemKinds::GetAccessoryIndexId(accessory)) return place;
    }
    return -1;
}

}  // namespace

int GetAccessory(const AnimalState& state, AccessoryIndex accessory) {
    return accessory == AccessoryIndex::Animal ? state.id : state.GetOutfitItem(PlaceInOutfit(accessory));
}

void SetAccessory(AnimalState& state, AccessoryIndex accessory, int value) {
    if (accessory == AccessoryIndex::Animal) {
        state.id = value;
    } else {
        state.SetOutfitItem(PlaceInOutfit(accessory), value);
    }
}

void SetAccessory(AnimalState& state, int productId) {
    // Turns away animals, podium effects and win animations, although GetAccessoryIndex knows a
    // place for them. So an animal's id passed here can't replace the id of the state.
    if (!ItemKinds::IsAccessory(productId) && !ItemKinds::IsSkin(productId)) {
        return Core::Log::Loggers::System.Warn("Tried to set an accessory of invalid type. Id: {0}", productId);
    }
    SetAccessory(state, ItemKinds::GetAccessoryIndex(productId), productId);
}

void ClearOutfit(AnimalState& state) {
    for (int place = 0; place < OutfitIndex::OutfitIndexCount; ++place) state.SetOutfitItem(place, 0);
}

bool HasSameOutfit(const AnimalState& state, const AnimalState& other) {
    // Level, trophies and rank may differ.
    return state.id == other.id && state.outfit == other.outfit && state.powerupSelection == other.powerupSelection &&
           state.swappablePowerup == other.swappablePowerup;
}

bool RequireMeshRebuild(const AnimalState& state, const AnimalState* other) {
    // Just the parts listed here matter for the mesh, so a change of powerup alone doesn't call
    // for a rebuild.
    const auto body = [](const AnimalState& of) {
        return std::array{of.id, of.Skin(), of.Head(), of.Chest(), of.Feet(), of.Eyewear()};
    };
    return other && body(state) != body(*other);
}

Qelm::Network::PartyServer::AnimalState ToProtoState(const AnimalState& state) {
    Qelm::Network::PartyServer::AnimalState message;
    message.set_id(state.id);
    message.set_level(state.level);
    message.set_trophies(state.trophies);
    message.set_rank(state.rank);
    // Slots travel by position, without their numbers, so both ends must agree on the order.
    message.mutable_outfit()->Add(state.outfit.begin(), state.outfit.end());
    message.set_powerupselection(state.powerupSelection);
    return message;
}

AnimalState FromProtoState(const Qelm::Network::PartyServer::AnimalState& message) {
    // What the message doesn't carry keeps its default. HasSameOutfit can therefore tell a state
    // that went through both conversions from its source, when that had another swappable powerup.
    AnimalState state;
    state.id = message.id();
    state.level = message.level();
    state.trophies = message.trophies();
    state.rank = message.rank();
    state.outfit.assign(message.outfit().begin(), message.outfit().end());
    state.powerupSelection = message.powerupselection();
    return state;
}

}  // namespace Vantrell::Utils::Extensions
