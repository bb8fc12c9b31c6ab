// For the details screen of an animal that the player doesn't have: the button with its two prices
// (Buying/AnimalButton), and the popup in which it is bought (Buying/AnimalPopup).
#include "app/online/social_server.h"
#include "avatars/render/model_icon.h"
#include "model/items/inventory.h"
#include "model/messages/purchases.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "platform/objects/object_fields.h"
#include "platform/text/localized_text.h"
#include "simulation/player_data/item_terms.h"
#include "ui/animals/shown_animal.h"
#include "ui/buying/buy_buttons.h"
#include "ui/buying/cost_currency.h"
#include "ui/buying/quote.h"
#include "widgets/popups/popup_window.h"
#include "widgets/screens/screen_arguments.h"

namespace Vantrell::Game {

// Shows what the animal in focus costs in coins and in gems. While enabled it follows both
// balances, so that the colours of the prices keep up with what the player can pay.
class BuyAnimalButton final : public Component {
public:
    static const ObjectType<BuyAnimalButton> Type;

    void Hide() { GetObject()->SetActive(false); }

private:
    void OnEnable() override {
        for (const int currency : {Items::Coins, Items::Gems}) {
            _purse.push_back(
                Storage::Inventory->GetTrackedItem(currency).OnChangedEvent.Subscribe([this](int) { Refresh(); }));
        }
        Refresh();
    }
    // OnEnable subscribes anew each time; without this, every reopening would add another pair of
    // refreshes for each change.
    void OnDisable() override { _purse.clear(); }

    void Refresh() {
        const std::optional<int> animalId = TryGetAnimalInFocus();
        if (!animalId) return;
        const Product* animal = StoreConfiguration::GetProduct(*animalId);
        // The prices belong to separate products that buy the animal, one for each currency, not
        // to the animal's own product.
        const auto coins = Quote::For(ItemKinds::GetAnimalBuyWithCoinsId(*animalId));
        const auto gems = Quote::For(ItemKinds::GetAnimalBuyWithGemsId(*animalId));
        // Both quotes are needed, as the pair has no way to show one price alone. Showing the
        // button again is left to others: nothing in this class does it.
        if (!animal || animal->Hidden || animal->ExcludeFromOffers || !coins || !gems) return Hide();
        _costs->ManualSetCosts(coins->Price, CanAfford(Items::Coins, coins->Price), Items::Coins, gems->Price,
                               CanAfford(Items::Gems, gems->Price), Items::Gems);
    }

    Ref<CostCurrencyPair> _costs;
    std::vector<Subscription> _purse;
};

// Fills itself with the animal in focus whenever it is enabled, and closes once a purchase has
// brought that animal.
class BuyAnimalConfirmationPopup final : public Component {
public:
    static const ObjectType<BuyAnimalConfirmationPopup> Type;

private:
    void OnCreate() override {
        // Subscribed for as long as the component lives, not just while it is enabled, unlike the
        // button's subscriptions above.
        _answers = SocialServer::OnNetworkSuccessEvent.Subscribe([this](const Request*, const Response& response) {
            const auto* purchase = response.As<PurchaseItemResponse>();
            // Goes by what the answer gives rather than by which button was tapped, so a purchase
            // in either currency closes the popup, and one of something else leaves it open.
            if (purchase && purchase->RewardMap.contains(ArgumentsOf<AnimalDetailsArguments>().AnimalInFocus))
                _window->Close();
        });
    }

    void OnEnable() override {
        const std::optional<int> animalId = TryGetAnimalInFocus();
        if (!animalId) return;
        // This also tells the buttons which product to buy: at a tap they use the id from their
        // last Refresh.
        _buyButtonController->Refresh(*animalId);
        _paramsManager->SetParameter("GAMEPLAY", NameTermOf(*animalId));
        _picture->SetProduct(*animalId);
    }

    Ref<ButtonsBuyGameplay> _buyButtonController;
    Ref<LocalizedText> _paramsManager;
    Ref<ModelIcon> _picture;
    Ref<PopupWindow> _window;
    Subscription _answers;
};

const ObjectType<BuyAnimalButton> BuyAnimalButton::Type{
    "BuyAnimalButton",
    Required<&BuyAnimalButton::_costs>(),
    Operation<&BuyAnimalButton::Hide>(),
};
const ObjectType<BuyAnimalConfirmationPopup> BuyAnimalConfirmationPopup::Type{
    "BuyAnimalConfirmationPopup",
    Required<&BuyAnimalConfirmationPopup::_buyButtonController>(),
    Required<&BuyAnimalConfirmationPopup::_paramsManager>(),
    Required<&BuyAnimalConfirmationPopup::_picture>(),
    Required<&BuyAnimalConfirmationPopup::_window>(),
};

}  // namespace Vantrell::Game
