// The way to the season pass: paw tokens towards the next tier, or a call to claim rewards or to see new quests. Where
// this version of the game knows no running season, it leads to the update instead.
#pragma once

#include "app/screens/scene.h"
#include "model/items/item_kinds.h"
#include "ui/menu/progress/bar_button.h"

namespace Vantrell::Game {

struct PassArguments {
    static constexpr Scene Screen = Scene::Pass;
    bool AutoOpenQuests = false;
};

class RunnerPassButton final : public BarButton {
public:
    static const ObjectType<RunnerPassButton> Type;

    void RefreshHard(bool inTransition) override;
    void OnClick();

    RoutineHandle CycleResetRoutine;  // while it runs, the bar is its own

private:
    void OnCreate() override;
    void OnStart() override { RefreshUnlessCounting(); }
    void RefreshUnlessCounting();

    int GetCurrency() const override { return Items::PawTokens; }
    std::string_view GetTickSoundTag() const override { return "PawTokenChestButtonTick"; }
    int GetBarCurrent(int delta) const override;
    int GetBarMax(int delta) const override;
    bool IsClaimable(int delta) const override;
    bool EnableSequencersAndParticles() const override { return _subtitle->GetObject()->IsActive(); }
    Transform* JuiceParticlesTargetClaimable() const override { return &_subtitle->GetTransform(); }
    void OnJuiceTransitionFull() override;
    void SetClaimable(bool inTransition) override;

    Ref<LocalizedText> _subtitle;    // part of the claimable look
    Ref<SceneObject> _notification;  // an upgrade would bring rewards at once
    Subscription _progress;
};

}  // namespace Vantrell::Game
