// The routines that run, in the order in which they were started.
#pragma once

#include <memory>
#include <vector>

#include "platform/frame/routine.h"
#include "platform/objects/component.h"

namespace Vantrell {

class RoutineRun {
public:
    explicit RoutineRun(Component& owner) : _owner(&owner) {}
    ~RoutineRun() { Clear(); }

    void Begin(Routine::Handle routine);  // also one that the current one awaits
    void Wait(RoutineWait wait);
    void Resume();  // up to the next wait
    void Stop();

    bool IsOver() const { return _isStopped || _stack.empty(); }
    bool IsDue(RoutineWait::Kind stage);
    bool BelongsTo(const Component& component) const { return _owner == &component; }
    bool HasActiveOwner() const { return _owner && _owner->GetObject()->IsActive(); }

private:
    void Clear();

    Ref<Component> _owner;
    std::vector<Routine::Handle> _stack;  // the last one runs, each other one awaits the next
    RoutineWait _wait;
    double _due = 0;
    int64_t _frameOfWait = 0;
    bool _isRunning = false;
    bool _isStopped = false;
};

class RoutineList {
public:
    RoutineHandle Start(Component& owner, Routine routine);
    void StopAllOf(const Component& owner);
    void EndInactive();  // those whose object is not active any more

    // Frame stands for all waits that end between the hooks of a frame.
    void RunDue(RoutineWait::Kind stage);

private:
    std::vector<std::shared_ptr<RoutineRun>> _runs;
};

}  // namespace Vantrell
