/*
 * Moves a number to a new value over time and writes it into the label beside it. CountTo makes a
 * tween that turns each share into a whole number with CountBetween and passes it to Show, which
 * also records it as the start for the next count.
 */
#include "widgets/labels/counting_text.h"

#include <algorithm>

#include "foundation/format.h"
#include "platform/objects/object_fields.h"
#include "platform/text/localized_text.h"

namespace Vantrell::Game {

int CountBetween(int from, int to, float share) {
    // Written as a negation so that a share that is not a number also gives the start.
    if (!(share > 0)) return from;
    // A share such as 0.7 lies just below its number as a float; that must not cost a whole step.
    constexpr double rounding = 1e-7;
    // From 0 to 10, 0.7f gives 6.9999999, which the cast would cut to 6; the tiny factor lifts it
    // just over 7.
    return static_cast<int>(std::lerp(double(from), double(to), std::min(share * (1 + rounding), 1.0)));
}

const ObjectType<CountingText> CountingText::Type{
    "CountingText",
    Field<&CountingText::_format>(),
    Field<&CountingText::_parameter>(),
    Field<&CountingText::_tickSound>(),
};

void CountingText::Set(int value) {
    // A count still running would soon overwrite this value.
    _count.Kill();
    Show(value);
}

Tween CountingText::CountTo(int value, float seconds) {
    _count.Kill();
    const auto begin = [=, this]() -> Tween::Show {
        // The start is read when the tween begins, not when CountTo is called.
        return [=, this, from = _shown](float share) {
            const int now = CountBetween(from, value, share);
            if (now != _shown && !_tickSound.empty()) PlayUiSound(_tickSound);
            Show(now);
        };
    };
    return _count = Tween(*this, seconds, begin).SetEase(Ease::Linear);
}

void CountingText::Show(int value) {
    _shown = value;
    const std::string text = Format(_format, value);
    // Without a parameter name the number goes to the Text, even beside a LocalizedText.
    if (auto* label = GetComponent<LocalizedText>(); label && !_parameter.empty()) {
        label->SetParameter(_parameter, text);
    } else if (auto* plain = GetComponent<Text>()) {
        plain->SetText(text);
    }
}

}  // namespace Vantrell::Game
