// The line around a model that can be seen through. It comes last, so that the model hides all but its rim.
#include "hull.glsl"
