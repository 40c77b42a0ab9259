// For what writes finished colours. Some targets hold light, and the graphics card converts what comes there.

#include "color.glsl"

uniform float _IsTargetSrgb;

vec3 ToTarget(vec3 shown) { return _IsTargetSrgb > 0.5 ? ToLight(shown) : shown; }
