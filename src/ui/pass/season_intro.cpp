// The first sight of a season, shown once: its title, three animals in what it has to give, and its best rewards.
#include "app/screens/base_scene.h"
#include "app/screens/scene_manager.h"
#include "avatars/catalogue/animal_mapper.h"
#include "avatars/presenter/drag_to_rotate.h"
#include "avatars/presenter/ui_animal.h"
#include "avatars/render/product_picture.h"
#include "model/season/battle_pass_state.h"
#include "model/storage.h"
#include "model/store/coming_gifts.h"
#include "platform/frame/frame_time.h"
#include "platform/frame/routine.h"
#include "platform/objects/object_fields.h"
#include "ui/pass/shown_pass.h"

namespace Vantrell::Game {

namespace {

const Qelm::BattlePassConfig::IntroPopup* FindSeasonIntro() {
    const std::optional<ShownPass> pass = ShownPass::Active();
    return pass && pass->Config->IntroPopup ? &*pass->Config->IntroPopup : nullptr;
}

// A season comes back each year, and praises only what the player has still to win.
Qelm::IntroPopupOutfit WithoutWhatIsWon(Qelm::IntroPopupOutfit outfit) {
    for (int* item : {&outfit.SkinId, &outfit.HatId, &outfit.EyewearId, &outfit.ChestId, &outfit.FeetId,
                      &outfit.PodiumEffectId, &outfit.WinAnimationId}) {
        if (HasWonForGood(*item)) *item = 0;
    }
    return outfit;
}

}  // namespace

class RunnerPassIntroduction final : public BaseScene {
public:
    static const ObjectType<RunnerPassIntroduction> Type;

    Scene GetScene() const override { return Scene::PassIntro; }
    int DrawOrderPriority() const override { return DrawPriority::Overlay; }

    void OnClick() {
        SceneManager::Load(Scene::Pass);
        SceneManager::Unload(Scene::PassIntro);
    }

private:
    void OnStart() override {
        const std::optional<ShownPass> pass = ShownPass::Active();
        if (!pass) return void(SceneManager::Unload(Scene::PassIntro));
        Storage::BattlePass->SetHasSeenBattlePassIntro(pass->Config->id, true);
        StartRoutine(AllowClosing());
    }

    Routine AllowClosing() {
        co_await Seconds(_secondsBeforeAllowCloseScene);
        EnableInteraction.Raise();
    }

    float _secondsBeforeAllowCloseScene = 1;
    AuthoredEvent<> EnableInteraction;
};

const ObjectType<RunnerPassIntroduction> RunnerPassIntroduction::Type{
    "RunnerPassIntroduction",
    BaseScene::Type,
    Field<&RunnerPassIntroduction::_secondsBeforeAllowCloseScene>(),
    Field<&RunnerPassIntroduction::EnableInteraction>(),
    Operation<&RunnerPassIntroduction::OnClick>(),
};

// Each of the three is optional.
class RunnerPassIntroductionAnimals final : public Component {
public:
    static const ObjectType<RunnerPassIntroductionAnimals> Type;

private:
    void OnStart() override {
        const auto* intro = FindSeasonIntro();
        if (!intro) return GetObject()->SetActive(false);
        Present(_middle, intro->MiddleAnimal);
        Present(_left, intro->LeftAnimal);
        Present(_right, intro->RightAnimal);
        if (_middle) _middle->GetAvatarRenderHelper().TriggerAnimators("PostGame_Win");
    }

    static void Present(UIAnimal* animal, const Qelm::IntroPopupOutfit& praised) {
        if (!animal) return;
        const Qelm::IntroPopupOutfit outfit = WithoutWhatIsWon(praised);
        animal->Show(Qelm::AnimalState(outfit));
        if (outfit.PodiumEffectId > 0) animal->TryCreatePodiumEffect();
        if (outfit.WinAnimationId <= 0) return;
        if (const auto* dance = AnimalMapper::GetWinEffectAccessory(outfit.WinAnimationId))
            animal->PlayWinAnimation(dance);
    }

    Ref<UIAnimal> _middle, _left, _right;
};

const ObjectType<RunnerPassIntroductionAnimals> RunnerPassIntroductionAnimals::Type{
    "RunnerPassIntroductionAnimals",
    Field<&RunnerPassIntroductionAnimals::_middle>(),
    Field<&RunnerPassIntroductionAnimals::_left>(),
    Field<&RunnerPassIntroductionAnimals::_right>(),
};

// Each of its children holds a picture; those for which the season names no reward are hidden.
class RunnerPassIntroductionFlyingRewardItems final : public Component {
public:
    static const ObjectType<RunnerPassIntroductionFlyingRewardItems> Type;

private:
    void OnStart() override {
        const auto* intro = FindSeasonIntro();
        std::vector<int> rewards = intro ? intro->FlyingRewardItems : std::vector<int>();
        std::erase_if(rewards, [](int id) { return HasWonForGood(id); });
        for (int index = 0; index < GetObject()->GetChildCount(); ++index) {
            SceneObject& holder = *GetObject()->GetChild(index);
            const bool isFilled = index < std::ssize(rewards);
            holder.SetActive(isFilled);
            auto* picture = holder.GetComponentInChildren<ProductPicture>();
            if (isFilled && picture) picture->Show(rewards[index]);
        }
    }
};

const ObjectType<RunnerPassIntroductionFlyingRewardItems> RunnerPassIntroductionFlyingRewardItems::Type{
    "RunnerPassIntroductionFlyingRewardItems"};

// Turns a model, except while a finger does.
class TurntableRotate final : public Component {
public:
    static const ObjectType<TurntableRotate> Type;

private:
    void OnFrame() override {
        if (_dragToRotate && !_target) _target = _dragToRotate->GetTarget();
        if (!_target || (_dragToRotate && _dragToRotate->IsDragging())) return;
        _target->SetRotation(Quaternion::FromEuler(_rotateVelocity * FrameTime::Now().Step) * _target->GetRotation());
    }

    Ref<DragToRotate> _dragToRotate;
    Ref<Transform> _target;   // none: what the finger turns
    Vector3 _rotateVelocity;  // degrees a second
};

const ObjectType<TurntableRotate> TurntableRotate::Type{
    "TurntableRotate",
    Field<&TurntableRotate::_dragToRotate>(),
    Field<&TurntableRotate::_target>(),
    Field<&TurntableRotate::_rotateVelocity>(),
};

}  // namespace Vantrell::Game
