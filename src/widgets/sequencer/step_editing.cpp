// What a tool that edits steps asks of them.
#include <algorithm>

#include "foundation/enum_flags.h"
#include "widgets/sequencer/step.h"

namespace Vantrell::Core {

namespace {

using Vantrell::Utils::Extensions::GetIndividualFlags;
using Vantrell::Utils::Extensions::HasFlag;

// Combined values need no enumerator of their own: Fade | Scale is 2 | 4 = 6, which the enum can
// hold because its underlying type is int.
constexpr TweenAction operator|(TweenAction a, TweenAction b) {
    return static_cast<TweenAction>(static_cast<int>(a) | static_cast<int>(b));
}

using A = TweenAction;
// These are the actions that GenerateWay builds, the only ones for which Direction has an effect,
// so a new case there belongs here too.
constexpr A Ways = A::Fade | A::Scale | A::Rotate | A::MoveRelative | A::MoveToObject | A::Color | A::Fill;
constexpr A Swings = A::Punch | A::Shake;
// The names must equal the keys in ActionParams::Fields, since Uses compares them as text; a key
// without a row, such as "Action", counts as unused.
constexpr std::pair<std::string_view, TweenAction> UsersOfFields[] = {
    {"Direction", Ways},
    {"Ease", Ways | Swings},
    {"Scale", A::Scale},
    {"Position", A::MoveRelative},
    {"Rotation", A::Rotate},
    {"Alpha", A::Fade},
    {"Target", A::MoveToObject},
    {"Color", A::Color},
    {"Control", Swings},
    {"Amount", A::Shake | A::Fill},
    {"Strength", A::Punch},
    {"Vibrato", Swings},
    {"Randomness", A::Shake},
    {"Elasticity", A::Punch},
    {"SequencerTag", A::Sequencer},
};

}  // namespace

ActionParams ActionParams::For(TweenAction action) {
    ActionParams params;
    params.Action = action;
    // HasTo and HasFrom look at Direction alone, so None keeps these actions out of both.
    if (HasFlag(Swings | A::Show | A::Hide, action)) params.Direction = TweenDirection::None;
    return params;
}

bool ActionParams::Uses(std::string_view field) const {
    return std::ranges::any_of(UsersOfFields,
                               [&](const auto& row) { return row.first == field && HasFlag(row.second, Action); });
}

void Step::ActionsChanged() {
    const std::vector<TweenAction> wanted = GetIndividualFlags(Action);
    // Entries that are still wanted keep their edited values and order, and new ones go to the
    // end: flags Fade and Scale turn the list Scale, Rotate into Scale, Fade.
    std::erase_if(Actions, [&](const ActionParams& params) { return std::ranges::count(wanted, params.Action) == 0; });
    for (const TweenAction action : wanted) {
        if (std::ranges::count(Actions, action, &ActionParams::Action) == 0)
            Actions.push_back(ActionParams::For(action));
    }
}

void Step::ParamsChanged() {
    // Cleared first, because adding flags could never remove that of a deleted entry.
    Action = {};
    for (const ActionParams& params : Actions) Action = Action | params.Action;
}

bool Step::HasTo() const { return std::ranges::count(Actions, TweenDirection::To, &ActionParams::Direction) > 0; }
bool Step::HasFrom() const { return std::ranges::count(Actions, TweenDirection::From, &ActionParams::Direction) > 0; }

std::string Step::ToString() const {
    if (!Target) return "Action";
    std::string names;
    // Names come from the flags in the order of declaration, not from the list, so ParamsChanged
    // must run first if the list was edited. Fade and Scale on "panel" give "panel: Fade, Scale",
    // and no flags give "panel: 0".
    for (const auto& [action, name] : DeclaredNames(Action)) {
        if (HasFlag(Action, action)) names.append(names.empty() ? "" : ", ").append(name);
    }
    return Target->Name + ": " + (names.empty() ? "0" : names);
}

}  // namespace Vantrell::Core
