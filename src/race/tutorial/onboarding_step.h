// One lesson of the tutorial, as its scene writes it. Times are seconds from the step's beginning; 0 is never.
#pragma once

#include <optional>
#include <vector>

#include "platform/text/term_name.h"
#include "race/controls/gesture.h"

namespace Vantrell::Game {

struct OnboardingSpeechStep {
    TermName Text;
    TermName TextForKeys;  // in its place where there is no touch screen
    float Duration = 0;    // the last line stays until the step ends
    bool CanSkipSpeechStep = false;
    std::string MascotAnimation = "Talk";  // a state of its animator

    static constexpr auto Fields() {
        using Self = OnboardingSpeechStep;
        return FieldList(Field<&Self::Text>(), Field<&Self::TextForKeys>(), Field<&Self::Duration>(),
                         Field<&Self::CanSkipSpeechStep>(), Field<&Self::MascotAnimation>());
    }
};

struct OnboardingStep {
    // What ends it, whichever comes first.
    float Duration = 10;
    bool NextStepWhenSpeechDone = false;  // in place of the duration
    bool NextStepWhenBotKilled = false;
    bool NextStepWhenAbilityIsUsed = false;
    int NextStepX = -1;  // of the track; who gets there is past all earlier steps too

    // The control that it is about: when that appears, and after how long without a press a hand points at it.
    std::optional<ControlKind> Control;
    float ShowControl = 0;
    float HandPromptTimer = 0;

    int LoopTeleporter = -1;  // of the track's loops, from the left; it keeps the runner here until the step ends
    int PowerupPickupId = 0;  // what every box gives
    std::optional<float> SetAbilityCharge;
    bool ShowSetUsername = false;
    bool BotsMoving = false;
    std::vector<Vector2> BotTeleportByIndex;
    std::vector<OnboardingSpeechStep> MascotSpeechSteps;

    static constexpr auto Fields() {
        using Self = OnboardingStep;
        return FieldList(
            Field<&Self::Duration>(), Field<&Self::NextStepWhenSpeechDone>(), Field<&Self::NextStepWhenBotKilled>(),
            Field<&Self::NextStepWhenAbilityIsUsed>(), Field<&Self::NextStepX>(), Field<&Self::Control>(),
            Field<&Self::ShowControl>(), Field<&Self::HandPromptTimer>(), Field<&Self::LoopTeleporter>(),
            Field<&Self::PowerupPickupId>(), Field<&Self::SetAbilityCharge>(), Field<&Self::ShowSetUsername>(),
            Field<&Self::BotsMoving>(), Field<&Self::BotTeleportByIndex>(), Field<&Self::MascotSpeechSteps>());
    }
};

}  // namespace Vantrell::Game
