// The one screen on which the player sees what they have received. For each unpack operation it opens the chest, if
// there is one, and turns the cards one by one; a summary may follow the last. Then it closes, which others hear of by
// SceneManager::OnUnloadedScene. The model has the rewards already: nothing here gives anything.
//   const Request request = ApplyProductRequest{chestId};
//   ItemReward::Prewarm(request);  // the answer calls Load
//   SocialServer::Instance().SendRequest(request);
#pragma once

#include <vector>

#include "app/screens/base_scene.h"
#include "foundation/event.h"
#include "model/messages/purchases.h"
#include "platform/frame/routine.h"
#include "ui/rewards/reward_data.h"

namespace Vantrell::Game {

class ChestSetter;
class ContainerView;
class ProductView;
class RewardView;

class ItemReward final : public BaseScene {
public:
    static const ObjectType<ItemReward> Type;
    class ViewBase;       // item_view.h
    class AccessoryView;  // item_view.h
    class PowerupView;    // special_view.h
    class SummaryView;    // summary_view.h

    // Opens it ahead of an answer for which it is needed; it closes again when that is a refusal, or takes five
    // seconds. A screen that has rewards to show is left alone. Copies of a request count as that request.
    static void Prewarm(const Request& request);
    static bool InPrewarmWithRequest(const Request& request);
    // Where it has rewards already, these follow them.
    static void Load(int containerId, const ItemCounts& rewardMap, bool showSummary,
                     int unpackOperationStatusCode = UnpackOperation::Normal);
    static void Load(const std::vector<UnpackOperation>& unpackOperations, bool showSummary);
    static inline Event<const UnpackOperation&> OnSeen;  // to its last card

    Scene GetScene() const override { return Scene::ItemReward; }
    int DrawOrderPriority() const override { return DrawPriority::Overlay; }

    void Continue();  // a tap

    int GetUnpackIndex() const { return _unpackIndex; }
    int GetRewardedUpToIndex(int productId, int exclusiveIndex) const;
    int GetRewardedTotal(int productId) const { return GetRewardedUpToIndex(productId, CountOperations()); }

private:
    void OnStart() override;
    void OnFrame() override;
    void ErrorCallback(const Request* request, const Response&) override;

    void ShowRewards(const std::vector<UnpackOperation>& unpackOperations, bool showSummary);
    Routine Present();
    void SetUnpackOperation();
    ItemRewardData GetSummaryData(int firstIndex) const;
    int CountOperations() const { return static_cast<int>(_unpackOperations.size()); }

    Ref<ChestSetter> _chestSetter;
    Ref<ContainerView> _containerView;
    Ref<ProductView> _productView;
    Ref<SummaryView> _summaryView;
    Ref<SceneObject> _waiting;  // shown until the rewards are there
    Ref<SceneObject> OwnsEverythingInChestText;
    float _autoAdvanceTime = 5;  // seconds for which a card waits for a tap

    std::vector<UnpackOperation> _unpackOperations;
    bool _showSummary = false;
    bool _hasStartedShowingRewards = false;
    int _unpackIndex = 0;
    ItemRewardData _data;
    Ref<RewardView> _activeView;
    float _activeTime = 0;
    Subscription _nextItem;
};

// For the game's start: while these last, the screen opens for whatever an answer brings (app/online/reveals.h).
[[nodiscard]] std::vector<Subscription> ConnectRewardsToAnswers();

}  // namespace Vantrell::Game
