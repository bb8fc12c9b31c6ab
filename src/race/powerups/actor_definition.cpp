/*
 * Finds the definition and look for a powerup's type, hands out the effect templates for an
 * occasion, fills the pool with copies and checks the asset for mistakes. The table effectLists
 * serves the lookup, the filling and the check alike, so an occasion added to the enum needs its
 * list at the matching place there.
 */
#include "race/powerups/actor_definition.h"

#include <algorithm>
#include <cassert>

#include "platform/objects/object_fields.h"
#include "race/actors/template_pool.h"
#include "race/powerups/actor_effect.h"
#include "race/powerups/powerup_actor.h"

namespace Vantrell::Game {

namespace {

using Definition = ActorDefinitionObject;

// In the order of the occasions, from Use on.
constexpr Definition::Templates Definition::*effectLists[] = {
    &Definition::Use,           &Definition::Target,          &Definition::Hit,
    &Definition::SuccessfulHit, &Definition::UnsuccessfulHit, &Definition::Block,
    &Definition::Destroy,       &Definition::Expire,
};

}  // namespace

constexpr auto PowerupLook::Fields() {
    return FieldList(Field<&PowerupLook::Type>(), Field<&PowerupLook::Sprite>(), Field<&PowerupLook::Size>(),
                     Field<&PowerupLook::Color>());
}

constexpr auto ActorDefinitionObject::Fields() {
    return FieldList(Field<&Definition::Visual>(), Field<&Definition::Use>(), Field<&Definition::Target>(),
                     Field<&Definition::Hit>(), Field<&Definition::SuccessfulHit>(),
                     Field<&Definition::UnsuccessfulHit>(), Field<&Definition::Block>(), Field<&Definition::Destroy>(),
                     Field<&Definition::Expire>(), Field<&Definition::IgnoreHitEffectsOnBlock>(),
                     Field<&Definition::Types>());
}

// Life comes first in the enum and has no list, so the index is counted from Use: Hit is 3 and Use
// is 1, which gives slot 2, the list Hit. Life would give -1, hence the assert.
const ActorDefinitionObject::Templates& ActorDefinitionObject::GetEffects(Occasion occasion) const {
    assert(occasion != Occasion::Life);
    return this->*effectLists[static_cast<int>(occasion) - static_cast<int>(Occasion::Use)];
}

// Dereferences Visual and each effect untested, so it counts on a definition in which Check finds
// no mistake.
void ActorDefinitionObject::PreWarm(TemplatePool& pool) const {
    constexpr int copies = 4;
    pool.Fill(*Visual, copies);
    for (const auto list : effectLists) {
        for (SceneObject* effect : this->*list) pool.Fill(*effect, copies);
    }
}

const ObjectType<ActorDefinitions> ActorDefinitions::Type{
    "ActorDefinitions",
    Required<&ActorDefinitions::_definitions>(),
    CheckedBy<&ActorDefinitions::Check>(),
};

// The first match wins. The entry points into _definitions, so it holds only while that vector
// stays as it is; for an unknown type both pointers are null and the entry tests false.
ActorDefinitions::Entry ActorDefinitions::Find(int entityType) const {
    for (const Definition& definition : _definitions) {
        const auto look = std::ranges::find(definition.Types, entityType, &PowerupLook::Type);
        if (look != definition.Types.end()) return {&definition, &*look};
    }
    return {};
}

void ActorDefinitions::Check(JsonMistakes& mistakes) const {
    // Tests for null first, so that an empty reference is reported as a mistake instead of being
    // followed.
    const auto isEffect = [](const SceneObject* effect) { return effect && effect->GetComponent<ActorEffect>(); };
    for (size_t index = 0; index < _definitions.size(); ++index) {
        const Definition& definition = _definitions[index];
        const std::string place = Format("_definitions[{0}]", index);
        if (!definition.Visual || !definition.Visual->GetComponent<PowerupActor>()) {
            mistakes.Add(place, "its Visual must have a PowerupActor");
        }
        for (const auto list : effectLists) {
            // Adds one mistake for a list, however many of its effects are wrong. An empty list
            // passes.
            if (!std::ranges::all_of(definition.*list, isEffect))
                mistakes.Add(place, "an effect lacks its ActorEffect");
        }
        for (const PowerupLook& look : definition.Types) {
            // Compares addresses, which works because the loops go by reference. Find returns the
            // first look of a type, so only later ones differ: with type 7 in definitions 0 and 2,
            // the mistake is noted for _definitions[2] alone.
            if (Find(look.Type).Look != &look) mistakes.Add(place, Format("type {0} is defined twice", look.Type));
        }
    }
}

}  // namespace Vantrell::Game
