/*
 * Fills the upgrade window and follows a purchase through it. ShowNextLevel looks up the reward
 * and the price of the level above the shown animal's and hands them to Show, which opens the
 * window, writes the texts, picks one view for the reward and ends in Refresh. Purchase raises a
 * flag that blocks a second press; OnPurchaseComplete or OnPurchaseFailed must lower it again, or
 * the button stays dead.
 */
#include "ui/customize/upgrade_preview.h"

#include "avatars/render/model_icon.h"
#include "avatars/render/product_picture.h"
#include "model/items/outfit.h"
#include "model/store/store_configuration.h"
#include "platform/objects/object_fields.h"
#include "simulation/config/powerups/powerup_config.h"
#include "simulation/player_data/item_terms.h"
#include "ui/customize/customize.h"
#include "ui/customize/hot_swap.h"
#include "widgets/popups/popup_window.h"

namespace Vantrell::Game {

const ObjectType<UpgradePreview> UpgradePreview::Type{
    "UpgradePreview",
    Required<&UpgradePreview::_window>(),
    Required<&UpgradePreview::_levelTitle>(),
    Required<&UpgradePreview::_productName>(),
    Required<&UpgradePreview::_description>(),
    Required<&UpgradePreview::_price>(),
    Required<&UpgradePreview::_amount>(),
    Required<&UpgradePreview::_purchaseButton>(),
    Required<&UpgradePreview::_purchaseButtonShine>(),
    Required<&UpgradePreview::_purchaseButtonPulsate>(),
    Field<&UpgradePreview::_affordColor>(),
    Field<&UpgradePreview::_cannotAffordColor>(),
    Required<&UpgradePreview::_genericView>(),
    Required<&UpgradePreview::_characterView>(),
    Required<&UpgradePreview::_powerupView>(),
    Required<&UpgradePreview::_itemView>(),
    Operation<&UpgradePreview::ShowNextLevel>(),
    Operation<&UpgradePreview::Purchase>(),
};

void UpgradePreview::ShowNextLevel() {
    const Qelm::AnimalState animal = GetShownAnimal();
    const int next = animal.level + 1;
    // The cost is asked for with the level the animal has now, the reward with the one it would
    // reach: at level 4 that is the cost of leaving 4 and the reward of 5.
    Show(next, GetLevelReward(animal.id, next), StoreConfiguration::GetCostToLevelUp(animal.level, Items::Coins));
}

void UpgradePreview::Show(int level, const LevelReward& reward, int price) {
    // Opening comes first, because Refresh at the end does nothing while the window is closed.
    _window->Open();
    const bool isKnown = reward.Is != LevelReward::Kind::Error;
    _levelTitle->SetParameter("LEVEL", level);
    ShowName(reward, *_productName);
    _description->SetTerm(isKnown ? NameTermOf(reward.ProductId) + "_DESC" : "");
    // A single piece gets no number: an amount of 1 leaves the text empty, 25 shows "25".
    _amount->SetText(reward.Amount > 1 ? std::to_string(reward.Amount) : "");
    _price->SetText(std::to_string(price));
    ShowView(reward);
    Refresh();
}

void UpgradePreview::ShowView(const LevelReward& reward) {
    const int id = reward.ProductId;
    const bool isKnown = reward.Is != LevelReward::Kind::Error;
    // Skins and accessories share the view with the animal, and both are put on through
    // SetAccessory below.
    const bool isWorn = ItemKinds::IsSkin(id) || ItemKinds::IsAccessory(id);
    const PowerupConfig* powerup = FindPowerup(id);
    _genericView->SetActive(!isKnown);
    _characterView->GetObject()->SetActive(isWorn);
    _powerupView->GetObject()->SetActive(powerup);
    _itemView->GetObject()->SetActive(isKnown && !isWorn && !powerup);

    if (isWorn) {
        // A fresh state takes over only the id, so what the player's animal wears now doesn't mix
        // with the reward.
        Qelm::AnimalState model{};
        model.id = GetShownAnimal().id;
        Utils::Extensions::SetAccessory(model, id);
        _characterView->SetAnimal(model);
    } else if (powerup) {
        _powerupView->Refresh(*powerup);
    } else if (isKnown) {
        _itemView->Show(id);
    }
}

void UpgradePreview::Hide() { _window->Close(); }

void UpgradePreview::Refresh() {
    if (!_window->IsOpen()) return;
    const bool isEnough =
        CanAfford(Items::Coins, StoreConfiguration::GetCostToLevelUp(GetShownAnimal().level, Items::Coins));
    _price->SetColor(isEnough ? _affordColor : _cannotAffordColor);
    // Enough coins alone don't free the button, since the purse may change while a purchase is
    // still on its way.
    _purchaseButton->SetIsInteractable(isEnough && !_purchaseInProgress);
    _purchaseButtonShine->SetActive(isEnough);
    _purchaseButtonPulsate->SetActive(isEnough);
}

void UpgradePreview::Purchase() {
    auto* screen = BaseScene::TryGetScene<Customize>();
    if (_purchaseInProgress || !screen) return;
    // If the screen starts no purchase the flag stays false, and Refresh leaves the button usable.
    _purchaseInProgress = screen->PurchaseAnimalUpgrade();
    Refresh();
}

void UpgradePreview::OnPurchaseComplete() {
    _purchaseInProgress = false;
    Hide();
}

void UpgradePreview::OnPurchaseFailed() {
    _purchaseInProgress = false;
    Refresh();
}

}  // namespace Vantrell::Game
