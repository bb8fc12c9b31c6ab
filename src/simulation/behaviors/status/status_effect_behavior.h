// Runs the status effects that a runner's snapshot lists, and ends them when their time is up or an event cancels them.
// An entry with a delay of D and a duration of N, made in frame c, acts in the frames c + D to c + D + N - 1.
#pragma once

#include <bitset>

#include "simulation/behaviors/behavior.h"

namespace Vantrell::Qelm {

struct EffectAtWork;
struct StatusEffectConfig;
struct StatusEffectState;

class StatusEffectBehavior final : public RunnerBehavior {
public:
    using RunnerBehavior::RunnerBehavior;

    void PreFixedUpdate(int offset, bool inRewind, Fixed physicsStep, const QelmConfig& config) override;
    void FixedUpdate(int offset, bool inRewind) override;
    void PostFixedUpdate(int offset, bool inRewind) override;
    void OnGameplayEvent(GameplayEvents events, int offset, const EventParameter& parameter) override;

private:
    StatusEffectState& ListAt(int offset) const;
    const StatusEffectConfig* ConfigOf(int id);  // null when a server names an effect that this client lacks
    bool IsFirstComplaintAbout(int id);

    void EndReplacedEffects(int offset);
    void TellActiveEffects(int offset, void (EffectAtWork::*hook)() const);
    void BeginNewAndEndExpiredEffects(int offset);
    bool CanBegin(const StatusEffectConfig& config, int offset);
    void End(const StatusEffectConfig& config, int index, int offset);

    std::bitset<256> _reportedIds;  // only keeps the log short
};

}  // namespace Vantrell::Qelm
