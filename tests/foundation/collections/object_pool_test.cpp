/*
 * Checks that a released object waits under its dynamic type and comes back, reset, to the next
 * caller who asks for that type. The pools are reached through static calls, so they are shared
 * state, and the tests stay apart by using local types of their own.
 */
#include "foundation/collections/object_pool.h"

#include <gtest/gtest.h>

namespace Vantrell::Utils::Pooling {

namespace {

struct FrameNote : IPoolable {
    void OnRelease() override { ++releases; }
    void OnReset() override { ++resets; }
    int releases = 0;
    int resets = 0;
};

TEST(ObjectPool, HandsAReleasedObjectOutAgainByItsRealType) {
    struct Hit : FrameNote {};
    struct Block : FrameNote {};

    auto hit = ObjectPoolCs::Get<Hit>();
    EXPECT_EQ(hit->resets, 0);
    const Hit* const first = hit.get();

    // Through this base pointer the static type is FrameNote, yet the object must wait as a Hit.
    std::unique_ptr<FrameNote> note = std::move(hit);
    ObjectPoolCs::Release(std::move(note));
    ObjectPoolCs::Release(std::move(note));  // nothing is left to release

    EXPECT_EQ(ObjectPoolCs::TryGet<FrameNote>(), nullptr);
    EXPECT_EQ(ObjectPoolCs::TryGet<Block>(), nullptr);
    hit = ObjectPoolCs::Get<Hit>();
    EXPECT_EQ(hit.get(), first);
    EXPECT_EQ(hit->releases, 1);
    EXPECT_EQ(hit->resets, 1);
    EXPECT_EQ(ObjectPoolCs::TryGet<Hit>(), nullptr);
}

TEST(ObjectPool, BuildsObjectsAheadOrWhenNoneIsWaiting) {
    struct Numbered : FrameNote {
        explicit Numbered(int number) : number(number) {}
        int number;
    };
    int built = 0;
    const auto build = [&] { return std::make_unique<Numbered>(++built); };

    ObjectPoolCs::Pool<Numbered>(2, build);
    EXPECT_EQ(built, 2);
    // The last one built comes first, 2 and then 1. Neither is released again, so the third call
    // finds none waiting and builds number 3.
    EXPECT_EQ(ObjectPoolCs::Get<Numbered>(build)->number, 2);
    EXPECT_EQ(ObjectPoolCs::Get<Numbered>(build)->number, 1);
    EXPECT_EQ(ObjectPoolCs::Get<Numbered>(build)->number, 3);
}

}  // namespace

}  // namespace Vantrell::Utils::Pooling
