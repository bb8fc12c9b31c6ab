/*
 * Lists the entries of the chosen slot in recycled cells and lets a tap change the outfit in the
 * open editor. The marks follow in a circle: TryOn hands the changed outfit to the editor, whose
 * event leads to OnOutfitChanged, which marks the visible cells anew. A change of tab or a fitting
 * server answer rebuilds the entries. The effects take their ids from the animal on show, and two
 * remembered ids keep a running effect from being started again.
 */
#include "ui/outfits/accessory_grid.h"

#include "app/online/answer_events.h"
#include "app/online/social_server.h"
#include "avatars/catalogue/animal_mapper.h"
#include "avatars/presenter/ui_animal.h"
#include "avatars/render/product_picture.h"
#include "model/account/player_account.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "platform/canvas/image.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "platform/text/localized_text.h"
#include "platform/touch/touch_input.h"
#include "simulation/player_data/item_terms.h"
#include "ui/animals/shown_animal.h"
#include "ui/menu/onboarding/onboarding_prompter.h"
#include "ui/outfits/accessory_catalog.h"
#include "widgets/popups/popup_factory.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

const ObjectType<AccessoryItemElement> AccessoryItemElement::Type{
    "AccessoryItemElement",
    Required<&AccessoryItemElement::_icon>(),
    Required<&AccessoryItemElement::_rarityBg>(),
    Required<&AccessoryItemElement::_localize>(),
    Required<&AccessoryItemElement::_equipped>(),
    Required<&AccessoryItemElement::_lockedElements>(),
    Required<&AccessoryItemElement::_notification>(),
    Required<&AccessoryItemElement::_emptyIconOverride>(),
    Field<&AccessoryItemElement::_highlight>(),
    Field<&AccessoryItemElement::_lockedBubble>(),
    Field<&AccessoryItemElement::_selectedAccessoryEvent>(),
    Operation<&AccessoryItemElement::OnClick>(),
};

const ObjectType<AccessoryGrid> AccessoryGrid::Type{
    "AccessoryGrid",
    RecyclingList::Type,
    Required<&AccessoryGrid::_cell>(),
    Field<&AccessoryGrid::_accessoriesToShow>(),
    Field<&AccessoryGrid::_previewAnimal>(),
    Field<&AccessoryGrid::_emptyHint>(),
    Field<&AccessoryGrid::_hintUpTo>(),
};

// A cell

void AccessoryItemElement::Refresh(const AccessoryModel& entry, AccessoryMarks marks,
                                   std::function<void(int)> onClick) {
    // A cell is reused for other entries, so each part is set here in both directions. One that
    // was only switched on would keep the look of the former entry.
    _productId = entry.ProductId;
    _onClick = std::move(onClick);
    GetObject()->Name = std::to_string(_productId);
    // Ids below 1 stand for wearing nothing. The first entry among skins carries the animal's own
    // id instead, so it gets a picture and a name like a real item.
    const bool isNothing = _productId < 1;
    _emptyIconOverride->SetActive(isNothing);
    _icon->GetObject()->SetActive(!isNothing);
    if (!isNothing) _icon->Show(_productId);
    _rarityBg->SetSprite(QelmSpriteMapper::Instance().GetLookItemRarityBackground(entry.Rarity));
    _localize->SetTerm(isNothing ? "SHARED/NONE" : NameTermOf(_productId));
    _notification->SetActive(Storage::Inventory->ItemNotificationExists(_productId));
    // Set at once, before SetMarks, so that a reused cell does not animate away from the state of
    // its former entry.
    _highlight.HardSetSelection(marks.Selected);
    SetMarks(marks);
}

void AccessoryItemElement::SetMarks(AccessoryMarks marks) {
    _equipped->SetActive(marks.Equipped);
    // Equipped beats locked. OnClick reads this object's state, so an equipped cell gives no
    // bubble either.
    _lockedElements->SetActive(marks.Locked && !marks.Equipped);
    _highlight.SetHighlight(marks.Selected);
}

void AccessoryItemElement::OnClick() {
    // Comes before the callback, which changes the outfit and through it may change the marks that
    // the bubble depends on. It does not stop the tap: a locked item is still tried on.
    ShowInfoBubbleIfLocked();
    _onClick(_productId);
    if (_selectedAccessoryEvent) _selectedAccessoryEvent->Raise();
    // Whichever entry is tapped first completes the step, also the one for nothing.
    if (!Storage::Account->IsOnboardingStepCompleted(OnboardingSetting::GotFirstCosmeticAccessory)) {
        Storage::Account->SetIsOnboardingStepCompleted(OnboardingSetting::GotFirstCosmeticAccessory, true);
        OnboardingPrompter::Refresh();
    }
    // The badge doubles as the memory of whether this item is news, so the inventory is only asked
    // to remove something when the badge is showing.
    if (!_notification->IsActiveSelf()) return;
    Storage::Inventory->RemoveItemNotification(_productId, /*save=*/true);
    _notification->SetActive(false);
}

void AccessoryItemElement::ShowInfoBubbleIfLocked() {
    if (!_lockedElements->IsActiveSelf()) return;
    // The level reward is tested first, so an item that is both a reward and for sale gets the
    // level text. An item without a product, or not for sale, falls to the prize text.
    const auto reward = StoreConfiguration::TryGetIsLevelUpReward(_productId);
    const Product* product = StoreConfiguration::GetProduct(_productId);
    PopupBubble* bubble = PopupFactory::CreateFor(
        *GetObject(), {.Template = _lockedBubble.Get(),
                       .Description = reward                            ? "CUSTOMIZE/UNLOCK_SKIN_AT_LEVEL"
                                      : product && product->IsForSale() ? "CUSTOMIZE/BUY_SKIN_IN_SHOP"
                                                                        : "CUSTOMIZE/PRIZE_ONLY"});
    if (!bubble) return;
    // Only the level text has this parameter to fill.
    if (reward) bubble->SetDescriptionParam("LEVEL", std::to_string(reward->Level));
    bubble->ShowAt(GetObject());
}

// The grid

void AccessoryGrid::OnCreate() {
    _catalog = GetObject()->GetComponentInParent<AccessoryCatalog>(Inactive::Include);
    // There may be no editor. Then MarksOf gives empty marks and TryOn does nothing, but the
    // entries are still listed.
    _scene = AnimalEditor::Find();
    if (_scene) _changes.push_back(_scene->OnOutfitChanged.Subscribe([this] { OnOutfitChanged(); }));
    if (!_previewAnimal) return;
    // Each change of outfit builds a new animal, which knows nothing of what the last one played.
    _changes.push_back(_previewAnimal->GetAvatarRenderHelper().OnUpdateCharacter.Subscribe([this] {
        // With both ids at 0 the same effects start again on the new animal, although the outfit
        // may name the same ids as before.
        _lastPlayedPodiumVfx = _lastPlayedWinAnimation = 0;
        PlayPreviewEffects();
    }));
}

void AccessoryGrid::OnStart() {
    _changes.push_back(_catalog->OnTabChanged.Subscribe<&AccessoryGrid::OnTabChanged>(this));
    _changes.push_back(SocialServer::OnNetworkSuccessEvent.Subscribe([this](const Request*, const Response& answer) {
        // Rebuilds the entries without the scroll to the top that a change of tab makes. A hidden
        // grid can skip this, as OnTabChanged lists afresh when one of its slots is chosen.
        if (IsWorking() && MayChangeBelongings(answer)) ShowEntries(_catalog->GetCurrentTab());
    }));
    // Called by hand for a choice that was made before this grid subscribed.
    OnTabChanged(_catalog->GetCurrentTab());
}

void AccessoryGrid::OnDisable() {
    RecyclingList::OnDisable();
    // Also forgets the remembered ids, so that OnEnable can start the effects anew.
    StopPreviewEffects();
}

void AccessoryGrid::OnTabChanged(AccessoryIndex slot) {
    const bool isShown = std::ranges::count(_accessoriesToShow, slot) > 0;
    // Must come before the effects are asked for, as PlayPreviewEffects gives up unless the grid
    // is working. If this already starts them through OnEnable, the second call finds the ids
    // unchanged and does nothing.
    GetObject()->SetActive(isShown);
    if (!isShown) return;
    ShowEntries(slot);
    // An empty list has no row 0 to scroll to.
    if (_entries.GetCount() > 0) ScrollTo(0, 1, 0);
    IsVictorySlot(slot) ? PlayPreviewEffects() : StopPreviewEffects();
}

void AccessoryGrid::ShowEntries(AccessoryIndex slot) {
    _entries.Reset(GetAccessoryEntries(slot, GetShownAnimal().id));
    // With a limit of 1, a list that holds just the entry for nothing has room for the hint, and
    // one with 2 entries has not. The hint also needs something that is still missing.
    const bool hasRoom = _entries.GetCount() <= _hintUpTo;
    Utils::Extensions::SafeSetActive(_emptyHint, hasRoom && IsAnythingMissing(slot, GetShownAnimal().id));
}

void AccessoryGrid::UpdateViewsHolder(RowView& view) {
    view.Root->GetComponent<AccessoryItemElement>()->Refresh(_entries[view.ItemIndex], MarksOf(view.ItemIndex),
                                                             [this](int productId) { TryOn(productId); });
}

AccessoryMarks AccessoryGrid::MarksOf(int itemIndex) const {
    if (!_scene) return {};
    const Qelm::AnimalState& working = _scene->GetAnimalState();
    return GetAccessoryMarks(_entries[itemIndex].ProductId, working, Storage::Animals->Get(working.id));
}

void AccessoryGrid::TryOn(int productId) {
    if (!_scene) return;
    TouchInput::Get().KeepDoublePressFrom(*GetObject());  // it would take off what this one puts on
    // A copy is changed, and the editor gets the result through SetOutfit, so that its listeners
    // hear of it.
    Qelm::AnimalState dressed = _scene->GetAnimalState();
    ToggleAccessory(dressed, productId);
    _scene->SetOutfit(std::move(dressed.outfit));
}

void AccessoryGrid::OnOutfitChanged() {
    // Cells out of view need nothing now: UpdateViewsHolder works out their marks when they are
    // filled.
    for (const RowView* view : GetVisibleViews())
        view->Root->GetComponent<AccessoryItemElement>()->SetMarks(MarksOf(view->ItemIndex));
}

// They are read off the animal that stands there, so they follow the outfit as soon as that animal does.
void AccessoryGrid::PlayPreviewEffects() {
    // Asked for when the grid is enabled, when the tab changes and when a new animal is built, so
    // the conditions are tested here and not by the callers.
    if (!IsWorking() || !_previewAnimal || !IsVictorySlot(_catalog->GetCurrentTab())) return;
    const auto& shown = _previewAnimal->GetAvatarRenderHelper().GetPreviousOutfit();
    if (!shown) return;
    // What counts is which slots this grid can show, not which one is chosen: a grid for both
    // plays both.
    if (std::ranges::count(_accessoriesToShow, AccessoryIndex::PodiumEffect)) TryPlayPodiumVfx(shown->PodiumEffect());
    if (std::ranges::count(_accessoriesToShow, AccessoryIndex::WinAnimation))
        TryPlayWinAnimation(shown->WinAnimation());
}

void AccessoryGrid::TryPlayPodiumVfx(int podiumEffectId) {
    // The id serves only to notice a change. From 0 to 12 the effect is created, and a second call
    // with 12 does nothing.
    if (std::exchange(_lastPlayedPodiumVfx, podiumEffectId) != podiumEffectId) _previewAnimal->TryCreatePodiumEffect();
}

void AccessoryGrid::TryPlayWinAnimation(int winAnimationId) {
    const int id = winAnimationId > 0 ? winAnimationId : AnimalMapper::DefaultWinAnimationId;
    const WinAnimationObject* animation = AnimalMapper::GetWinEffectAccessory(id);
    // The order of the tests matters: an id is remembered only once its animation was found, so a
    // failed lookup leaves the last played one on record.
    if (animation && std::exchange(_lastPlayedWinAnimation, id) != id) _previewAnimal->PlayWinAnimation(animation);
}

void AccessoryGrid::StopPreviewEffects() {
    if (!_previewAnimal) return;
    // An id of 0 means that nothing was started, so the animal is left alone. Otherwise the id is
    // cleared in the same step.
    if (std::exchange(_lastPlayedPodiumVfx, 0) != 0) _previewAnimal->StopPodiumEffect();
    if (std::exchange(_lastPlayedWinAnimation, 0) != 0) _previewAnimal->PlayIdleAnimation();
}

}  // namespace Vantrell::Game
