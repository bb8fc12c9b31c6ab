// The rollback history of an entity or of the session: 30 snapshots, of which slot k holds the state k frames ago.
// Every frame starts as a copy of the one before it, the values that are neither compared nor sent included.
#pragma once

#include "engine/ring_buffer.h"

namespace Vantrell::Qelm {

template <class StatePointer>
class StateRingBuffer {
public:
    static constexpr int RingBufferSize = 30;

    explicit StateRingBuffer(std::invocable auto createState) : _slots(RingBufferSize) {
        for (int i = 0; i < RingBufferSize; ++i) _slots.Put(createState());
    }

    auto& Get(int offset) const { return *_slots.PeekTail(offset); }

    // Before a frame. A new one takes the oldest slot; one that is computed again keeps its own.
    void ShiftLocalState(int offset, bool inRewind) {
        if (!inRewind) _slots.Put(_slots.Pop());
        Get(offset).Become(Get(offset + 1));
    }

    StatePointer TakeNewest() && { return std::move(_slots.PeekTail(0)); }

private:
    NOX::RingBuffer<StatePointer> _slots;
};

}  // namespace Vantrell::Qelm
