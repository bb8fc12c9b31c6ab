// The window of the customisation screen that shows what the animal's next level brings, and buys it for coins. It
// stays open while the purchase is on its way, closes when the level has come, and lets the player try again when it
// hasn't.
#pragma once

#include <string>

#include "platform/text/localized_text.h"
#include "ui/customize/level_reward.h"

namespace Vantrell::Game {

class ModelIcon;
class PopupWindow;
class PowerupPreview;
class ProductPicture;
class QelmButton;

class UpgradePreview final : public Component {
public:
    static const ObjectType<UpgradePreview> Type;

    void ShowNextLevel();
    void Show(int level, const LevelReward& reward, int price);
    void Hide();

    void Refresh();  // after the purse has changed
    void Purchase();
    void OnPurchaseComplete();
    void OnPurchaseFailed();

private:
    void ShowView(const LevelReward& reward);

    Ref<PopupWindow> _window;
    Ref<LocalizedText> _levelTitle, _productName, _description;
    Ref<Text> _price, _amount;
    Ref<QelmButton> _purchaseButton;
    Ref<SceneObject> _purchaseButtonShine, _purchaseButtonPulsate;  // while there are enough coins
    Color _affordColor = Color::White, _cannotAffordColor = Color::White;

    // One of them shows the reward.
    Ref<SceneObject> _genericView;
    Ref<ModelIcon> _characterView;  // the animal, wearing nothing but the reward
    Ref<PowerupPreview> _powerupView;
    Ref<ProductPicture> _itemView;

    bool _purchaseInProgress = false;
};

}  // namespace Vantrell::Game
