// For the details screen: who the animal in focus is and how far it has come. It follows purchases and new levels.
#include "avatars/players/bars/level_badges.h"
#include "avatars/players/bars/trophy_bar.h"
#include "model/config/award_configuration.h"
#include "model/config/game_configuration.h"
#include "model/items/animals.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "platform/canvas/image.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "platform/text/localized_text.h"
#include "simulation/player_data/item_terms.h"
#include "ui/animals/details_screen.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

// Holds no animal of its own. Each Refresh asks the details screen for the animal in focus and
// reads everything about it again, so a notice only has to say that something changed, not what.
class AnimalNameplate final : public Component {
public:
    static const ObjectType<AnimalNameplate> Type;

    void ShowInfo() { _animalInfo->SetActive(true); }

private:
    // Subscribes at each activation and lets go in OnDisable, so a hidden plate does no work. What
    // it missed meanwhile is made up for by the Refresh at the end.
    void OnEnable() override {
        _changes.push_back(AnimalUpgrade::onRefresh.Subscribe([this] { Refresh(); }));
        // The id of the upgraded animal is ignored: for another animal, Refresh just sets the same
        // values again.
        _changes.push_back(Storage::Animals->OnAnimalUpgraded.Subscribe([this](int) { Refresh(); }));
        // On the first activation OnStart does the filling, so this is only for later ones.
        if (_initialized) Refresh();
    }
    void OnStart() override { Refresh(); }
    void OnDisable() override { _changes.clear(); }

    void Refresh() {
        const Qelm::AnimalState animal = Storage::Animals->Get(AnimalUpgrade::AnimalInFocus());
        _animalName->SetTerm(NameTermOf(animal.id));
        _flavourTextLocalize->SetTerm(DescriptionTermOf(animal.id));
        Utils::Extensions::SetSpriteSafe(_animalIcon, QelmSpriteMapper::Instance().GetProductIcon(animal.id));
        SetRarity(animal.id);
        SetLevel(animal.level, Storage::Animals->GetAnimalExperienceCount(animal.id));
        _trophyBar->SetStanding(std::max(animal.rank, 1), animal.trophies);
        // Only for an animal that is a reward for inviting friends and that the player can't use
        // in any way. One that is free to use in the current rotation doesn't count as locked.
        _lockedInfo->SetActive(!Storage::Animals->CanUseAnimal(animal.id, /*includeFreeRotationAnimals=*/true) &&
                               Config::Awards().Referral.IsFriendReferralReward(animal.id));
        _initialized = true;
    }

    void SetRarity(int animalId) {
        const Product* animal = StoreConfiguration::GetProduct(animalId, ProductKind::Animal);
        // Leaves the rarity text, plate and banner as they are, since a negative rarity has no
        // term, colour or sprite to look up.
        if (!animal || animal->Rarity < 0) return;
        const QelmSpriteMapper& sprites = QelmSpriteMapper::Instance();
        _rarityText->SetTerm(std::string(Product::GetLocalizedRarityTerm(animal->Rarity)));
        _rarityText->SetMaterial(sprites.GetRarityFontMaterial(animal->Rarity));
        _rarityPlate->SetColor(sprites.GetRarityColor(animal->Rarity));
        _rarityBannerImage->SetSprite(sprites.GetRarityRewardBackground(animal->Rarity));
    }

    void SetLevel(int level, int experience) {
        const bool isMaxLevel = GameConfiguration::AnimalIsMaxLevel(level);
        const int needed = StoreConfiguration::GetAnimalExperienceRequiredToLevel(level);
        // At the highest level there is no next one to measure against, so the bar is full
        // whatever the experience is.
        const float share = isMaxLevel ? 1 : ShareOfRange(experience, 0, needed);
        // Reaching the requirement is enough: with 100 needed, 99 shows no arrow and 100 does. At
        // the highest level the arrow never shows, however much experience is left over.
        const bool canLevelUp = !isMaxLevel && experience >= needed;
        _level->Set(level, canLevelUp);
        _levelBar->Initialize(0, needed, experience, share, share);
        // Comes after Initialize, which has just given the bar the ordinary figures.
        if (isMaxLevel) _levelBar->SetMax();
    }

    Ref<LocalizedText> _animalName, _flavourTextLocalize, _rarityText;
    Ref<Image> _animalIcon, _rarityBannerImage;
    Ref<Graphic> _rarityPlate;
    Ref<PlayerLevel> _level;  // the number, and the arrow that a new level is due
    Ref<LagProgressBar> _levelBar;
    Ref<PlayerTrophyBar> _trophyBar;
    Ref<SceneObject> _lockedInfo, _animalInfo;

    bool _initialized = false;
    std::vector<Subscription> _changes;
};

// The icon alone may be missing, as it is set through the safe setter. The other parts are used
// without a test.
const ObjectType<AnimalNameplate> AnimalNameplate::Type{
    "AnimalNameplate",
    Required<&AnimalNameplate::_animalName>(),
    Required<&AnimalNameplate::_flavourTextLocalize>(),
    Required<&AnimalNameplate::_rarityText>(),
    Field<&AnimalNameplate::_animalIcon>(),
    Required<&AnimalNameplate::_rarityBannerImage>(),
    Required<&AnimalNameplate::_rarityPlate>(),
    Required<&AnimalNameplate::_level>(),
    Required<&AnimalNameplate::_levelBar>(),
    Required<&AnimalNameplate::_trophyBar>(),
    Required<&AnimalNameplate::_lockedInfo>(),
    Required<&AnimalNameplate::_animalInfo>(),
    Operation<&AnimalNameplate::ShowInfo>(),
};

}  // namespace Vantrell::Game
