// The light around a guild's shield. It breathes, and brighter places wander around it.
#pragma blend add
#include "parts/emblem"

uniform float _GlowTimer = 0;  // from 0 to 10 in 1000 seconds, and again from 0

vec4 Paint() {
    vec4 color = BaseColor();
    vec2 fromMiddle = uv - 0.5;
    float turn = _GlowTimer * 6.2831853;
    float brightness = 0.55 + 0.15 * sin(turn * 25) + 0.3 * sin(atan(fromMiddle.y, fromMiddle.x) * 3 + turn * 12);
    return vec4(color.rgb * TrimColor(), color.a * brightness);
}
