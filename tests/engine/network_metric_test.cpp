/*
 * Checks a store that makes a record for a frame only on request and keeps one update per entity
 * in it.
 */
#include "engine/network_metric.h"

#include <gtest/gtest.h>

namespace Vantrell::NOX {

namespace {

TEST(NetworkMetric, KeepsAnEntitysFirstUpdateOfAFrameUnlessItIsToBeReplaced) {
    NetworkMetric<int> metric;
    EXPECT_EQ(metric.GetMetric(10, false), nullptr);
    FrameDataMetric<int>& frame = *metric.GetMetric(10, true);
    EXPECT_EQ(metric.GetMetric(10, false), &frame);
    // An older frame must not lower the highest one, nor move the record that the reference above
    // points to, as it is used below.
    metric.GetMetric(5, true);
    EXPECT_EQ(metric.GetMaxFrame(), 10);

    StateMetric<int> update;
    update.Id = 3;
    update.Bits = 40;
    frame.AddStateMetric(update, false);
    update.Bits = 50;
    frame.AddStateMetric(update, false);
    EXPECT_EQ(frame.GetEntityData(3)->Bits, 40);
    frame.AddStateMetric(update, true);
    EXPECT_EQ(frame.GetEntityData(3)->Bits, 50);
    EXPECT_EQ(frame.GetEntityData(4), nullptr);
    EXPECT_EQ(frame.GetAllEntitiesUpdatedThisFrame().size(), 1u);
}

}  // namespace

}  // namespace Vantrell::NOX
