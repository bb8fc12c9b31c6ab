// What each kind of status effect does to a runner. Mods and most flags start every frame neutral, so an effect sets
// them again for as long as it acts, and several effects combine in the order of the runner's list.
#pragma once

namespace Vantrell::Qelm {

class PlayerEntity;
struct StatusEffectConfig;

// One effect on one runner in one frame. Without the parameters of its kind it does nothing.
struct EffectAtWork {
    const StatusEffectConfig& Config;
    PlayerEntity& Player;
    int Offset;

    void OnCreated() const;     // at the end of the frame in which it was given, delayed or not
    void OnPreUpdate() const;   // for what the runner's main pass reads
    void OnUpdate() const;      // for what turns into velocity in the runner's last pass
    void OnPostUpdate() const;  // after the runner has moved
    void OnEnded() const;       // expired, cancelled or replaced
};

}  // namespace Vantrell::Qelm
