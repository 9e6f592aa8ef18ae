// The gloom below a swarm, on effects/meshes/lane.
#pragma blend alpha
#pragma onGround
#pragma twoSided

uniform float _FadeIn;  // from -1 to 0 it comes from the near end; from there to 1 it leaves at the far one

vec4 Paint() {
    float along = uv.x - _FadeIn;
    vec2 inside = 1 - abs(uv * 2 - 1) + 0.04 * sin(worldPosition.xz * 2 + worldPosition.zx * 3 + time * 5);
    vec4 color = Tint();
    color.a *= smoothstep(0, 0.1, min(along, 1 - along)) * smoothstep(0.04, 0.16, min(inside.x, inside.y));
    return color;
}
