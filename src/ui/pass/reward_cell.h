// One reward of one tier. A tap shows it in the preview and, where it can be claimed, asks the server for it. Nothing
// changes before the answer, and nothing under the screen that reveals the reward.
#pragma once

#include <vector>

#include "avatars/players/rewards/pass_preview.h"
#include "foundation/event.h"
#include "platform/canvas/image.h"
#include "platform/frame/routine.h"
#include "ui/pass/shown_pass.h"

namespace Vantrell::Game {

class ProductPicture;
class Request;
class Response;

class RunnerPassRewardItem final : public Component {
public:
    static const ObjectType<RunnerPassRewardItem> Type;

    void Setup(PassRewardType type, int productId, int amount, const BattlePassSlot& slot, const ShownPass& pass);
    void SetupForPurchase(int productId, int amount);  // picture and amount only, in a list of what tiers would bring
    void OnClick();

    static void OnUpgradePass();  // the locks spring open: of those in view, and of those that come within a second

private:
    void OnEnable() override;
    void OnDisable() override;

    bool IsPremium() const { return _type == PassRewardType::Premium || _type == PassRewardType::Repeating; }
    bool IsPreviewed() const;
    void ShowProduct(int productId, int amount);
    void SetState();
    void Claim();
    void NetworkSuccessCallback(const Request* request, const Response& response);

    Routine Refresh();
    Routine PlayClaimEffect();
    Routine PlayUnlockEffect();

    Ref<ProductPicture> _icon;
    Ref<Text> _amountLabel;
    Ref<Image> _buttonImage;
    Ref<SpriteAtlas> _buttonImageAtlas;
    Ref<SceneObject> _freeLabelContainer, _premiumLockedContainer, _claimedContainer, _nextOverlay, _selectedOutline;
    Ref<SceneObject> _shineEffect, _claimEffect, _UIEffectUnlock;
    float _lockDisableDelayAfterPassUpgrade = 0.4f;  // seconds

    std::optional<ShownPass> _pass;  // none in a list of a purchase, like the slot
    const BattlePassSlot* _slot = nullptr;
    PassRewardType _type = PassRewardType::Free;
    int _productId = 0, _amount = 0;
    bool _justUpgradedPass = false;
    std::vector<Subscription> _subscriptions;
};

struct RewardCellTemplates {
    RunnerPassRewardItem& Make(PassRewardType type, int productId, SceneObject& parent) const;

    Ref<SceneObject> Free, FreeBig, Premium, PremiumBig, Repeating;

    static constexpr auto Fields() {
        using Self = RewardCellTemplates;
        return FieldList(Field<&Self::Free>(), Field<&Self::FreeBig>(), Field<&Self::Premium>(),
                         Field<&Self::PremiumBig>(), Field<&Self::Repeating>());
    }
};

// Asks for all that can be claimed, unless the same is on its way, and opens the reveal ahead of the answer. False
// where no answer will come: without a connection, and with nothing to claim.
bool ClaimAllPassRewards(const ShownPass& pass);

}  // namespace Vantrell::Game
