// The first sight of a season, shown once: its title, three animals in what it has to give, and its best rewards.
#include <map>

#include "app/screens/base_scene.h"
#include "app/screens/scene_manager.h"
#include "avatars/catalogue/animal_mapper.h"
#include "avatars/presenter/drag_to_rotate.h"
#include "avatars/presenter/ui_animal.h"
#include "avatars/render/product_picture.h"
#include "model/items/inventory.h"
#include "model/items/item_kinds.h"
#include "model/season/battle_pass_state.h"
#include "model/storage.h"
#include "model/store/coming_gifts.h"
#include "platform/frame/frame_time.h"
#include "platform/frame/routine.h"
#include "platform/objects/object_fields.h"
#include "platform/text/localized_text.h"
#include "ui/pass/shown_pass.h"

namespace Vantrell::Game {

namespace {

// Null without an active pass or without an intro in its config. The result points into the
// config, which ShownPass refers to but doesn't own, so it stays valid after the local pass is
// gone.
const Qelm::BattlePassConfig::IntroPopup* FindSeasonIntro() {
    const std::optional<ShownPass> pass = ShownPass::Active();
    return pass && pass->Config->IntroPopup ? &*pass->Config->IntroPopup : nullptr;
}

// A season comes back each year, and praises only what the player has still to win.
Qelm::IntroPopupOutfit WithoutWhatIsWon(Qelm::IntroPopupOutfit outfit) {
    // The outfit came by value, so the config keeps its ids. An id of 0 stands for an empty place,
    // which the callers test for.
    for (int* item : {&outfit.SkinId, &outfit.HatId, &outfit.EyewearId, &outfit.ChestId, &outfit.FeetId,
                      &outfit.PodiumEffectId, &outfit.WinAnimationId}) {
        if (HasWonForGood(*item)) *item = 0;
    }
    return outfit;
}

using Treasures = std::vector<std::pair<int, int>>;  // items and their amounts

// All that the golden side still has for the player, the best first.
Treasures ListGoldenTreasures(const BattlePass& pass) {
    // Amounts of the same item add up over the tiers: 50 in one and 100 in another make a single
    // entry of 150.
    std::map<int, int> amounts;
    for (const auto& [step, tier] : pass.track) {
        // The repeating tier is left out, because it can be claimed again and again and so has no
        // total.
        if (tier.IsRepeatingTier()) continue;
        for (const auto& [id, amount] : tier.GetPremiumRewards()) {
            // Being in the inventory rules out just those items that the first check accepts;
            // others are counted even if the player holds some.
            const bool isOwned = ItemKinds::CheckRunnerPassRewardInInventory(id) && Storage::Inventory->HasItem(id);
            if (!isOwned) amounts[id] += amount;
        }
    }
    Treasures treasures(amounts.begin(), amounts.end());
    const auto worth = [](const auto& one) { return BattlePass::GetRewardValueRanked(one.first); };
    // The map hands the items over by rising id, and a stable sort keeps that order among items of
    // equal worth, so the same pass gives the same list.
    std::ranges::stable_sort(treasures, std::greater(), worth);
    return treasures;
}

// Each holder has a picture, and may have a text for the amount. Those that are left over are hidden.
void Fill(const SceneObject& holders, const Treasures& treasures) {
    // Walks the holders, not the treasures: with 5 holders and 3 treasures the last 2 are hidden,
    // and with 8 treasures the last 3 are dropped, which is why callers put the best first. An
    // empty list hides every holder.
    for (int index = 0; index < holders.GetChildCount(); ++index) {
        SceneObject& holder = *holders.GetChild(index);
        holder.SetActive(index < std::ssize(treasures));
        // Has to come before the treasure is read, since a hidden holder's index lies past the end
        // of the list.
        if (!holder.IsActiveSelf()) continue;
        const auto& [id, amount] = treasures[index];
        if (auto* picture = holder.GetComponentInChildren<ProductPicture>()) picture->Show(id);
        auto* words = holder.GetComponentInChildren<LocalizedText>();
        if (!words) continue;
        words->SetParameter("AMOUNT", amount);
        // A single item shows no number.
        words->GetObject()->SetActive(amount > 1);
    }
}

}  // namespace

// Marks the intro as seen when it starts, not when it is closed, and announces through an event
// that it may be closed. A click opens the pass screen and unloads this one.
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
        // Without a pass there is nothing to introduce, and no id to mark as seen.
        if (!pass) return void(SceneManager::Unload(Scene::PassIntro));
        Storage::BattlePass->SetHasSeenBattlePassIntro(pass->Config->id, true);
        StartRoutine(AllowClosing());
    }

    // OnClick doesn't look at this delay itself; the event tells its listeners when the time is
    // up.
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
        // Hides the whole object, so without an intro none of the animals appears.
        if (!intro) return GetObject()->SetActive(false);
        Present(_middle, intro->MiddleAnimal);
        Present(_left, intro->LeftAnimal);
        Present(_right, intro->RightAnimal);
        // Comes after Present, so that the animal is already dressed when its animators are
        // triggered. The side animals get no trigger.
        if (_middle) _middle->GetAvatarRenderHelper().TriggerAnimators("PostGame_Win");
    }

    // Does nothing for an animal that isn't set. What the player has won is taken off first, so an
    // effect or a dance that is already won has the id 0 and is skipped by the checks below.
    static void Present(UIAnimal* animal, const Qelm::IntroPopupOutfit& praised) {
        if (!animal) return;
        const Qelm::IntroPopupOutfit outfit = WithoutWhatIsWon(praised);
        animal->Show(Qelm::AnimalState(outfit));
        if (outfit.PodiumEffectId > 0) animal->TryCreatePodiumEffect();
        if (outfit.WinAnimationId <= 0) return;
        // An id without a matching accessory leaves the animal without a dance.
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

// Each of its children holds a picture: what the season praises, and then what else its golden side has.
class RunnerPassIntroductionFlyingRewardItems final : public Component {
public:
    static const ObjectType<RunnerPassIntroductionFlyingRewardItems> Type;

private:
    void OnStart() override {
        const auto* intro = FindSeasonIntro();
        if (!intro) return Fill(*GetObject(), {});
        Treasures rewards;
        for (const int id : intro->FlyingRewardItems) {
            // Praised items come first, in the order of the config, and count as one each.
            if (!HasWonForGood(id)) rewards.emplace_back(id, 1);
        }
        // The pass can be dereferenced unchecked, because an intro was found and that takes an
        // active pass.
        for (const auto& treasure : ListGoldenTreasures(*ShownPass::Active()->Config)) {
            // Keeps an item from flying twice. If 40 and 12 are praised and the golden side has 40
            // and 9, the list becomes 40, 12, 9, and 40 keeps its amount of 1.
            if (std::ranges::count(rewards, treasure.first, &Treasures::value_type::first) == 0)
                rewards.push_back(treasure);
        }
        Fill(*GetObject(), rewards);
    }
};

const ObjectType<RunnerPassIntroductionFlyingRewardItems> RunnerPassIntroductionFlyingRewardItems::Type{
    "RunnerPassIntroductionFlyingRewardItems"};

// For who has won all that the season praises. Each child holds a picture and an amount.
class RunnerPassGoldenTreasures final : public Component {
public:
    static const ObjectType<RunnerPassGoldenTreasures> Type;

private:
    void OnStart() override {
        const auto* intro = FindSeasonIntro();
        // The middle animal alone decides. While a piece of its outfit is still to be won the list
        // stays empty, and Fill hides all the holders.
        const bool isNeeded = intro && !HasSomethingToWin(intro->MiddleAnimal);
        Fill(*GetObject(), isNeeded ? ListGoldenTreasures(*ShownPass::Active()->Config) : Treasures());
    }

    // An outfit that had no pieces to begin with gives false as well, so the treasures are shown
    // for it too.
    static bool HasSomethingToWin(const Qelm::IntroPopupOutfit& praised) {
        const Qelm::IntroPopupOutfit left = WithoutWhatIsWon(praised);
        return left.SkinId || left.HatId || left.EyewearId || left.ChestId || left.FeetId || left.PodiumEffectId;
    }
};

const ObjectType<RunnerPassGoldenTreasures> RunnerPassGoldenTreasures::Type{"RunnerPassGoldenTreasures"};

// Turns a model, except while a finger does.
class TurntableRotate final : public Component {
public:
    static const ObjectType<TurntableRotate> Type;

private:
    void OnFrame() override {
        // Asked again on each frame until there is a target, so the finger's model may turn up
        // later than this component.
        if (_dragToRotate && !_target) _target = _dragToRotate->GetTarget();
        if (!_target || (_dragToRotate && _dragToRotate->IsDragging())) return;
        // Scaled by the length of the frame, so the speed doesn't depend on the frame rate: 30
        // degrees a second over a frame of 0.02 seconds is 0.6 degrees.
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
