/*
 * Shows one animal's speed, acceleration, passive and ability, and sells its next level. Refresh
 * fills everything from the configuration and the stored animal; the two panels build a row for
 * each figure, with the gain beside it while an upgrade can be had. Upgrade sends the purchase,
 * and SuccessCallback either refreshes the popup or, after an upgrade, closes it with a delay.
 * _isUpgraded marks that last stage, in which further presses and answers are ignored.
 */
#include "ui/animals/advanced_stats.h"

#include "engine/fixed_math.h"
#include "foundation/text/value_text.h"
#include "model/config/config.h"
#include "model/config/game_configuration.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "model/tables/animal_stats.h"
#include "platform/canvas/shape.h"
#include "platform/objects/object_fields.h"
#include "simulation/config/avatar_config.h"
#include "simulation/config/powerups/powerup_config.h"
#include "simulation/config/qelm_config.h"
#include "simulation/player_data/item_terms.h"
#include "ui/animals/figure_label.h"
#include "ui/animals/upgrade_button.h"
#include "widgets/popups/float_message.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

using Utils::UpgradeAttributeUtils;

// One figure with its name and, before a level is bought, what that level adds.
class AdvancedStatAttribute final : public Component {
public:
    static const ObjectType<AdvancedStatAttribute> Type;

    // Without a gain the text is emptied and its holder hidden, so a row can be filled again after
    // it has shown one. A gain is written before its holder wakes, so that it pops in with the
    // right text.
    void Init(const std::string& titleTerm, const UpgradeAttributeUtils::LocalizationData& figure,
              const std::optional<std::string>& gain = {}) {
        _titleTerm->SetTerm(titleTerm);
        ShowFigure(*_attributeTerm, figure);
        _upgradeValue->SetText(gain.value_or(""));
        _upgradeAnimation->SetActive(gain.has_value());
    }

private:
    Ref<LocalizedText> _titleTerm, _attributeTerm;
    Ref<Text> _upgradeValue;
    Ref<SceneObject> _upgradeAnimation;  // holds the gain, and pops in with it
};

const ObjectType<AdvancedStatAttribute> AdvancedStatAttribute::Type{
    "AdvancedStatAttribute",
    Required<&AdvancedStatAttribute::_titleTerm>(),
    Required<&AdvancedStatAttribute::_attributeTerm>(),
    Required<&AdvancedStatAttribute::_upgradeValue>(),
    Required<&AdvancedStatAttribute::_upgradeAnimation>(),
};

// A passive or an ability, with a row for each of its figures.
class AdvancedStatPanel final : public Component {
public:
    static const ObjectType<AdvancedStatPanel> Type;

    void Init(const Qelm::AvatarConfig& avatar, int powerupId, const char* titleTerm, bool upgradeAvailable) {
        // Refresh may fill the same panel many times, so the old rows go first, or each pass would
        // add another set.
        for (SceneObject* row : _attributesContainer->GetChildren()) row->DestroyNow();
        _titleLocalize->SetTerm(titleTerm);
        const Qelm::PowerupConfig* powerup = Config::QelmConfig().TryGetPowerup(powerupId);
        // An id without a configuration ends here, with the title set and no rows.
        if (!powerup) return;
        _nameLocalize->SetTerm(NameTermOf(powerupId));
        _localizeAbility->SetTerm(DescriptionTermOf(powerupId));
        _icon->SetSprite(QelmSpriteMapper::Instance().GetPowerupIcon(powerupId));
        if (powerup->UpgradeAttributes) PopulateAttributes(avatar, *powerup->UpgradeAttributes, upgradeAvailable);
    }

private:
    void PopulateAttributes(const Qelm::AvatarConfig& avatar, const Qelm::PowerupUpgradeAttributesConfig& figures,
                            bool upgradeAvailable) {
        for (const Qelm::UpgradeAttribute& figure : figures.UpgradeAttributes) {
            // The term is looked up in the same figures that the loop walks, which is why the
            // result is used without a test.
            const auto difference =
                UpgradeAttributeUtils::GetUpgradeDifference(avatar, figure, *figures.TryGet(figure.Term));
            // Needs both: an upgrade that can be had now, and a figure that it changes. Otherwise
            // the row shows the figure alone.
            const auto gain = upgradeAvailable && difference.HasUpgrade ? difference.Text : std::nullopt;
            auto* row = _attributeField->Clone(_attributesContainer)->GetComponent<AdvancedStatAttribute>();
            // A figure without a value is only a word: its term takes the place of the figure, and
            // the title comes from TitleTerm or, if that is empty, from the panel's common one.
            if (figure.Value != RawJson()) {
                row->Init(figure.Term,
                          WithoutIdleDecimals(UpgradeAttributeUtils::GetAttributeLocalizationData(avatar, figure)),
                          gain);
            } else {
                row->Init(figure.TitleTerm.empty() ? std::string(_tagAttributeTitleTerm) : figure.TitleTerm,
                          {figure.Term}, gain);
            }
        }
    }

    Ref<LocalizedText> _titleLocalize, _nameLocalize, _localizeAbility;
    Ref<Image> _icon;
    Ref<SceneObject> _attributesContainer, _attributeField;
    TermName _tagAttributeTitleTerm;  // of a row that is only a word
};

const ObjectType<AdvancedStatPanel> AdvancedStatPanel::Type{
    "AdvancedStatPanel",
    Required<&AdvancedStatPanel::_titleLocalize>(),
    Required<&AdvancedStatPanel::_nameLocalize>(),
    Required<&AdvancedStatPanel::_localizeAbility>(),
    Required<&AdvancedStatPanel::_icon>(),
    Required<&AdvancedStatPanel::_attributesContainer>(),
    Required<&AdvancedStatPanel::_attributeField>(),
    Field<&AdvancedStatPanel::_tagAttributeTitleTerm>(),
};

const ObjectType<AdvancedStatsPopup> AdvancedStatsPopup::Type{
    "AdvancedStatsPopup",
    BaseScene::Type,
    Required<&AdvancedStatsPopup::_speedAttribute>(),
    Required<&AdvancedStatsPopup::_accelerationAttribute>(),
    Required<&AdvancedStatsPopup::_passivePanel>(),
    Required<&AdvancedStatsPopup::_abilityPanel>(),
    Required<&AdvancedStatsPopup::_upgradeButtonObject>(),
    Required<&AdvancedStatsPopup::_title>(),
    Field<&AdvancedStatsPopup::_headerBanner>(),
    Field<&AdvancedStatsPopup::_maxLevelColors>(),
    Field<&AdvancedStatsPopup::_referenceSpeed>(),
    Field<&AdvancedStatsPopup::_closeSceneTimeInSecondsAfterUpgradeButtonPress>(),
    Field<&AdvancedStatsPopup::_onUpgraded>(),
    Field<&AdvancedStatsPopup::_animalUpgradeSuccessEvent>(),
};

// An id of zero or less stands for the player's current animal. The result refers to the stored
// state, so it shows a new level as soon as the storage has it.
Qelm::AnimalState& AdvancedStatsPopup::GetAnimalState() {
    const int id = ArgumentsOf<AdvancedStatsArguments>().AnimalId;
    return id > 0 ? Storage::Animals->Get(id) : Storage::Animals->GetCurrent();
}

bool AdvancedStatsPopup::IsUpgradeAvailable() {
    const Qelm::AnimalState& animal = GetAnimalState();
    // Coins aren't asked about here: the button also appears for a player who is short of them,
    // and Upgrade then says so.
    return !ArgumentsOf<AdvancedStatsArguments>().ForceDisableUpgrading &&
           !GameConfiguration::AnimalIsMaxLevel(animal.level) &&
           Storage::Animals->GetAnimalExperienceCount(animal.id) >=
               StoreConfiguration::GetAnimalExperienceRequiredToLevel(animal.level);
}

bool AdvancedStatsPopup::CanAffordUpgrade() {
    // The price is looked up by the level the animal has, while the product is named by the one it
    // will get: an animal stored at level 3 pays the price of 3 for the upgrade to 4.
    return Storage::Inventory->GetItemCount(Items::Coins) >=
           StoreConfiguration::GetCostToLevelUp(GetAnimalState().level, Items::Coins);
}

void AdvancedStatsPopup::Refresh() {
    const Qelm::AnimalState animal = GetAnimalState();
    const bool upgradeAvailable = IsUpgradeAvailable();
    // Without a configuration for the animal the figures and panels stay as they are, but the
    // button and the title are still brought up to date.
    if (const Qelm::AvatarConfig* avatar = Config::QelmConfig().TryGetAvatarConfig(animal.id)) {
        ShowSpeed(*avatar);
        ShowAcceleration(*avatar);
        _passivePanel->Init(*avatar, avatar->ArsenalConfig.Passive, "CUSTOMIZE/PASSIVE", upgradeAvailable);
        _abilityPanel->Init(*avatar, avatar->ArsenalConfig.Ability, "CUSTOMIZE/ABILITY", upgradeAvailable);
    }
    InitUpgradeButton();
    if (_headerBanner && GameConfiguration::AnimalIsMaxLevel(animal.level)) _headerBanner->SetFill(_maxLevelColors);
    _title->SetParameter("ANIMAL", NameTermOf(animal.id));
    // Levels are stored from zero and shown from one, so a stored 0 reads as 1.
    _title->SetParameter("LEVEL", animal.level + 1);
    _title->SetTerm(upgradeAvailable ? "CUSTOMIZE/TITLE_CONFIRMUPGRADE" : "CUSTOMIZE/TITLE_STATS");
}

// A level makes no animal faster, so these two never have a gain.

void AdvancedStatsPopup::ShowSpeed(const Qelm::AvatarConfig& avatar) {
    const StatProperties& formatting = GlobalAnimalStatConfig::Instance().TopSpeed;
    // The simulation keeps speeds as fixed-point numbers, which have to be converted before they
    // can be formatted.
    const float speed = NOX::FixedMath::ToFloat(avatar.RunBehavior.MaxSpeed);
    _speedAttribute->Init(formatting.LocalizationTerm, {"CUSTOMIZE/ATT_SPEED_UNITS",
                                                        {{"PREFIX", ""},
                                                         {"SPEED", Utils::Extensions::FormatToDecimalPlaces(speed, 2)},
                                                         {"UNITS", "CUSTOMIZE/SPEEDUNITS"},
                                                         {"SUFFIX", ""}}});
}

void AdvancedStatsPopup::ShowAcceleration(const Qelm::AvatarConfig& avatar) {
    namespace Math = NOX::FixedMath;
    const StatProperties& formatting = GlobalAnimalStatConfig::Instance().Acceleration;
    const auto& run = avatar.RunBehavior;
    // Averages the four values and turns them into the time needed to reach the reference speed:
    // 2, 4, 6 and 8 give 5, and a reference speed of 10 then takes 2 seconds. An average of zero
    // shows 0 instead of dividing by it.
    const float average = Math::ToFloat(run.VeryLowSpeed + run.LowSpeed + run.MediumSpeed + run.HighSpeed) / 4;
    const float seconds = average == 0 ? 0 : _referenceSpeed / average;
    _accelerationAttribute->Init(
        formatting.LocalizationTerm,
        {"CUSTOMIZE/STAT_ACCELERATION_FORMAT",
         {{"TIME", Utils::Extensions::FormatToDecimalPlaces(seconds, formatting.DecimalPlaces)},
          {"SPEED", Format("{0}", _referenceSpeed)},
          {"UNITS", "CUSTOMIZE/SPEEDUNITS"}}});
}

void AdvancedStatsPopup::InitUpgradeButton() {
    // Set active or inactive before anything else, because waking resets the price's colour. An
    // unavailable upgrade ends here with the button hidden.
    _upgradeButtonObject->GetObject()->SetActive(IsUpgradeAvailable());
    if (!IsUpgradeAvailable()) return;
    _upgradeButtonObject->Refresh(GetAnimalState().id, GetAnimalState().level + 1);
    _upgradeButtonObject->SetInteractable(true).SetShine(true).SetPulsate(CanAffordUpgrade());
    _upgradeButtonObject->SetPriceColor(CanAffordUpgrade());  // last, since waking gives the price its own colour back
}

void AdvancedStatsPopup::Upgrade() {
    // Checked again at the press, since the animal may have changed after the button was drawn,
    // and the button is still there while the popup waits to close.
    if (_isUpgraded || !IsUpgradeAvailable()) return;
    if (!CanAffordUpgrade()) return FloatMessageScene::Load("SHOP/NEED_MORE_COINS");
    const Qelm::AnimalState& animal = GetAnimalState();
    _purchase.Send(PurchaseItemRequest{.ProductId = ItemKinds::GetAnimalUpgradeId(animal.id, animal.level + 1),
                                       .AnalyticsSourceCategory = "Upgrade Animal"});
}

void AdvancedStatsPopup::SuccessCallback(const Request* request, const Response& response) {
    // Answers to purchases made elsewhere can arrive here too, so the request decides what was
    // bought.
    if (!response.As<PurchaseItemResponse>() || _isUpgraded) return;
    const auto* purchase = request ? request->As<PurchaseItemRequest>() : nullptr;
    _isUpgraded = purchase && ItemKinds::IsAnimalUpgrade(purchase->ProductId);
    // Another purchase may have changed the coins or the experience, so the popup is drawn anew
    // and stays open. An answer without its request is treated the same way.
    if (!_isUpgraded) return Refresh();
    // Raised at once, while _animalUpgradeSuccessEvent waits until the popup is about to close.
    _onUpgraded.Raise();
    StartRoutine(CloseAfterUpgrade());
}

Routine AdvancedStatsPopup::CloseAfterUpgrade() {
    co_await Seconds(_closeSceneTimeInSecondsAfterUpgradeButtonPress);
    // Raised before the unloading, which takes this popup away. The event is optional.
    if (_animalUpgradeSuccessEvent) _animalUpgradeSuccessEvent->Raise();
    SceneManager::Unload(Scene::AnimalDetails_Info);
}

}  // namespace Vantrell::Game
