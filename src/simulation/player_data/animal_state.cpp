#include "simulation/player_data/animal_state.h"

#include <algorithm>

namespace Vantrell::Qelm {

namespace {

void EncodeList(NOX::NOXBitStream& stream, const std::vector<int>& list) {
    stream.WriteInt32(static_cast<int>(list.size()));
    for (const int entry : list) stream.WriteInt32(entry);
}

void DecodeList(NOX::NOXBitStream& stream, std::vector<int>& list) {
    list.clear();
    for (int remaining = stream.ReadInt32(); remaining > 0; --remaining) list.push_back(stream.ReadInt32());
}

}  // namespace

int EntryOrZero(const std::vector<int>& list, int index) {
    return index >= 0 && index < std::ssize(list) ? list[index] : 0;
}

void SetEntry(std::vector<int>& list, int index, int value) {
    if (index < 0) return;
    if (index >= std::ssize(list)) list.resize(index + 1);
    list[index] = value;
}

AnimalState::AnimalState(const IntroPopupOutfit& intro)
    : id(intro.AnimalId >= 1 ? intro.AnimalId : 1000), outfit{intro.SkinId,        intro.HatId,  intro.EyewearId,
                                                              intro.ChestId,       intro.FeetId, intro.PodiumEffectId,
                                                              intro.WinAnimationId} {}

AnimalState AnimalState::GenerateRandom(std::span<const int> avatarsToChoseFrom, int maxAnimalLevel,
                                        std::span<const int> specialPowerups, Chance& random) {
    const auto pick = [&](std::span<const int> ids) { return ids[random.Next(static_cast<int>(ids.size()))]; };
    AnimalState state;
    if (avatarsToChoseFrom.empty()) return state;
    state.id = pick(avatarsToChoseFrom);
    const bool isFullyGrown = random.Next(2) == 1 || maxAnimalLevel < 2;
    state.level = isFullyGrown ? maxAnimalLevel : random.Next(maxAnimalLevel - 1) + 1;
    const bool hasSpecial = random.Next(2) == 1 && !specialPowerups.empty();
    if (hasSpecial) state.powerupLoadout.SetSelectedPowerupForCategory(PowerupCategory::Special, pick(specialPowerups));
    return state;
}

void AnimalState::EnsureOutfitSize() { outfit.resize(std::max<size_t>(outfit.size(), OutfitIndex::OutfitIndexCount)); }

void AnimalState::AddOutfitToSet(std::set<int>& set) const {
    set.insert(id);
    for (int index = 0; index < OutfitIndex::OutfitIndexCount; ++index) set.insert(GetOutfitItem(index));
    set.erase(0);
}

void AnimalState::Encode(NOX::NOXBitStream& stream) const {
    stream.WriteInt32(id);
    stream.WriteInt32(level);
    stream.WriteInt32(trophies);
    stream.WriteInt32(rank);
    EncodeList(stream, outfit);
    stream.WriteInt32(powerupSelection);
    stream.WriteInt32(swappablePowerup);
    EncodeList(stream, powerupLoadout);
}

AnimalState AnimalState::Decode(NOX::NOXBitStream& stream) {
    AnimalState state;
    state.id = stream.ReadInt32();
    state.level = stream.ReadInt32();
    state.trophies = stream.ReadInt32();
    state.rank = stream.ReadInt32();
    DecodeList(stream, state.outfit);
    state.powerupSelection = stream.ReadInt32();
    state.swappablePowerup = stream.ReadInt32();
    DecodeList(stream, state.powerupLoadout);
    return state;
}

}  // namespace Vantrell::Qelm
