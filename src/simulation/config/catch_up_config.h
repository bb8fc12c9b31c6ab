// Helps those who trail and holds the leader back. For each runner and frame one threshold applies: the leader's by its
// lead over the next runner, everybody else's by the distance to the leader. The choice follows from the snapshots
// alone, so there is nothing to roll back.
#pragma once

#include <optional>
#include <span>
#include <vector>

#include "engine/fixed_math.h"
#include "foundation/json/fields.h"

namespace Vantrell::Qelm {

class PlayerEntity;
class QelmSession;
enum class Effect;
struct StatusEffectConfig;

struct CatchUpConfig {
    struct Threshold {
        static const Threshold Default;     // where no listed one applies
        static const Threshold Onboarding;  // in the tutorial, where abilities don't charge by themselves

        NOX::Fixed Distance;  // it applies from here on
        NOX::Fixed Acceleration = NOX::FixedMath::One;
        NOX::Fixed EffectTimer = NOX::FixedMath::One;  // on the time of effects and of a respawn, and on forces
        NOX::Fixed ActiveAbilityCharge = NOX::FixedMath::One;
        NOX::Fixed PassiveAbilityCharge = NOX::FixedMath::One;

        static constexpr auto Fields() {
            return FieldList(Field<&Threshold::Distance>(), Field<&Threshold::Acceleration>(),
                             Field<&Threshold::EffectTimer>(), Field<&Threshold::ActiveAbilityCharge>(),
                             Field<&Threshold::PassiveAbilityCharge>());
        }
    };

    template <class Key>
    struct RatioFor {
        Key Effect{};
        NOX::Fixed Ratio = NOX::FixedMath::One;

        static constexpr auto Fields() { return FieldList(Field<&RatioFor::Effect>(), Field<&RatioFor::Ratio>()); }
    };
    using EffectRatio = RatioFor<Effect>;       // for all effects of a kind
    using SpecificEffectRatio = RatioFor<int>;  // for the effect with this id

    // What a threshold's EffectTimer applies to, and by which share.
    struct EffectTimerProperties {
        // Nothing for an effect that keeps its duration. Its kind counts before its id.
        std::optional<NOX::Fixed> AffectsStatusEffect(const StatusEffectConfig& effect) const;

        NOX::Fixed ForceRatio = NOX::FixedMath::One;
        std::vector<EffectRatio> AffectedStatusEffectsToRatios;
        std::vector<SpecificEffectRatio> SpecificEffects;
        std::vector<int> ExcludedEffects;

        static constexpr auto Fields() {
            using Self = EffectTimerProperties;
            return FieldList(Field<&Self::ForceRatio>(), Field<&Self::AffectedStatusEffectsToRatios>(),
                             Field<&Self::SpecificEffects>(), Field<&Self::ExcludedEffects>());
        }
    };

    const Threshold& GetActiveThreshold(const PlayerEntity& player, const QelmSession& session, int offset) const;
    // The best placed runner that still races, unless it is the fourth; else null.
    static const PlayerEntity* DetermineActingLeader(const QelmSession& session, int offset);
    // The last of the list that the distance reaches.
    static const Threshold& GetThreshold(NOX::Fixed distance, std::span<const Threshold> thresholds);

    std::vector<Threshold> Leader;
    std::vector<Threshold> BehindLeader;
    EffectTimerProperties EffectTimer;

    static constexpr auto Fields() {
        return FieldList(Field<&CatchUpConfig::Leader>(), Field<&CatchUpConfig::BehindLeader>(),
                         Field<&CatchUpConfig::EffectTimer>());
    }
};

}  // namespace Vantrell::Qelm
