// Makes a material an outline and a shadow for texts. Lengths are fractions of the text's size. The label reads the
// values when it gets the material.
uniform float _OutlineWidth = 0.0;
uniform vec4 _OutlineColor = vec4(0, 0, 0, 1);
uniform float _ShadowX = 0.0;
uniform float _ShadowY = 0.0;
uniform float _ShadowBlur = 0.0;
uniform vec4 _ShadowColor = vec4(0, 0, 0, 0);

#ifdef FRAGMENT
vec4 Shade() { return Look(); }
#endif
