#include "race/tutorial/onboarding.h"

#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<Onboarding> Onboarding::Type{"Onboarding"};

Onboarding* Onboarding::Instance() { return InWorld<Ref<Onboarding>>(); }

void Onboarding::OnCreate() { InWorld<Ref<Onboarding>>() = this; }

}  // namespace Vantrell::Game
