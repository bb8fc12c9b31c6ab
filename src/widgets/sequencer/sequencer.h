// An animation that is written in a scene file: a list of steps (step.h), made into one sequence of tweens each time it
// is played. A running one is first brought to its end, so that values never drift, however fast the player taps.
//   {"component": "Sequencer", "SequenceTag": "In", "PlayOnEnable": false, "SequencerManager": "#root", "Steps": [...]}
// Sequencers that move the same objects name one SequencerManager; playing one of them completes them all first.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "widgets/sequencer/step.h"

namespace Vantrell::Core {

class SequencerManager;

class Sequencer final : public Component {
public:
    static const ObjectType<Sequencer> Type;

    void Play();
    // Every sequencer of this object with that tag, whatever its letter case.
    void PlaySequenceWithTag(const std::string& sequenceTag);
    // Also while it waits after SetupOnStart; no longer in its last callbacks.
    bool IsPlaying() const { return _sequence.IsAlive(); }
    // With all callbacks that are left. One that loops forever ends as after its first loop.
    void CompleteCurrentSequence() { _sequence.Complete(); }
    Sequence CreateSequence();
    Step CreateStep() const;  // on its own object, without actions

    bool PlayOnEnable = true;   // each time it is enabled
    bool PlayOnStart = false;   // the first time only
    bool SetupOnStart = false;  // shows where its From actions begin, and waits for Play
    std::string SequenceTag;
    int Loops = 1;  // -1: forever
    Vantrell::LoopType LoopType = Vantrell::LoopType::Restart;
    float Delay = 0;
    std::vector<Step> Steps;
    Ref<Core::SequencerManager> SequencerManager;

private:
    void Check(JsonMistakes& mistakes) const;
    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override { CompleteCurrentSequence(); }
    void OnDestroy() override;

    Sequence _sequence;
    bool _hasStarted = false;
};

class SequencerManager final : public Component {
public:
    static const ObjectType<SequencerManager> Type;

    void CompleteSequencers();

    std::vector<Ref<Sequencer>> Sequencers;  // in the order of their creation
};

}  // namespace Vantrell::Core

namespace Vantrell::Utils::Extensions {

// Of those that name the manager. The tag is compared exactly; null when none has it.
bool IsAnyPlaying(const Core::SequencerManager& sequencerManager);
Core::Sequencer* TryGetSequencerWithTag(const Core::SequencerManager& sequencerManager, std::string_view sequenceTag);

// Of those on the manager's own object, whether they name it or not.
bool IsAnyPlayingOnGameObject(const Core::SequencerManager& sequencerManager);
void CompleteSequencersOnGameObject(const Core::SequencerManager& sequencerManager);

}  // namespace Vantrell::Utils::Extensions
