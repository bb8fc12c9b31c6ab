// For the details screen: the next level of the animal in focus. It takes the experience of the present level, and a
// price in coins or in gems. A button with both prices, a glimpse of the reward, and the popup that buys it.
#include "app/online/purchase_guard.h"
#include "app/online/social_server.h"
#include "avatars/render/model_icon.h"
#include "avatars/render/product_picture.h"
#include "model/config/game_configuration.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/messages/animals.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "platform/text/localized_text.h"
#include "simulation/player_data/item_terms.h"
#include "ui/animals/shown_animal.h"
#include "ui/buying/buy_buttons.h"
#include "ui/buying/cost_currency.h"
#include "ui/menu/onboarding/onboarding_prompter.h"
#include "ui/rewards/item_reward.h"
#include "ui/rewards/item_view.h"
#include "widgets/button/qelm_button.h"
#include "widgets/popups/popup_window.h"

namespace Vantrell::Game {
namespace {

// Level is the level to be bought, one above the present one. For an animal at level 4 it is 5:
// price and experience are looked up by the level being left, 4, and the rewards by the level
// reached, 5.
struct NextLevel {
    // None for an animal that is fully grown, or that the catalogue doesn't have.
    static std::optional<NextLevel> Of(int animalId) {
        const int level = Storage::Animals->GetLevel(animalId);
        // The product is tested as well as the level, so whoever gets a value can take it that the
        // catalogue knows the animal.
        if (GameConfiguration::AnimalIsMaxLevel(level) || !StoreConfiguration::GetProduct(animalId)) return {};
        return NextLevel{animalId, level + 1};
    }

    int PriceIn(int currency) const { return StoreConfiguration::GetCostToLevelUp(Level - 1, currency); }
    bool IsAffordableIn(int currency) const { return CanAfford(currency, PriceIn(currency)); }
    bool HasExperience() const {
        return Storage::Animals->GetAnimalExperienceCount(AnimalId) >=
               StoreConfiguration::GetAnimalExperienceRequiredToLevel(Level - 1);
    }
    // Gives a copy, empty when the catalogue has no rewards for that level, so that callers only
    // have to test for empty.
    ItemCounts Rewards() const {
        const ItemCounts* rewards = StoreConfiguration::TryGetRewardAtLevel(AnimalId, Level);
        return rewards ? *rewards : ItemCounts();
    }

    int AnimalId = 0, Level = 0;
};

}  // namespace

// Shows the next level while it is active: anew after each level, and whenever the purse changes.
class NextLevelView : public Component {
protected:
    virtual void Show(const NextLevel& next) = 0;
    virtual void Hide() { GetObject()->SetActive(false); }

    // Every redraw comes through here and works the next level out anew from the model, so nothing
    // goes stale after a purchase. Without the details screen there is no animal to ask about, and
    // the view stays as it is.
    void Refresh() {
        const std::optional<int> animalId = TryGetAnimalInFocus();
        if (!animalId) return;
        const std::optional<NextLevel> next = NextLevel::Of(*animalId);
        next ? Show(*next) : Hide();
    }

private:
    // The subscriptions last from enabling to disabling. Their callbacks hold a bare this, so they
    // must not outlive the view.
    void OnEnable() override {
        const auto refresh = [this](int) { Refresh(); };
        _changes.push_back(Storage::Animals->OnAnimalUpgraded.Subscribe(refresh));
        for (const int currency : {Items::Coins, Items::Gems})
            _changes.push_back(Storage::Inventory->GetTrackedItem(currency).OnChangedEvent.Subscribe(refresh));
        // The events only tell of later changes. This call draws the first state, and catches up
        // on what changed while the view was disabled.
        Refresh();
    }
    void OnDisable() override { _changes.clear(); }

    std::vector<Subscription> _changes;
};

// Awake with enough experience, whatever the purse holds.
class LevelUpAnimalButton final : public NextLevelView {
public:
    static const ObjectType<LevelUpAnimalButton> Type;

private:
    // Experience alone decides whether the button can be pressed. A purse that is too small only
    // changes how the prices are shown, since the popup checks the funds when the player buys.
    void Show(const NextLevel& next) override {
        _button->SetIsInteractable(next.HasExperience());
        _costs->ManualSetCosts(next.PriceIn(Items::Coins), next.IsAffordableIn(Items::Coins), Items::Coins,
                               next.PriceIn(Items::Gems), next.IsAffordableIn(Items::Gems), Items::Gems);
    }

    void Hide() override {
        Utils::Extensions::SafeSetActive(_fullyGrown, true);
        NextLevelView::Hide();
    }

    Ref<QelmButton> _button;
    Ref<CostCurrencyPair> _costs;
    Ref<SceneObject> _fullyGrown;  // takes its place
};

const ObjectType<LevelUpAnimalButton> LevelUpAnimalButton::Type{
    "LevelUpAnimalButton",
    Required<&LevelUpAnimalButton::_button>(),
    Required<&LevelUpAnimalButton::_costs>(),
    Field<&LevelUpAnimalButton::_fullyGrown>(),
};

// The first reward, and a sign when there are more.
class LevelUpAnimalRewardsMini final : public NextLevelView {
public:
    static const ObjectType<LevelUpAnimalRewardsMini> Type;

private:
    void Show(const NextLevel& next) override {
        const ItemCounts rewards = next.Rewards();
        // This must come before the first reward is read, as an empty collection has none.
        if (rewards.empty()) return Hide();
        const auto [productId, quantity] = *rewards.begin();
        _primaryRewardIcon->Show(productId);
        _primaryRewardAmount->SetText(std::to_string(quantity));
        // With three rewards the first gives the icon and the amount, and the sign stands for the
        // other two. With one it is off.
        _secondaryRewardIcon->SetActive(rewards.size() > 1);
    }

    Ref<ProductPicture> _primaryRewardIcon;
    Ref<Text> _primaryRewardAmount;
    Ref<SceneObject> _secondaryRewardIcon;
};

const ObjectType<LevelUpAnimalRewardsMini> LevelUpAnimalRewardsMini::Type{
    "LevelUpAnimalRewardsMini",
    Required<&LevelUpAnimalRewardsMini::_primaryRewardIcon>(),
    Required<&LevelUpAnimalRewardsMini::_primaryRewardAmount>(),
    Required<&LevelUpAnimalRewardsMini::_secondaryRewardIcon>(),
};

// Buying goes from Purchase, through the funds check and the guarded request, to OnEnd. What is
// bought is the level in _shown, the one last drawn, and not one looked up at the tap. While the
// request runs, a refresh redraws the popup with both buttons locked.
class LevelUpAnimalConfirmationPopup final : public NextLevelView {
public:
    static const ObjectType<LevelUpAnimalConfirmationPopup> Type;

    void PurchaseWithCoins() { Purchase(Items::Coins); }
    void PurchaseWithGems() { Purchase(Items::Gems); }

private:
    void Show(const NextLevel& next) override {
        if (!_window->IsOpen()) return;  // it leaves with the level that was bought
        // Set before CreateRewards, which reads its rewards from here, as Purchase later does with
        // the animal, the level and the price.
        _shown = next;
        _animalNameParams->SetParameter("ANIMAL", NameTermOf(next.AnimalId));
        _animalLevelParams->SetParameter("LEVEL", next.Level);
        _animalPicture->SetAnimal(Storage::Animals->Get(next.AnimalId));
        for (const auto& [button, currency] :
             {std::pair(_buyWithCoins, Items::Coins), std::pair(_buyWithGems, Items::Gems)}) {
            button->SetStateInformation(currency, next.PriceIn(currency), next.IsAffordableIn(currency), 1);
            // Comes after the state has been set, so that the lock has the last word. Both buttons
            // get it, because one request stands for either currency.
            if (_levelUpRequest.IsPending()) button->SetNonInteractive();
        }
        _loadingSawblade->SetActive(_levelUpRequest.IsPending());
        CreateRewards();
    }

    // Closes the window instead of switching the object off, as the other views do.
    void Hide() override { _window->Close(); }

    void CreateRewards() {
        // The views are used again from level to level. Those of the level before are switched off
        // first, or a reward that is no longer given could stay in sight.
        for (SceneObject* view : _rewardContainer->GetChildren()) view->SetActive(false);
        for (const auto& [productId, quantity] : _shown.Rewards()) {
            const Product* product = StoreConfiguration::GetProduct(productId);
            const bool isThing = ItemKinds::IsSkin(productId) || ItemKinds::IsLootChest(productId);
            // Skins and loot chests are sent to the accessories view by hand; for all else the
            // product id picks the view.
            ItemReward::ViewBase* view =
                isThing ? FindView(_views, RewardKind::Accessories) : SelectContainer(_views, productId);
            // A reward that the catalogue doesn't know, or that has no view, is passed over, and
            // the others still show.
            if (product && view) view->Set(*product, quantity, /*summary=*/true, /*muteSound=*/false);
        }
    }

    void Purchase(int currency) {
        // The pending test comes first, so a second tap during a purchase does nothing at all. The
        // funds are checked against the price of the level on show, and without them no request is
        // made.
        if (_levelUpRequest.IsPending() || !EnsureFunds(currency, _shown.PriceIn(currency))) return;
        const Request request = LevelUpAnimalRequest{_shown.AnimalId, _shown.Level, currency};
        // A request that can't be sent closes the popup at once. One that is sent leaves it open
        // until OnEnd.
        if (!_levelUpRequest.Send(request, [this](PurchaseOutcome outcome) { OnEnd(outcome); })) return Hide();
        if (!_shown.Rewards().empty()) ItemReward::Prewarm(request);
        // The request is pending by now, so this redraw locks both buttons and shows the sawblade.
        Refresh();
    }

    // Every outcome closes the popup, and only a completed purchase moves the onboarding on. The
    // sawblade is switched off here by hand, because Show does nothing once the window is closed.
    void OnEnd(PurchaseOutcome outcome) {
        _loadingSawblade->SetActive(false);
        Hide();
        if (outcome == PurchaseOutcome::Bought) OnboardingPrompter::Refresh();
    }

    Ref<PopupWindow> _window;
    Ref<LocalizedText> _animalNameParams, _animalLevelParams;
    Ref<ModelIcon> _animalPicture;
    Ref<ButtonBuyWithCurrency> _buyWithCoins, _buyWithGems;
    Ref<SceneObject> _loadingSawblade, _rewardContainer;
    RewardViews _views;  // skins and baskets take the one for accessories

    NextLevel _shown;
    // One guard for both currencies, so that a level can't be paid for in coins and in gems at the
    // same time.
    PurchaseGuard _levelUpRequest;
};

const ObjectType<LevelUpAnimalConfirmationPopup> LevelUpAnimalConfirmationPopup::Type{
    "LevelUpAnimalConfirmationPopup",
    Required<&LevelUpAnimalConfirmationPopup::_window>(),
    Required<&LevelUpAnimalConfirmationPopup::_animalNameParams>(),
    Required<&LevelUpAnimalConfirmationPopup::_animalLevelParams>(),
    Required<&LevelUpAnimalConfirmationPopup::_animalPicture>(),
    Required<&LevelUpAnimalConfirmationPopup::_buyWithCoins>(),
    Required<&LevelUpAnimalConfirmationPopup::_buyWithGems>(),
    Required<&LevelUpAnimalConfirmationPopup::_loadingSawblade>(),
    Required<&LevelUpAnimalConfirmationPopup::_rewardContainer>(),
    Field<&LevelUpAnimalConfirmationPopup::_views>(),
    Operation<&LevelUpAnimalConfirmationPopup::PurchaseWithCoins>(),
    Operation<&LevelUpAnimalConfirmationPopup::PurchaseWithGems>(),
};

}  // namespace Vantrell::Game
