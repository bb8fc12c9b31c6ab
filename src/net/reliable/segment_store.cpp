/*
 * Files slices by id and index and joins them on request. Add checks a segment, keeps a copy of
 * its slice and counts its memory; callers then ask HasReceivedAllSegments before Reconstruct,
 * which doesn't look for gaps itself.
 */
#include "net/reliable/segment_store.h"

#include <stdexcept>

#include "foundation/format.h"

namespace Vantrell::Reliable {

bool SegmentStore::Add(const Segment& segment) {
    const auto known = _sets.find(segment.Id);
    const int totalCount = known == _sets.end() ? segment.TotalCount : known->second.TotalCount;
    // Checked before anything is stored, so a bad segment leaves no set behind.
    if (segment.TotalCount < 1 || segment.TotalCount > MaxSegments || segment.Index < 0 ||
        segment.Index >= totalCount) {
        throw std::out_of_range(Format("There is no segment {0} of {1}", segment.Index, segment.TotalCount));
    }

    if (known == _sets.end()) _idsByAge.push_back(segment.Id);
    Set& set = _sets[segment.Id];
    set.TotalCount = totalCount;
    if (!set.Slices.try_emplace(segment.Index, segment.Slice.begin(), segment.Slice.end()).second) return false;

    constexpr size_t bookkeeping = 200;
    set.Memory += bookkeeping + segment.Slice.size();
    _memory += bookkeeping + segment.Slice.size();
    // This may drop the very set just added to, so the reference must not be used after the loop.
    for (; _memory > _maxBytes; _idsByAge.pop_front()) _memory -= _sets.extract(_idsByAge.front()).mapped().Memory;
    return true;
}

int SegmentStore::SegmentsReceivedForId(int segmentationId) const {
    const auto set = _sets.find(segmentationId);
    return set == _sets.end() ? 0 : static_cast<int>(set->second.Slices.size());
}

int SegmentStore::SegmentsRequiredForId(int segmentationId) const {
    const auto set = _sets.find(segmentationId);
    return set == _sets.end() ? -1 : set->second.TotalCount;
}

bool SegmentStore::HasReceivedAllSegments(int segmentationId) const {
    // An unknown or dropped id compares 0 with -1 and so is never complete.
    return SegmentsReceivedForId(segmentationId) == SegmentsRequiredForId(segmentationId);
}

Bytes SegmentStore::Reconstruct(int segmentationId) const {
    Bytes whole;
    // The map iterates by index, whatever the order of arrival.
    for (const auto& [index, slice] : _sets.at(segmentationId).Slices) {
        whole.insert(whole.end(), slice.begin(), slice.end());
    }
    return whole;
}

}  // namespace Vantrell::Reliable
