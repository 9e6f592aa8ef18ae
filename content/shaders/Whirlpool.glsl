// Arms that wind into the middle of effects/meshes/pad.
#pragma blend alpha
#pragma onGround
#pragma twoSided

uniform float _FadeIn = 1;

vec4 Paint() {
    vec2 place = uv * 2 - 1;
    float radius = length(place);
    float arm = smoothstep(0.2, 0.5, sin(atan(place.y, place.x + 1e-5) * 3 + radius * 9 + time * 3));
    vec4 color = Tint();
    color.rgb *= mix(0.45, 1, max(arm, step(0.93, radius)));
    color.a *= _FadeIn * (1 - smoothstep(0.97, 1, radius));
    return color;
}
