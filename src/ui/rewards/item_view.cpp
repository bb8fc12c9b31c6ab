/*
 * Runs a reward card from filling to leaving. Set stores the item, fills the parts that exist and
 * plays the sequencer tagged "AnimIn"; that intro can call back through RewardIntro, to TurnOver
 * for the next sequence and to Reveal for the sound and OnRevealed. Without an intro, Set calls
 * Reveal itself. Continue finishes what still plays before it lets the player go. The free
 * functions choose a view and a background by the product's RewardKind. A card may be Set again
 * for a later item, so Set also clears what the previous one left.
 */
#include "ui/rewards/item_view.h"

#include "app/audio/ui_sounds.h"
#include "avatars/render/product_picture.h"
#include "foundation/log.h"
#include "model/items/animals.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "platform/objects/object_fields.h"
#include "platform/particles/particle_system.h"
#include "simulation/player_data/item_terms.h"
#include "ui/outfits/outfit_commit.h"
#include "ui/rewards/product_view.h"
#include "widgets/button/qelm_button.h"
#include "widgets/popups/float_message.h"
#include "widgets/sequencer/sequencer.h"
#include "widgets/sprites/rarity_background.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

namespace {

// For this long after a look is put on, ItemView::Continue refuses to leave: a tap at 1 second is
// lost, one at 2 seconds counts.
constexpr float SecondsAfterEquipping = 1.5f;

// The rarity is the index, so 3 gives "CardEpic". Clamping covers values outside the table: -1
// gives "CardCommon".
const char* GetCardSound(int rarity) {
    constexpr const char* sounds[] = {"CardCommon", "CardCommon", "CardRare", "CardEpic", "CardLegendary"};
    return sounds[std::clamp(rarity, 0, static_cast<int>(Rarity::Legendary))];
}

}  // namespace

// Any view

const ObjectType<ItemReward::ViewBase> ItemReward::ViewBase::Type{"RewardViewBase"};

bool ItemReward::ViewBase::Continue() {
    bool wasPlaying = false;
    // In their order, so that one which another starts at its end is finished too.
    for (Core::Sequencer* sequencer : GetComponents<Core::Sequencer>()) {
        // Read before the sequencer is completed, or the tap that finishes an intro would also
        // leave the card.
        wasPlaying |= sequencer->IsPlaying();
        sequencer->CompleteCurrentSequence();
    }
    return !wasPlaying;
}

bool ItemReward::ViewBase::PlayIntro(const std::string& tag) {
    for (Core::Sequencer* sequencer : GetComponents<Core::Sequencer>()) {
        if (sequencer->SequenceTag != tag) continue;
        sequencer->Play();
        return true;
    }
    return false;
}

// Hides the view before it passes the tap on: ProductView then asks the view's Continue, and
// SpecialView agrees only when its object is inactive.
void ItemReward::ViewBase::LeaveByOwnButton() {
    GetObject()->SetActive(false);
    if (auto* stage = GetObject()->GetComponentInParent<ProductView>()) stage->Continue();
}

ItemReward::ViewBase* FindView(const RewardViews& views, RewardKind kind) {
    const auto view = views.find(kind);
    return view == views.end() ? nullptr : view->second.Get();
}

ItemReward::ViewBase* SelectContainer(const RewardViews& views, int productId, std::string_view place) {
    ItemReward::ViewBase* view = FindView(views, GetRewardKind(productId));
    // Only a missing currency view is logged; for other kinds null is a quiet answer, and
    // ProductView and SummaryView skip the item.
    if (!view && ItemKinds::IsCurrency(productId))
        Core::Log::Loggers::Scene.Warn("Unhandled currency in the Item Reward{0}! {1}", place, productId);
    return view;
}

Sprite* GetRewardBackground(int productId) {
    const RewardKind kind = GetRewardKind(productId);
    // An animal's experience gets the background of the animal itself, just as GetShownRarity
    // gives it the animal's rarity.
    const int likeId =
        kind == RewardKind::AnimalExperience ? ItemKinds::GetAnimalIdFromAnimalExperienceProduct(productId) : productId;
    const std::string name = kind == RewardKind::PawTokens ? "UIItem_Paw"
                             : kind == RewardKind::PowerPoints
                                 ? "UIItem_XP"
                                 : SetSpriteRarityBackground::GetBackgroundSpriteName(likeId);
    return FindAsset<Sprite>("Backgrounds/Items/" + name);
}

// A card

const ObjectType<ItemView> ItemView::Type{
    "ItemView",
    ItemReward::ViewBase::Type,
    Field<&ItemView::_title>(),
    Field<&ItemView::_amount>(),
    Field<&ItemView::_icon>(),
    Field<&ItemView::_rarityBg>(),
    Field<&ItemView::_rarityRays>(),
    Field<&ItemView::_rarityName>(),
    Field<&ItemView::_rarityPlate>(),
    Field<&ItemView::_particle>(),
    Field<&ItemView::_equipButton>(),
    Field<&ItemView::_equipAnimal>(),
    Operation<&ItemView::Equip>(),
};

bool ItemView::Set(const Product& product, int quantity, bool summary, bool muteSound) {
    _productId = product.ProductId;
    _quantity = quantity;
    _rarity = GetShownRarity(product);
    _isSummary = summary;
    _isMuted = muteSound;
    // A wait left from the previous item would make this card refuse taps.
    _waitAfterUnlockButtonPressed.Stop();

    // Active before the intro, because Reveal does nothing on an inactive object.
    GetObject()->SetActive(true);
    if (_title) _title->SetTerm(NameTermOf(_productId));
    if (_amount) _amount->SetParameter("AMOUNT", quantity);
    if (_icon) _icon->Show(GetPicturedProduct());
    ShowRarity();
    ShowEquipButton();
    // After ShowRarity, as PowerupView may replace the background set there, and before the intro,
    // as SpecialView::Fill clears the clock that OnRevealed starts.
    Fill();
    if (!PlayIntro()) Reveal();
    return true;
}

void ItemView::ShowRarity() {
    const QelmSpriteMapper& sprites = QelmSpriteMapper::Instance();
    if (_rarityBg) _rarityBg->SetSprite(GetRewardBackground(_productId));
    if (_rarityPlate) _rarityPlate->SetColor(sprites.GetRarityColor(_rarity));
    if (_rarityRays) _rarityRays->SetSprite(sprites.GetRarityRewardBackground(_rarity));
    if (_rarityName) {
        _rarityName->SetTerm(std::string(Product::GetLocalizedRarityTerm(_rarity)));
        _rarityName->SetMaterial(sprites.GetRarityFontMaterial(_rarity));
    }
    if (!_particle) return;
    // Inactive systems are included, so that one switched on later has the colour too.
    for (ParticleSystem* system : _particle->GetComponentsInChildren<ParticleSystem>(Inactive::Include))
        system->StartColor = sprites.GetLightRarityColor(_rarity);
}

void ItemView::TurnOver() { PlayIntro(_rarity >= static_cast<int>(Rarity::Epic) ? "Suspense" : "Turn"); }

void ItemView::Reveal() {
    // An intro is also brought to its end when the screen closes.
    if (_isSummary || !GetObject()->IsActive()) return;
    PlayUiSound(GetCardSound(_rarity));
    OnRevealed();
}

void ItemView::ShowEquipButton() {
    if (!_equipButton) return;
    // Player icons are of the kind Accessories too but get no button; podium effects and win
    // animations do.
    _equipButton->GetObject()->SetActive(GetRewardKind(_productId) == RewardKind::Accessories &&
                                         !ItemKinds::IsPlayerIcon(_productId));
    // Equip has switched it off if the previous item was put on.
    _equipButton->SetIsInteractable(true);
    if (_equipAnimal) _equipAnimal->SetParameter("ANIMAL", NameTermOf(Storage::Animals->AnimalId()));
}

bool ItemView::OffersSomething() const {
    return _equipButton && _equipButton->GetObject()->IsActive() && _equipButton->IsInteractable();
}

void ItemView::Equip() {
    // When EquipProduct gives false nothing changes here, and the button can be pressed again.
    if (!EquipProduct(_productId, OutfitRequest::OutfitOnly)) return;
    FloatMessageScene::Load("SHARED/EQUIPPED_ITEM",
                            {{"ANIMAL", NameTermOf(Storage::Animals->AnimalId())}, {"ITEM", NameTermOf(_productId)}});
    _equipButton->SetIsInteractable(false);
    _waitAfterUnlockButtonPressed = StartRoutine(WaitAfterEquipping());
}

// Does nothing at its end: what counts is whether it is still running, which ItemView::Continue
// asks.
Routine ItemView::WaitAfterEquipping() { co_await Seconds(SecondsAfterEquipping); }

// Lets a template's intro call whichever ItemView the templates that are built on it put beside it.
class RewardIntro final : public Component {
public:
    static const ObjectType<RewardIntro> Type;

private:
    void TurnOver() { GetComponent<ItemView>()->TurnOver(); }
    void Reveal() { GetComponent<ItemView>()->Reveal(); }
};

const ObjectType<RewardIntro> RewardIntro::Type{"RewardIntro", Operation<&RewardIntro::TurnOver>(),
                                                Operation<&RewardIntro::Reveal>()};

// A thing

const ObjectType<ItemReward::AccessoryView> ItemReward::AccessoryView::Type{"RewardAccessoryView", ItemView::Type};

void ItemReward::AccessoryView::Fill() {
    // Set both ways, as the same card may show 1 after 5.
    if (_amount) _amount->GetObject()->SetActive(_quantity > 1);
}

void ItemReward::AccessoryView::OnRevealed() { PlayUiSound("ClaimMinor"); }

}  // namespace Vantrell::Game
