// Labels that tell a duration and keep it current. Widgets/Timer is one with a clock beside it.
#pragma once

#include <array>
#include <optional>
#include <string>

#include "foundation/time/date_time.h"
#include "platform/text/localized_text.h"

namespace Vantrell::Game {

// Counts down by the game's own time, which stands still in the background. Its first frame takes a second off already.
class CountdownTimer final : public Component {
public:
    static const ObjectType<CountdownTimer> Type;

    void Initialize(int seconds);
    void Set(int seconds) { Initialize(seconds); }

private:
    void OnFrame() override;

    bool _truncated = true;  // the two largest units only
    bool _useParams = false;
    std::string _param = "TIME";
    Ref<LocalizedText> _paramsManager;  // none: the label beside it
    Ref<Text> _text;                    // likewise

    bool _initialized = false;
    int _seconds = 0;
    int _timeBuffer = 0;  // the whole second of the last tick
};

enum class LocalizedTimeFormat : int { Normal, Short, Verbose, Normal_NonTruncated };
constexpr auto DeclaredNames(LocalizedTimeFormat) {
    using enum LocalizedTimeFormat;
    return std::array{std::pair{Normal, "Normal"}, std::pair{Short, "Short"}, std::pair{Verbose, "Verbose"},
                      std::pair{Normal_NonTruncated, "Normal_NonTruncated"}};
}

// Fills the parameter TIME of the label beside it with the time until or since a moment, by the device's clock.
class LocalizationTimeManager final : public Component {
public:
    static const ObjectType<LocalizationTimeManager> Type;
    static constexpr int64_t ONE_HUNDRED_DAYS_IN_SECONDS = 8'640'000;  // the most that it tells

    // Without `update` the time stands still; without `localize` the label follows only with the next second.
    void SetSecondsRemaining(int64_t seconds, bool update = true, bool localize = true);
    void SetSecondsAgo(int64_t seconds, bool update = true, bool localize = true);
    LocalizationTimeManager& WithLocalizedTimeFormat(LocalizedTimeFormat format);

    int64_t GetSecondsRemaining() const;
    int64_t GetSecondsAgo() const;
    std::optional<std::string> GetParameterValue(std::string_view name) const;
    void OnLocalize();

private:
    void OnEnable() override;
    void OnDisable() override { _language.End(); }
    void OnFrame() override;
    void Sample(int64_t seconds, bool update, bool localize);
    int64_t GetSecondsSinceSample() const;

    LocalizedTimeFormat _timeFormat = LocalizedTimeFormat::Normal;

    int64_t _secondsRemainingAtSampleTime = 0;
    std::optional<DateTime> _sampledAt;  // none while the time stands still
    bool _countingDown = true;
    float _updateTimer = 1;
    Subscription _language;
};

}  // namespace Vantrell::Game
