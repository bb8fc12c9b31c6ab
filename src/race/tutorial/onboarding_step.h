// One lesson of the tutorial, as its scene writes it. Times are seconds from the step's beginning; 0 is never.
#pragma once

#include <array>
#include <optional>
#include <vector>

#include "platform/text/term_name.h"
#include "race/controls/gesture.h"

namespace Vantrell::Game {

struct OnboardingSpeechStep {
    TermName Text;         // without one the mascot stands there silently
    TermName TextForKeys;  // in its place where there is no touch screen
    float Duration = 0;    // the last line stays until the step ends
    bool CanSkipSpeechStep = false;
    bool ShowMascot = true;                // one that was shown stays for the rest of the step
    std::string MascotAnimation = "Talk";  // a state of its animator

    static constexpr auto Fields() {
        using Self = OnboardingSpeechStep;
        return FieldList(Field<&Self::Text>(), Field<&Self::TextForKeys>(), Field<&Self::Duration>(),
                         Field<&Self::CanSkipSpeechStep>(), Field<&Self::ShowMascot>(),
                         Field<&Self::MascotAnimation>());
    }
};

struct OnboardingStep {
    // What ends it, whichever comes first.
    float Duration = 10;
    bool NextStepWhenSpeechDone = false;  // in place of the duration
    bool NextStepWhenBotKilled = false;
    bool NextStepWhenAbilityIsUsed = false;
    int NextStepX = -1;  // of the track; who gets there is past all earlier steps too

    // With a value, the step is only for who has reached the goal of the one before (true), or only for who hasn't.
    std::optional<bool> AfterGoal;

    // When a control appears, and after how long without a press a hand points at it, if there is something to use.
    float ShowJumpButton = 0, ShowPowerupButton = 0, ShowAbilityButton = 0;
    float JumpHandPromptTimer = 0, PowerupHandPromptTimer = 0, AbilityHandPromptTimer = 0;
    bool DisableJumpButton = false;

    int LoopTeleporter = -1;  // of the track's loops, from the left; it keeps the runner here until the step ends
    int PowerupPickupId = 0;  // what every box gives
    std::optional<float> SetAbilityCharge;
    bool ShowSetUsername = false;
    bool BotsMoving = false;
    std::vector<Vector2> BotTeleportByIndex;
    bool TeleportsAheadOfPlayer = false;  // those places count from the player, not from the start
    std::vector<OnboardingSpeechStep> MascotSpeechSteps;

    struct Lesson {
        ControlKind Control;
        float Show, HandPrompt;
    };
    std::array<Lesson, 3> GetLessons() const {
        return {{{ControlKind::Jump, ShowJumpButton, JumpHandPromptTimer},
                 {ControlKind::Powerup, ShowPowerupButton, PowerupHandPromptTimer},
                 {ControlKind::Ability, ShowAbilityButton, AbilityHandPromptTimer}}};
    }

    static constexpr auto Fields() {
        using Self = OnboardingStep;
        return FieldList(
            Field<&Self::Duration>(), Field<&Self::NextStepWhenSpeechDone>(), Field<&Self::NextStepWhenBotKilled>(),
            Field<&Self::NextStepWhenAbilityIsUsed>(), Field<&Self::NextStepX>(), Field<&Self::AfterGoal>(),
            Field<&Self::ShowJumpButton>(), Field<&Self::ShowPowerupButton>(), Field<&Self::ShowAbilityButton>(),
            Field<&Self::JumpHandPromptTimer>(), Field<&Self::PowerupHandPromptTimer>(),
            Field<&Self::AbilityHandPromptTimer>(), Field<&Self::DisableJumpButton>(), Field<&Self::LoopTeleporter>(),
            Field<&Self::PowerupPickupId>(), Field<&Self::SetAbilityCharge>(), Field<&Self::ShowSetUsername>(),
            Field<&Self::BotsMoving>(), Field<&Self::BotTeleportByIndex>(), Field<&Self::TeleportsAheadOfPlayer>(),
            Field<&Self::MascotSpeechSteps>());
    }
};

}  // namespace Vantrell::Game
