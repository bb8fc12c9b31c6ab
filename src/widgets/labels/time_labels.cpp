/*
 * Keeps durations in labels current in two ways. CountdownTimer takes elapsed whole seconds of the
 * game's time off a stored number, and does nothing until Initialize has run.
 * LocalizationTimeManager never changes its number: it keeps one sample with the moment of taking
 * it and works out the present value from both when asked, so that no error adds up. Its label is
 * written on enabling, on a change of language and about once a second while a moment is held.
 */
#include "widgets/labels/time_labels.h"

#include <algorithm>

#include "foundation/text/durations.h"
#include "foundation/time/clock.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"
#include "platform/text/languages.h"

namespace Vantrell::Game {

namespace {

constexpr const char* timeParameter = "TIME";

int GetWholeGameSeconds() { return static_cast<int>(FrameTime::Now().SinceLaunch); }

int64_t WithinHundredDays(int64_t seconds) {
    return std::clamp<int64_t>(seconds, 0, LocalizationTimeManager::ONE_HUNDRED_DAYS_IN_SECONDS);
}

}  // namespace

const ObjectType<CountdownTimer> CountdownTimer::Type{
    "CountdownTimer",
    Field<&CountdownTimer::_truncated>(),
    Field<&CountdownTimer::_useParams>(),
    Field<&CountdownTimer::_param>(),
    Field<&CountdownTimer::_paramsManager>(),
    Field<&CountdownTimer::_text>(),
    Operation<&CountdownTimer::Set>(),
};

const ObjectType<LocalizationTimeManager> LocalizationTimeManager::Type{
    "LocalizationTimeManager",
    Field<&LocalizationTimeManager::_timeFormat>(),
};

void CountdownTimer::Initialize(int seconds) {
    if (!_text) _text = GetComponent<Text>();
    if (!_paramsManager) _paramsManager = GetComponent<LocalizedText>();
    _seconds = std::max(seconds, 0);
    // No text is written here. A tick set one second back makes the next frame do so: 10 shows as
    // 9, if the same whole second still runs.
    _timeBuffer = GetWholeGameSeconds() - 1;
    _initialized = true;
}

void CountdownTimer::OnFrame() {
    const int elapsed = GetWholeGameSeconds() - _timeBuffer;
    if (!_initialized || elapsed < 1) return;
    // The tick moves on by all that has elapsed, so a long frame loses nothing: 5 left after 7
    // seconds give 0, not -2.
    _timeBuffer += elapsed;
    _seconds = std::max(_seconds - elapsed, 0);
    const std::string text = Utils::StringUtils::FormatTime(_seconds, _truncated);
    if (_useParams && _paramsManager) {
        _paramsManager->SetParameter(_param, text);
    } else if (_text) {
        _text->SetText(text);
    }
}

void LocalizationTimeManager::SetSecondsRemaining(int64_t seconds, bool update, bool localize) {
    _countingDown = true;
    Sample(seconds, update, localize);
}

void LocalizationTimeManager::SetSecondsAgo(int64_t seconds, bool update, bool localize) {
    _countingDown = false;
    Sample(seconds, update, localize);
}

void LocalizationTimeManager::Sample(int64_t seconds, bool update, bool localize) {
    _secondsRemainingAtSampleTime = seconds;
    // Without a moment GetSecondsSinceSample gives 0 and OnFrame returns at once, which is what
    // holds the time still.
    _sampledAt = update ? std::optional(Current<Clock>().UtcNow()) : std::nullopt;
    if (localize) OnLocalize();
}

LocalizationTimeManager& LocalizationTimeManager::WithLocalizedTimeFormat(LocalizedTimeFormat format) {
    _timeFormat = format;
    return *this;
}

int64_t LocalizationTimeManager::GetSecondsSinceSample() const {
    return _sampledAt ? static_cast<int64_t>((Current<Clock>().UtcNow() - *_sampledAt).TotalSeconds()) : 0;
}

int64_t LocalizationTimeManager::GetSecondsRemaining() const {
    // A sample of 90 taken 30 seconds ago gives 60 here and 120 in GetSecondsAgo.
    return WithinHundredDays(_secondsRemainingAtSampleTime - GetSecondsSinceSample());
}

int64_t LocalizationTimeManager::GetSecondsAgo() const {
    return WithinHundredDays(_secondsRemainingAtSampleTime + GetSecondsSinceSample());
}

std::optional<std::string> LocalizationTimeManager::GetParameterValue(std::string_view name) const {
    using namespace Utils::StringUtils;
    // OnLocalize dereferences the result unchecked, so this name must get a value in every format.
    if (name != timeParameter) return {};
    const int64_t seconds = _countingDown ? GetSecondsRemaining() : GetSecondsAgo();
    if (_timeFormat == LocalizedTimeFormat::Short) return FormatTimeShort(seconds);
    if (_timeFormat == LocalizedTimeFormat::Verbose) return FormatTimeVerbose(seconds);
    return FormatTime(seconds, _timeFormat == LocalizedTimeFormat::Normal);
}

void LocalizationTimeManager::OnLocalize() {
    if (auto* label = GetComponent<LocalizedText>())
        label->SetParameter(timeParameter, *GetParameterValue(timeParameter));
}

void LocalizationTimeManager::OnEnable() {
    _language = Languages::Get().OnChanged.Subscribe<&LocalizationTimeManager::OnLocalize>(this);
    OnLocalize();
}

void LocalizationTimeManager::OnFrame() {
    // The test for a moment comes first, so the timer does not run down while the time stands
    // still.
    if (!_sampledAt || (_updateTimer -= FrameTime::Now().Step) > 0) return;
    _updateTimer = 1;
    OnLocalize();
}

}  // namespace Vantrell::Game
