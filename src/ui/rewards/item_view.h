// The cards that show one received item. The reward screen reveals with them; other screens list rewards with the
// template Rewards/Tile, which takes any product:
//   tile->GetComponent<ItemView>()->Set(product, quantity, /*summary=*/true, /*muteSound=*/false);
#pragma once

#include <string>
#include <string_view>

#include "platform/canvas/image.h"
#include "platform/text/localized_text.h"
#include "ui/rewards/item_reward.h"

namespace Vantrell::Game {

class ProductPicture;
class QelmButton;
struct Product;

class ItemReward::ViewBase : public Component {
public:
    static const ObjectType<ViewBase> Type;

    // Shows the view, or gives false for an item that it doesn't take. A summary is a line in a list, without fanfare.
    virtual bool Set(const Product& product, int quantity, bool summary, bool muteSound) = 0;
    // The player wants to move on. False when they have to stay: a running intro is finished instead.
    virtual bool Continue();
    virtual void OnComplete() {}  // they have moved on
    virtual bool OffersSomething() const { return false; }

protected:
    // The sequencers of the view's own object are its intro, which begins with the one tagged "AnimIn".
    bool PlayIntro(const std::string& tag = "AnimIn");  // false when there is none
    void LeaveByOwnButton();
};

// Which view shows which kind of reward. Any may be missing, and one may serve several kinds.
using RewardViews = OrderedMap<RewardKind, Ref<ItemReward::ViewBase>>;

ItemReward::ViewBase* FindView(const RewardViews& views, RewardKind kind);  // null when there is none
// The same, but for a currency that is warned of, with the place's name after "Item Reward".
ItemReward::ViewBase* SelectContainer(const RewardViews& views, int productId, std::string_view place = "");

// What lies behind a product's picture: each currency has its own, anything else that of its rarity.
Sprite* GetRewardBackground(int productId);

// Name, picture and rarity of a product, and for a look a button that puts it on. Each part may be missing.
class ItemView : public ItemReward::ViewBase {
public:
    static const ObjectType<ItemView> Type;

    bool Set(const Product& product, int quantity, bool summary, bool muteSound) override;
    bool Continue() override { return ViewBase::Continue() && !_waitAfterUnlockButtonPressed.IsRunning(); }
    bool OffersSomething() const override;  // to put the look on

    // What an intro calls: to go on with "Suspense" for an epic or legendary item, and with "Turn" for any other; and
    // at the moment when the face shows. Without an intro that is at once.
    void TurnOver();
    void Reveal();

protected:
    virtual void Fill() {}  // its own parts, before the intro
    virtual void OnRevealed() {}
    virtual int GetPicturedProduct() const { return _productId; }

    Ref<Image> _rarityBg;
    Ref<LocalizedText> _amount;  // with the parameter AMOUNT

    int _productId = 0, _quantity = 0, _rarity = -1;
    bool _isSummary = false, _isMuted = false;

private:
    void ShowRarity();
    void ShowEquipButton();
    void Equip();
    Routine WaitAfterEquipping();

    Ref<LocalizedText> _title, _rarityName;
    Ref<ProductPicture> _icon;
    Ref<Image> _rarityRays;
    Ref<Graphic> _rarityPlate;   // white, behind the rarity's name
    Ref<SceneObject> _particle;  // its particle systems take the rarity's colour
    Ref<QelmButton> _equipButton;
    Ref<LocalizedText> _equipAnimal;  // the name of who would wear it

    RoutineHandle _waitAfterUnlockButtonPressed;
};

// A thing, with its number where there are several.
class ItemReward::AccessoryView final : public ItemView {
public:
    static const ObjectType<AccessoryView> Type;

private:
    void Fill() override;
    void OnRevealed() override;
};

}  // namespace Vantrell::Game
