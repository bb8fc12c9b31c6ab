// Level objects for tests, on a flat track. Runners stand still during the countdown while objects work, so a test can
// put them where it needs them, frame by frame.
#pragma once

#include <gtest/gtest.h>

#include "support/test_race.h"

namespace Vantrell::Qelm {

// A solid box with its bottom's middle at (x, y).
inline TerrainChunk Block(double x, double y = 0, double width = 4, double height = 2) {
    TerrainChunk chunk;
    const double left = x - width / 2, right = x + width / 2;
    chunk.points = {Units(left, y), Units(right, y), Units(right, y + height), Units(left, y + height)};
    chunk.center = Units(x, y + height / 2);
    return chunk;
}

inline TerrainChunk Passable(TerrainChunk chunk) {
    chunk.AI = chunk.AllowJump = chunk.AllowPowerup = true;
    return chunk;
}

inline TerrainChunk Trigger(double x, ETriggerType type, std::vector<int> targets = {}) {
    TerrainChunk chunk = Block(x);
    chunk.trigger = true;
    chunk.triggerType = type;
    chunk.toTigger = std::move(targets);
    return chunk;
}

// Activates these objects in frame 1.
inline TerrainChunk Starter(std::vector<int> targets) {
    return Trigger(-20, ETriggerType::ON_START, std::move(targets));
}

// An object's id is its index. The race ends with a check that rollbacks change nothing in it.
class ObjectRace : public TestRace {
public:
    ObjectRace(std::vector<TerrainChunk> objects, TestRaceSetup setup = {})
        : TestRace(With(std::move(objects), std::move(setup))) {}
    ~ObjectRace() {
        if (!IsRepeatable) return;
        EXPECT_EQ(CheckRollbacks({.every = Frame() < 100 ? 1 : 3, .from = std::max(1, Frame() - 150)}).difference, "");
    }

    GameplayEntity& Object(int id = 0) { return *Session().GameplayEntities.at(id); }
    GameplayState& ObjectState(int id = 0) { return Object(id).GetGameplayState(0); }

    // Puts the runner on the ground there, and steps one frame.
    void Visit(double x, int runner = 0) {
        Place(runner, Units(x, 0.7));
        Step();
    }
    // Starts the race, with the runner high above a place and slamming down.
    void SlamOnto(double x, double y = 0) {
        SkipCountdown();
        Place(0, Units(x, y + 8));
        Step(2);
        Press(0, {.SlamButton = true});
    }

    bool IsRepeatable = true;  // by a replay, which has no local runner

private:
    static TestRaceSetup With(std::vector<TerrainChunk> objects, TestRaceSetup setup) {
        for (size_t i = 0; i < objects.size(); ++i) objects[i].id = static_cast<int>(i);
        setup.map.GameplayObjects = std::move(objects);
        return setup;
    }
};

}  // namespace Vantrell::Qelm
