/*
 * Each frame tests the condition lists of each setup against the followed animator, and plays,
 * stops or clears the setup's particle systems. Merging copies the setups to another object and
 * points them at the systems found there under the same names.
 */
#include "avatars/motion/effects_trigger.h"

#include <algorithm>
#include <cmath>

#include "platform/animation/parameter_cache.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

namespace {

// What lies below `toRoot` as the object lies below `fromRoot`; null when there is no such thing.
SceneObject* FindCounterpart(const SceneObject* object, const SceneObject& fromRoot, SceneObject& toRoot) {
    if (!object) return nullptr;
    if (object == &fromRoot) return &toRoot;
    // Climbs to the root first and then descends by name: for root/Body/Sparks it finds "Body"
    // below the new root, then "Sparks" below that. An object outside the old root climbs until it
    // has no parent and gives null.
    const SceneObject* parent = FindCounterpart(object->GetParent(), fromRoot, toRoot);
    return parent ? RigMerge::TryFindChild(*parent, object->Name) : nullptr;
}

}  // namespace

bool EffectsPlayCondition::ConditionTrue(const Animator* animator) const {
    if (!animator || !Utils::Extensions::HasParameter(*animator, Name)) return false;
    const float current = animator->GetFloat(Name);
    // The tolerance grows with the values: at 0.5 it is 0.0000005, while a comparison with 0 needs
    // exactly 0. Only Equal and NotEqual use it.
    const bool isEqual = std::abs(current - Value) <= 1e-6f * std::max(std::abs(current), std::abs(Value));

    using enum ParameterComparison;
    switch (Comparison) {
        case Less:
            return current < Value;
        case LessEqual:
            return current <= Value;
        case GreaterEqual:
            return current >= Value;
        case Greater:
            return current > Value;
        case NotEqual:
            return !isEqual;
        case Equal:
            break;
    }
    return isEqual;
}

bool EffectsPlayConditionList::Holds(const Animator* animator) const {
    const auto isTrue = [&](const EffectsPlayCondition& condition) { return condition.ConditionTrue(animator); };
    // Without conditions a list of All holds at all times, even with no animator, and one of Any
    // never does.
    return Condition == EffectsConditionCondition::All ? std::ranges::all_of(Conditions, isTrue)
                                                       : std::ranges::any_of(Conditions, isTrue);
}

// Its return type is deduced, so the body has to come before the use of the fields in Type below.
constexpr auto EffectsTriggerSetup::Fields() {
    return FieldList(Field<&EffectsTriggerSetup::ParticleSystems>(), Field<&EffectsTriggerSetup::ConditionLists>());
}

const ObjectType<EffectsTrigger> EffectsTrigger::Type{"EffectsTrigger", Field<&EffectsTrigger::Setups>()};

void EffectsTrigger::MergeTo(SceneObject& target) {
    EffectsTrigger& copy = *target.AddComponent<EffectsTrigger>();
    // Only the setups are carried over. The copy has no animator until Follow, and no
    // EnabledRequirement until someone sets it.
    copy.Setups = Setups;
    for (EffectsTriggerSetup& setup : copy.Setups) {
        for (Ref<ParticleSystem>& system : setup.ParticleSystems) {
            const SceneObject* counterpart =
                system ? FindCounterpart(system->GetObject(), *GetObject(), target) : nullptr;
            // A system without a counterpart becomes null, and the loops over systems skip it.
            system = counterpart ? counterpart->GetComponent<ParticleSystem>() : nullptr;
        }
    }
}

void EffectsTrigger::SetStartAlpha(float alpha) {
    // The colours are remembered once, before the first change. Each call starts from them, so an
    // alpha of 0.5 given twice stays 0.5 and doesn't become 0.25.
    if (_authoredColors.empty()) {
        for (const EffectsTriggerSetup& setup : Setups) {
            for (ParticleSystem* system : setup.ParticleSystems) {
                if (system) _authoredColors.emplace_back(system, system->StartColor);
            }
        }
    }
    for (const auto& [system, authored] : _authoredColors) {
        if (!system) continue;
        system->StartColor = authored;
        for (Color& color : system->StartColor.Colors) color.A *= alpha;
    }
}

void EffectsTrigger::OnFrame() {
    for (const EffectsTriggerSetup& setup : Setups) Evaluate(setup);
}

void EffectsTrigger::Evaluate(const EffectsTriggerSetup& setup) const {
    const auto findHolding = [&](EffectsConditionType type) -> const EffectsPlayConditionList* {
        for (const EffectsPlayConditionList& list : setup.ConditionLists) {
            // The first list that holds decides, so ClearOnStop of a later one has no say.
            if (list.Type == type && list.Holds(_animator)) return &list;
        }
        return nullptr;
    };
    const auto* stop = findHolding(EffectsConditionType::Stop);
    // A refused requirement stops the systems but leaves their living particles, as clearing needs
    // a Stop list.
    const bool stops = stop || (EnabledRequirement && !EnabledRequirement());
    const bool plays = !stops && findHolding(EffectsConditionType::Play);

    for (ParticleSystem* system : setup.ParticleSystems) {
        if (!system) continue;
        if (stop && stop->ClearOnStop && system->GetParticleCount() > 0) system->Clear();
        if (stops && system->IsPlaying()) system->Stop();
        // A looping system is started once, but one that doesn't loop gets Play in each frame
        // while the condition holds.
        if (plays && (!system->IsPlaying() || !system->Loops)) system->Play();
    }
}

}  // namespace Vantrell::Game
