// A picture of the interface that a soft edge uncovers: from the left at the angle 0. See ImageReveal.
#pragma blend alpha
#include "parts/saturation"

uniform float _Softness = 0.1;

vec4 Paint() {
    vec2 direction = vec2(cos(uv2.y), sin(uv2.y));
    float along = dot(uv - 0.5, direction) / (abs(direction.x) + abs(direction.y)) + 0.5;
    vec4 color = BaseColor();
    color.a *= clamp((uv2.x * (1 + _Softness) - along) / _Softness, 0, 1);
    return Saturated(color);
}
