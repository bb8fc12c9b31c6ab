// Runs the status effects that a runner's snapshot lists, and ends them when their time is up or an event cancels them.
// An entry with a delay of D and a duration of N, made in frame c, acts in the frames c + D to c + D + N - 1.
#pragma once

#include <bitset>

#include "simulation/behaviors/behavior.h"

namespace Vantrell::Qelm {

struct StatusEffectConfig;
struct StatusEffectState;

class StatusEffectBehavior final : public EntityBehavior {
public:
    StatusEffectBehavior(PlayerEntity& player, QelmSession& session);

    void PreFixedUpdate(int offset, bool inRewind, Fixed physicsStep, const QelmConfig& config) override;
    void FixedUpdate(int offset, bool inRewind) override;
    void PostFixedUpdate(int offset, bool inRewind) override;
    void OnGameplayEvent(GameplayEvents events, int offset, const EventParameter& parameter) override;

private:
    const StatusEffectConfig* ConfigAt(const StatusEffectState& list, int index);  // null for an unknown id
    void EndReplacedEffects(int offset);
    void BeginNewAndEndExpiredEffects(int offset);
    bool CanBegin(const StatusEffectConfig& config, int offset) const;
    void EachEffectAtWork(int offset, auto hook);

    PlayerEntity& _player;
    std::bitset<256> _reportedIds;  // only keeps the log short
};

}  // namespace Vantrell::Qelm
