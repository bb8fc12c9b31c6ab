/*
 * Keeps one row of the carousel in step with the animal it stands for. The scroll view calls
 * Refresh to bind a row to an animal, which draws the outfit, name, progress and ownership from
 * Storage; successful server answers and the closing of the details screen draw parts of it again.
 * OnFrame watches the row's place and, once it rests in the middle, reports its animal to the
 * scroll view through ShowInfo. Clicks either scroll, open the details, select the animal or send
 * a purchase. Refresh has to come first, because the drawing and scrolling methods use the scroll
 * view that it stores.
 */
#include "avatars/carousel/avatar_item.h"

#include <algorithm>

#include "app/online/answer_events.h"
#include "app/online/social_server.h"
#include "app/screens/open_screen.h"
#include "avatars/carousel/avatar_scroll_view.h"
#include "avatars/players/bars/level_badges.h"
#include "avatars/presenter/ui_animal.h"
#include "model/account/player_account.h"
#include "model/config/award_configuration.h"
#include "model/config/game_configuration.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/season/events.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "platform/frame/world.h"
#include "platform/objects/object_fields.h"
#include "platform/text/localized_text.h"
#include "simulation/player_data/item_terms.h"
#include "widgets/badges/notification_factory.h"
#include "widgets/bars/lag_progress_bar.h"
#include "widgets/screens/screen_arguments.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

namespace {

// Takes a null part, so that a template may leave out an optional one and the callers need no test
// of their own.
void ShowIfThere(SceneObject* part, bool isShown) {
    if (part) part->SetActive(isShown);
}

}  // namespace

// The Show methods use the parts under Required without a null test. The parts under Field may be
// absent, so code that touches one has to test it first, as ShowIfThere does. A part moved from
// Required to Field needs such a test added.
const ObjectType<AvatarItem> AvatarItem::Type{
    "AvatarItem",
    Required<&AvatarItem::_uiAnimal>(),
    Required<&AvatarItem::_nameText>(),
    Required<&AvatarItem::_animalLevel>(),
    Required<&AvatarItem::_animalExperienceBar>(),
    Required<&AvatarItem::_animalTrophyBar>(),
    Required<&AvatarItem::_maskContainer>(),
    Field<&AvatarItem::_rankIcon>(),
    Field<&AvatarItem::_defaultBarSize>(),
    Field<&AvatarItem::_expandedBarSize>(),
    Field<&AvatarItem::_statsContainer>(),
    Field<&AvatarItem::_upgradeInfo>(),
    Field<&AvatarItem::_upgradeGlow>(),
    Field<&AvatarItem::_lockedInfo>(),
    Field<&AvatarItem::_spotlight>(),
    Field<&AvatarItem::_tryForFree>(),
    Field<&AvatarItem::_canLevelUp>(),
    Field<&AvatarItem::_newAnimalNotification>(),
    Field<&AvatarItem::_newItemNotification>(),
    Field<&AvatarItem::_offers>(),
    Field<&AvatarItem::_coinPrice>(),
    Field<&AvatarItem::_gemPrice>(),
    Operation<&AvatarItem::Select>(),
    Operation<&AvatarItem::ScrollTo>(),
    Operation<&AvatarItem::OnClickBuyAnimalWithCoins>(),
    Operation<&AvatarItem::OnClickBuyAnimalWithGems>(),
    Operation<&AvatarItem::OpenAnimalUpgradeScene>(),
    Operation<&AvatarItem::OnClickAnimal>(),
};

// The subscriptions live only while the row is enabled, since OnDisable clears them. Both
// callbacks can run before the first Refresh, when _scrollView is still null and there is no
// animal to draw.
void AvatarItem::OnEnable() {
    _news.push_back(SocialServer::OnNetworkSuccessEvent.Subscribe([this](const Request*, const Response& response) {
        if (!_scrollView || !MayChangeBelongings(response)) return;
        // An answer can change experience or ownership but not which animal the row has, so the
        // outfit and name are left as they are.
        ShowProgress();
        ShowOwnership();
    }));
    // On the details screen the outfit may have changed along with the level, so the whole row is
    // drawn again.
    _news.push_back(Current<World>().Scenes.OnUnloaded.Subscribe([this](const LoadedScene& scene) {
        if (_scrollView && scene.GetName() == "AnimalDetails") ShowAnimal();
    }));
}

// A row that waits to be used again doesn't build its old animal when it wakes.
void AvatarItem::OnDisable() {
    // The callbacks hold this row's pointer, so they must go before the row rests or is destroyed.
    _news.clear();
    if (_uiAnimal && _uiAnimal->HasGeneratedAvatar()) _uiAnimal->GetAvatarRenderHelper().RemoveCharacter();
}

// Rows are recycled, so this runs again on the same object with another animal. Clearing
// _isInFocus makes OnFrame treat the new animal as a fresh arrival; otherwise a row reused in the
// middle would never call ShowInfo for it.
void AvatarItem::Refresh(AvatarScrollView& scrollView, int animalId, int itemIndex) {
    _scrollView = &scrollView;
    _animalId = animalId;
    _itemIndex = itemIndex;
    _isInFocus = false;
    ShowAnimal();
}

// ShowOwnership comes after Show because it tints the avatar and plays on what Show has set up.
void AvatarItem::ShowAnimal() {
    _uiAnimal->Show(Storage::Animals->Get(_animalId));
    _nameText->SetTerm(NameTermOf(_animalId));
    ShowProgress();
    ShowOwnership();
}

void AvatarItem::ShowProgress() const {
    const Qelm::AnimalState state = Storage::Animals->Get(_animalId);
    _animalLevel->SetManualAnimalId(_animalId);
    // At the top level there is no next level to ask a requirement for, so the bar is emptied and
    // then marked as full.
    if (state.level >= GameConfiguration::GetMaxLevel()) {
        _animalExperienceBar->Initialize(0, 0, 0, 0, 0);
        _animalExperienceBar->SetMax();
    } else {
        const int count = Storage::Animals->GetAnimalExperienceCount(_animalId);
        const int required = StoreConfiguration::GetAnimalExperienceRequiredToLevel(state.level);
        // The bar runs from 0 to what the next level costs. With 12 collected of 30 required, the
        // share is 0.4.
        _animalExperienceBar->Initialize(0, required, count, 0, ShareOfRange(count, 0, required));
    }
    const int step = GameConfiguration::GetTrophiesRequiredToRankUp(state.rank);
    const float share =
        GameConfiguration::IsFinalTrophyRank(state.rank) ? 0 : ShareOfRange(state.trophies, step, 2 * step);
    _animalTrophyBar->Initialize(0, state.trophies, state.trophies, share, share);
    // Rank 0 borrows the emblem of rank 1. Both the icon and the emblem may be missing, and then
    // no sprite is set.
    const RankEmblem* emblem = QelmSpriteMapper::Instance().TryGetTrophyRankEmblem(std::max(state.rank, 1));
    if (_rankIcon && emblem) _rankIcon->SetSprite(emblem->Emblem);
}

// Decides from one set of flags which parts the row shows. It needs _scrollView at its end, so it
// may only run after Refresh.
void AvatarItem::ShowOwnership() const {
    const bool isOwned = Storage::Inventory->HasItem(_animalId) || StoreConfiguration::IsProductPreowned(_animalId);
    // A tryout counts only once the account has unlocked the rotation, even if the event lists
    // this animal.
    const bool isOnTryout =
        Storage::Account->HasUnlockedFreeAnimalRotation && Storage::Events->IsAnimalIdOnTryout(_animalId);
    const int level = Storage::Animals->GetLevel(_animalId);
    // An animal that the player can't use now is darkened to 30 percent of its colour. White puts
    // the full colour back on a recycled row.
    _uiAnimal->GetAvatarRenderHelper().SetColor(isOwned || isOnTryout ? Color::White : Color{0.3f, 0.3f, 0.3f, 1});
    // Progress alone is enough to show the stats. An animal that was played on loan and is no
    // longer available keeps them, and its offers stay hidden.
    const bool showsStats = isOwned || isOnTryout || Storage::Animals->HasProgression(_animalId);
    ShowIfThere(_statsContainer, showsStats);
    ShowIfThere(_tryForFree, !isOwned && isOnTryout);
    // The two hints differ: this one needs ownership and CanLevelUpAnimal, while _upgradeInfo and
    // _upgradeGlow need only enough experience below the top level.
    ShowIfThere(_canLevelUp, isOwned && Storage::Animals->CanLevelUpAnimal(_animalId, level));
    ShowIfThere(_upgradeInfo, IsUpgradeAvailable());
    ShowIfThere(_upgradeGlow, IsUpgradeAvailable());
    ShowIfThere(_lockedInfo, !isOwned && Config::Awards().Referral.IsFriendReferralReward(_animalId));
    ShowIfThere(_offers, !showsStats && IsPurchasableAnimal(_animalId));  // the two share a place
    // An animal has one product for each currency, with an id of its own, and either may be
    // missing from the store.
    for (const auto& [label, productId] : {std::pair(_coinPrice, ItemKinds::GetAnimalBuyWithCoinsId(_animalId)),
                                           std::pair(_gemPrice, ItemKinds::GetAnimalBuyWithGemsId(_animalId))}) {
        const Product* product = StoreConfiguration::GetProduct(productId);
        if (label && product) label->SetText(std::to_string(product->Price));
    }
    RefreshNotifications();
    // Done on each redraw, since a change of level or ownership can move a prompt to this row or
    // away from it.
    _scrollView->AttachOnboardingPrompter(*GetObject(), _animalId);
}

void AvatarItem::RefreshNotifications() const {
    using enum NotificationFlags;
    const bool qualifies = Storage::Animals->HasAnimalState(_animalId) &&
                           (Storage::Account->HasUnlockedFreeAnimalRotation || Storage::Inventory->HasItem(_animalId));
    // The badge for a new animal wins over the one for new items, so the two are never lit
    // together. In a template without the first badge isNew stays false, which lets the second one
    // show.
    const bool isNew = _newAnimalNotification && Storage::Inventory->ItemNotificationExists(_animalId);
    const bool hasNewItems = NotificationFactory::GetNotificationCount(NewAccessory | NewPowerup | NewPodium) > 0;
    ShowIfThere(_newAnimalNotification, qualifies && isNew);
    ShowIfThere(_newItemNotification, qualifies && !isNew && hasNewItems);
}

// Ownership plays no part here, so an animal on loan can show the upgrade hint too.
bool AvatarItem::IsUpgradeAvailable() const {
    const int level = Storage::Animals->GetLevel(_animalId);
    return level < GameConfiguration::GetMaxLevel() &&
           Storage::Animals->EnoughExperienceToLevelUpAnimal(_animalId, level);
}

void AvatarItem::OnFrame() {
    if (!_scrollView) return;
    constexpr float focusReach = 2, widthEasing = 0.0999f;  // pixels; of the way that is left, in a frame
    const Transform& place = GetTransform();
    // Compares the middle of the row with the scroll view's position in world space, because the
    // two have different parents.
    const float offCenter = place.ToWorld(place.GetRect().Center()).X - _scrollView->GetTransform().GetPosition().X;
    const bool isInFocus = !_scrollView->MovingScrollView() && std::abs(offCenter) < focusReach;
    // The exchange stores the new state and gives back the old one, so ShowInfo runs once on
    // arrival and not in each frame of rest.
    if (!std::exchange(_isInFocus, isInFocus) && isInFocus) ShowInfo();
    ShowIfThere(_spotlight, _animalId == Storage::Animals->AnimalId());

    const Vector2 size = _maskContainer->GetSize();
    // From 100 to 250 there are 150 to go, so the first frame adds about 15 and the next about
    // 13.5. The last tenth is taken in one step, as easing alone would only creep towards the
    // goal.
    const float left = (isInFocus ? _expandedBarSize : _defaultBarSize) - size.X;
    if (left != 0) _maskContainer->SetSize({size.X + (std::abs(left) < 0.1f ? left : left * widthEasing), size.Y});
}

// Clears the mark of a new animal before the badges are drawn again, so the badge goes out as soon
// as the player has the row in focus.
void AvatarItem::ShowInfo() {
    _scrollView->Set(Storage::Animals->Get(_animalId));
    if (Storage::Animals->HasAnimalState(_animalId)) _uiAnimal->GetAvatarRenderHelper().PlayIdleAnimation();
    Storage::Inventory->RemoveItemNotification(_animalId, true);
    RefreshNotifications();
}

void AvatarItem::Select() {
    Storage::Animals->SetAnimal(_animalId);
    ScrollTo();
}

// A row that already rests in the middle starts no glide, which would clear the focus and make it
// arrive again.
void AvatarItem::ScrollTo() {
    if (!_isInFocus) _scrollView->SmoothScrollTo(_itemIndex);
}

// False for an animal without a product, one that isn't for sale, and one that the player already
// has.
bool AvatarItem::IsPurchasableAnimal(int animalId) {
    const Product* animal = StoreConfiguration::GetProduct(animalId, ProductKind::Animal);
    return animal && animal->IsForSale() && !Storage::Inventory->HasItem(animalId);
}

void AvatarItem::OnClickBuyAnimalWithCoins() { Buy(ItemKinds::GetAnimalBuyWithCoinsId(_animalId)); }

void AvatarItem::OnClickBuyAnimalWithGems() { Buy(ItemKinds::GetAnimalBuyWithGemsId(_animalId)); }

// The checks run from left to right, so EnsureFunds is asked only about a product that exists and
// an animal that can still be bought.
void AvatarItem::Buy(int productId) {
    const Product* product = StoreConfiguration::GetProduct(productId);
    if (!product || !IsPurchasableAnimal(_animalId) || !EnsureFunds(product->Currency, product->Price)) return;
    // Any purchase under way blocks this one, whichever animal or currency it is for, so a double
    // click sends a single request.
    const bool isBuying =
        SocialServer::Instance().HasPendingRequestWhere<PurchaseItemRequest>([](auto&) { return true; });
    if (!isBuying) _purchase.Send(PurchaseItemRequest{productId});
}

void AvatarItem::OpenAnimalUpgradeScene() { OpenScreen(AnimalDetailsArguments{.AnimalInFocus = _animalId}); }

}  // namespace Vantrell::Game
