// The bar of every screen: a fill, a prefill that runs ahead of it, and a label, all optional. Callers queue steps,
// which run one after another over the frames:
//   bar.Initialize(0, 100, 40, 0.7f, 0.4f);
//   bar.QueueWait(1).QueueFill(0.7f, 70).SetDuration(0.5f).Begin([this] { ShowButton(); });
// Each step has an end state, which it applies however it is ended. Its template is Widgets/ProgressBar.
#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>

#include "foundation/event.h"
#include "platform/canvas/image.h"
#include "platform/text/localized_text.h"
#include "platform/tweens/ease.h"

namespace Vantrell::Game {

class LagProgressBar : public Component {
public:
    static const ObjectType<LagProgressBar> Type;
    static constexpr float DefaultTime = 1;  // seconds of a new step
    using Action = std::function<void()>;
    using Condition = std::function<bool()>;

    // At once. Amounts are shares of the whole bar.
    void Initialize(int textMin, int textMax, int textCurrent, float prefill, float fill);
    void SetImmediate(float prefill, float fill);
    virtual void SetFillAmount(float fill);
    virtual void SetPrefillAmount(float prefill);
    FillableGraphic* FillBar() const { return _fillBar; }
    FillableGraphic* PrefillBar() const { return _prefillBar; }
    float FillAmount() const { return _fillBar ? _fillBar->GetFillAmount() : 0; }
    float PrefillAmount() const { return _prefillBar ? _prefillBar->GetFillAmount() : 0; }

    // The label.
    Vantrell::Text* Text() const { return _text; }
    virtual void SetText(int value);
    void SetTextFormat(std::string format);  // {0} is the value, {1} is CapMax
    void UpdateText(float progress);         // the value at that share of the range
    void SetCapValuesImmediate(int min, int max);
    void SetCapValuesImmediate(int min, int max, int current);
    void SetMax();  // shows the words for "nothing more to earn" in the label's place, until the next Initialize
    void SetTextVisibility(bool visible);
    bool GetTextVisibility() const { return _text && _text->IsEnabled(); }
    void ToggleTextVisibility() { SetTextVisibility(!GetTextVisibility()); }
    void SetTextContainerVisibility(bool visible);  // of the label's parent
    bool GetTextContainerVisibility() const;
    void ToggleTextContainerVisibility() { SetTextContainerVisibility(!GetTextContainerVisibility()); }

    // Steps that take time. The bars follow the step's curve, the label the plain time.
    LagProgressBar& QueueFill(float fill);               // the label follows, within its range
    LagProgressBar& QueueFill(float fill, int valueTo);  // the label counts
    LagProgressBar& QueueFillTextOnly(int valueTo);
    LagProgressBar& QueuePrefill(float fill);
    LagProgressBar& QueueSet(float fill);                                 // both bars
    LagProgressBar& QueueWait(float duration, Condition condition = {});  // which is asked once, at the step's start
    LagProgressBar& QueueWaitUntil(Condition condition);

    // Steps that take none. An action runs while the bar still counts as active; what it queues is run as well.
    LagProgressBar& QueueAction(Action action);
    LagProgressBar& QueueFillImmediate(float fill);
    LagProgressBar& QueueFillImmediate(float fill, int valueTo);
    LagProgressBar& QueuePrefillImmediate(float fill);
    LagProgressBar& QueueSetFillImmediate(float fill);  // both bars
    LagProgressBar& QueueSetCapValues(int min, int max);
    LagProgressBar& QueueSetText(int current);
    LagProgressBar& QueueSetTextVisibility(bool visible);

    // These change the step that was queued last, on whichever bar.
    LagProgressBar& SetDuration(float seconds);
    LagProgressBar& SetEase(Ease ease);

    // False, and `onComplete` is dropped, when the bar is active, has no steps, or is hidden; a hidden one is
    // completed.
    bool Begin(Action onComplete = {});
    LagProgressBar& Stop();  // ends the running step; the others wait
    LagProgressBar& Resume();
    LagProgressBar& Advance() { return Stop().Resume(); }
    LagProgressBar& Complete(bool callOnComplete);  // the end state of every step
    LagProgressBar& Clear();                        // that of the running step only
    bool IsActive() const { return _active; }
    bool IsFinished() const { return !_active; }

    int CapMax = 0, CapMin = 0;
    int Value = 0;  // that was last put into the label

    Event<float> OnFillChangedEvent, OnPrefillChangedEvent;
    Event<const std::string&> OnTextChanged;

protected:
    virtual std::string NumberFormatter(int64_t number) const { return std::to_string(number); }

    void OnFrame() override;
    void OnDisable() override { _progress = nullptr; }  // the step stays at the head until it is stopped

private:
    struct Step;
    using Progress = std::function<bool()>;  // moves a step on by one frame; true once it has arrived
    using Motion = std::function<void(float time, float eased)>;  // both are shares of the way

    LagProgressBar& Queue(std::function<Progress(const Step&)> start, Action finish);
    LagProgressBar& QueueMotion(std::function<Motion()> start, Action finish);
    Motion CountTo(int value);
    void ShowFillAndValue(float fill, int value);
    void RunStep();
    void FinishHead();
    void CallOnComplete();
    int Capped(int value) const { return _capMinValueAtMax ? std::min(value, CapMax) : value; }

    static inline std::weak_ptr<Step> _lastAddedStep;

    Ref<FillableGraphic> _fillBar, _prefillBar;
    Ref<Vantrell::Text> _text;
    bool _capMinValueAtMax = true;
    std::string _formatString = "{0} / {1}";
    Ref<LocalizedText> _maximumLabelLocalizer;  // an inactive label
    Ref<SceneObject> _activateIfFilledBar;

    std::deque<std::shared_ptr<Step>> _eventQueue;  // while the bar is active, the first one runs
    std::shared_ptr<Progress> _progress;
    int64_t _frameOfProgress = 0;
    Action _onComplete;
    bool _active = false;
};

// The share of the way from `min` to `max`, within 0 and 1; 0 where there is no way.
float ShareOfRange(int value, int min, int max);

}  // namespace Vantrell::Game
