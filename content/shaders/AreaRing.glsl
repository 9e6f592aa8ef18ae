// The reach of an aura or of a general's ready ability, on effects/meshes/pad.
#pragma blend alpha
#pragma onGround
#pragma twoSided

uniform float _AlphaMultiplier = 1;
uniform float _Rim = 0.06;  // as a part of its radius

vec4 Paint() {
    float fromRim = 1 - length(uv * 2 - 1);
    vec4 color = Tint();
    float glow = 0.3 * max(1 - fromRim / (_Rim * 5), 0);
    color.a *= smoothstep(0, _Rim * 0.3, fromRim) * max(1 - smoothstep(_Rim * 0.7, _Rim, fromRim), glow) * _AlphaMultiplier;
    return color;
}
