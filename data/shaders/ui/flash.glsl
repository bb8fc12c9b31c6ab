// A glow that lies over a bar, and is seen as strongly as BarFlash says.
uniform float _FlashAmount = 0.0;

#ifdef FRAGMENT
vec4 Shade() { return Look() * _FlashAmount; }
#endif
