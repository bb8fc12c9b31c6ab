// One step of an authored animation: actions that run side by side on one object.
//   {"Target": "#panel", "Timing": {"Flow": "Join", "Duration": 0.3},
//    "Actions": [{"Action": "Scale", "Scale": [0, 0, 1], "Ease": "OutBack"}, {"Action": "Fade", "Alpha": 0}]}
// Unless its Direction says "To", an action's value is where it comes from, and it ends at what the object had.
#pragma once

#include <optional>
#include <string>
#include <tuple>
#include <vector>

#include "foundation/json/fields.h"
#include "platform/objects/authored_event.h"
#include "platform/objects/scene_object.h"
#include "platform/tweens/place_tweens.h"

namespace Vantrell::Core {

enum class TweenAction : int {
    Fade = 2,
    Scale = 4,
    Rotate = 8,
    MoveRelative = 16,
    Color = 64,
    Hide = 512,
    MoveToObject = 1024,
    Punch = 4096,
    Sequencer = 16384,
    Shake = 32768,
    Show = 65536,
    Fill = 131072,
};
constexpr auto DeclaredNames(TweenAction) {
    using Name = std::pair<TweenAction, const char*>;
    return std::array{Name{TweenAction::Fade, "Fade"},
                      Name{TweenAction::Scale, "Scale"},
                      Name{TweenAction::Rotate, "Rotate"},
                      Name{TweenAction::MoveRelative, "MoveRelative"},
                      Name{TweenAction::Color, "Color"},
                      Name{TweenAction::Hide, "Hide"},
                      Name{TweenAction::MoveToObject, "MoveToObject"},
                      Name{TweenAction::Punch, "Punch"},
                      Name{TweenAction::Sequencer, "Sequencer"},
                      Name{TweenAction::Shake, "Shake"},
                      Name{TweenAction::Show, "Show"},
                      Name{TweenAction::Fill, "Fill"}};
}
constexpr auto DeclaredValues(TweenAction any) {
    return std::apply([](auto... names) { return std::array{names.first...}; }, DeclaredNames(any));
}

enum class TweenFlow : int {
    Append,  // opens a new group, after all that came before
    Join,    // begins with the group
    Insert,  // begins twice its Delay into the group
};
constexpr auto DeclaredNames(TweenFlow) {
    return std::array{std::pair{TweenFlow::Append, "Append"}, std::pair{TweenFlow::Join, "Join"},
                      std::pair{TweenFlow::Insert, "Insert"}};
}

enum class TweenDirection : int { None = -1, From, To };
constexpr auto DeclaredNames(TweenDirection) {
    return std::array{std::pair{TweenDirection::None, "None"}, std::pair{TweenDirection::From, "From"},
                      std::pair{TweenDirection::To, "To"}};
}

struct Timing {
    TweenFlow Flow = TweenFlow::Append;
    float Delay = 0;
    float Duration = 1;
    int Loops = 1;  // -1: forever
    Vantrell::LoopType LoopType = Vantrell::LoopType::Restart;

    static constexpr auto Fields() {
        return FieldList(Field<&Timing::Flow>(), Field<&Timing::Delay>(), Field<&Timing::Duration>(),
                         Field<&Timing::Loops>(), Field<&Timing::LoopType>());
    }
};

struct ActionParams {
    // For tools: a new one with its action's defaults, and whether a field, by its key, means anything to the action.
    static ActionParams For(TweenAction action);
    bool Uses(std::string_view field) const;

    TweenAction Action{};
    TweenDirection Direction = TweenDirection::From;  // means nothing to Punch, Shake, Show, Hide and Sequencer
    Vantrell::Ease Ease = Vantrell::Ease::Unset;

    Vector3 Scale;                                      // Scale
    Vector3 Position;                                   // MoveRelative
    Vector3 Rotation;                                   // Rotate: degrees around the object's own axes
    float Alpha = 0;                                    // Fade
    Ref<Transform> Target;                              // MoveToObject
    Vantrell::Color Color;                              // Color
    PunchDimension Control = PunchDimension::Position;  // Punch, Shake
    float Amount = 0;                                   // Shake: the strength; Fill: the fill
    Vector3 Strength;                                   // Punch
    std::optional<int> Vibrato;                         // Punch: 1 unless it is given; Shake: 10
    float Randomness = 90;                              // Shake
    float Elasticity = 1;                               // Punch
    std::string SequencerTag;                           // Sequencer; none: the object's first

    static constexpr auto Fields() {
        using P = ActionParams;
        return FieldList(Field<&P::Action>(), Field<&P::Direction>(), Field<&P::Ease>(), Field<&P::Scale>(),
                         Field<&P::Position>(), Field<&P::Rotation>(), Field<&P::Alpha>(), Field<&P::Target>(),
                         Field<&P::Color>(), Field<&P::Control>(), Field<&P::Amount>(), Field<&P::Strength>(),
                         Field<&P::Vibrato>(), Field<&P::Randomness>(), Field<&P::Elasticity>(),
                         Field<&P::SequencerTag>());
    }
};

struct Step {
    // Both give an empty handle where there is nothing to animate.
    Tween GenerateTween() const;
    Tween GenerateTween(const ActionParams& params) const;

    void Check(JsonMistakes& mistakes) const;  // tells what would leave it, or one of its actions, without effect

    // For tools that edit steps. They change either the flags in Action or the list, and the other one follows.
    void ActionsChanged();
    void ParamsChanged();
    bool HasTo() const;
    bool HasFrom() const;
    std::string ToString() const;

    TweenAction Action{};  // playing needs only the list
    Ref<SceneObject> Target;
    Core::Timing Timing;
    std::vector<ActionParams> Actions;
    AuthoredEvent<> OnStart, OnComplete;

    static constexpr auto Fields() {
        return FieldList(Field<&Step::Action>(), Field<&Step::Target>(), Field<&Step::Timing>(),
                         Field<&Step::Actions>(), Field<&Step::OnStart>(), Field<&Step::OnComplete>());
    }
};

}  // namespace Vantrell::Core
