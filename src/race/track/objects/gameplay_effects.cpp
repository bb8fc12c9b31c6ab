/*
 * Works out anew from the state's frames which particle effects are due, and starts or stops only
 * those whose playing differs from that.
 */
#include "race/track/objects/gameplay_effects.h"

#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<GameplayEffects> GameplayEffects::Type{
    "GameplayEffects",
    Field<&GameplayEffects::DelayEffect>(),
    Field<&GameplayEffects::ActivateEffect>(),
    Field<&GameplayEffects::DurationEffect>(),
    Field<&GameplayEffects::DoneEffect>(),
};

void GameplayEffects::Show(const Qelm::GameplayState& state, int frame, int duration) const {
    const int trigger = state.TriggerFrame, begin = state.ActivateFrame, end = begin + duration;
    // With trigger 100, begin 130 and duration 60, DelayEffect is due in frames 101 to 129,
    // ActivateEffect in 100 to 129, DurationEffect in 131 to 189 and DoneEffect from 191.
    const std::pair<ParticleSystem*, bool> windows[] = {
        {DelayEffect, trigger >= 1 && trigger < frame && frame < begin},
        {ActivateEffect, begin >= 1 && trigger <= frame && frame < begin},
        {DurationEffect, begin >= 1 && begin < frame && frame < end},
        {DoneEffect, begin >= 1 && frame > end}};
    for (const auto& [effect, isDue] : windows) {
        if (!effect || effect->IsPlaying() == isDue) continue;
        isDue ? effect->Play() : effect->Stop();
        // Particles of DurationEffect that are already out may live to their end; the others
        // vanish at once.
        if (!isDue && effect != DurationEffect) effect->Clear();
    }
}

}  // namespace Vantrell::Game
