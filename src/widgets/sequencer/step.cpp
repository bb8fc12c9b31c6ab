/*
 * Turns one step into a tween and tells what would keep its actions from working. The public
 * GenerateTween without arguments collects one tween per action in a sequence and adds the step's
 * delay, loops and events; its overload chooses a builder for the action and leaves those that
 * lead to a value to GenerateWay. Check doesn't build anything: it asks FindLack, whose tests
 * repeat the conditions of the builders, so the two have to change together.
 */
#include "widgets/sequencer/step.h"

#include "foundation/json/read_json.h"
#include "foundation/plain_log.h"
#include "platform/tweens/look_tweens.h"
#include "widgets/sequencer/sequencer.h"

namespace Vantrell::Core {

namespace {

// Acts at its first update only, however often the sequence around it loops, and takes its time like any other.
Tween ActOnce(SceneObject& target, float seconds, std::function<void()> act) {
    return Tween(target, seconds, [act]() -> Tween::Show {
        // The flag belongs to the inner function, so it lasts through all updates that this
        // function gets. It is set before act is called, so an update caused by act itself can't
        // run it again.
        return [act, hasActed = false](float) mutable {
            if (!std::exchange(hasActed, true)) act();
        };
    });
}

Sequencer* FindSequencer(const SceneObject& target, const std::string& tag) {
    // An empty tag takes the first sequencer on the object. Otherwise the letter case counts,
    // unlike in PlaySequenceWithTag: "in" doesn't find "In".
    for (Sequencer* sequencer : target.GetComponents<Sequencer>()) {
        if (tag.empty() || sequencer->SequenceTag == tag) return sequencer;
    }
    return nullptr;
}

Tween GeneratePlay(SceneObject& target, const std::string& tag, float seconds) {
    // The search happens while the tween is built, not when it acts. If nothing is found, the
    // error is logged and the tween still takes its seconds, so the timing of the steps around it
    // stays the same.
    const Ref<Sequencer> sequencer = FindSequencer(target, tag);
    if (!sequencer) Log::Loggers::Animation.Error("Sequencer with tag {0} missing!", tag);
    return ActOnce(target, seconds, [sequencer] {
        if (sequencer) sequencer->Play();
    });
}

Tween GenerateFade(SceneObject& target, float alpha, float seconds) {
    // The first component found is the only one that fades: with both a CanvasGroup and a Graphic,
    // the graphic keeps its own alpha.
    if (auto* group = target.GetComponent<CanvasGroup>()) return TweenAlpha(*group, alpha, seconds);
    if (auto* graphic = target.GetComponent<Graphic>()) return TweenAlpha(*graphic, alpha, seconds);
    if (auto* sprite = target.GetComponent<SpriteRenderer>()) return TweenAlpha(*sprite, alpha, seconds);
    return {};
}

Tween GenerateColor(SceneObject& target, Color color, float seconds) {
    // A CanvasGroup is no help here, which is why FindLack accepts it for Fade but not for Color.
    if (auto* graphic = target.GetComponent<Graphic>()) return TweenColor(*graphic, color, seconds);
    if (auto* sprite = target.GetComponent<SpriteRenderer>()) return TweenColor(*sprite, color, seconds);
    return {};
}

// A rectangle moves from its anchors, so that it ends in its place even if a layout resizes its parent meanwhile.
Tween GenerateMove(Transform& place, Vector3 by, float seconds) {
    // The goal is fixed when the tween is built. An object at (100, 0, 0) moved by (0, -50, 0)
    // gets the goal (100, -50, 0); with the direction From it begins there and ends at (100, 0,
    // 0).
    if (!place.IsRectangle()) return TweenLocalPosition(place, place.GetLocalPosition() + by, seconds);
    return TweenValue(
        place, [&place] { return place.GetAnchoredPosition(); },
        [&place](Vector3 to) { place.SetAnchoredPosition(to); }, place.GetAnchoredPosition() + by, seconds);
}

// It ends where the goal is by then, so that the window may change its size meanwhile.
Tween GenerateMoveTo(Transform& place, const Ref<Transform>& goal, float seconds) {
    // Getter and setter are chosen as a pair, so that the blend reads and writes the same kind of
    // position.
    const auto get = place.IsRectangle() ? &Transform::GetAnchoredPosition : &Transform::GetLocalPosition;
    const auto set = place.IsRectangle() ? &Transform::SetAnchoredPosition : &Transform::SetLocalPosition;
    return Tween(place, seconds, [=, &place]() -> Tween::Show {
        // The starting position is read when the tween asks for its update function, not when the
        // tween is built, so moves made in between count.
        return [=, &place, from = (place.*get)()](float fraction) {
            // A goal that has gone leaves the object where the last update put it.
            if (!goal) return;
            // The object is put on the goal for a moment, only to read that place in its own
            // coordinates; the next line overwrites it with the blend. From x 0 to a goal that
            // reads as 200, a fraction of 0.25 sets 50.
            place.SetPosition(goal->GetPosition());
            (place.*set)(Blend(from, (place.*get)(), fraction));
        };
    });
}

// The actions that lead from one value to another.
Tween GenerateWay(SceneObject& target, const ActionParams& params, float seconds) {
    Transform& place = target.GetTransform();
    switch (params.Action) {
        case TweenAction::Fade:
            return GenerateFade(target, params.Alpha, seconds);
        case TweenAction::Color:
            return GenerateColor(target, params.Color, seconds);
        case TweenAction::Scale:
            return TweenScale(place, params.Scale, seconds);
        case TweenAction::Rotate:
            return TweenTurn(place, params.Rotation, seconds);
        case TweenAction::MoveRelative:
            return GenerateMove(place, params.Position, seconds);
        case TweenAction::MoveToObject:
            return params.Target ? GenerateMoveTo(place, params.Target, seconds) : Tween();
        case TweenAction::Fill: {
            auto* image = target.GetComponent<FillableGraphic>();
            return image ? TweenFill(*image, params.Amount, seconds) : Tween();
        }
        // Combined flags end up here too: Fade and Scale together are 6, which matches no case.
        // The caller still sets an ease on the empty handle and may call From on it, so both must
        // accept one.
        default:
            return {};
    }
}

bool IsKnown(PunchDimension dimension) {
    // This relies on Position being the first dimension and Scale the last; one declared outside
    // that range would give no tween.
    return dimension >= PunchDimension::Position && dimension <= PunchDimension::Scale;
}

// True means that the target is missing, so callers give up on true.
bool ReportMissing(const SceneObject* target) {
    if (!target) Log::WriteLine(Log::Severity::Error, "GenerateTween Step missing : You are missing a Target");
    return !target;
}

// Empty when the action has all that it needs.
std::string FindLack(const SceneObject& target, const ActionParams& params) {
    const bool hasColor = target.GetComponent<Graphic>() || target.GetComponent<SpriteRenderer>();
    const auto unless = [](bool isThere, const std::string& lack) { return isThere ? "" : lack; };
    switch (params.Action) {
        case TweenAction::Fade:
            return unless(hasColor || target.GetComponent<CanvasGroup>(),
                          "the target has neither a look nor a CanvasGroup to fade");
        case TweenAction::Color:
            return unless(hasColor, "the target has no look to colour");
        case TweenAction::Fill:
            return unless(target.GetComponent<FillableGraphic>(), "the target has no Shape or Image to fill");
        case TweenAction::MoveToObject:
            return unless(params.Target, "it needs a Target of its own to move to");
        case TweenAction::Sequencer:
            return unless(FindSequencer(target, params.SequencerTag),
                          "the target has no Sequencer with the tag \"" + params.SequencerTag + '"');
        default:
            // Only an action left at zero is reported here; the others that reach this case need
            // nothing beyond the target.
            return unless(params.Action != TweenAction{}, "it doesn't say which Action it is");
    }
}

}  // namespace

void Step::Check(JsonMistakes& mistakes) const {
    if (!Target) return mistakes.Add("Target", "a step needs a target");
    for (size_t i = 0; i < Actions.size(); ++i) {
        if (const std::string lack = FindLack(*Target, Actions[i]); !lack.empty())
            mistakes.Add(Format("Actions[{0}]", i), lack);
    }
}

Tween Step::GenerateTween() const {
    if (ReportMissing(Target)) return {};
    const Sequence sequence(*Target);
    // All actions begin together and share the step's Duration: with a Delay of 0.2, a Duration of
    // 0.3 and one loop, the step takes 0.5 seconds. Some actions give an empty handle, which
    // Insert has to accept.
    for (const ActionParams& params : Actions) sequence.Insert(0, GenerateTween(params));
    sequence.SetDelay(Timing.Delay).SetLoops(Timing.Loops, Timing.LoopType);
    // The callback holds its own copy of the event, so it doesn't depend on this Step, which moves
    // or dies when the list of steps changes.
    if (!OnStart.GetAuthored().empty()) sequence.OnStart([event = OnStart] { event.Raise(); });
    if (!OnComplete.GetAuthored().empty()) sequence.OnComplete([event = OnComplete] { event.Raise(); });
    return sequence;
}

Tween Step::GenerateTween(const ActionParams& params) const {
    if (ReportMissing(Target)) return {};
    SceneObject& target = *Target;
    const float seconds = Timing.Duration;
    switch (params.Action) {
        case TweenAction::Show:
        case TweenAction::Hide:
            return ActOnce(target, seconds,
                           [&target, isShown = params.Action == TweenAction::Show] { target.SetActive(isShown); });
        case TweenAction::Sequencer:
            return GeneratePlay(target, params.SequencerTag, seconds);
        case TweenAction::Punch:
            if (!IsKnown(params.Control)) return {};
            return Punch(target.GetTransform(), params.Control, params.Strength, seconds, params.Vibrato.value_or(1),
                         params.Elasticity)
                .SetEase(params.Ease);
        case TweenAction::Shake:
            if (!IsKnown(params.Control)) return {};
            return Shake(target.GetTransform(), params.Control, params.Amount, seconds, params.Vibrato.value_or(10),
                         params.Randomness)
                .SetEase(params.Ease);
        default:
            const Tween way = GenerateWay(target, params, seconds).SetEase(params.Ease);
            // Only From turns the tween round; None runs like To. For an object of scale 1 and an
            // action value of 0, From goes from 0 to 1 and To from 1 to 0.
            return params.Direction == TweenDirection::From ? way.From() : way;
    }
}

}  // namespace Vantrell::Core
