/*
 * Chooses the catch-up threshold of a runner from race positions and X distances, and looks up by
 * which share an effect's time is scaled. GetActiveThreshold finds the acting leader, measures a
 * distance and lets GetThreshold search the matching list. The results are references into the
 * config's lists or to the static thresholds, so those lists must not change while one is held.
 */
#include "simulation/config/catch_up_config.h"

#include <algorithm>

#include "simulation/config/effects/status_effect_config.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

const CatchUpConfig::Threshold CatchUpConfig::Threshold::Default{};
const CatchUpConfig::Threshold CatchUpConfig::Threshold::Onboarding{.Distance = 0, .PassiveAbilityCharge = 0};

std::optional<Fixed> CatchUpConfig::EffectTimerProperties::AffectsStatusEffect(const StatusEffectConfig& effect) const {
    // Exclusion beats both lists below; within a list the first match wins.
    if (std::ranges::count(ExcludedEffects, effect.Id) > 0) return std::nullopt;
    for (const EffectRatio& entry : AffectedStatusEffectsToRatios) {
        if (entry.Effect == effect.Type) return entry.Ratio;
    }
    for (const SpecificEffectRatio& entry : SpecificEffects) {
        if (entry.Effect == effect.Id) return entry.Ratio;
    }
    return std::nullopt;
}

const CatchUpConfig::Threshold& CatchUpConfig::GetActiveThreshold(const PlayerEntity& player,
                                                                  const QelmSession& session, int offset) const {
    if (session.Onboarding) return Threshold::Onboarding;
    const Fixed x = player.GetPosition(offset).X;
    const PlayerEntity* leader = DetermineActingLeader(session, offset);
    if (leader && leader != &player) return GetThreshold(leader->GetPosition(offset).X - x, BehindLeader);

    // Reached by the leader itself, and by everybody when there is no acting leader. A runner with
    // nobody placed after it is treated as trailing by 0.
    const PlayerEntity* next = session.GetPlayerByRacePosition(player.GetRacePosition(offset) + 1, offset);
    return next ? GetThreshold(x - next->GetPosition(offset).X, Leader) : GetThreshold(0, BehindLeader);
}

const PlayerEntity* CatchUpConfig::DetermineActingLeader(const QelmSession& session, int offset) {
    const PlayerEntity* leader = nullptr;
    // The test below skips positions equal to this, so a runner in that place never becomes
    // leader. On equal positions the first in the list stays.
    int best = QelmSession::MaxNumberOfPlayers;
    for (const PlayerEntity* player : session.GetAllPlayers()) {
        const PlayerState& state = player->GetPlayerState(offset);
        if (state.FinishedRace || state.RacePosition >= best) continue;
        leader = player;
        best = state.RacePosition;
    }
    return leader;
}

const CatchUpConfig::Threshold& CatchUpConfig::GetThreshold(Fixed distance, std::span<const Threshold> thresholds) {
    // Searching from the back needs a list sorted by rising Distance: with 0, 10 and 25, a
    // distance of 12 gives the entry at 10. An empty list, or a distance below every entry, gives
    // Default.
    for (size_t i = thresholds.size(); i-- > 0;) {
        if (thresholds[i].Distance <= distance) return thresholds[i];
    }
    return Threshold::Default;
}

}  // namespace Vantrell::Qelm
