// Whether the controller that an animator plays has a parameter. What was found is remembered for each controller,
// since animations ask before every write; what is missing is looked for each time.
#pragma once

#include "platform/animation/animator.h"

namespace Vantrell::Utils::Extensions {

bool HasParameter(const Animator& animator, AnimationName parameter);
void StaticReset();  // forgets what was found

}  // namespace Vantrell::Utils::Extensions
