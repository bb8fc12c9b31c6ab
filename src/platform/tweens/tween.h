// A value that changes over time, or a sequence of such changes. It plays by itself from the next update of tweens on:
//   TweenScale(GetTransform(), {0, 0, 0}, 0.3f).From().SetEase(Ease::OutBack).OnComplete([this] { Settle(); });
//   _intro = Sequence(*this).Append(TweenAlpha(*_group, 1, 0.2f)).AppendPause(1).AppendCall([this] { Close(); });
// Each tween has a target and ends silently when that vanishes. A Tween is only a handle: dropping it changes nothing,
// and all that is asked of one that has ended does nothing. Ready-made ones are in place_tweens.h and look_tweens.h.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "platform/objects/geometry.h"
#include "platform/objects/ref.h"
#include "platform/tweens/ease.h"

namespace Vantrell {

struct Timeline;

enum class LoopType : int {
    Restart,
    Yoyo,         // every second pass runs backwards
    Incremental,  // each pass goes on from where the last one ended
};
constexpr auto DeclaredNames(LoopType) {
    return std::array{std::pair{LoopType::Restart, "Restart"}, std::pair{LoopType::Yoyo, "Yoyo"},
                      std::pair{LoopType::Incremental, "Incremental"}};
}

class Tween {
public:
    static constexpr int Forever = -1;

    // Shows a fraction of the way: 0 is the value that was there, 1 the one asked for. Curves may overshoot both.
    using Show = std::function<void(float fraction)>;

    Tween() = default;
    // `begin` is called when its time has come: it reads the value that is there and tells how to show the way from it.
    Tween(Referable& target, float seconds, std::function<Show()> begin);

    // Settings: before it plays, and before it is put into a sequence.
    Tween SetEase(Ease ease) const;
    Tween SetDelay(float seconds) const;  // once, before the first pass
    Tween SetLoops(int passes, LoopType type = LoopType::Restart) const;
    Tween SetId(std::string id) const;
    // The value asked for is shown at once, and the way leads back to the one that is there now.
    Tween From() const;
    Tween OnStart(std::function<void()> callback) const;  // once, after the delay
    Tween OnComplete(std::function<void()> callback) const;

    // Until it is complete or killed, paused or not. In its last callbacks it is not alive any more.
    bool IsAlive() const;
    float GetPassDuration() const;

    void Pause() const;
    void Resume() const;
    // To that time after the delay, without callbacks.
    void JumpTo(float seconds) const;
    // To its end at once, with all callbacks that are left. What loops forever ends as after its first pass.
    void Complete() const;
    void Kill() const;  // where it is, without callbacks

protected:
    explicit Tween(Referable& target);
    std::weak_ptr<Timeline> _timeline;

    friend class Sequence;
};

// Tweens that are put in belong to the sequence: they play, pause and end with it only. Empty handles are left out.
// One that loops forever keeps the sequence alive; what is appended follows its first pass.
class Sequence : public Tween {
public:
    Sequence() = default;
    explicit Sequence(Referable& target) : Tween(target) {}

    Sequence Append(const Tween& tween) const;  // after all that is in it
    Sequence Join(const Tween& tween) const;    // together with what was appended last
    Sequence Insert(float seconds, const Tween& tween) const;
    Sequence AppendPause(float seconds) const;
    Sequence AppendCall(std::function<void()> callback) const;
};

// Those that play by themselves, not the parts of sequences. The target of a place's tweens is its Transform.
void CompleteTweens(const Referable& target);
void KillTweens(const Referable& target);
void KillTweens(std::string_view id);

Tween CallAfter(Referable& target, float seconds, std::function<void()> callback);

// Exactly `from` at 0 and exactly `to` at 1.
template <class Value>
Value Blend(Value from, Value to, float fraction) {
    return from == to ? from : from * (1 - fraction) + to * fraction;
}
inline Color Blend(Color from, Color to, float fraction) {
    return {Blend(from.R, to.R, fraction), Blend(from.G, to.G, fraction), Blend(from.B, to.B, fraction),
            Blend(from.A, to.A, fraction)};
}

// Any number, vector or colour. Neither function is called once the target has vanished.
//   TweenValue(*this, [this] { return _shown; }, [this](float coins) { ShowCoins(coins); }, 250, 1.5f);
template <class Get, class Set>
Tween TweenValue(Referable& target, Get get, Set set, std::invoke_result_t<Get> to, float seconds) {
    return Tween(target, seconds, [=]() -> Tween::Show {
        return [=, from = get()](float fraction) { set(Blend(from, to, fraction)); };
    });
}

}  // namespace Vantrell
