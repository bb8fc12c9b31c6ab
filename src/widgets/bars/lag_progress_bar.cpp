/*
 * Runs a queue of steps that move a progress bar's fill, prefill and label. A step has an optional
 * start, which yields a function to call once a frame, and an optional finish, which sets the end
 * state. Begin starts the head of the queue, OnFrame moves it on, and on arrival Advance finishes
 * it and begins the next, until the queue is empty and the completion callback is called. Moving
 * steps read the amounts they start from when they begin, not when they are queued, so they can be
 * chained.
 */
#include "widgets/bars/lag_progress_bar.h"

#include <algorithm>

#include "foundation/format.h"
#include "foundation/text/local_numbers.h"
#include "platform/canvas/safe_setters.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"
#include "widgets/labels/counting_text.h"

namespace Vantrell::Game {

// Duration and ease are read when the step starts, so SetDuration and SetEase have no effect on
// one that is already running.
struct LagProgressBar::Step {
    std::function<Progress(const Step&)> start;  // none, or one that gives none: the step takes no time
    Action finish;
    float duration = DefaultTime;
    Ease ease = Ease::Linear;
};

const ObjectType<LagProgressBar> LagProgressBar::Type{
    "LagProgressBar",
    Field<&LagProgressBar::_fillBar>(),
    Field<&LagProgressBar::_prefillBar>(),
    Field<&LagProgressBar::_text>(),
    Field<&LagProgressBar::_capMinValueAtMax>(),
    Field<&LagProgressBar::_formatString>(),
    Field<&LagProgressBar::_maximumLabelLocalizer>(),
    Field<&LagProgressBar::_activateIfFilledBar>(),
    Operation<&LagProgressBar::ToggleTextVisibility>(),
    Operation<&LagProgressBar::ToggleTextContainerVisibility>(),
};

// The differences are taken in doubles, as they could overflow an int. Between 20 and 60, 30 gives
// 0.25, 10 gives 0 and 90 gives 1.
float ShareOfRange(int value, int min, int max) {
    if (max <= min) return 0;
    return static_cast<float>(
        std::clamp((static_cast<double>(value) - min) / (static_cast<double>(max) - min), 0., 1.));
}

// At once

void LagProgressBar::Initialize(int textMin, int textMax, int textCurrent, float prefill, float fill) {
    // Undoes SetMax. The label is switched on only in that case, so one hidden by
    // SetTextVisibility alone stays hidden.
    if (_maximumLabelLocalizer && _maximumLabelLocalizer->GetObject()->IsActiveSelf()) {
        _maximumLabelLocalizer->GetObject()->SetActive(false);
        SetTextVisibility(true);
    }
    SetCapValuesImmediate(textMin, textMax, textCurrent);
    SetImmediate(prefill, fill);
}

void LagProgressBar::SetImmediate(float prefill, float fill) {
    SetFillAmount(fill);
    SetPrefillAmount(prefill);
}

void LagProgressBar::SetFillAmount(float fill) {
    if (_fillBar) _fillBar->SetFillAmount(fill);
    // Raised even when there is no fill bar or the amount is the same as before.
    OnFillChangedEvent.Raise(fill);
}

void LagProgressBar::SetPrefillAmount(float prefill) {
    if (_prefillBar) _prefillBar->SetFillAmount(prefill);
    OnPrefillChangedEvent.Raise(prefill);
}

void LagProgressBar::ShowFillAndValue(float fill, int value) {
    SetFillAmount(fill);
    SetText(value);
}

// The label

void LagProgressBar::SetText(int value) {
    if (!_text) return;
    const std::string text =
        Format(_formatString, LocalNumber(NumberFormatter(value)), LocalNumber(NumberFormatter(CapMax)));
    // Compares the whole text, so with {1} in the format a new CapMax alone also counts as a
    // change. Equal text raises no event.
    if (text == _text->GetText()) return;
    _text->SetText(text);
    Value = value;
    OnTextChanged.Raise(text);
}

void LagProgressBar::SetTextFormat(std::string format) {
    _formatString = std::move(format);
    LagProgressBar::SetText(Value);
}

void LagProgressBar::UpdateText(float progress) { SetText(CountBetween(CapMin, CapMax, progress)); }

// The label isn't redrawn here; it shows the new maximum from the next SetText on.
void LagProgressBar::SetCapValuesImmediate(int min, int max) {
    CapMin = min;
    CapMax = max;
}

void LagProgressBar::SetCapValuesImmediate(int min, int max, int current) {
    // The range comes first, since Capped reads the new CapMax: with a maximum of 100 and
    // `_capMinValueAtMax` set, 130 is shown as 100.
    SetCapValuesImmediate(min, max);
    SetText(Capped(current));
}

void LagProgressBar::SetMax() {
    if (!_maximumLabelLocalizer) return;
    _maximumLabelLocalizer->GetObject()->SetActive(true);
    SetTextVisibility(false);
}

void LagProgressBar::SetTextVisibility(bool visible) {
    if (_text) _text->SetEnabled(visible);
}

void LagProgressBar::SetTextContainerVisibility(bool visible) {
    if (_text) Utils::Extensions::SafeSetActive(_text->GetObject()->GetParent(), visible);
}

bool LagProgressBar::GetTextContainerVisibility() const {
    const SceneObject* container = _text ? _text->GetObject()->GetParent() : nullptr;
    return container && container->IsActiveSelf();
}

// Steps

LagProgressBar& LagProgressBar::Queue(std::function<Progress(const Step&)> start, Action finish) {
    // Only a weak pointer is kept, so once the step has run and is gone, SetDuration and SetEase
    // do nothing.
    _lastAddedStep = _eventQueue.emplace_back(std::make_shared<Step>(Step{std::move(start), std::move(finish)}));
    return *this;
}

LagProgressBar& LagProgressBar::QueueMotion(std::function<Motion()> start, Action finish) {
    const auto timed = [start = std::move(start)](const Step& step) -> Progress {
        return [motion = start(), duration = step.duration, ease = step.ease, time = 0.0f]() mutable {
            // Time is a share of the way. With a duration of 0.5 s and frames of 0.125 s it grows
            // by 0.25 a call, and the fourth call arrives. A duration of 0 arrives in the first
            // call.
            time = duration > 0 ? std::min(time + FrameTime::Now().Step / duration, 1.0f) : 1;
            motion(time, Eased(ease, time));
            return time >= 1;
        };
    };
    return Queue(timed, std::move(finish));
}

LagProgressBar::Motion LagProgressBar::CountTo(int value) {
    // `from` is the label's value at the time of this call, so it has to be made from a step's
    // start and not while queuing.
    return [this, from = Value, to = Capped(value)](float time, float) { SetText(CountBetween(from, to, time)); };
}

LagProgressBar& LagProgressBar::QueueFill(float fill) {
    const auto start = [=, this]() -> Motion {
        return [=, this, from = FillAmount()](float time, float eased) {
            SetFillAmount(std::lerp(from, fill, eased));
            UpdateText(std::lerp(from, fill, time));
        };
    };
    return QueueMotion(start, [=, this] { SetFillAmount(fill); });
}

LagProgressBar& LagProgressBar::QueueFill(float fill, int valueTo) {
    const auto start = [=, this]() -> Motion {
        return [=, this, from = FillAmount(), count = CountTo(valueTo)](float time, float eased) {
            SetFillAmount(std::lerp(from, fill, eased));
            count(time, eased);
        };
    };
    return QueueMotion(start, [=, this] { ShowFillAndValue(fill, valueTo); });
}

LagProgressBar& LagProgressBar::QueueFillTextOnly(int valueTo) {
    return QueueMotion([=, this] { return CountTo(valueTo); }, [=, this] { SetText(valueTo); });
}

LagProgressBar& LagProgressBar::QueuePrefill(float fill) {
    const auto start = [=, this]() -> Motion {
        return
            [=, this, from = PrefillAmount()](float, float eased) { SetPrefillAmount(std::lerp(from, fill, eased)); };
    };
    return QueueMotion(start, [=, this] { SetPrefillAmount(fill); });
}

LagProgressBar& LagProgressBar::QueueSet(float fill) {
    const auto start = [=, this]() -> Motion {
        return [=, this, prefillFrom = PrefillAmount(), fillFrom = FillAmount()](float, float eased) {
            SetImmediate(std::lerp(prefillFrom, fill, eased), std::lerp(fillFrom, fill, eased));
        };
    };
    return QueueMotion(start, [=, this] { SetImmediate(fill, fill); });
}

LagProgressBar& LagProgressBar::QueueWait(float duration, Condition condition) {
    const auto start = [condition = std::move(condition)](const Step& step) -> Progress {
        // The duration comes from the step and not from the parameter, so a SetDuration chained
        // after QueueWait counts. An empty Progress ends the step at once.
        if (step.duration <= 0 || (condition && !condition())) return {};
        return [left = step.duration]() mutable { return (left -= FrameTime::Now().Step) <= 0; };
    };
    return Queue(start, {}).SetDuration(duration);
}

LagProgressBar& LagProgressBar::QueueWaitUntil(Condition condition) {
    // The condition itself serves as the Progress: it is asked when the step begins and then once
    // a frame until it is true. An empty one takes no time.
    return Queue([condition = std::move(condition)](const Step&) { return condition; }, {});
}

LagProgressBar& LagProgressBar::QueueAction(Action action) { return Queue({}, std::move(action)); }

LagProgressBar& LagProgressBar::QueueFillImmediate(float fill) {
    return QueueAction([=, this] { SetFillAmount(fill); });
}

LagProgressBar& LagProgressBar::QueueFillImmediate(float fill, int valueTo) {
    return QueueAction([=, this] { ShowFillAndValue(fill, valueTo); });
}

LagProgressBar& LagProgressBar::QueuePrefillImmediate(float fill) {
    return QueueAction([=, this] { SetPrefillAmount(fill); });
}

LagProgressBar& LagProgressBar::QueueSetFillImmediate(float fill) {
    return QueueAction([=, this] { SetImmediate(fill, fill); });
}

LagProgressBar& LagProgressBar::QueueSetCapValues(int min, int max) {
    return QueueAction([=, this] { SetCapValuesImmediate(min, max); });
}

LagProgressBar& LagProgressBar::QueueSetText(int current) {
    return QueueAction([=, this] { SetText(current); });
}

LagProgressBar& LagProgressBar::QueueSetTextVisibility(bool visible) {
    return QueueAction([=, this] { SetTextVisibility(visible); });
}

LagProgressBar& LagProgressBar::SetDuration(float seconds) {
    if (const auto step = _lastAddedStep.lock()) step->duration = seconds;
    return *this;
}

LagProgressBar& LagProgressBar::SetEase(Ease ease) {
    if (const auto step = _lastAddedStep.lock()) step->ease = ease;
    return *this;
}

// Running them

bool LagProgressBar::Begin(Action onComplete) {
    if (_active) return false;
    if (!GetObject()->IsActive()) {
        // This calls the callback stored by an earlier Begin, if there is one, not the one just
        // passed.
        Complete(true);
        return false;
    }
    if (_eventQueue.empty()) return false;

    _onComplete = std::move(onComplete);
    _active = true;
    const auto step = _eventQueue.front();
    // A step without a Progress is finished right here, and Advance begins the next one from
    // within this call. A queue of such steps is therefore done, callback included, before Begin
    // returns true.
    if (Progress progress = step->start ? step->start(*step) : Progress()) {
        _progress = std::make_shared<Progress>(std::move(progress));
        RunStep();
    } else {
        Advance();
    }
    return true;
}

void LagProgressBar::OnFrame() {
    // Begin has already moved a new step on in its own frame; the frame number keeps it from
    // moving twice in that frame.
    if (_progress && _frameOfProgress != FrameTime::Now().FrameCount) RunStep();
    // Comes after the step, so it sees this frame's fill. Without a fill bar the amount is 0 and
    // the object is kept off.
    if (_activateIfFilledBar) _activateIfFilledBar->SetActive(FillAmount() >= 1);
}

// Listeners of the bar may stop the step while it moves on.
void LagProgressBar::RunStep() {
    _frameOfProgress = FrameTime::Now().FrameCount;
    // The copy keeps the function alive if a listener stops the step during the call. `_progress`
    // is then null or belongs to a newly begun step, and the comparison keeps Advance from ending
    // that one too early.
    const auto running = _progress;
    if ((*running)() && _progress == running) Advance();
}

void LagProgressBar::FinishHead() {
    const auto step = _eventQueue.front();
    // Removed before `finish` runs, so an action that queues or clears steps finds only the others
    // in the queue. The local pointer keeps this one alive meanwhile.
    _eventQueue.pop_front();
    if (step->finish) step->finish();
}

void LagProgressBar::CallOnComplete() {
    // Emptied before the call, so it is called once, and the callback may itself queue steps and
    // store a new one through Begin.
    if (const Action onComplete = std::exchange(_onComplete, nullptr)) onComplete();
}

LagProgressBar& LagProgressBar::Stop() {
    if (!_active || _eventQueue.empty()) return *this;
    _progress = nullptr;
    // The bar is still active here, so a Begin from within `finish` returns false instead of
    // starting a nested run. Under Advance, the Resume that follows picks up what was queued.
    FinishHead();
    _active = false;
    return *this;
}

LagProgressBar& LagProgressBar::Resume() {
    // Begin gets a copy, so the callback is still stored when no steps are left and it is time to
    // call it. If Begin completed a hidden bar, the callback was already taken there and isn't
    // called twice.
    if (!_active && !Begin(_onComplete)) CallOnComplete();
    return *this;
}

LagProgressBar& LagProgressBar::Complete(bool callOnComplete) {
    // Finishes the head only if the bar is active; the loop then finishes the waiting steps in
    // their order.
    Stop();
    while (!_eventQueue.empty()) FinishHead();
    _active = false;
    if (callOnComplete) CallOnComplete();
    return *this;
}

LagProgressBar& LagProgressBar::Clear() {
    Stop();
    _eventQueue.clear();
    _lastAddedStep.reset();
    // Dropped without a call, so a later Resume on the empty queue has nothing to report.
    _onComplete = nullptr;
    return *this;
}

}  // namespace Vantrell::Game
