// What an explosion throws. It burns away before it goes.
#pragma light sun
#pragma fog
#pragma cuts DISSOLVE
#include "parts/dissolve"

uniform float _DissolvePercent;

vec4 Paint() {
    vec4 color = Lit(BaseColor());
#ifdef DISSOLVE
    float ember = max(1 - Dissolve(_DissolvePercent, vec2(0.7)) * 8, 0);
    color.rgb += vec3(1, 0.45, 0.1) * ember * clamp(_DissolvePercent * 10, 0, 1);
#endif
    return color;
}
