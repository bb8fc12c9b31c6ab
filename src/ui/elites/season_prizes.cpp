/*
 * Lays out the prizes of a season's end and fires the confetti. SetRewardsViews sends each product
 * to the card of its kind, or to a fresh tile when there is no such card or it is taken, and Set
 * fills that view and switches it on. The cards of the tokens and the podium effect then play a
 * small show in OnStart from the values that Set stored, so filling has to come before revealing.
 * The confetti stands apart from this and depends only on place and league.
 */
#include "ui/elites/season_prizes.h"

#include <algorithm>

#include "app/audio/ui_sounds.h"
#include "avatars/catalogue/animal_mapper.h"
#include "avatars/presenter/ui_animal.h"
#include "avatars/render/product_picture.h"
#include "foundation/log.h"
#include "model/items/animals.h"
#include "model/items/item_kinds.h"
#include "model/season/battle_pass_state.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "platform/objects/object_fields.h"
#include "platform/particles/particle_system.h"
#include "platform/text/localized_text.h"
#include "simulation/player_data/item_terms.h"
#include "ui/menu/progress/runner_pass_button.h"

namespace Vantrell::Game {

const ObjectType<ItemElitesRewardsView> ItemElitesRewardsView::Type{
    "ItemElitesRewardsView",
    Field<&ItemElitesRewardsView::_icon>(),
    Field<&ItemElitesRewardsView::_title>(),
    Field<&ItemElitesRewardsView::_quantityParams>(),
};

// Fills the view and switches it on. Icon, title and amount may each be absent, so each is tested
// first.
void ItemElitesRewardsView::Set(int productId, int quantity) {
    // Kept for the derived cards, whose OnStart reads them once the card is revealed.
    _productId = productId;
    _quantity = quantity;
    if (_title) _title->SetTerm(NameTermOf(productId));
    if (_icon) _icon->Show(productId);
    if (_quantityParams) {
        _quantityParams->SetParameter("AMOUNT", quantity);
        // A single item needs no number, but a currency shows its amount even when that is 1.
        _quantityParams->GetObject()->SetActive(quantity > 1 || ItemKinds::IsCurrency(productId));
    }
    // Comes last, so that the view is complete when it appears. The active flag also tells
    // SetRewardsViews that this card is taken.
    GetObject()->SetActive(true);
}

// The card of the paw tokens, which fly on to the season pass if one is running.
class CurrencyElitesRewardsView final : public ItemElitesRewardsView {
public:
    static const ObjectType<CurrencyElitesRewardsView> Type;

private:
    void OnStart() override {
        if (Storage::BattlePass->TryGetActiveBattlePass()) StartRoutine(ShowRunnerPassButton());
    }

    // Lays the season pass button over this card, lets the tokens fly, and hides it again. With
    // the default delays it appears after 1 second and goes after 5, so the second delay has to
    // outlast the flight.
    Routine ShowRunnerPassButton() {
        co_await Seconds(_delayBeforeSetActiveOnClaim);
        _runnerPassButton->GetObject()->SetActive(true);
        _runnerPassButton->SetRectTransformFrom(&GetTransform());
        _runnerPassButton->PlayRewardParticleAnimation(0, _quantity);
        co_await Seconds(_delayBeforeDisable);
        _runnerPassButton->GetObject()->SetActive(false);
    }

    Ref<RunnerPassButton> _runnerPassButton;
    float _delayBeforeSetActiveOnClaim = 1, _delayBeforeDisable = 4;  // seconds
};

const ObjectType<CurrencyElitesRewardsView> CurrencyElitesRewardsView::Type{
    "CurrencyElitesRewardsView",
    ItemElitesRewardsView::Type,
    Required<&CurrencyElitesRewardsView::_runnerPassButton>(),
    Field<&CurrencyElitesRewardsView::_delayBeforeSetActiveOnClaim>(),
    Field<&CurrencyElitesRewardsView::_delayBeforeDisable>(),
};

// The player's animal cheers in the new effect, or without one beside the cards.
class PodiumEffectElitesRewardsView final : public ItemElitesRewardsView {
public:
    static const ObjectType<PodiumEffectElitesRewardsView> Type;

private:
    void OnStart() override {
        constexpr int plainCheer = AnimalMapper::DefaultWinAnimationId;
        Qelm::AnimalState animal = Storage::Animals->GetCurrent();
        animal.SetOutfitItem(Qelm::OutfitIndex::PodiumEffect, _productId);
        // The animal wears the same cheer that is played below, in place of the win animation the
        // player has chosen.
        animal.SetOutfitItem(Qelm::OutfitIndex::WinAnimation, plainCheer);
        _uiAnimal->Show(animal);
        _uiAnimal->TryCreatePodiumEffect();
        StartRoutine(_uiAnimal->PlayWinAnimationScheduled(plainCheer));
    }

    Ref<UIAnimal> _uiAnimal;
};

const ObjectType<PodiumEffectElitesRewardsView> PodiumEffectElitesRewardsView::Type{
    "PodiumEffectElitesRewardsView",
    ItemElitesRewardsView::Type,
    Required<&PodiumEffectElitesRewardsView::_uiAnimal>(),
};

const ObjectType<ElitesRewardsPresenter> ElitesRewardsPresenter::Type{
    "ElitesRewardsPresenter",
    Field<&ElitesRewardsPresenter::_views>(),
    Required<&ElitesRewardsPresenter::_tiles>(),
    Required<&ElitesRewardsPresenter::_tileTemplate>(),
    Required<&ElitesRewardsPresenter::_racer>(),
};

// Expects the cards to be inactive at the start, since an active one counts as taken. It has to
// run before the prizes are revealed.
void ElitesRewardsPresenter::SetRewardsViews(const ItemCounts& rewards, const ElitesRewardActionData& data) {
    for (const auto& [productId, quantity] : rewards) {
        // A product the store doesn't know is logged and left out; the remaining prizes still
        // appear.
        if (!StoreConfiguration::GetProduct(productId)) {
            Core::Log::Loggers::Scene.Warn("Unhandled reward in the Elites Reward! {0}", productId);
            continue;
        }
        ItemElitesRewardsView* view = GetView(productId);
        // The object's own flag is asked because the cards are filled while they are still out of
        // sight. Of two player icons, the first takes the card, and the second finds it active and
        // becomes a tile.
        const bool hasFreeCard = view && !view->GetObject()->IsActiveSelf();
        if (!hasFreeCard) view = _tileTemplate->Clone(_tiles)->GetComponent<ItemElitesRewardsView>();
        view->Set(productId, quantity);
    }
    // The shield for the world's first is not among the rewards, so it has neither product nor
    // quantity. Set is used here to switch its card on.
    if (data.LeagueType == ElitesLeagueType::Global && data.Position == 0) _views.ReginingShield->Set(0, 0);
    // Must follow the loop, which decides whether the card of the podium effect is active. That
    // card shows the player's animal itself, so a second one beside it would be a double.
    _racer->SetActive(!_views.PodiumEffects->GetObject()->IsActiveSelf());
}

// Only these kinds have a card; for anything else the caller takes the null as a call for a tile.
ItemElitesRewardsView* ElitesRewardsPresenter::GetView(int productId) const {
    if (ItemKinds::IsPlayerIcon(productId)) return _views.PlayerIcons;
    if (ItemKinds::IsPodiumEffect(productId)) return _views.PodiumEffects;
    if (productId == Items::PawTokens) return _views.Tokens;
    if (productId == Items::Gems) return _views.Gems;
    if (productId == Items::Coins) return _views.Coins;
    return nullptr;
}

const ObjectType<ConfettiElitesRewards> ConfettiElitesRewards::Type{
    "ConfettiElitesRewards",
    Field<&ConfettiElitesRewards::Params>(),
    Required<&ConfettiElitesRewards::_leftConfetti>(),
    Required<&ConfettiElitesRewards::_rightConfetti>(),
    Field<&ConfettiElitesRewards::_triggerSound>(),
};

void ConfettiElitesRewards::StartConfettiEffects(int position, ElitesLeagueType leagueType) {
    // Both ends of a range belong to it, and the first fit wins, so the order of Params matters
    // where ranges overlap. A range of 0 to 2 covers the first three places.
    const auto fitting = std::ranges::find_if(Params, [&](const ConfettiParams& one) {
        return one.LeagueType == leagueType && one.MinPosition <= position && position <= one.MaxPosition;
    });
    // Leaves before the sound as well, so a place without colours passes in silence.
    if (fitting == Params.end()) return;
    for (ParticleSystem* confetti : {_leftConfetti.Get(), _rightConfetti.Get()}) {
        confetti->StartColor = fitting->ColourRange;
        confetti->MixesColors = true;
        confetti->Play();
    }
    if (_triggerSound) _triggerSound->Play();
}

}  // namespace Vantrell::Game
