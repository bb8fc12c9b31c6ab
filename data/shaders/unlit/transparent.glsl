// A picture in the world, such as that of a racer. It can be tinted, and made to flash by adding a colour.
uniform vec4 _Intensity = vec4(0, 0, 0, 1);  // its alpha is the picture's

#ifdef FRAGMENT
#undef MAIN
#define MAIN vec4 own = texture(_MainTex, uv); \
    pixel = vec4(min(own.rgb + _Intensity.rgb * own.a, own.a), own.a) * TimesAlpha(_Color) * _Intensity.a
#endif
