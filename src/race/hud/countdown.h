// The start of a race: the track's name, three numbers and the word to go, and the controls coming in one by one.
#pragma once

#include <vector>

#include "foundation/event.h"
#include "platform/text/localized_text.h"
#include "widgets/sequencer/sequencer.h"

namespace Vantrell::Game {

// A scene of its own, which closes itself a second after the start.
class Countdown final : public Component {
public:
    static const ObjectType<Countdown> Type;

    static void Create();  // the tutorial has none

private:
    void OnStart() override;
    void OnLateFrame() override;

    Ref<LocalizedText> _counter, _mapLocalize;
    Ref<SceneObject> _mapName;
    Ref<Core::Sequencer> _countdownSequencer;
    int _showCountdownFramesToGo = 90;
    int _showMapNameFramesToGo = 60;

    int _lastNumber = -1;  // 0 is the start
};

class CountdownSequencerController final : public Component {
public:
    static const ObjectType<CountdownSequencerController> Type;

    enum class Need { Nothing, Slam, Special };

    static inline Event<> OnFinishedCountdown;  // not for a player who comes after the start

private:
    struct Reveal {
        Ref<SceneObject> Object;
        int FramesToGo = 0;
        Need Needs = Need::Nothing;
        static constexpr auto Fields();
    };

    void OnCreate() override;
    void OnLateFrame() override;

    std::vector<Reveal> _reveals;  // those that are still to come
    bool _hasSeenCountdown = false;
};

}  // namespace Vantrell::Game
