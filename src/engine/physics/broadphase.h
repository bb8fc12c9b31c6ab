// Bodies sorted into buckets of 100 units along X: tracks run from left to right.
// The order within a bucket, and of the buckets, decides the order in which contacts are found.
#pragma once

#include <span>
#include <vector>

#include "engine/physics/body.h"

namespace Vantrell::NOX {

class NOXBucketContainer {
public:
    static constexpr Fixed BucketSize = FixedMath::Create(100);

    struct Range {
        int first;
        int last;  // included
    };

    // Everything left of X = 0 shares bucket 0, everything beyond the last bucket lies in it.
    NOXBucketContainer(Fixed minX, Fixed maxX);

    void Clear();
    void Insert(Fixed minX, Fixed maxX, NOXBody* body);
    Range GetBucketRange(Fixed minX, Fixed maxX) const;
    std::span<NOXBody* const> GetAllInBucket(int index) const;  // nothing for a bucket that isn't there

    // Appends the bodies whose box meets this one, out of the buckets within a margin of it. A body that lies in
    // several of these buckets comes several times, and is then hit several times.
    void GetAll(const BoundingBox2D& box, Fixed margin, const NOXBody* ignoreBody, std::vector<NOXBody*>& target) const;

private:
    std::vector<std::vector<NOXBody*>> _buckets;  // without doubles
};

}  // namespace Vantrell::NOX
