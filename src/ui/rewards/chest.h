// The first stage of the reward screen: a chest drops in, fidgets until it is tapped, and bursts open. How it moves is
// the controller Rewards/Chest; what is here tells it when.
#pragma once

#include <vector>

#include "platform/animation/animator.h"
#include "platform/canvas/canvas_group.h"
#include "ui/rewards/product_view.h"

namespace Vantrell::Game {

class ChestView final : public ItemReward::ViewBase {
public:
    static const ObjectType<ChestView> Type;

    bool Set(const Product& product, int quantity, bool summary, bool muteSound) override;  // takes only loot chests
    bool Continue() override;  // lets it drop, opens it, hurries that, leaves it
    bool IsFinished() const { return _phase == Phase::Finished; }
    void SetTarget(Animator* target) { _target = target; }

private:
    enum class Phase { Entering, Closed, Opening, Finished };

    void OnFrame() override;
    void Begin(Phase phase);
    void Fidget();
    bool IsChestOpen() const;
    void SetSpeed(float speed);

    Ref<SceneObject> _tapToOpen;
    // In seconds.
    float _enterDelay = 0.5f, _proceedDelay = 0.5f, _tapToOpenDelay = 3;
    Vector2 _idleActionFrequency{1, 5};  // the shortest and the longest rest
    float _fadeDelay = 0.5f, _fadeDuration = 0.25f;
    Ref<CanvasGroup> _fading;  // makes room for the cards; none: the chest stays behind them

    Ref<Animator> _target;
    Phase _phase = Phase::Entering;
    float _activeTime = 0, _nextIdleAction = 0;
};

class ContainerView final : public RewardView {
public:
    static const ObjectType<ContainerView> Type;

    bool Show(const ItemRewardData& data) override;
    void Continue() override { _chestView->Continue(); }
    bool Finished() const override { return _chestView->IsFinished(); }

private:
    Ref<ChestView> _chestView;
};

// Places the figure of a loot chest below its object, and hands it to a ChestView above, if there is one. Its template
// is Rewards/ChestSetter.
class ChestSetter final : public Component {
public:
    static const ObjectType<ChestSetter> Type;

    struct ChestEntry {
        int ProductId = 0;
        Ref<SceneObject> ChestTemplate;
        static constexpr auto Fields() {
            return FieldList(Field<&ChestEntry::ProductId>(), Field<&ChestEntry::ChestTemplate>());
        }
    };

    void Set(int productId);  // another product leaves the place empty

private:
    std::vector<ChestEntry> _chests;
    Ref<SceneObject> _instantiatedChest;
};

}  // namespace Vantrell::Game
