// The soft spot under a unit.
#pragma blend alpha
#pragma onGround
#include "parts/arena_mask"

vec4 Paint() {
    vec4 color = Tint();
    color.a *= (1 - smoothstep(0.45, 1, length(uv * 2 - 1))) * ArenaMask();
    return color;
}
