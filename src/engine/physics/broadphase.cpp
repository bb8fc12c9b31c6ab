/*
 * Narrows the search for nearby bodies by filing them under the stretches of X that they cover.
 * Insert and GetAll turn an X range into bucket numbers through the same GetBucketRange, so both
 * agree on where a body lies. The buckets hold plain pointers, which must stay valid until Clear.
 */
#include "engine/physics/broadphase.h"

#include <algorithm>

namespace Vantrell::NOX {

// One is added for the last, partly filled stretch: a width of 250 gives 2 + 1 buckets.
NOXBucketContainer::NOXBucketContainer(Fixed minX, Fixed maxX)
    : _buckets(std::max(FixedMath::ToInt((maxX - minX) / BucketSize) + 1, 1)) {
    for (auto& bucket : _buckets) bucket.reserve(64);  // a crowd that moves on allocates nothing
}

void NOXBucketContainer::Clear() {
    for (auto& bucket : _buckets) bucket.clear();
}

void NOXBucketContainer::Insert(Fixed minX, Fixed maxX, NOXBody* body) {
    const auto [first, last] = GetBucketRange(minX, maxX);
    for (int index = first; index <= last; ++index) {
        std::vector<NOXBody*>& bucket = _buckets[index];
        if (std::find(bucket.begin(), bucket.end(), body) == bucket.end()) bucket.push_back(body);
    }
}

NOXBucketContainer::Range NOXBucketContainer::GetBucketRange(Fixed minX, Fixed maxX) const {
    const int end = static_cast<int>(_buckets.size()) - 1;
    const int first = std::clamp(FixedMath::ToInt(minX / BucketSize), 0, end);
    // The lower bound is first, so the range always has at least one bucket. From 150 to 320 it is
    // 1 to 3.
    return {first, std::clamp(FixedMath::ToInt(maxX / BucketSize), first, end)};
}

std::span<NOXBody* const> NOXBucketContainer::GetAllInBucket(int index) const {
    if (index < 0 || index >= std::ssize(_buckets)) return {};
    return _buckets[index];
}

void NOXBucketContainer::GetAll(const BoundingBox2D& box, Fixed margin, const NOXBody* ignoreBody,
                                std::vector<NOXBody*>& target) const {
    // The margin widens only the choice of buckets; the overlap test below uses the box as given.
    const auto [first, last] = GetBucketRange(box.xMin - margin, box.xMax + margin);
    for (int index = first; index <= last; ++index) {
        for (NOXBody* body : GetAllInBucket(index)) {
            if (body != ignoreBody && BoundingBox2D::HasOverlap(box, body->GetBoundingBox())) target.push_back(body);
        }
    }
}

}  // namespace Vantrell::NOX
