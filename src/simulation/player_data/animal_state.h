// The animal that a player brings into a race: which one, how far it has come, what it wears and which powerups it has
// chosen. Races, replays, the model and all servers share it. Outfits and loadouts from outside may be shorter than
// ours; what is missing reads as 0, which stands for nothing.
#pragma once

#include <array>
#include <set>
#include <span>
#include <vector>

#include "engine/bit_stream.h"
#include "foundation/json/fields.h"
#include "foundation/services/chance.h"
#include "simulation/config/powerups/powerup_category.h"
#include "simulation/player_data/item_ids.h"

namespace Vantrell::Qelm {

// A number at a place of a list that may end before it.
int EntryOrZero(const std::vector<int>& list, int index);
void SetEntry(std::vector<int>& list, int index, int value);  // fills the gap with zeros

// The chosen powerup of each category.
class PowerupLoadout : public std::vector<int> {
public:
    using std::vector<int>::vector;

    int GetSelectedPowerupForCategory(PowerupCategory category) const {
        return EntryOrZero(*this, static_cast<int>(category));
    }
    void SetSelectedPowerupForCategory(PowerupCategory category, int powerupId) {
        SetEntry(*this, static_cast<int>(category), powerupId);
    }

    int Offensive() const { return GetSelectedPowerupForCategory(PowerupCategory::Aggressive); }
    int Defensive() const { return GetSelectedPowerupForCategory(PowerupCategory::Defensive); }
    int Global() const { return GetSelectedPowerupForCategory(PowerupCategory::Global); }
    int Trap() const { return GetSelectedPowerupForCategory(PowerupCategory::Trap); }
    int Equalizer() const { return GetSelectedPowerupForCategory(PowerupCategory::BlueShell); }
    int Special() const { return GetSelectedPowerupForCategory(PowerupCategory::Special); }
};

// How a season pass dresses the animals of its introduction.
struct IntroPopupOutfit {
    int AnimalId = 0;
    int SkinId = 0;
    int HatId = 0;
    int EyewearId = 0;
    int ChestId = 0;
    int FeetId = 0;
    int PodiumEffectId = 0;
    int WinAnimationId = 0;

    static constexpr auto Fields() {
        return FieldList(Field<&IntroPopupOutfit::AnimalId>(), Field<&IntroPopupOutfit::SkinId>(),
                         Field<&IntroPopupOutfit::HatId>(), Field<&IntroPopupOutfit::EyewearId>(),
                         Field<&IntroPopupOutfit::ChestId>(), Field<&IntroPopupOutfit::FeetId>(),
                         Field<&IntroPopupOutfit::PodiumEffectId>(), Field<&IntroPopupOutfit::WinAnimationId>());
    }
};

struct AnimalState {
    // The powerups of a category, and the one that an animal has from the start; 0 for none.
    struct PowerupIdRange {
        int defaultValue;
        int min;
        int max;
    };
    static constexpr int defaultOffensive = 7001;
    static constexpr int defaultDefensive = 0;
    static constexpr int defaultTrap = 7200;
    static constexpr int defaultGlobal = 0;
    static constexpr int defaultEqualizer = 7401;
    static constexpr int defaultSpecial = 0;
    static constexpr std::array<PowerupIdRange, 6> PowerupIdRanges = {{{defaultOffensive, 7000, 7099},
                                                                       {defaultDefensive, 7100, 7199},
                                                                       {defaultGlobal, 7300, 7399},
                                                                       {defaultTrap, 7200, 7299},
                                                                       {defaultEqualizer, 7400, 7499},
                                                                       {defaultSpecial, 7500, 7599}}};

    AnimalState() = default;
    explicit AnimalState(const IntroPopupOutfit& intro);

    // For races among testers: a random animal and level, and sometimes one of the special powerups.
    static AnimalState GenerateRandom(std::span<const int> avatarsToChoseFrom, int maxAnimalLevel,
                                      std::span<const int> specialPowerups, Chance& random);

    int Animal() const { return id; }
    int Skin() const { return GetOutfitItem(OutfitIndex::Skin); }
    int Head() const { return GetOutfitItem(OutfitIndex::Head); }
    int Eyewear() const { return GetOutfitItem(OutfitIndex::Eyewear); }
    int Chest() const { return GetOutfitItem(OutfitIndex::Chest); }
    int Feet() const { return GetOutfitItem(OutfitIndex::Feet); }
    int PodiumEffect() const { return GetOutfitItem(OutfitIndex::PodiumEffect); }
    int WinAnimation() const { return GetOutfitItem(OutfitIndex::WinAnimation); }

    int GetOutfitItem(int outfitIndex) const { return EntryOrZero(outfit, outfitIndex); }
    void SetOutfitItem(int outfitIndex, int itemId) { SetEntry(outfit, outfitIndex, itemId); }
    void EnsureOutfitSize();

    void SetDefaultPowerups() { powerupLoadout = AnimalState().powerupLoadout; }
    void AddOutfitToSet(std::set<int>& set) const;  // the animal and all that it wears
    bool HasGottenRankUpReward(int newRank) const { return rank >= newRank; }

    void Encode(NOX::NOXBitStream& stream) const;
    static AnimalState Decode(NOX::NOXBitStream& stream);

    bool operator==(const AnimalState&) const = default;

    int id = 1000;
    int level = 1;
    int trophies = 0;
    int rank = 0;
    std::vector<int> outfit = std::vector<int>(OutfitIndex::OutfitIndexCount);
    int powerupSelection = 0;
    int swappablePowerup = 0;
    PowerupLoadout powerupLoadout = {
        defaultOffensive, defaultDefensive, defaultGlobal, defaultTrap, defaultEqualizer, defaultSpecial, 0};

    static constexpr auto Fields() {
        return FieldList(Field<&AnimalState::id>(), Field<&AnimalState::level>(), Field<&AnimalState::trophies>(),
                         Field<&AnimalState::rank>(), Field<&AnimalState::outfit>(),
                         Field<&AnimalState::powerupSelection>(), Field<&AnimalState::swappablePowerup>(),
                         Field<&AnimalState::powerupLoadout>());
    }
};

}  // namespace Vantrell::Qelm
