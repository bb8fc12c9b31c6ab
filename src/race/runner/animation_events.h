// What a runner's motions bring about besides poses: effects that its clips call for, and the sounds of its feet.
#pragma once

#include "platform/objects/component.h"
#include "race/effects/frame_stamp.h"

namespace Vantrell::Game {

class Player;

// Beside a racer's animator. Animals of the menus have none, so the same calls do nothing there.
class PlayerAnimationEvents final : public Component {
public:
    static const ObjectType<PlayerAnimationEvents> Type;

    void Spawn(Ref<SceneObject> pattern);  // beside the animal, unless that is dead or a rival in stealth
};

// Below a runner's view.
class RunnerSounds final : public Component {
public:
    static const ObjectType<RunnerSounds> Type;

private:
    void OnStart() override;
    void OnLateFrame() override;
    void PlayJumpSound(std::string_view tag, int stamp, FrameStamp& heard);
    void Play(std::string_view tag);

    Ref<Player> _player;
    FrameStamp _heardJump, _heardDoubleJump, _heardLeap;
    bool _isLanding = false;
};

}  // namespace Vantrell::Game
