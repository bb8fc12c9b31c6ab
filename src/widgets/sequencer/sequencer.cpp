/*
 * Builds one tween sequence from a list of steps and plays, pauses or completes it as the
 * component starts, is enabled or goes away. Play must complete whatever runs before
 * CreateSequence reads the objects, or half-way values would become the new ends. OnCreate enters
 * the sequencer in its manager's list and OnDestroy removes it; the free functions at the end ask
 * or complete either that list or the sequencers on the manager's own object.
 */
#include "widgets/sequencer/sequencer.h"

#include <algorithm>

#include "foundation/log.h"
#include "platform/objects/object_fields.h"
#include "platform/scenes/scene_list.h"

namespace Vantrell::Core {

const ObjectType<Sequencer> Sequencer::Type{
    "Sequencer",
    Field<&Sequencer::PlayOnEnable>(),
    Field<&Sequencer::PlayOnStart>(),
    Field<&Sequencer::SetupOnStart>(),
    Field<&Sequencer::SequenceTag>(),
    Field<&Sequencer::Loops>(),
    Field<&Sequencer::LoopType>(),
    Field<&Sequencer::Delay>(),
    Field<&Sequencer::Steps>(),
    Field<&Sequencer::SequencerManager>(),
    Operation<&Sequencer::Play>(),
    Operation<&Sequencer::PlaySequenceWithTag>(),
    Operation<&Sequencer::CompleteCurrentSequence>(),
    CheckedBy<&Sequencer::Check>(),
};

const ObjectType<SequencerManager> SequencerManager::Type{
    "SequencerManager",
    Operation<&SequencerManager::CompleteSequencers>(),
};

void Sequencer::Play() {
    // The old handle is kept because completing the others may run a callback that plays this
    // sequencer again. Completing _sequence after that would end the new sequence instead of the
    // old one.
    const Sequence running = _sequence;
    if (SequencerManager) SequencerManager->CompleteSequencers();
    running.Complete();  // one that was never active is on no manager's list
    // A callback may just have played it; a second sequence would take that one's starting values for its ends.
    if (!IsPlaying()) _sequence = CreateSequence();
}

void Sequencer::PlaySequenceWithTag(const std::string& sequenceTag) {
    // If two matches are on the same manager's list, they don't run side by side: playing the
    // second completes the first.
    for (Sequencer* sequencer : GetComponents<Sequencer>()) {
        if (Json::EqualInAnyCase(sequencer->SequenceTag, sequenceTag)) sequencer->Play();
    }
}

Sequence Sequencer::CreateSequence() {
    const Sequence outer(*this);
    std::vector<Sequence> groups;
    for (const Step& step : Steps) {
        // A skipped step opens no group, even if its flow is Append, so a Join after it lands in
        // the group before.
        if (!step.Target) {
            const LoadedScene* scene = GetObject()->GetScene();
            Log::Loggers::Animation.Warn("{0} in scene {1} - Sequencer Step has no target object", GetObject()->Name,
                                         scene ? scene->GetName() : std::string());
            continue;
        }
        // Append A, Join B, Insert C with Delay 0.5, Append D gives the groups A-B-C and D. C is
        // inserted at 0.5 and its own tween waits another 0.5, so it begins 1 second into its
        // group.
        if (step.Timing.Flow == TweenFlow::Append) groups.emplace_back(*this);
        // Steps that come before the first Append go straight into the outer sequence, and the
        // groups follow them.
        const Sequence& group = groups.empty() ? outer : groups.back();
        group.Insert(step.Timing.Flow == TweenFlow::Insert ? step.Timing.Delay : 0, step.GenerateTween());
    }
    for (const Sequence& group : groups) outer.Append(group);
    outer.SetDelay(Delay).SetLoops(Loops, LoopType);
    return outer;
}

Step Sequencer::CreateStep() const {
    Step step;
    step.Target = GetObject();
    return step;
}

void Sequencer::Check(JsonMistakes& mistakes) const {
    for (size_t i = 0; i < Steps.size(); ++i)
        mistakes.ReadWithin(Format("Steps[{0}]", i), [&] { Steps[i].Check(mistakes); });
}

void Sequencer::OnCreate() {
    if (SequencerManager) SequencerManager->Sequencers.emplace_back(this);
}

void Sequencer::OnEnable() {
    // Before the first start this does nothing, since OnStart plays it then; without the flag it
    // would be played twice.
    if (_hasStarted && PlayOnEnable) Play();
}

void Sequencer::OnStart() {
    _hasStarted = true;
    if (PlayOnEnable || PlayOnStart) {
        Play();
    } else if (SetupOnStart && !IsPlaying()) {  // pausing would take back a Play that came before the first frame
        // Playing and pausing at once leaves a living sequence behind, so IsPlaying is true from
        // here on, and the next Play completes this one before it builds another.
        Play();
        _sequence.Pause();
    }
}

void Sequencer::OnDestroy() {
    CompleteCurrentSequence();
    if (SequencerManager) std::erase(SequencerManager->Sequencers, this);
}

void SequencerManager::CompleteSequencers() {
    // The loop runs over a copy because a callback may create or destroy a sequencer, which
    // changes the list and would break its iterators.
    for (const auto sequencers = Sequencers; Sequencer * sequencer : sequencers) {
        if (sequencer) sequencer->CompleteCurrentSequence();
    }
}

}  // namespace Vantrell::Core

namespace Vantrell::Utils::Extensions {

using Core::Sequencer;
using Core::SequencerManager;

bool IsAnyPlaying(const SequencerManager& sequencerManager) {
    return std::ranges::any_of(sequencerManager.Sequencers, [](Sequencer* one) { return one && one->IsPlaying(); });
}

Sequencer* TryGetSequencerWithTag(const SequencerManager& sequencerManager, std::string_view sequenceTag) {
    // If several have the tag, the one created first is returned.
    for (Sequencer* sequencer : sequencerManager.Sequencers) {
        if (sequencer && sequencer->SequenceTag == sequenceTag) return sequencer;
    }
    return nullptr;
}

bool IsAnyPlayingOnGameObject(const SequencerManager& sequencerManager) {
    return std::ranges::any_of(sequencerManager.GetComponents<Sequencer>(), &Sequencer::IsPlaying);
}

void CompleteSequencersOnGameObject(const SequencerManager& sequencerManager) {
    for (Sequencer* sequencer : sequencerManager.GetComponents<Sequencer>()) sequencer->CompleteCurrentSequence();
}

}  // namespace Vantrell::Utils::Extensions
