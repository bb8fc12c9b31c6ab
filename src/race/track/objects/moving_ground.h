// Ground that doesn't stay: islands that travel along a path, and clouds that crumble under a runner.
#pragma once

#include "race/track/objects/gameplay_actor.h"

namespace Vantrell::Game {

class GameplayMove final : public GameplayActor {
public:
    static const ObjectType<GameplayMove> Type;

    enum class MovementType { Point, Path };
    friend constexpr auto DeclaredNames(MovementType) {
        return std::array{std::pair{MovementType::Point, "Point"}, std::pair{MovementType::Path, "Path"}};
    }
    enum class LoopHandling { None, Loop, Invert };  // Invert goes back the way that it came
    friend constexpr auto DeclaredNames(LoopHandling) {
        using enum LoopHandling;
        return std::array{std::pair{None, "None"}, std::pair{Loop, "Loop"}, std::pair{Invert, "Invert"}};
    }

    struct Point {
        int Duration = 5;   // frames of the way there
        int FrameWait = 3;  // and of the rest
        Vector2 Position;   // from where the object is placed
        bool ScreenShake = false;
        static constexpr auto Fields();
    };
    struct MovementData {
        MovementType Type = MovementType::Point;
        GameplayMove::Point Point{.Position = {0, -5}};  // the way leads there from the object's own place
        std::vector<GameplayMove::Point> Points;         // of a path
        GameplayMove::LoopHandling LoopHandling{};
        bool DeactivateOnEnd = false;
        static constexpr auto Fields();
    };
    // It trembles for so many frames before it sets out.
    struct Anticipation {
        int FrameDuration = 0;
        float Magnitude = 0.125f;
        Vector2 Axis{1, 1};
        static constexpr auto Fields();
    };

    MovementData Movement;

    void Describe(Qelm::TerrainChunk& record, Export& track) const override;

private:
    void React() override;

    Anticipation _anticipation;
    int _heardTriggerFrame = 1;  // what starts with the race makes no sound of it
    int _shownIndex = 0;
    bool _hasLanded = false;
};

class FadeAwayPlatform final : public GameplayActor {
public:
    static const ObjectType<FadeAwayPlatform> Type;

    // Frames, in their order: it still holds, it is gone, it comes back.
    int FadeOutTime = 30, RespawningTime = 30, TimeToRespawn = 30;

    void Describe(Qelm::TerrainChunk& record, Export& track) const override;

private:
    void React() override;

    Qelm::GameplayEntity::FadeStatus _shown{};
};

}  // namespace Vantrell::Game
