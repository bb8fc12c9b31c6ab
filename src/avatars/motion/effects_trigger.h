// Starts and stops the particles of an animal, or of something that it wears, by the parameters of its animator:
//   {"component": "EffectsTrigger", "Setups": [{"ParticleSystems": ["#sparks"], "ConditionLists": [
//       {"Type": "Play", "Conditions": [{"Name": "RunningBlend", "Comparison": "Greater", "Value": 0.5}]},
//       {"Type": "Stop", "Conditions": [{"Name": "OnGround", "Value": 0}]}]}]}
// Where lists of both types hold, the particles stop. A condition on a parameter that the animator lacks never holds.
#pragma once

#include <array>
#include <functional>
#include <vector>

#include "avatars/builder/rig_merge.h"
#include "avatars/motion/animator_followers.h"
#include "platform/particles/particle_system.h"

namespace Vantrell::Game {

enum class ParameterComparison { Less, LessEqual, Equal, GreaterEqual, Greater, NotEqual };
constexpr auto DeclaredNames(ParameterComparison) {
    using enum ParameterComparison;
    return std::array{std::pair{Less, "Less"},       std::pair{LessEqual, "LessEqual"},
                      std::pair{Equal, "Equal"},     std::pair{GreaterEqual, "GreaterEqual"},
                      std::pair{Greater, "Greater"}, std::pair{NotEqual, "NotEqual"}};
}

enum class EffectsConditionType { Play, Stop };
constexpr auto DeclaredNames(EffectsConditionType) {
    return std::array{std::pair{EffectsConditionType::Play, "Play"}, std::pair{EffectsConditionType::Stop, "Stop"}};
}

enum class EffectsConditionCondition { All, Any };
constexpr auto DeclaredNames(EffectsConditionCondition) {
    using enum EffectsConditionCondition;
    return std::array{std::pair{All, "All"}, std::pair{Any, "Any"}};
}

// A flag or a trigger counts as 1 while it is set, so its name alone asks for that.
struct EffectsPlayCondition {
    bool ConditionTrue(const Animator* animator) const;

    std::string Name;
    ParameterComparison Comparison = ParameterComparison::Equal;
    float Value = 1;

    static constexpr auto Fields() {
        using Self = EffectsPlayCondition;
        return FieldList(Field<&Self::Name>(), Field<&Self::Comparison>(), Field<&Self::Value>());
    }
};

struct EffectsPlayConditionList {
    bool Holds(const Animator* animator) const;

    EffectsConditionType Type = EffectsConditionType::Play;
    EffectsConditionCondition Condition = EffectsConditionCondition::All;
    bool ClearOnStop = false;
    std::vector<EffectsPlayCondition> Conditions;

    static constexpr auto Fields() {
        using Self = EffectsPlayConditionList;
        return FieldList(Field<&Self::Type>(), Field<&Self::Condition>(), Field<&Self::ClearOnStop>(),
                         Field<&Self::Conditions>());
    }
};

struct EffectsTriggerSetup {
    std::vector<Ref<ParticleSystem>> ParticleSystems;
    std::vector<EffectsPlayConditionList> ConditionLists;

    static constexpr auto Fields();
};

class EffectsTrigger final : public Component, public AnimatorFollower, public IRigMergeable {
public:
    static const ObjectType<EffectsTrigger> Type;

    void Follow(Animator& animator) override { _animator = &animator; }
    // The copy controls the systems at the same paths below the target, as far as there are any.
    void MergeTo(SceneObject& target) override;

    void SetStartAlpha(float alpha);  // of new particles, which keep their own colours

    std::vector<EffectsTriggerSetup> Setups;
    std::function<bool()> EnabledRequirement;  // may be empty; while it says no, all stays stopped

private:
    void OnFrame() override;
    void Evaluate(const EffectsTriggerSetup& setup) const;

    Ref<Animator> _animator;
    std::vector<std::pair<Ref<ParticleSystem>, Gradient>> _authoredColors;
};

}  // namespace Vantrell::Game
