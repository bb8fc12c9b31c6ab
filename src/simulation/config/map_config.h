// A track as its file describes it: the outlines of the ground, start and finish, powerup boxes and level objects.
// Entity ids follow from the order of the lists, boxes first, so that order is part of the race. Places are in world
// coordinates and times in frames.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/vectors.h"
#include "foundation/json/fields.h"

namespace Vantrell::Qelm {

using NOX::Fixed;
using NOX::Vector2D;

class QelmSession;
class QelmTerrain;
enum class BotDifficultySetting;

enum class ChunkType { Unknown, Jelly, Mushroom, SpeedPad };
enum class ETriggerType { SINGLE_TOUCH, SINGLE_USE, ALWAYS, REUSE_AFTER_DURATION, TOGGLE, ON_START };
// What a platform does at its last point. Any other number is a Cycle, which may rest at the first point.
enum class MovementLoop { Stop, Loop, Cycle };
// Whether a pad adds to a velocity or sets it. Any other number adds.
enum class PadForce { Additive, Absolute };

struct MovementPoint {
    Vector2D Point;
    int FrameWait = 0;  // at this point
    int Duration = 0;   // of the way to this point
    bool ScreenShake = false;

    static constexpr auto Fields() {
        return FieldList(Field<&MovementPoint::Point>(), Field<&MovementPoint::FrameWait>(),
                         Field<&MovementPoint::Duration>(), Field<&MovementPoint::ScreenShake>());
    }
};

struct AIVolumePerDifficulty {
    BotDifficultySetting BotDifficulty{};
    Fixed Perc;  // 1.0 is always

    static constexpr auto Fields() {
        return FieldList(Field<&AIVolumePerDifficulty::BotDifficulty>(), Field<&AIVolumePerDifficulty::Perc>());
    }
};

// A piece of ground, of which only the outline counts, or a level object, whose flags choose its behaviours.
struct TerrainChunk {
    static constexpr int MaxMovementPoints = 16;  // their indices travel in 4 bits

    bool IsSensor() const { return trigger || kill || slam || AI; }
    // Null when there is none.
    const AIVolumePerDifficulty* GetAIVolumeJumpSettingForDifficulty(BotDifficultySetting difficulty) const;
    const AIVolumePerDifficulty* GetAIVolumeSlamSettingForDifficulty(BotDifficultySetting difficulty) const;

    std::vector<Vector2D> points;
    bool closed = false;
    int fillMode = 0;  // how it is drawn

    int id = 0;  // by which other objects of the map name it
    Vector2D center;
    int delay = 0;              // from being set off to being active
    int duration = 0;           // of being active; pads and teleporters with 0 always are
    std::vector<int> toTigger;  // the objects that it sets off; files spell it so

    bool trigger = false;
    ETriggerType triggerType = ETriggerType::SINGLE_TOUCH;
    bool slam = false;

    bool kill = false;
    bool Crush = false;
    int CrusherGameplayObjectId = 0;
    Vector2D respawn;  // where the victims of both come back

    Vector2D teleport;     // zero: it is no teleporter
    bool looping = false;  // it takes the whole race along

    std::optional<std::vector<MovementPoint>> MovementPoints;
    MovementLoop MovementLoopHandling = MovementLoop::Stop;
    bool movementDoneDeactivate = false;

    ChunkType Type = ChunkType::Unknown;
    Vector2D speedBoost;
    Vector2D speedBoostSlam;
    Vector2D speedPadBoostAdded;
    Vector2D speedPadBoostMin;  // of the limits only X counts
    Vector2D speedPadBoostMax;
    PadForce SpeedPadForceTypeHorizontal = PadForce::Additive;
    PadForce SpeedPadForceTypeVertical = PadForce::Additive;
    bool TriggerHitAnimation = false;
    int VelocityTakeOverDuration = 0;

    // Editors keep these with a pad; no race reads them.
    Vector2D speedBoostMin;
    Vector2D speedBoostMax;
    float speedBoostMultiply = 0;
    Fixed speedBoostFreq;
    Vector2D speedPadBoost;
    bool SignAdditiveHorizontalVelocity = false;

    bool AI = false;
    bool AllowJump = false;
    bool AllowPowerup = false;
    std::vector<AIVolumePerDifficulty> SlamPercentages;
    std::vector<AIVolumePerDifficulty> JumpPercentages;

    bool FadeAway = false;
    int FadeOutTime = 0;
    int RespawningTime = 0;  // how long it is gone
    int TimeToRespawn = 0;   // how long it fades in; of a crush volume: how long its victims are dead

    static constexpr auto Fields() {
        using Self = TerrainChunk;
        return FieldList(Field<&Self::id>(), Field<&Self::closed>(), Field<&Self::fillMode>(), Field<&Self::center>(),
                         Field<&Self::points>(), Field<&Self::delay>(), Field<&Self::duration>(),
                         Field<&Self::toTigger>(), Field<&Self::trigger>(), Field<&Self::triggerType>(),
                         Field<&Self::slam>(), Field<&Self::kill>(), Field<&Self::Crush>(),
                         Field<&Self::CrusherGameplayObjectId>(), Field<&Self::respawn>(), Field<&Self::teleport>(),
                         Field<&Self::looping>(), Field<&Self::MovementPoints>(), Field<&Self::MovementLoopHandling>(),
                         Field<&Self::movementDoneDeactivate>(), Field<&Self::Type>(), Field<&Self::speedBoost>(),
                         Field<&Self::speedBoostSlam>(), Field<&Self::speedPadBoostAdded>(),
                         Field<&Self::speedPadBoostMin>(), Field<&Self::speedPadBoostMax>(),
                         Field<&Self::SpeedPadForceTypeHorizontal>(), Field<&Self::SpeedPadForceTypeVertical>(),
                         Field<&Self::TriggerHitAnimation>(), Field<&Self::VelocityTakeOverDuration>(),
                         Field<&Self::speedBoostMin>(), Field<&Self::speedBoostMax>(),
                         Field<&Self::speedBoostMultiply>(), Field<&Self::speedBoostFreq>(),
                         Field<&Self::speedPadBoost>(), Field<&Self::SignAdditiveHorizontalVelocity>(),
                         Field<&Self::AI>(), Field<&Self::AllowJump>(), Field<&Self::AllowPowerup>(),
                         Field<&Self::SlamPercentages>(), Field<&Self::JumpPercentages>(), Field<&Self::FadeAway>(),
                         Field<&Self::FadeOutTime>(), Field<&Self::RespawningTime>(), Field<&Self::TimeToRespawn>());
    }
};

struct MapConfig {
    std::string FindFault() const;  // the field that no race could run with, and why; empty when there is none
    void CreateSharedColliders();   // anew from Terrains; QelmConfig::SetMap does it

    std::vector<TerrainChunk> Terrains;
    Vector2D StartPosition;   // of the first slot; the others lie to its left
    Vector2D FinishPosition;  // a runner finishes at its X
    Fixed FallThroughTeleportLineY;
    std::vector<Vector2D> PowerupBoxes;
    std::vector<TerrainChunk> GameplayObjects;

    static constexpr auto Fields() {
        return FieldList(Field<&MapConfig::StartPosition>(), Field<&MapConfig::FinishPosition>(),
                         Field<&MapConfig::FallThroughTeleportLineY>(), Field<&MapConfig::Terrains>(),
                         Field<&MapConfig::PowerupBoxes>(), Field<&MapConfig::GameplayObjects>());
    }

private:
    friend class MapConfigBuilder;
    std::vector<std::shared_ptr<QelmTerrain>> _sharedTerrains;  // in the worlds of all races on this map
};

// Puts a map into a session that is being built, and queues an event for each thing that it adds.
class MapConfigBuilder {
public:
    static void CreateTerrain(const MapConfig& map, QelmSession& session);
    static void CreateStaticGameplay(const MapConfig& map, QelmSession& session);  // boxes, then level objects
};

}  // namespace Vantrell::Qelm
