// What the bars of the results have in common. A gain is shown in stages, one for each level or rank that it touches.
// A stage queues its steps and then awaits PlayStage; a bar that gets full flashes.
#pragma once

#include "foundation/json/fields.h"
#include "platform/frame/routine.h"
#include "widgets/bars/lag_progress_bar.h"

namespace Vantrell::Game {

// In seconds.
struct StageTimes {
    float Delay = 1;  // before the bar moves
    float FillDuration = 0.5f;
    float FlashDelay = 0.1f, FlashDuration = 0.5f;
    float EndDelay = 0.25f;  // after a stage that doesn't fill the bar

    static constexpr auto Fields() {
        return FieldList(Field<&StageTimes::Delay>(), Field<&StageTimes::FillDuration>(),
                         Field<&StageTimes::FlashDelay>(), Field<&StageTimes::FlashDuration>(),
                         Field<&StageTimes::EndDelay>());
    }
};

class PostRaceBar : public LagProgressBar {
public:
    static const ObjectType<PostRaceBar> Type;

    // Also before the first sequence, and after the bar was hidden in the middle of one.
    bool SequenceFinished() const { return !_fillSequence.IsRunning(); }

protected:
    virtual void PlayTickSound() const;

    void StartSequence(Routine stages);  // in place of a running one; a hidden bar plays none
    Routine PlayStage();                 // with a tick for each number that is shown

    // Sets the bar up for a stage from `start` to `end`, and queues the wait before it moves.
    void PrepareStage(const StageTimes& times, int start, int end, int from, int to);
    void QueueCount(const StageTimes& times, float fill, int to);
    void QueueFlashIn(const StageTimes& times, Action atItsStart = {});
    void QueueFlashOut(const StageTimes& times);  // which nobody waits for

    void OnDisable() override;

    StageTimes _sequencing;

private:
    void DropSequence();

    RoutineHandle _fillSequence;
};

}  // namespace Vantrell::Game
