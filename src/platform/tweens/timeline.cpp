/*
 * Works out what a tween or sequence shows at a given time. Advance, JumpTo and Complete lead to
 * MoveTo, which finds the pass and the place within it. A single value then goes to ShowValue; a
 * sequence goes through MoveThroughPasses to MoveParts, which calls MoveTo on its parts with their
 * own times. One Move is handed down the whole way, and its number shows whether a callback has
 * meanwhile started a later move of the root.
 */
#include "platform/tweens/timeline.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "foundation/log.h"

namespace Vantrell {

namespace {

// Seconds. Fifteen steps of a thirtieth are half a second, whatever rounding says.
constexpr double Tolerance = 1e-4;

// Keeps a failing callback or setter from stopping the other tweens of the frame.
void Guarded(const auto& work) {
    try {
        work();
    } catch (const std::exception& exception) {
        Core::Log::Loggers::Engine.Error("A tween failed", exception);
    }
}

}  // namespace

// Building

double Timeline::GetDuration() const {
    return IsEndless() ? std::numeric_limits<double>::infinity() : passDuration * passes;
}

void Timeline::Add(double start, std::shared_ptr<Timeline> part) {
    // From here on IsAlive is false, so Tweens lets go of the part and its handles no longer
    // change it. The delay is therefore read now, for good.
    part->state = State::PartOfSequence;
    start += part->delay;
    _hasEndlessPart |= part->IsEndless();
    // An endless part counts with one pass, since an infinite length would leave no place for what
    // is appended next.
    passDuration = std::max(passDuration, start + (part->IsEndless() ? part->passDuration : part->GetDuration()));
    // Behind those with the same start, so that the one added later also writes later.
    const auto place = std::ranges::upper_bound(_parts, start, {}, &Part::start);
    _parts.insert(place, {start, std::move(part)});
}

void Timeline::TurnRound() {
    if (!begin || _show || !target) return;
    _isTurnedRound = true;
    _show = begin();
    // Shows the given value at once, even before a delay is over; ShowValue then runs the fraction
    // from 1 to 0.
    _show(1);
}

// Playing

void Timeline::Advance(double seconds) {
    _clock += seconds;
    if (_clock - delay >= GetDuration() - Tolerance) return Complete();
    MoveTo(_clock - delay, 0, {*this, ++_moves, true});
}

void Timeline::JumpTo(double seconds) {
    _clock = delay + seconds;
    MoveTo(seconds, 0, {*this, ++_moves, false});
}

void Timeline::Complete() {
    // While this state lasts the tween is not alive, so its callbacks cannot pause or change it,
    // but Tween::Complete still gets through.
    state = State::Ending;
    Finish({*this, ++_moves, true});
    state = State::Over;
}

void Timeline::Kill() {
    ++_moves;
    state = State::Over;
}

void Timeline::Finish(Move move) {
    if (_hasEndlessPart) {
        Start(move);
        for (const Part& part : _parts) {
            if (!move.IsOvertaken()) part.timeline->Finish(move);
        }
    } else if (passes < 0) {
        // An endless one plays its current pass to the end, then settles silently at the end of
        // its first pass. A Yoyo thus stops at its goal and not back at its start.
        MoveTo(static_cast<double>(_pass + 1) * passDuration, 0, move);
        if (!move.IsOvertaken()) MoveTo(passDuration, 0, move.Silent());
    } else {
        MoveTo(GetDuration(), 0, move);
    }
    End(move);
}

void Timeline::Start(Move move) {
    if (!std::exchange(_hasStarted, true) && move.hasCallbacks && onStart && target) Guarded(onStart);
}

void Timeline::End(Move move) {
    if (move.IsOvertaken()) return;
    if (!std::exchange(_isAtEnd, true) && move.hasCallbacks && onComplete && target) Guarded(onComplete);
}

void Timeline::MoveTo(double time, int64_t laps, Move move) {
    const double duration = GetDuration();
    const bool isAtEnd = time >= duration - Tolerance;
    const bool isInside = isAtEnd || time >= 0;
    // Returns if it was outside and stays there. One that has just been left goes on, to be put
    // back to its beginning.
    if (!std::exchange(_isInside, isInside) && !isInside) return;
    if (!isAtEnd) _isAtEnd = false;
    Start(move);
    if (move.IsOvertaken()) return;

    // The moment between two passes belongs to the earlier one.
    int64_t pass = 0;
    double place = isInside ? time : Before;
    if (isAtEnd) {
        pass = passes - 1;
        place = passDuration;
    } else if (isInside && !_hasEndlessPart && passDuration > 0) {
        // With passes of one second, 2 gives pass 1 at place 1, and 2.5 gives pass 2 at place 0.5.
        pass = std::max<int64_t>(0, static_cast<int64_t>(std::ceil((time - Tolerance) / passDuration)) - 1);
        place = std::min(time - static_cast<double>(pass) * passDuration, passDuration);
    }

    if (begin) {
        ShowValue(pass, place, laps);
    } else {
        MoveThroughPasses(pass, place, laps, move);
    }
    if (isAtEnd) End(move);
}

void Timeline::ShowValue(int64_t pass, double place, int64_t laps) {
    // One that has ended must not write over those that follow it.
    if (!target || (pass == _pass && place == _place && laps == _laps)) return;
    _pass = pass;
    _place = place;
    _laps = laps;

    const double time = place < 0 ? 0 : passDuration > 0 ? place / passDuration : 1;
    float fraction = Eased(ease, static_cast<float>(RunsBackwards(pass) ? 1 - time : time));
    if (loopType == LoopType::Incremental) {
        // Whole ways already covered: with three passes, lap 1 and pass 2 add 5. Otherwise only
        // the laps around count, and none if the last pass leads back to the start.
        fraction += static_cast<float>(laps * passes + pass);
    } else if (!RunsBackwards(passes - 1)) {
        fraction += static_cast<float>(laps);
    }
    Guarded([&] {
        // Begins at the first showing, so that a turn or punch in a sequence takes its rest from
        // where earlier parts left the object.
        if (!_show) _show = begin();
        _show(_isTurnedRound ? 1 - fraction : fraction);
    });
}

void Timeline::MoveThroughPasses(int64_t pass, double place, int64_t laps, Move move) {
    const auto moveWithinPass = [&](double time, Move how) {
        const int64_t innerLaps = loopType == LoopType::Incremental ? laps * passes + _pass : laps;
        if (how.IsOvertaken()) return;
        if (!RunsBackwards(_pass)) return MoveParts(time, innerLaps, how);
        // Mirrors the time: in a pass of 2 seconds 0.5 becomes 1.5. The end becomes Before and not
        // 0, so that parts starting at 0 are left as well.
        MoveParts(time >= passDuration ? Before : passDuration - time, innerLaps, how.Silent());
    };
    // Plays each pass to its end even if one long step spans several, so that no callback is
    // skipped. Before the next pass the parts are silently wound back, except in a Yoyo, which
    // goes on from where it is.
    while (_pass < pass) {
        moveWithinPass(passDuration, move);
        if (move.IsOvertaken()) return;
        ++_pass;
        if (loopType != LoopType::Yoyo) moveWithinPass(Before, move.Silent());
    }
    _pass = pass;
    moveWithinPass(place, move);
}

void Timeline::MoveParts(double place, int64_t laps, Move move) {
    // Backwards the earliest part has the last word, forwards the latest.
    const bool isBackwards = place < std::exchange(_place, place);
    for (size_t i = 0; i < _parts.size() && !move.IsOvertaken(); ++i) {
        const Part& part = _parts[isBackwards ? _parts.size() - 1 - i : i];
        part.timeline->MoveTo(place - part.start, laps, move);
    }
}

}  // namespace Vantrell
