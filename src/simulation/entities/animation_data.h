// What an entity tells its view, which reads it in every displayed frame. No snapshot holds it: a frame that is
// computed again may write it again.
#pragma once

#include <cstdint>
#include <string_view>

namespace Vantrell::Qelm {

class AnimationData {
public:
    enum class DataType { BOOL, FLOAT, TRIGGER };

    struct Data {
        std::string_view Name;
        DataType Type;
        int Hash = 0;       // of the name, computed by the first view that needs it
        int64_t Value = 0;  // 0 or 1, a raw fixed-point number, or at least 1 for a trigger that waits

        void Set(int64_t value) { Value = value; }
    };

    virtual ~AnimationData() = default;
};

class PowerupAnimationData : public AnimationData {
public:
    Data Alive{"Alive", DataType::BOOL};
    Data Trigger{"Trigger", DataType::TRIGGER};
    Data IsDepleted{"IsDepleted", DataType::BOOL};
    Data Active{"Active", DataType::BOOL};
    Data AboutToExpire{"AboutToExpire", DataType::BOOL};
    Data Block{"Block", DataType::TRIGGER};
    Data KilledOnTouch{"KilledOnTouch", DataType::TRIGGER};
    Data WithinChompRange{"WithinChompRange", DataType::TRIGGER};
};

class GameplayEntityAnimationData : public AnimationData {
public:
    Data SpeedPadSlammed{"SlamBounce", DataType::TRIGGER};
    Data SpeedPadTriggered{"Bounce", DataType::TRIGGER};
    Data TriggerTriggered{"Trigger", DataType::TRIGGER};
    Data SlamTrigger{"SlamTrigger", DataType::TRIGGER};
};

class PlayerAnimationData : public AnimationData {
public:
    struct FloatParameters {
        float AimX = 0, AimY = 0, DistanceToFinish = 0, FallDistance = 0, LedgeHeight = 0;
        float NormalizedVelocityX = 0, NormalizedVelocityY = 0, RunningBlend = 0;
        int IdleActionIndex = 0;
    } Floats;

    struct IntegerParameters {
        int RacePosition = 0;
    } Integer;

    struct ToggleParameters {
        bool AbilityHippoBiteLoop = false, ClimbLatch = false, ClimbLeap = false, ClimbRun = false, Death = false;
        bool RaceEnter = false, Hit = false, Idle = false, InAir = false, IsAlive = false, Jump = false;
        bool JumpDouble = false, JumpSlide = false, Land = false, OnGround = false, OnWall = false;
        bool PowerupDropHold = false, PowerupGenericHold = false, PowerupTriggerHold = false, PowerupThrowAim = false;
        bool PowerupShootAim = false, PowerupSwingAim = false, Respawn = false, Running = false, SlopeUphill = false;
        bool SlopeDownhill = false, Vault = false, Win = false;
    } Toggles;

    // Each happens once: the view resets them when it has passed them on.
    struct TriggerParameters {
        bool AbilityHippoTrigger = false, Finish = false, IdleAction = false, StartRun = false, Start = false;
        bool PowerupDrop = false, PowerupEquipIk = false, PowerupGeneric = false, PowerupShoot = false;
        bool PowerupThrow = false, PowerupTrigger = false, PowerupSwing = false, PostGameWin = false;

        void Reset() { *this = {}; }
    } Triggers;
};

}  // namespace Vantrell::Qelm
