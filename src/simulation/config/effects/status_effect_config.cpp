/*
 * Works out what a status effect record implies: its strength at a given frame, the shares that
 * follow from one authored value, and whether it can act. The queries on StatusEffectConfig go
 * through VisitKind, which does nothing when the parameters of its Type are absent, so each sets
 * its answer for that case beforehand. KindName searches the field list instead and needs no
 * parameters.
 */
#include "simulation/config/effects/status_effect_config.h"

#include <concepts>

namespace Vantrell::Qelm {

using namespace NOX::FixedMath;

namespace {

std::string_view KindName(Effect type) {
    std::string_view name = "None";
    StatusEffectConfig::KindFields()([&]<class Kind>(const KeyedField<StatusEffectConfig, std::optional<Kind>>& field) {
        if (Kind::Code == type) name = field.key;
    });
    return name;
}

}  // namespace

// With neutral 1, value 2 and an OverTimeDuration of 10, growth reaches 1.5 after 5 frames; fading
// with a DecreaseDelay of 20 is at 1.5 after 25. The duration is a divisor, hence the check for 0
// in FindFault.
Fixed EffectKinds::DurationEffect::Get(Fixed value, Fixed neutral, int framesActive) const {
    switch (OverTime) {
        case Mode::IncreaseOverTime:
            return Lerp(neutral, value, Create(framesActive, OverTimeDuration));
        case Mode::DecreaseOverTime:
            return Lerp(value, neutral, Create(int64_t{framesActive} - DecreaseDelay, OverTimeDuration));
        default:
            return value;
    }
}

void EffectKinds::Slow::FillDerivedFields() {
    // Clamped before it is shared out: 1.5 counts as 1, so climbing loses half at most, while 0.4
    // takes 0.4 of top speed and 0.2 of climbing.
    SlowValue = Clamp01(SlowValue);
    AccelerationPercentage = InitialXVelocityMultiplier = TopSpeedPercentage = SlowValue;
    ClimbLeapPercentage = ClimbPercentage = SlowValue * Half;
}

bool StatusEffectConfig::AllowDuplicates() const {
    bool allowed = true;
    VisitKind([&](const auto& kind) { allowed = kind.AllowDuplicates; });
    return allowed;
}

std::string StatusEffectConfig::FindFault() const {
    using EffectKinds::DurationEffect;
    std::string fault;
    VisitKind([&]<class Kind>(const Kind& kind) {
        // Other kinds have no OverTime, so this body must not be compiled for them.
        if constexpr (std::derived_from<Kind, DurationEffect>) {
            if (kind.OverTime < DurationEffect::Mode::None || kind.OverTime > DurationEffect::Mode::DecreaseOverTime) {
                fault = Format("Unhandled Duration Effect Mode {0} selected!", static_cast<int>(kind.OverTime));
            } else if (kind.OverTime != DurationEffect::Mode::None && kind.OverTimeDuration == 0) {
                fault =
                    Format("The {0} Status Effect [{1}] is being applied over time but it's duration is set to zero.",
                           KindName(Type), Id);
            }
        }
    });
    return fault;
}

std::string StatusEffectConfig::ToString() const { return Format("[{0}] {1} - {2}", Id, DisplayName, KindName(Type)); }

}  // namespace Vantrell::Qelm
