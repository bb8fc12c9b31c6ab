// The clock that counts while it lives. It stands still unless it is moved, or let run.
#pragma once

#include <mutex>
#include <stdexcept>

#include "foundation/time/clock.h"

namespace Vantrell {

class TestClock : public Clock {
public:
    explicit TestClock(DateTime now = DateTime(2024, 5, 17, 12)) : _now(now) {
        if (_hidesAnother) throw std::logic_error("Two fixtures with a clock each; model and stage are one TestGame.");
    }

    DateTime UtcNow() override {
        std::lock_guard lock(_mutex);
        Run();
        return _now;
    }
    TimeSpan Steady() override {
        std::lock_guard lock(_mutex);
        Run();
        return _steady;
    }
    TimeSpan LocalOffset(DateTime) override { return Zone; }

    // Someone sets the date; stopwatches don't notice.
    void Set(DateTime now) {
        std::lock_guard lock(_mutex);
        _now = now;
    }
    void Advance(TimeSpan time) {
        std::lock_guard lock(_mutex);
        _now += time;
        _steady += time;
    }
    // From now on the time passes by itself, at 2.0 twice as fast as outside; 0.0 stops it.
    void RunAt(double speed) {
        std::lock_guard lock(_mutex);
        Run();
        _speed = speed;
    }

    TimeSpan Zone;  // what the local time zone adds to UTC

private:
    void Run() {
        const TimeSpan outside = Clock::Default().Steady();
        const TimeSpan passed = (outside - _outside) * _speed;
        _outside = outside;
        _now += passed;
        _steady += passed;
    }

    std::mutex _mutex;
    DateTime _now;
    TimeSpan _steady;
    TimeSpan _outside = Clock::Default().Steady();
    double _speed = 0;
    const bool _hidesAnother = dynamic_cast<TestClock*>(&Current<Clock>()) != nullptr;
    Use<Clock> _use{*this};
};

}  // namespace Vantrell
