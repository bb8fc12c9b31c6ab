/*
 * Turns a product id into a preview on the panel made for that kind of product. The static calls
 * store the request, work out its kind and raise an event that each panel has subscribed to. A
 * panel of another kind hides itself; the matching one fills its picture, amount and words and has
 * its animal rebuilt. Posing waits for the event that the animal was created, because it needs the
 * finished avatar and its bones. It reads the request kept in _shown, which must therefore be set
 * before the rebuild.
 */
#include "avatars/players/rewards/pass_preview.h"

#include "avatars/catalogue/animal_mapper.h"
#include "avatars/motion/avatar_scene_animator.h"
#include "model/store/store_configuration.h"
#include "platform/frame/world_state.h"
#include "platform/objects/hierarchy.h"
#include "platform/objects/object_fields.h"
#include "platform/text/languages.h"
#include "simulation/player_data/item_terms.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

namespace {

constexpr float heightOfAccessory = 1.25f;  // above the anchor, in the mannequin's units

// A skin is shown on its animal and an animal as itself. A win animation keeps the state's default
// animal, and anything else goes on the mannequin.
Qelm::AnimalState GetAnimalToShow(int productId) {
    Qelm::AnimalState state;
    if (ItemKinds::IsSkin(productId)) {
        state.id = StoreConfiguration::GetAnimalIdFromSkinProduct(productId);
    } else if (ItemKinds::IsAnimal(productId)) {
        state.id = productId;
    } else if (!ItemKinds::IsWinAnimation(productId)) {
        state.id = AnimalMapper::MannequinId;
    }
    for (int slot = 0; slot < Qelm::OutfitIndex::OutfitIndexCount; ++slot) {
        const auto [first, last] = Qelm::OutfitIndex::OutfitIndexToIdRange[slot];
        // Both ends of a range belong to it. A product outside every range leaves the outfit as it
        // was.
        if (productId >= first && productId <= last) state.SetOutfitItem(slot, productId);
    }
    return state;
}

const char* GetCategoryTerm(int productId) {
    if (ItemKinds::IsAccessory(productId)) return "LABEL/ACCESSORY";
    if (ItemKinds::IsSkin(productId)) return "LABEL/SKIN";
    if (ItemKinds::IsPlayerIcon(productId)) return "LABEL/PLAYERICON";
    if (ItemKinds::IsLootChest(productId)) return "LABEL/CHEST";
    if (ItemKinds::IsCurrency(productId)) return "LABEL/CURRENCY";
    if (ItemKinds::IsPodiumEffect(productId)) return "LABEL/PODIUM";
    // Kinds not asked about above get an empty term, which leaves the category label empty.
    return ItemKinds::IsWinAnimation(productId) ? "LABEL/PODIUM_ANIMATION_WIN" : "";
}

// A term without a text empties the label.
bool TrySetLocalized(LocalizedText* label, const std::string& term) {
    if (!label) return false;
    // The result lets ShowWords hide the description's container when there is no text for it.
    const bool isKnown = IsKnownTerm(term);
    label->SetTerm(isKnown ? term : "");
    return isKnown;
}

}  // namespace

const ObjectType<PassPreview> PassPreview::Type{
    "PassPreview",
    Field<&PassPreview::_previewType>(),
    Field<&PassPreview::_title>(),
    Field<&PassPreview::_category>(),
    Field<&PassPreview::_descriptionContainer>(),
    Field<&PassPreview::_descriptionText>(),
    Field<&PassPreview::_quantityLabel>(),
    Field<&PassPreview::_uiAnimal>(),
    Field<&PassPreview::_image>(),
    Field<&PassPreview::_accessoryOffset>(),
    Operation<&PassPreview::ShowIngamePreview>(),
    Operation<&PassPreview::ShowAccessoryPreview>(),
};

// Asking

void PassPreview::Preview(int productId, int amount) {
    Request& last = InWorld<Request>();
    // The old reward type is read before the assignment overwrites it, so it carries over, while
    // the step goes back to -1. Storing comes before raising, so a listener that calls
    // LastPreviewed sees this request.
    last = {productId, amount, -1, last.RewardType};
    OnShowPreview.Raise(GetPreviewTypeFromProductId(productId), last);
}

void PassPreview::PreviewRunnerPassReward(int productId, int amount, const BattlePassSlot& slot,
                                          PassRewardType rewardType) {
    InWorld<Request>() = {productId, amount, slot.StepId, rewardType};
    OnShowPreviewRunnerPass.Raise(GetPreviewTypeFromProductId(productId), LastPreviewed());
}

const PassPreview::Request& PassPreview::LastPreviewed() { return InWorld<Request>(); }

PreviewType PassPreview::GetPreviewTypeFromProductId(int productId) {
    // InGameVfx is not among the results; a panel of that type is reached through
    // ShowIngamePreview. Currencies, chests and player icons end up as a StaticImage.
    if (ItemKinds::IsAccessory(productId)) return PreviewType::Accessory;
    if (ItemKinds::IsAnimal(productId) || ItemKinds::IsSkin(productId)) return PreviewType::Animation;
    if (ItemKinds::IsPodiumEffect(productId) || ItemKinds::IsWinAnimation(productId)) return PreviewType::PodiumVfx;
    return PreviewType::StaticImage;
}

int PassPreview::IconOverride(int productId) {
    constexpr int jarOfCoins = 9003, pouchOfGems = 9013;
    // Only the picture is swapped: coins are drawn with icon 9003, while the request keeps the
    // product's own id.
    return productId == Items::Coins ? jarOfCoins : productId == Items::Gems ? pouchOfGems : productId;
}

// A panel

void PassPreview::OnCreate() {
    // Held until OnDestroy, not merely while active, because a hidden panel must still hear the
    // request that brings it back.
    _subscriptions.push_back(OnShowPreview.Subscribe<&PassPreview::ShowPreview>(this));
    _subscriptions.push_back(OnShowPreviewRunnerPass.Subscribe<&PassPreview::ShowPreview>(this));
    // Also for the animal that is built anew when the panel comes back into sight.
    if (_uiAnimal) _subscriptions.push_back(_uiAnimal->OnAnimalCreated.Subscribe([this] { PoseAnimal(); }));
    // Until a first request arrives, only the accessory panel is in sight.
    GetObject()->SetActive(_previewType == PreviewType::Accessory);
}

void PassPreview::ShowPreview(PreviewType type, const Request& request) {
    // Done before the type is checked, so that panels about to hide also give up their old
    // character.
    if (_uiAnimal && _uiAnimal->HasGeneratedAvatar()) _uiAnimal->GetAvatarRenderHelper().RemoveCharacter();
    GetObject()->SetActive(type == _previewType);
    if (type != _previewType) return;

    // Must precede UpdateCharacter, since posing the new animal reads the product from here.
    _shown = request;
    if (_uiAnimal) {
        const bool isAtRest = _previewType != PreviewType::InGameVfx;
        _uiAnimal->GetAvatarRenderHelper().UpdateCharacter(GetAnimalToShow(request.ProductId), isAtRest, isAtRest);
    }
    if (_image) _image->SetSprite(QelmSpriteMapper::Instance().GetProductIcon(IconOverride(request.ProductId)));
    if (_quantityLabel) {
        _quantityLabel->SetText(std::to_string(request.Amount));
        // An amount of 1 goes without a number; 500 is shown.
        _quantityLabel->GetObject()->SetActive(request.Amount > 1);
    }
    if (StoreConfiguration::GetProduct(request.ProductId)) ShowWords(request.ProductId);
}

void PassPreview::ShowWords(int productId) {
    TrySetLocalized(_title, NameTermOf(productId));
    TrySetLocalized(_category, GetCategoryTerm(productId));
    if (!_descriptionText || !_descriptionContainer) return;
    // For a player icon the first test already fails, so the description's text isn't looked up
    // and the container is just hidden.
    _descriptionContainer->SetActive(!ItemKinds::IsPlayerIcon(productId) &&
                                     TrySetLocalized(_descriptionText, DescriptionTermOf(productId)));
    // Covers 13004, 13005 and 13006. The parameter is filled in after the description's term has
    // been set.
    const bool isChestOfRares = productId >= 13004 && productId <= 13006;
    if (isChestOfRares) _descriptionText->SetParameter("RARITY", "ITEM_REWARD/RARE");
}

// Runs when an animal has been created and uses its avatar, outfit and animator without asking
// whether they exist, so don't call it earlier.
void PassPreview::PoseAnimal() {
    AvatarRenderHelper& helper = _uiAnimal->GetAvatarRenderHelper();
    const Qelm::AnimalState& state = *helper.GetPreviousOutfit();
    Animator& animator = *helper.GetAvatar()->GetComponent<Animator>();
    // Leaves before the lines that may disable the animator, as this animal has to keep running.
    if (_previewType == PreviewType::InGameVfx) {
        _uiAnimal->PlayRunAnimation(1);
        return;
    }

    if (_previewType == PreviewType::Accessory) SetMannequinPositionAndScale();
    if (_previewType == PreviewType::PodiumVfx) _uiAnimal->TryCreatePodiumEffect();
    // Null when the outfit holds no celebration; the podium panel then falls back to the common
    // win loop.
    if (const WinAnimationObject* celebration = AnimalMapper::GetWinEffectAccessory(state.WinAnimation())) {
        _uiAnimal->PlayWinAnimation(celebration);
    } else if (_previewType == PreviewType::PodiumVfx) {
        animator.Play(AvatarSceneAnimator::AnimationWinLoopHash);
    }
    // A step of no time, taken while the animator is still enabled, because the next line stops
    // it. A podium effect, for one, is shown on a mannequin that is stilled this way.
    if (state.id == AnimalMapper::MannequinId) animator.Update(0);
    if (state.id == AnimalMapper::MannequinId || _previewType == PreviewType::Accessory) animator.SetEnabled(false);
}

// Moves the mannequin so that the bone nearest the accessory comes to a fixed height, whatever the
// accessory, and then enlarges the view.
void PassPreview::SetMannequinPositionAndScale() {
    using Utils::Extensions::Find_R;
    AvatarRenderHelper& helper = _uiAnimal->GetAvatarRenderHelper();
    const AnimalMesh::BoneLocators& bones = helper.GetMesh()->Bones;
    // One row for each place an accessory can be worn. A row counts only if the product belongs
    // there and its bone was found.
    const struct {
        bool isMeant;
        const Transform* bone;
        const AccessoryOffset& view;
    } slots[] = {
        {ItemKinds::IsHat(_shown.ProductId), bones.Head.HatBig, _accessoryOffset.HatOffset},
        {ItemKinds::IsEyewear(_shown.ProductId), Find_R(*bones.Head.Root, "RigJaw2"), _accessoryOffset.EyewearOffset},
        {ItemKinds::IsChest(_shown.ProductId), Find_R(*bones.Hips, "RigSpine1"), _accessoryOffset.ChestOffset},
        {ItemKinds::IsFeet(_shown.ProductId), Find_R(*bones.Hips, "RigRLegAnkle"), _accessoryOffset.FeetOffset},
    };

    Transform& mannequin = helper.GetAvatar()->GetTransform();
    // If no row counts, the defaults put the mannequin back at the origin in normal size, so
    // nothing is left over from the accessory before.
    AccessoryOffset view;
    for (const auto& slot : slots) {
        if (!slot.isMeant || !slot.bone) continue;
        // A copy, so that the correction below doesn't pile up in the panel's own offsets.
        view = slot.view;
        // The bone's height is taken in the mannequin's units. At 0.9 the mannequin is raised by
        // 1.25 - 0.9 = 0.35; at 1.5 it is lowered by 0.25.
        view.Offset.Y += heightOfAccessory - std::abs(mannequin.FromWorld(slot.bone->GetPosition()).Y);
    }
    // Converts the offset from the mannequin's units to its parent's: at scale 2, 0.35 becomes
    // 0.7. Only X is read, so the scale has to be the same on all axes.
    mannequin.SetLocalPosition(view.Offset * mannequin.GetLocalScale().X);
    // The enlargement goes on the helper's transform, which leaves the mannequin's own scale, used
    // just above, unchanged for the next call.
    helper.GetTransform().SetLocalScale(view.Scale);
}

}  // namespace Vantrell::Game
