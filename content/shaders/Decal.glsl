// A mark on the ground. Its second coordinates say when it goes, and when it came (-1: it doesn't fade in).
#pragma blend alpha
#pragma onGround
#pragma light sun
#pragma fog
#include "parts/arena_mask"

uniform float _DecalTimer;

vec4 Paint() {
    vec4 color = Lit(BaseColor());
    float coming = uv2.y < -0.5 ? 1 : (_DecalTimer - uv2.y) / 0.5;
    float going = (uv2.x - _DecalTimer) / 1.5;
    color.a *= clamp(min(coming, going), 0, 1) * ArenaMask();
    return color;
}
