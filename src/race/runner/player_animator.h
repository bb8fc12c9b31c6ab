// Stands between what is written about a runner (animation_writer.h) and the animator of its animal, which plays the
// controller "Race/Runner": in each displayed frame it copies the parameters and weights the layers.
#pragma once

#include "platform/animation/animator.h"
#include "simulation/entities/animation_data.h"

namespace Vantrell::Game {

class Player;

struct PlayerAnimatorController {
    struct Layers {
        enum { BaseLayer, FullBody, UpperBody, TorsoHeadAdditive, HeadAbility, ScaleSizeLayer, Eyes, Hip };
    };
    // Those that others than the copy set or read; the controllers of the menus have the last three too.
    struct Hashes {
        struct Parameters {
            struct Toggle {
                static constexpr AnimationName Freeze = "Freeze", WinPose_ReturnToIdle = "WinPose_ReturnToIdle";
            };
            struct Trigger {
                static constexpr AnimationName PostGameWin = "PostGame_Win", PostGameLose = "PostGame_Lose";
            };
        };
    };
    struct Parameter {
        AnimationName Name;
        float (*Read)(const Qelm::PlayerAnimationData&) = nullptr;  // none: it isn't copied
    };
    static constexpr std::string_view DontWeightState = "Default";

    static std::span<const Parameter> GetParameters();
    // Triggers are used up: one that was written once is set in this update and reset in the next.
    static void Update(Qelm::PlayerAnimationData& data, Animator& animator);
};

class PlayerAnimator final : public Component {
public:
    static const ObjectType<PlayerAnimator> Type;

    void Initialize(Player* player, Animator& animator);
    Animator* GetBaseAnimator() const { return _animator; }

    // For a scrub bar over the last three seconds, where recording is allowed. 0 is the oldest pose and 1 the newest.
    void OnTimeLinePress(float share);
    void OnTimeLineDrag(float share);
    void OnTimeLineRelease();

private:
    void OnStart() override;
    void OnFrame() override;

    bool _selfInitialize = false;  // with the first animator of its object or below
    bool _allowRecording = false;

    Ref<Player> _player;
    Ref<Animator> _animator;
};

}  // namespace Vantrell::Game
