/*
 * Coroutines that wait frame by frame, checking again each time whether they are done or cut
 * short.
 */
#include "ui/results/pacing.h"

#include "platform/frame/frame_time.h"
#include "widgets/labels/counting_text.h"

namespace Vantrell::Game {

namespace {

bool Holds(const std::function<bool()>& condition) { return condition && condition(); }

bool IsAnimating(const SceneObject& element) {
    // The element's own component goes first; its parent is asked only if it has none.
    const auto* sequenceable = element.GetComponent<ISequenceable>();
    if (!sequenceable && element.GetParent()) sequenceable = element.GetParent()->GetComponent<ISequenceable>();
    return sequenceable && !sequenceable->SequenceFinished();
}

}  // namespace

Routine WaitForSequenceOf(Ref<SceneObject> element, std::function<bool()> isCutShort) {
    while (element && IsAnimating(*element) && !Holds(isCutShort)) co_await NextFrame();
}

Routine WaitAtMost(float seconds, std::function<bool()> isCutShort) {
    for (float passed = 0; passed < seconds && !Holds(isCutShort); passed += FrameTime::Now().Step)
        co_await NextFrame();
}

Routine CountOverTime(int from, int to, float seconds, std::function<void(int)> show,
                      std::function<bool()> isCutShort) {
    // With a duration of 0 the loop is skipped, so nothing is divided by 0.
    for (float passed = 0; passed < seconds && !Holds(isCutShort); passed += FrameTime::Now().Step) {
        show(CountBetween(from, to, passed / seconds));
        co_await NextFrame();
    }
    // Reached after a cut as well, so the final number is shown in any case.
    show(to);
}

}  // namespace Vantrell::Game
