/*
 * Gives each press of Escape to one taker at most. Takers enter a list of the world when they are
 * enabled and leave it when disabled. On a press, the stack picks the front one among those that
 * want the key, and then drops the press if it comes too soon for that one. A dropped press
 * doesn't go on to the next taker.
 */
#include "widgets/screens/back_key.h"

#include <algorithm>

#include "app/screens/scene_manager.h"
#include "foundation/log.h"
#include "platform/canvas/canvas.h"
#include "platform/frame/world.h"
#include "platform/objects/object_fields.h"
#include "platform/touch/keyboard.h"
#include "platform/touch/touch_input.h"

namespace Vantrell::Game {

namespace {

constexpr double secondsToRead = 0.8;

// A missing object counts as switched off: it fails a list of what must be active, and passes one
// of what must not be.
bool IsSwitchedOn(const SceneObject* object) { return object && object->IsActiveSelf(); }

class BackKeyStack final : public FrameSystem {
public:
    static const FrameSystemType<BackKeyStack> Type;
    std::vector<Ref<BackKeyTaker>> Takers;  // in the order in which they were enabled

private:
    static std::pair<int, int> GetDepth(const BackKeyTaker& taker) {
        const Canvas* canvas = taker.GetObject()->GetComponentInParent<Canvas>();
        return canvas ? std::pair(canvas->GetSortingLayer(), canvas->GetSortingOrder()) : std::pair(0, 0);
    }

    // A window never takes the key from its own buttons, whichever of them was enabled first.
    static bool TakesOver(const BackKeyTaker& newer, const BackKeyTaker& older) {
        // Pairs compare the layer first, so (1, 0) lies above (0, 50). At equal depth the newer
        // one wins, which is why Takers must stay in the order of enabling.
        return GetDepth(newer) >= GetDepth(older) && !older.GetObject()->IsInside(newer.GetObject());
    }

    // As with a second press of Enter, but going back also leads to screens below, which the player knows.
    bool IsTooSoonFor(const BackKeyTaker& taker) {
        if (_isHurried && taker.EndsGame()) return true;
        const double seenFor = TouchInput::Get().PressClock() - taker.FirstSeenAt();
        // Only what appeared since the hurry began is protected. If DoublePressTime were 0.5, with
        // presses at 10.0 and 10.3, a popup first seen at 10.1 would refuse the second press after
        // 0.2, while a screen first seen at 4.0 would take it.
        return !taker.ActsAtOnce() && taker.FirstSeenAt() >= _hurrySince && seenFor < TouchInput::DoublePressTime;
    }

    void NotePress() {
        const double now = TouchInput::Get().PressClock();
        // Measured from the latest press, so a run of quick presses stays one hurry however long
        // it lasts, and _hurrySince keeps the time of its first press.
        _isHurried = now - std::exchange(_latestPress, now) < TouchInput::DoublePressTime;
        if (!_isHurried) _hurrySince = now;
    }

    void Run(FrameStage) override {
        if (!Keyboard::Get().WasPressed(Key::Escape)) return;
        NotePress();
        BackKeyTaker* front = nullptr;
        for (BackKeyTaker* taker : Takers) {
            if (taker && taker->WantsKey() && (!front || TakesOver(*taker, *front))) front = taker;
        }
        // Executed after the loop, since going back may disable takers and so change the list.
        if (front && !IsTooSoonFor(*front)) front->Execute();
    }

    // Starts this far back so that even a press at clock 0 isn't hurried: the difference is then
    // exactly DoublePressTime, which is not less than it.
    double _hurrySince = 0, _latestPress = -TouchInput::DoublePressTime;
    bool _isHurried = false;
};

const FrameSystemType<BackKeyStack> BackKeyStack::Type({FrameStage::Frame});

}  // namespace

const ObjectType<BackKeyTaker> BackKeyTaker::Type{"BackKeyTaker"};

const ObjectType<BackButton> BackButton::Type{
    "BackButton",
    BackKeyTaker::Type,
    Field<&BackButton::_actionType>(),
    Field<&BackButton::_unlessShown>(),
};

const ObjectType<BackButtonExitGame> BackButtonExitGame::Type{
    "BackButtonExitGame",
    BackKeyTaker::Type,
    Field<&BackButtonExitGame::_requiredToBeActive>(),
    Field<&BackButtonExitGame::_requiredToBeInactive>(),
};

void BackKeyTaker::OnEnable() {
    // Set only once, so a screen that is enabled again doesn't count as new, though it does move
    // to the end of the list.
    if (!_firstSeenAt) _firstSeenAt = TouchInput::Get().PressClock();
    Current<World>().Get<BackKeyStack>().Takers.emplace_back(this);
}

void BackKeyTaker::OnDisable() {
    std::erase_if(Current<World>().Get<BackKeyStack>().Takers,
                  [this](const BackKeyTaker* taker) { return !taker || taker == this; });
}

void BackButton::OnCreate() {
    _button = GetComponent<QelmButton>();
    if (_button) return;
    Core::Log::Loggers::Scene.Error("BackButton had no QelmButton!");
    Destroy();
}

// The stack asks this first, so ActsAtOnce, EndsGame and Execute can use _button without a check.
bool BackButton::WantsKey() const { return _button && std::ranges::none_of(_unlessShown, IsSwitchedOn); }

void BackButton::Execute() {
    switch (_actionType) {
        case ActionType::OnPointerDown:
            return _button->OnPointerDownCallback.Raise();
        case ActionType::OnPointerUp:
            return _button->OnPointerUpCallback.Raise();
        case ActionType::OnPointerExit:
            return _button->OnPointerExitCallback.Raise();
    }
    Core::Log::Loggers::Scene.Error("Unhandled Action Type: {0}", _actionType);
}

bool BackButtonExitGame::RequirementsMet() const {
    return std::ranges::all_of(_requiredToBeActive, IsSwitchedOn) &&
           std::ranges::none_of(_requiredToBeInactive, IsSwitchedOn);
}

void BackButtonExitGame::OnFrame() {
    const bool isReady = RequirementsMet() && SceneManager::GetLoadedScenes() == std::vector{Scene::MainMenu};
    // Moves along in each frame that isn't ready, and so stops at the last of them. If that was at
    // 12.0, the key is wanted from 12.8 on, and any lapse starts the wait again.
    if (!isReady) _readySince = FrameTime::Now().UnscaledSinceLaunch;
}

bool BackButtonExitGame::WantsKey() const {
    return FrameTime::Now().UnscaledSinceLaunch - _readySince >= secondsToRead;
}

void BackButtonExitGame::Execute() { Current<World>().Quit(); }

}  // namespace Vantrell::Game
