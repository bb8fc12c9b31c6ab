// The cards of amounts, which are seen to arrive: a currency flies to the screen's counter, an animal's experience into
// its bar.

#include <cmath>

#include "app/audio/ui_sounds.h"
#include "model/items/animals.h"
#include "model/items/item_kinds.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "platform/objects/object_fields.h"
#include "platform/tweens/place_tweens.h"
#include "ui/rewards/item_view.h"
#include "widgets/bars/lag_progress_bar.h"
#include "widgets/currency/currency_juice.h"
#include "widgets/currency/flying_reward.h"
#include "widgets/currency/rect_transform_tracker.h"
#include "widgets/layout/canvas_order.h"

namespace Vantrell::Game {

namespace {

constexpr float SecondsToReadAmount = 0.35f;  // before the flying pieces cover it

// The search starts at the root canvas, so it yields the flights of the whole screen, not just
// those the card started. A card without a canvas above it gets an empty list.
std::vector<CurrencyJuice*> FindFlightsAround(const SceneObject& card) {
    const Canvas* screen = Canvas::FindRoot(&card);
    return screen ? screen->GetObject()->GetComponentsInChildren<CurrencyJuice>() : std::vector<CurrencyJuice*>();
}

// What is still in the air belongs to the card that is being left.
void EndFlightsAround(const SceneObject& card) {
    for (CurrencyJuice* juice : FindFlightsAround(card)) juice->GetObject()->DestroyNow();
}

// Out of the picture, but below the words, so that the amount can be read all the while.
void PutFlightsBelow(const SceneObject& words) {
    for (CurrencyJuice* juice : FindFlightsAround(words)) {
        juice->GetObject()->SetParent(words.GetParent(), KeepPlace::InWorld);
        // Taking the words' own index pushes the words one place on, so they are drawn after the
        // flight.
        juice->GetObject()->SetSiblingIndex(words.GetSiblingIndex());
        juice->GetComponent<SetCanvasOrderOffsetFromParent>()->SetEnabled(false);  // it would lift them above all
    }
}

// Whatever is neither coins, gems nor sparks falls through to the paw token sound, so a new
// currency needs its own branch here.
const char* GetArrivalSound(int productId) {
    return productId == Items::Coins    ? "CoinsPresent"
           : productId == Items::Gems   ? "GemsPresent"
           : productId == Items::Sparks ? "AnimalExperiencePresent"
                                        : "PawTokensPresent";
}

}  // namespace

class CurrencyView final : public ItemView {
public:
    static const ObjectType<CurrencyView> Type;

    // From this amount on, the currency has the picture of a pack. In ascending order.
    struct IconVariant {
        int ProductId = 0, Amount = 0, PackId = 0;
        static constexpr auto Fields() {
            using V = IconVariant;
            return FieldList(Field<&V::ProductId>(), Field<&V::Amount>(), Field<&V::PackId>());
        }
    };

    void OnComplete() override {
        EndFlightsAround(*GetObject());
        // The target is set only once a flight has been started. A card left before that, or one
        // without a counter, leaves the counter's visibility alone.
        if (auto* group = _juiceTarget ? _juiceTarget->GetObject()->GetComponent<CanvasGroup>() : nullptr)
            group->SetAlpha(0);
        _juiceTarget = nullptr;
    }

private:
    // The search doesn't stop at the first match: the last one wins, which is why the variants
    // must ascend. With packs from 100 and from 500, an amount of 600 matches both and gets the
    // second; 50 matches neither and keeps the currency's own picture.
    int GetPicturedProduct() const override {
        int pictured = _productId;
        for (const IconVariant& variant : _iconVariants) {
            if (variant.ProductId == _productId && variant.Amount <= _quantity) pictured = variant.PackId;
        }
        return pictured;
    }

    // Muting takes away the sound alone; the flight starts all the same.
    void OnRevealed() override {
        if (!_isMuted) PlayUiSound(GetArrivalSound(_productId));
        StartRoutine(FlyToCounter());
    }

    Routine FlyToCounter() {
        co_await Seconds(SecondsToReadAmount);
        Transform* counter = RectTransformTracker::GetRectTransform(_productId);
        // With no counter in this card's own scene nothing flies, and _juiceTarget stays empty for
        // OnComplete.
        if (!counter || counter->GetObject()->GetScene() != GetObject()->GetScene()) co_return;
        _juiceTarget = counter;
        Transform& picture = _rarityBg ? _rarityBg->GetTransform() : GetTransform();
        const auto* screen = GetObject()->GetComponentInParent<ItemReward>();
        // StillToCome is what later operations will bring of this currency. The index is
        // exclusive, hence the + 1 to count the present operation as arrived: with 100, 50 and 30
        // and the second on show, 180 - 150 leaves 30. Outside the reward screen it is 0.
        FlyReward(picture,
                  {.ProductId = _productId,
                   .Amount = _quantity,
                   .StillToCome = screen ? screen->GetRewardedTotal(_productId) -
                                               screen->GetRewardedUpToIndex(_productId, screen->GetUnpackIndex() + 1)
                                         : 0,
                   .To = counter});
        if (_amount) PutFlightsBelow(*_amount->GetObject());
    }

    std::vector<IconVariant> _iconVariants;
    Ref<Transform> _juiceTarget;
};

const ObjectType<CurrencyView> CurrencyView::Type{"CurrencyView", ItemView::Type,
                                                  Field<&CurrencyView::_iconVariants>()};

// Fill works out where the bar starts, OnRevealed sends the pieces off, CountUp moves the bar as
// they arrive, and ShowResult sets the final state.
class AnimalExperienceView final : public ItemView {
public:
    static const ObjectType<AnimalExperienceView> Type;

    void OnComplete() override { EndFlightsAround(*GetObject()); }

private:
    void Fill() override {
        const int animalId = ItemKinds::GetAnimalIdFromAnimalExperienceProduct(_productId);
        const int level = Storage::Animals->GetLevel(animalId);
        _required = StoreConfiguration::GetAnimalExperienceRequiredToLevel(level);
        _xpFrom = Storage::Animals->GetAnimalExperienceCount(animalId);
        // The model has all that the screen is still to show.
        if (const auto* screen = GetObject()->GetComponentInParent<ItemReward>()) {
            // Takes away what this operation and the later ones bring. If the model has 90 and the
            // operations give 20, 30 and 10, the second card starts at 90 + 20 - 60 = 50 and
            // counts up to 80.
            _xpFrom += screen->GetRewardedUpToIndex(_productId, screen->GetUnpackIndex()) -
                       screen->GetRewardedTotal(_productId);
        }
        _levelText->SetText(std::to_string(level));
        // GetFill divides by _required, so that must be set before this line.
        _bar->Initialize(0, _required, _xpFrom, GetFill(_xpFrom + _quantity), GetFill(_xpFrom));
        if (_required <= 0) _bar->SetMax();
        _upgradeBar->SetActive(false);
        _flashOnIcon->SetActive(false);
    }

    void OnRevealed() override {
        PlayUiSound("AnimalExperiencePresent");
        // The callbacks may come after the card has gone, so they hold a Ref and test it instead
        // of using a bare this.
        const Ref<AnimalExperienceView> self = this;
        CurrencyJuice::Spawn(
            GetTransform(), _bar->GetTransform(), _quantity, Items::AnyAnimalsExperience,
            [self](float share) {
                if (self) self->CountUp(share);
            },
            [self] {
                if (self) self->ShowResult();
            });
    }

    void CountUp(float arrivedShare) {
        PlayUiSound("AnimalExperienceTick");
        // Rounded up, so that even a small first share adds a point: a quarter of 10 shows as 3.
        ShowExperience(_xpFrom + static_cast<int>(std::ceil(arrivedShare * static_cast<float>(_quantity))));
        // A punch that is still running is brought to its end first; otherwise the next would
        // start from a swollen scale, and the bar could stay that way.
        CompleteTweens(_bar->GetTransform());
        Punch(_bar->GetTransform(), PunchDimension::Scale, {0.1f, 0.1f, 0.1f}, 0.125f, 1);
    }

    void ShowResult() {
        // Sets the exact sum, whatever share the last arrival reported.
        ShowExperience(_xpFrom + _quantity);
        if (GetFill(_xpFrom + _quantity) < 1) return;
        _upgradeBar->SetActive(true);
        // The flash and its sound are for the reward that crosses the line. With 100 required,
        // going from 80 to 110 sets them off; going from 100 to 130 shows just the upgrade bar.
        if (GetFill(_xpFrom) >= 1) return;
        _flashOnIcon->SetActive(true);
        PlayUiSound("AnimalExperienceUpgradable");
    }

    void ShowExperience(int experience) {
        _bar->SetFillAmount(GetFill(experience));
        _bar->SetText(experience);
    }

    float GetFill(int experience) const { return ShareOfRange(experience, 0, _required); }

    Ref<LagProgressBar> _bar;
    Ref<Text> _levelText;
    Ref<SceneObject> _upgradeBar;   // says that the animal can rise a level
    Ref<SceneObject> _flashOnIcon;  // when this reward is what makes it so

    // _xpFrom is the experience before this reward, as the screen has told it so far, not the
    // model's count.
    int _required = 0, _xpFrom = 0;
};

const ObjectType<AnimalExperienceView> AnimalExperienceView::Type{
    "AnimalExperienceView",
    ItemView::Type,
    Required<&AnimalExperienceView::_bar>(),
    Required<&AnimalExperienceView::_levelText>(),
    Required<&AnimalExperienceView::_upgradeBar>(),
    Required<&AnimalExperienceView::_flashOnIcon>(),
};

}  // namespace Vantrell::Game
