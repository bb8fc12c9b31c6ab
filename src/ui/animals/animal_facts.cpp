// For scene files: small widgets that tell one fact about the shown animal (shown_animal.h). They fill themselves when
// they start, or whenever they become active.
#include "avatars/players/names/nameplates.h"
#include "avatars/render/model_icon.h"
#include "foundation/services/text_lookup.h"
#include "model/config/config.h"
#include "model/config/game_configuration.h"
#include "model/items/animals.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "platform/canvas/image.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "platform/text/localized_text.h"
#include "simulation/config/avatar_config.h"
#include "simulation/config/qelm_config.h"
#include "simulation/player_data/item_terms.h"
#include "ui/animals/shown_animal.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {
namespace {

// Null for an animal that the catalogue doesn't have.
Material* RarityLettersOf(int animalId) {
    // Callers take null to mean no change, so the name keeps the material that it already has.
    const Product* animal = StoreConfiguration::GetProduct(animalId, ProductKind::Animal);
    return animal ? QelmSpriteMapper::Instance().GetRarityFontMaterial(animal->Rarity) : nullptr;
}

}  // namespace

// Title and description.
class AnimalInfo final : public Component {
public:
    static const ObjectType<AnimalInfo> Type;

private:
    // Fills once, at the start. The shown animal is read here and not followed afterwards.
    void OnStart() override {
        const int id = GetShownAnimal().id;
        if (_titleParams) _titleParams->SetParameter("ANIMAL", NameTermOf(id));
        if (_animalDescription) _animalDescription->SetTerm(DescriptionTermOf(id));
    }

    Ref<LocalizedText> _titleParams, _animalDescription;
};

// Both labels are optional, as OnStart tests each before use. A scene can therefore show a title
// without a description, or the other way round.
const ObjectType<AnimalInfo> AnimalInfo::Type{"AnimalInfo", Field<&AnimalInfo::_titleParams>(),
                                              Field<&AnimalInfo::_animalDescription>()};

// Face or figure, and name in the letters of its rarity.
class AnimalLevelProfile final : public Component {
public:
    static const ObjectType<AnimalLevelProfile> Type;

private:
    // Each part is optional, so one widget serves scenes that show only an icon, only a figure or
    // only a name. The name has to come last, because its missing label ends the method.
    void OnStart() override {
        const int id = GetShownAnimal().id;
        Utils::Extensions::SetSpriteSafe(_icon, QelmSpriteMapper::Instance().GetAnimalProfileIcon(id));
        if (_figure) _figure->SetAnimal(GetShownAnimal());
        if (!_name) return;
        _name->SetTerm(NameTermOf(id));
        if (Material* letters = RarityLettersOf(id)) _name->SetMaterial(letters);
    }

    Ref<Image> _icon;
    Ref<ModelIcon> _figure;
    Ref<LocalizedText> _name;
};

const ObjectType<AnimalLevelProfile> AnimalLevelProfile::Type{"AnimalLevelProfile", Field<&AnimalLevelProfile::_icon>(),
                                                              Field<&AnimalLevelProfile::_figure>(),
                                                              Field<&AnimalLevelProfile::_name>()};

// A player's nameplate with the animal's name, level and trophies on it.
class AnimalTab final : public Component {
public:
    static const ObjectType<AnimalTab> Type;

private:
    // Runs at each activation, unlike the widgets that fill in OnStart, so a tab that is hidden
    // and shown again picks up new levels, trophies and a changed selection. A rank below 1 is
    // shown as 1, and the animal counts as the local player's own only while it is the selected
    // one.
    void OnEnable() override {
        const Qelm::AnimalState animal = GetShownAnimal();
        // The plate takes finished text rather than a term, so the name is translated here. A term
        // without a translation shows the fixed word below instead of an empty plate.
        const auto name = Current<TextLookup>().Translate(NameTermOf(animal.id));
        _nameplate->Set({.Username = name.value_or("MissingTranslation"),
                         .AnimalLevel = animal.level,
                         .Trophies = animal.trophies,
                         .Rank = std::max(animal.rank, 1),
                         .IsLocalPlayer = animal.id == Storage::Animals->AnimalId()});
        if (Material* letters = RarityLettersOf(animal.id)) _nameplate->SetNameFontMaterial(letters);
    }

    Ref<PlayerNameplate> _nameplate;
};

const ObjectType<AnimalTab> AnimalTab::Type{"AnimalTab", Required<&AnimalTab::_nameplate>()};

// One of the three ratings, as a row of blocks.
class AnimalStatsInfo final : public Component {
public:
    static const ObjectType<AnimalStatsInfo> Type;

    // The values serve as indexes into the array that OnStart builds, so their order must stay
    // speed, mobility, utility. A new rating needs a place in that array and a name in the list
    // below.
    enum class Upgrade : int { Speed, Mobility, Utility };
    friend constexpr auto DeclaredNames(Upgrade) {
        return std::array{std::pair{Upgrade::Speed, "Speed"}, std::pair{Upgrade::Mobility, "Mobility"},
                          std::pair{Upgrade::Utility, "Utility"}};
    }

private:
    void OnStart() override {
        const Qelm::AvatarConfig* avatar = Config::QelmConfig().TryGetAvatarConfig(GetShownAnimal().id);
        // Without a configuration the blocks stay as the scene has them.
        if (!avatar) return;
        const auto& [speed, mobility, utility] = avatar->OverviewStepConfig;
        // The binding above follows the order in which the configuration declares its three steps,
        // and the array repeats it for the enum.
        const int step = static_cast<int>(std::array{speed, mobility, utility}[static_cast<size_t>(_upgrade)]);
        // Steps count from zero, and the block with the step's own index is lit too: step 0 lights
        // one block, step 2 lights three. A step beyond the last block simply lights the whole
        // row.
        for (int block = 0; block < std::ssize(_statBlockFillArray); ++block)
            _statBlockFillArray[block]->SetEnabled(block <= step);
    }

    Upgrade _upgrade = Upgrade::Speed;
    // In the order in which they light up, lowest step first.
    std::vector<Ref<Graphic>> _statBlockFillArray;
};

const ObjectType<AnimalStatsInfo> AnimalStatsInfo::Type{"AnimalStatsInfo", Field<&AnimalStatsInfo::_upgrade>(),
                                                        Field<&AnimalStatsInfo::_statBlockFillArray>()};

// How the animal compares with the others: one blip for less than most, two for the middle, three for more.
class AnimalStat final : public Component {
public:
    static const ObjectType<AnimalStat> Type;

    enum class Stat : int { None, Acceleration, Climbing, TopSpeed };
    friend constexpr auto DeclaredNames(Stat) {
        return std::array{std::pair{Stat::None, "None"}, std::pair{Stat::Acceleration, "Acceleration"},
                          std::pair{Stat::Climbing, "Climbing"}, std::pair{Stat::TopSpeed, "TopSpeed"}};
    }

private:
    // Turns the animal's rank among all configured animals into a number of blips, and switches
    // the container's children to match.
    void OnStart() override {
        const Qelm::AvatarConfig* avatar = Config::QelmConfig().TryGetAvatarConfig(GetShownAnimal().id);
        if (!avatar) return;
        const int blips = GetBlipCount(GetStatRank(*avatar, _stat));
        const auto children = _blipContainer->GetChildren();
        // The first children stay on and the others go off, so the container needs three children
        // for the best rank to be told from the middle one.
        for (int i = 0; i < std::ssize(children); ++i) children[i]->SetActive(i < blips);
    }

    // Picks the one simulation value that stands for a stat. It is compared only with the same
    // value of other animals, so its unit doesn't matter.
    static NOX::Fixed GetValue(const Qelm::AvatarConfig& avatar, Stat stat) {
        switch (stat) {
            case Stat::Acceleration:
                return avatar.RunBehavior.AccelerationMediumSpeed;
            case Stat::Climbing:
                return avatar.ClimbConfig.Climb.Force;
            case Stat::TopSpeed:
                return avatar.RunBehavior.MaxSpeed;
            case Stat::None:
                break;
        }
        // With no stat chosen every animal has the same value, so nobody is lower or higher. Among
        // three or more animals that gives the middle rank, and two blips.
        return 0;
    }

    // Below, among or above the middle third.
    static int GetStatRank(const Qelm::AvatarConfig& avatar, Stat stat) {
        // Counts the animals that are strictly worse and strictly better. The animal also meets
        // itself in the loop, but an equal value adds to neither count, and the same goes for
        // ties.
        int lower = 0, higher = 0;
        for (const Qelm::AvatarConfig* other : Config::QelmConfig().Avatars) {
            lower += GetValue(*other, stat) < GetValue(avatar, stat);
            higher += GetValue(*other, stat) > GetValue(avatar, stat);
        }
        // Whole-number division: nine, ten and eleven animals all give a third of 3.
        const int third = static_cast<int>(Config::QelmConfig().Avatars.size()) / 3;
        // Of nine animals, one that beats at least 6 gets 1, one that is beaten by at least 6 gets
        // -1, and the others get 0. Ties pull towards the middle: if four of the nine share the
        // top speed, each beats only 5 and ranks 0.
        return lower >= 2 * third ? 1 : higher >= 2 * third ? -1 : 0;
    }

    // Ranks run from -1 to 1, so this gives 1 to 3 blips and never an empty row.
    static int GetBlipCount(int rank) { return rank + 2; }

    Ref<SceneObject> _blipContainer;
    Stat _stat = Stat::None;
};

const ObjectType<AnimalStat> AnimalStat::Type{"AnimalStat", Required<&AnimalStat::_blipContainer>(),
                                              Field<&AnimalStat::_stat>()};

// Lit while the shown animal is the selected one.
class AnimalDetailsSpotlight final : public Component {
public:
    static const ObjectType<AnimalDetailsSpotlight> Type;

private:
    // Compared at each activation only. A selection made while the light's component stays active
    // doesn't reach it from here.
    void OnEnable() override { _spotLightGO->SetActive(GetShownAnimal().id == Storage::Animals->AnimalId()); }

    Ref<SceneObject> _spotLightGO;
};

const ObjectType<AnimalDetailsSpotlight> AnimalDetailsSpotlight::Type{
    "AnimalDetailsSpotlight", Required<&AnimalDetailsSpotlight::_spotLightGO>()};

// The caption of the button that selects the shown animal.
class SelectButton final : public Component {
public:
    static const ObjectType<SelectButton> Type;
    // Terms for the text lookup, not the words that the player reads.
    static constexpr const char *SelectText = "SHARED/SELECT", *SelectedText = "SHARED/SELECTED";

private:
    // The caption, too, is chosen at activation, from the same comparison as the spotlight.
    void OnEnable() override {
        _SelectButtonLocalize->SetTerm(GetShownAnimal().id == Storage::Animals->AnimalId() ? SelectedText : SelectText);
    }

    Ref<LocalizedText> _SelectButtonLocalize;
};

const ObjectType<SelectButton> SelectButton::Type{"SelectButton", Required<&SelectButton::_SelectButtonLocalize>()};

// The trophies with which a rank begins.
class SetTrophyInAnAnimalRankInfo final : public Component {
public:
    static const ObjectType<SetTrophyInAnAnimalRankInfo> Type;

private:
    void OnStart() override {
        _trophyRequirementText->SetText(std::to_string(GameConfiguration::GetTrophiesRequiredForRank(_rankId)));
    }

    Ref<Text> _trophyRequirementText;
    // Set for each widget in the scene, so a list of ranks can repeat this component with
    // different numbers.
    int _rankId = 1;
};

const ObjectType<SetTrophyInAnAnimalRankInfo> SetTrophyInAnAnimalRankInfo::Type{
    "SetTrophyInAnAnimalRankInfo",
    Required<&SetTrophyInAnAnimalRankInfo::_trophyRequirementText>(),
    Field<&SetTrophyInAnAnimalRankInfo::_rankId>(),
};

}  // namespace Vantrell::Game
