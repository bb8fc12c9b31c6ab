/*
 * Owns the playing timelines and hands out Tween handles to them. Tweens advances them in the
 * Animate stage and afterwards drops those that are no longer alive: ended, killed, without a
 * target or taken into a sequence. A handle holds a weak pointer, and its setters go through
 * IfAlive, so they do nothing once the timeline is gone or belongs to a sequence. A tween must
 * therefore be set up before it is added to one.
 */
#include "platform/tweens/tween.h"

#include <algorithm>

#include "platform/frame/world.h"
#include "platform/tweens/timeline.h"

namespace Vantrell {

namespace {

using State = Timeline::State;

class Tweens final : public FrameSystem {
public:
    static const FrameSystemType<Tweens> Type;

    std::shared_ptr<Timeline> Add(Referable& target) {
        _playing.push_back(std::make_shared<Timeline>());
        _playing.back()->target = &target;
        return _playing.back();
    }

    // Those that callbacks add meanwhile are left out.
    void ForEachAlive(const auto& visit) {
        // By index, because a callback may start a tween and make the vector grow, which would
        // break iterators. Erasing waits until the walk in Run is over.
        for (size_t i = 0, count = _playing.size(); i < count; ++i) {
            if (_playing[i]->IsAlive()) visit(*_playing[i]);
        }
    }

    void Run(FrameStage) override {
        ForEachAlive([step = FrameTime::Now().Step](Timeline& timeline) {
            if (timeline.state == State::Playing) timeline.Advance(step);
        });
        // A paused one is alive and stays. A part of a sequence goes, and lives on through the
        // sequence's own pointer.
        std::erase_if(_playing, [](const auto& timeline) { return !timeline->IsAlive(); });
    }

private:
    std::vector<std::shared_ptr<Timeline>> _playing;  // the oldest first
};

const FrameSystemType<Tweens> Tweens::Type({FrameStage::Animate});

Tweens& GetTweens() { return Current<World>().Get<Tweens>(); }

void IfAlive(const std::weak_ptr<Timeline>& handle, const auto& work) {
    // The locked pointer keeps the timeline in existence until the work is done.
    if (const auto timeline = handle.lock(); timeline && timeline->IsAlive()) work(*timeline);
}

bool IsMeant(const Timeline& timeline, const Referable& target) { return timeline.target == &target; }
// Tweens without an id have an empty one, so an empty id must match nothing or it would end them
// all.
bool IsMeant(const Timeline& timeline, std::string_view id) { return !id.empty() && timeline.id == id; }

// Ending only changes the state of a timeline, so this may be called from a callback while Run is
// still walking the list.
void EndAll(const auto& meant, void (Timeline::*end)()) {
    GetTweens().ForEachAlive([&](Timeline& timeline) {
        if (IsMeant(timeline, meant)) (timeline.*end)();
    });
}

}  // namespace

Tween::Tween(Referable& target) : _timeline(GetTweens().Add(target)) {}

Tween::Tween(Referable& target, float seconds, std::function<Show()> begin) : Tween(target) {
    IfAlive(_timeline, [&](Timeline& timeline) {
        timeline.passDuration = std::max(0.0f, seconds);
        timeline.begin = std::move(begin);
    });
}

Tween Tween::SetEase(Ease ease) const {
    IfAlive(_timeline, [&](Timeline& timeline) { timeline.ease = ease; });
    return *this;
}

Tween Tween::SetDelay(float seconds) const {
    IfAlive(_timeline, [&](Timeline& timeline) { timeline.delay = std::max(0.0f, seconds); });
    return *this;
}

Tween Tween::SetLoops(int passes, LoopType type) const {
    IfAlive(_timeline, [&](Timeline& timeline) {
        // A negative number repeats without end, and 0 counts as 1.
        timeline.passes = passes < 0 ? Forever : std::max(passes, 1);
        timeline.loopType = type;
    });
    return *this;
}

Tween Tween::SetId(std::string id) const {
    IfAlive(_timeline, [&](Timeline& timeline) { timeline.id = std::move(id); });
    return *this;
}

// Has an effect only before the tween has first shown something, and none on a sequence.
Tween Tween::From() const {
    IfAlive(_timeline, [](Timeline& timeline) { timeline.TurnRound(); });
    return *this;
}

Tween Tween::OnStart(std::function<void()> callback) const {
    IfAlive(_timeline, [&](Timeline& timeline) { timeline.onStart = std::move(callback); });
    return *this;
}

Tween Tween::OnComplete(std::function<void()> callback) const {
    IfAlive(_timeline, [&](Timeline& timeline) { timeline.onComplete = std::move(callback); });
    return *this;
}

// Also false for a tween that has joined a sequence.
bool Tween::IsAlive() const {
    const auto timeline = _timeline.lock();
    return timeline && timeline->IsAlive();
}

// One pass without delay or repeats. It can still be asked of a part in a sequence.
float Tween::GetPassDuration() const {
    const auto timeline = _timeline.lock();
    return timeline ? static_cast<float>(timeline->passDuration) : 0;
}

void Tween::Pause() const {
    IfAlive(_timeline, [](Timeline& timeline) { timeline.state = State::Paused; });
}

void Tween::Resume() const {
    IfAlive(_timeline, [](Timeline& timeline) { timeline.state = State::Playing; });
}

void Tween::JumpTo(float seconds) const {
    // Counted from the end of the delay, and without callbacks.
    IfAlive(_timeline, [&](Timeline& timeline) { timeline.JumpTo(std::max(0.0f, seconds)); });
}

void Tween::Complete() const {
    // Asked from one of its last callbacks, it settles the other parts before that callback goes on.
    const auto timeline = _timeline.lock();
    if (timeline && (timeline->IsAlive() || timeline->state == State::Ending)) timeline->Complete();
}

void Tween::Kill() const {
    IfAlive(_timeline, [](Timeline& timeline) { timeline.Kill(); });
}

Sequence Sequence::Insert(float seconds, const Tween& tween) const {
    IfAlive(_timeline, [&](Timeline& sequence) {
        // A tween in one sequence is no longer alive, so it cannot join a second. An insertion
        // leaves lastAppend as it is, so a later Join still goes with the last appended one.
        if (tween.IsAlive()) sequence.Add(std::max(0.0f, seconds), tween._timeline.lock());
    });
    return *this;
}

Sequence Sequence::Append(const Tween& tween) const {
    IfAlive(_timeline, [&](Timeline& sequence) {
        // After an append of 2 seconds and a join of 3, the next append starts at 3. A dead tween
        // must not move this mark, or a following Join would start at the wrong time.
        if (tween.IsAlive()) sequence.lastAppend = sequence.passDuration;
    });
    return Join(tween);
}

Sequence Sequence::Join(const Tween& tween) const {
    IfAlive(_timeline, [&](Timeline& sequence) {
        if (tween.IsAlive()) sequence.Add(sequence.lastAppend, tween._timeline.lock());
    });
    return *this;
}

Sequence Sequence::AppendPause(float seconds) const {
    IfAlive(_timeline, [&](Timeline& sequence) {
        // Marks the beginning of the pause, so a Join runs during it and an Append after it.
        sequence.lastAppend = sequence.passDuration;
        sequence.passDuration += std::max(0.0f, seconds);
    });
    return *this;
}

Sequence Sequence::AppendCall(std::function<void()> callback) const {
    // The call is a part of no length. CallAfter first registers it as a tween of its own, and
    // Append takes it over before it can play.
    IfAlive(_timeline, [&](Timeline& sequence) { Append(CallAfter(*sequence.target, 0, std::move(callback))); });
    return *this;
}

// Completes endless ones as well, and their callbacks run before this returns.
void CompleteTweens(const Referable& target) { EndAll(target, &Timeline::Complete); }
void KillTweens(const Referable& target) { EndAll(target, &Timeline::Kill); }
void KillTweens(std::string_view id) { EndAll(id, &Timeline::Kill); }

Tween CallAfter(Referable& target, float seconds, std::function<void()> callback) {
    // The wait is a sequence without parts, so KillTweens on the target cancels the call and
    // CompleteTweens makes it at once. With 0 seconds it still waits for a Run.
    return Sequence(target).AppendPause(seconds).OnComplete(std::move(callback));
}

}  // namespace Vantrell
