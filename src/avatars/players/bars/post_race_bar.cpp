/*
 * Runs the stages of a gain in one coroutine on top of the step queue of LagProgressBar. A stage
 * is prepared and queued first; PlayStage then starts the queue and waits for its end. A new
 * sequence or hiding the bar drops the one that runs.
 */
#include "avatars/players/bars/post_race_bar.h"

#include "app/audio/ui_sounds.h"
#include "platform/objects/object_fields.h"
#include "widgets/bars/bar_flash.h"

namespace Vantrell::Game {

const ObjectType<PostRaceBar> PostRaceBar::Type{"PostRaceBar", LagProgressBar::Type,
                                                Field<&PostRaceBar::_sequencing>()};

void PostRaceBar::PlayTickSound() const { PlayUiSound("ExperienceTickPostGame"); }

void PostRaceBar::StartSequence(Routine stages) {
    DropSequence();
    if (GetObject()->IsActive()) _fillSequence = StartRoutine(std::move(stages));
}

void PostRaceBar::OnDisable() {
    LagProgressBar::OnDisable();
    DropSequence();
}

// An active bar also loses its queued steps and a flash that is still lit, so that the next
// sequence inherits neither.
void PostRaceBar::DropSequence() {
    std::exchange(_fillSequence, {}).Stop();
    if (!IsActive()) return;
    Clear();
    if (auto* flash = GetComponent<BarFlash>()) flash->Flash(0, 0);
}

Routine PostRaceBar::PlayStage() {
    // The subscription lives as long as this coroutine, so text that PrepareStage sets beforehand
    // makes no tick.
    const Subscription ticks = OnTextChanged.Subscribe([this](const std::string&) { PlayTickSound(); });
    Begin();
    co_await Until([this] { return IsFinished(); });
}

void PostRaceBar::PrepareStage(const StageTimes& times, int start, int end, int from, int to) {
    // `start` matters only to the shares: 120 to 150 in a stage from 100 to 200 moves the fill
    // from 0.2 to 0.5.
    Initialize(0, end, from, ShareOfRange(to, start, end), ShareOfRange(from, start, end));
    QueueWait(times.Delay);
}

void PostRaceBar::QueueCount(const StageTimes& times, float fill, int to) {
    QueueFill(fill, to).SetDuration(times.FillDuration);
}

void PostRaceBar::QueueFlashIn(const StageTimes& times, Action atItsStart) {
    const Ref<BarFlash> flash = GetComponent<BarFlash>();
    // Queued before the check for a flash, so the action also runs on a bar without one.
    QueueWait(times.FlashDelay).QueueAction(std::move(atItsStart));
    if (!flash) return;
    // `times` is a reference, but [=] copies what it refers to, so the step may outlive the
    // caller's value.
    QueueAction([=] { flash->Flash(1, times.FlashDuration); });
    QueueWaitUntil([=] { return !flash->IsFlashing(); });
}

void PostRaceBar::QueueFlashOut(const StageTimes& times) {
    if (const Ref<BarFlash> flash = GetComponent<BarFlash>())
        QueueAction([=] { flash->Flash(0, times.FlashDuration); });
}

}  // namespace Vantrell::Game
