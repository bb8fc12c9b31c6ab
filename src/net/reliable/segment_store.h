// Collects the segments of large messages. The first segment of an id says how many there are, and the first copy of
// each counts. Complete sets stay, so a late copy completes its message once more.
// Memory follows the bytes received, never a number that the peer names; beyond the limit the oldest sets go.
#pragma once

#include <deque>
#include <map>
#include <stdexcept>

#include "net/reliable/udp_message.h"

namespace Vantrell::Reliable {

class SegmentStore {
public:
    static constexpr int MaxSegments = 4096;

    explicit SegmentStore(size_t maxBytes) : _maxBytes(maxBytes) {}

    // False for a second copy. Throws std::out_of_range for a count or an index that can't be.
    bool Add(const Segment& segment);

    int SegmentsReceivedForId(int segmentationId) const;
    int SegmentsRequiredForId(int segmentationId) const;  // -1 for an unknown id
    bool HasReceivedAllSegments(int segmentationId) const;
    Bytes Reconstruct(int segmentationId) const;

private:
    struct Set {
        int TotalCount = 0;
        size_t Memory = 0;
        std::map<int, Bytes> Slices;
    };

    size_t _maxBytes;
    size_t _memory = 0;
    std::map<int, Set> _sets;
    std::deque<int> _idsByAge;
};

}  // namespace Vantrell::Reliable
