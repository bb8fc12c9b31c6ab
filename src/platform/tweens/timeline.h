// What stands behind a Tween: one value's way, or parts that begin at given times. Used by the sources of this folder.
// Callbacks may complete, move or kill the very tween that calls them. So whatever happened is noted before its
// callback runs, and a move gives up as soon as a later one has overtaken it.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/tweens/tween.h"

namespace Vantrell {

struct Timeline {
    enum class State : uint8_t { Playing, Paused, Ending, Over, PartOfSequence };
    struct Part {
        double start;  // seconds into a pass, the part's own delay included
        std::shared_ptr<Timeline> timeline;
    };

    // Of one that plays by itself.
    bool IsAlive() const { return (state == State::Playing || state == State::Paused) && target; }
    void Advance(double seconds);
    void JumpTo(double seconds);
    void Complete();
    void Kill();

    void Add(double start, std::shared_ptr<Timeline> part);
    void TurnRound();

    Ref<Referable> target;
    std::string id;
    State state = State::Playing;
    double delay = 0;
    double passDuration = 0;
    int passes = 1;
    LoopType loopType = LoopType::Restart;
    std::function<void()> onStart, onComplete;

    Ease ease = Ease::Unset;
    std::function<Tween::Show()> begin;  // none in a sequence
    double lastAppend = 0;               // where the next part joins

private:
    struct Move {
        const Timeline& root;
        uint32_t number;
        bool hasCallbacks;

        bool IsOvertaken() const { return root._moves != number; }
        Move Silent() const { return {root, number, false}; }
    };

    bool IsEndless() const { return passes < 0 || _hasEndlessPart; }
    double GetDuration() const;
    bool RunsBackwards(int64_t pass) const { return loopType == LoopType::Yoyo && pass % 2 == 1; }
    // `laps` tells how often the sequences around have added the whole way already.
    void MoveTo(double time, int64_t laps, Move move);
    void Finish(Move move);
    void Start(Move move);
    void End(Move move);
    void ShowValue(int64_t pass, double place, int64_t laps);
    void MoveThroughPasses(int64_t pass, double place, int64_t laps, Move move);
    void MoveParts(double place, int64_t laps, Move move);

    static constexpr double Before = -1;  // as a time: not reached, or left again backwards

    std::vector<Part> _parts;  // by start
    Tween::Show _show;
    double _clock = 0;  // of one that plays by itself; with the delay
    int64_t _pass = 0;
    double _place = Before;  // in the pass
    int64_t _laps = 0;
    uint32_t _moves = 0;
    bool _isTurnedRound = false;
    bool _hasEndlessPart = false;
    bool _hasStarted = false;
    bool _isInside = false;
    bool _isAtEnd = false;
};

}  // namespace Vantrell
