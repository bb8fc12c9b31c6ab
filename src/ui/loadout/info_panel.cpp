/*
 * Fills one panel from one powerup id. UpdateSelectedPowerup looks the id up and goes either to
 * the empty display or to DisplayPowerup, which writes the texts, rarity and figures and then
 * works out one PowerupStanding for the shown animal. That standing alone rules the lower part: at
 * most one of the carried mark, the buy button and the locked box is on, and all three stay off
 * for a ready powerup the animal doesn't carry. The preview events are raised along the way, so
 * that listeners can add to what is set here.
 */
#include "ui/loadout/info_panel.h"

#include "model/store/store_configuration.h"
#include "platform/objects/object_fields.h"
#include "simulation/config/powerups/powerup_config.h"
#include "simulation/config/qelm_config.h"
#include "simulation/player_data/item_terms.h"
#include "ui/animals/figure_label.h"
#include "ui/animals/shown_animal.h"
#include "ui/buying/buy_buttons.h"
#include "widgets/button/qelm_button.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

namespace {

// Null where nothing stands in the way.
const char* ExplainStanding(PowerupStanding standing) {
    // These are the standings that put up the locked box, each with the term that explains it.
    switch (standing) {
        case PowerupStanding::NeedsMorePowerups:
            return "ANIMAL_LOADOUT/NEED_MORE_POWERUPS";
        case PowerupStanding::NeedsSpecialSlot:
            return "STATES/LOCKED_SPECIAL";
        case PowerupStanding::NeedsSpecialSlotToStartDropping:
            return "STATES/LOCKED_SPECIAL_FIRST";
        case PowerupStanding::ForeignAnimal:
            return "ANIMALS/CANNOT_SET_LOADOUT_ON_FART_ANIMAL";
        // Ready and ForSale end up here, as the carried mark and the buy button speak for them. So
        // does a standing added later: without a case of its own it shows no locked box.
        default:
            return nullptr;
    }
}

}  // namespace

const ObjectType<PowerupInfoPanel> PowerupInfoPanel::Type{
    "PowerupInfoPanel",
    Required<&PowerupInfoPanel::_icon>(),
    Required<&PowerupInfoPanel::_name>(),
    Required<&PowerupInfoPanel::_description>(),
    Required<&PowerupInfoPanel::_rarityText>(),
    Required<&PowerupInfoPanel::_rarityImage>(),
    Required<&PowerupInfoPanel::_bannerAtlas>(),
    Field<&PowerupInfoPanel::_figures>(),
    Required<&PowerupInfoPanel::_carried>(),
    Required<&PowerupInfoPanel::_buyGameplayButton>(),
    Field<&PowerupInfoPanel::_confirmPurchasePopup>(),
    Field<&PowerupInfoPanel::_confirmPurchaseNameParamsManager>(),
    Field<&PowerupInfoPanel::_confirmPurchaseIcon>(),
    Required<&PowerupInfoPanel::_lockedContainer>(),
    Required<&PowerupInfoPanel::_lockedInformation>(),
    Required<&PowerupInfoPanel::_wayToSpecialSlot>(),
    Field<&PowerupInfoPanel::_onPreviewPowerup>(),
    Field<&PowerupInfoPanel::_onPreviewNoPowerup>(),
    Field<&PowerupInfoPanel::_onPreviewHiddenPowerup>(),
    Field<&PowerupInfoPanel::_onPreviewLockedPowerup>(),
};

void PowerupInfoPanel::UpdateSelectedPowerup(int powerupId) {
    const PowerupConfig* powerup = FindPowerup(powerupId);
    // The pointer serves as the flag: an id that isn't found hides the icon and takes the same
    // path as no powerup at all.
    _icon->GetObject()->SetActive(powerup);
    powerup ? DisplayPowerup(*powerup) : DisplayNoPowerup();
}

// Turns off the three parts that depend on a standing. Name, description, rarity and figures
// aren't touched here and keep their last values unless a listener of the event changes them.
void PowerupInfoPanel::DisplayNoPowerup() {
    _carried->SetActive(false);
    _buyGameplayButton->GetObject()->SetActive(false);
    _lockedContainer->SetActive(false);
    _onPreviewNoPowerup.Raise();
}

void PowerupInfoPanel::DisplayPowerup(const PowerupConfig& powerup) {
    const int id = powerup.Id;
    // A hidden powerup gets empty terms and no figures, while its rarity and standing are shown as
    // for the others.
    const bool isRevealed = HasEnoughPowerupsToReveal(id);
    _icon->Init(powerup, /*locked=*/false);
    _name->SetTerm(isRevealed ? NameTermOf(id) : "");
    _description->SetTerm(isRevealed ? DescriptionTermOf(id) : "");
    SetRarity(id);
    SetFigures(isRevealed ? &powerup : nullptr);
    _onPreviewPowerup.Raise();

    const PowerupStanding standing = GetPowerupStanding(GetShownAnimal().id, id);
    // A place in the loadout isn't enough for the mark: it stays off under every standing but
    // Ready, even if the category holds this id.
    _carried->SetActive(standing == PowerupStanding::Ready &&
                        GetShownAnimal().powerupLoadout.GetSelectedPowerupForCategory(powerup.Category) == id);
    _buyGameplayButton->GetObject()->SetActive(standing == PowerupStanding::ForSale);
    if (standing == PowerupStanding::ForSale) SetOffer(powerup);
    SetLockedContainer(standing, id);
    // These come on top of _onPreviewPowerup, so a hidden powerup raises two events. The return
    // keeps hidden and locked apart: one that can't be seen yet is never announced as locked too.
    if (!isRevealed) return _onPreviewHiddenPowerup.Raise();
    if (!HasEnoughPowerupsToPurchase(id)) _onPreviewLockedPowerup.Raise();
}

void PowerupInfoPanel::SetRarity(int powerupId) {
    constexpr const char* banners[] = {"Common", "Uncommon", "Rare", "Epic", "Legendary"};
    const Product* product = StoreConfiguration::GetProduct(powerupId);
    // A missing product and a rarity outside 1 to 4 both become 0, which keeps the index within
    // the five banners. Rarity 3 gives "UIBanner_Rarity_Epic"; 5 falls back to
    // "UIBanner_Rarity_Common".
    const int rarity = product && product->Rarity > 0 && product->Rarity < std::ssize(banners) ? product->Rarity : 0;
    _rarityText->SetTerm(std::string(Product::GetLocalizedRarityTerm(rarity)));
    _rarityText->SetMaterial(QelmSpriteMapper::Instance().GetRarityFontMaterial(rarity));
    _rarityImage->SetSprite(_bannerAtlas->GetSprite(Format("UIBanner_Rarity_{0}", banners[rarity])));
}

void PowerupInfoPanel::SetFigures(const PowerupConfig* powerup) {
    // All rows go off first, or a powerup with one figure would leave the second row of the one
    // before it standing.
    for (const FigureRow& row : _figures) row.Root->SetActive(false);
    const Qelm::AvatarConfig* avatar = Config::QelmConfig().TryGetAvatarConfig(GetShownAnimal().id);
    if (!powerup || !powerup->UpgradeAttributes || !avatar) return;

    const auto& attributes = powerup->UpgradeAttributes->UpgradeAttributes;
    // The shorter of the two lists sets the end: three attributes and two rows show the first two
    // attributes, and two attributes leave a third row hidden.
    for (size_t i = 0; i < std::min(attributes.size(), _figures.size()); ++i) {
        _figures[i].Root->SetActive(true);
        _figures[i].Title->SetTerm(attributes[i].Term);
        ShowFigure(*_figures[i].Value, WithoutIdleDecimals(Utils::UpgradeAttributeUtils::GetAttributeLocalizationData(
                                           *avatar, attributes[i])));
    }
}

// Readies the button and the confirmation together, so that the popup is about the same powerup as
// the button that opens it. DisplayPowerup calls it for a powerup on sale only.
void PowerupInfoPanel::SetOffer(const PowerupConfig& powerup) {
    _buyGameplayButton->SetStateInformation(powerup.Id, 1);
    // Who is short of sparks may still pay with coins or gems.
    _buyGameplayButton->GetComponent<QelmButton>()->SetIsInteractable(true);
    _buyGameplayButton->SetupCurrencyButton();
    _confirmPurchasePopup->Refresh(powerup.Id);
    _confirmPurchaseNameParamsManager->SetParameter("GAMEPLAY", NameTermOf(powerup.Id));
    _confirmPurchaseIcon->Init(powerup, /*locked=*/false);
}

void PowerupInfoPanel::SetLockedContainer(PowerupStanding standing, int powerupId) {
    const char* reason = ExplainStanding(standing);
    _lockedContainer->SetActive(reason);
    if (!reason) return;
    // Goes by the powerup and not by the reason shown, so the way to the slot can also appear
    // beside another reason, such as too few powerups.
    _wayToSpecialSlot->SetActive(IsSpecialLocked(powerupId));
    _lockedInformation->SetTerm(reason);
    _lockedInformation->SetParameter("AMOUNT", CountMissingPowerups(powerupId));
}

}  // namespace Vantrell::Game
