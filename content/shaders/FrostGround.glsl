// The rime that a phoenix leaves, on effects/meshes/lane.
#pragma blend alpha
#pragma onGround
#pragma twoSided

uniform float _RevealAmountFromTop = 1;     // how far it has come, from the near end
uniform float _RevealAmountFromBottom = 1;  // how much of it is left, from the far end

vec4 Paint() {
    vec2 facets = abs(fract(worldPosition.xz * 0.7 + worldPosition.zx * 0.3) - 0.5);
    float along = uv.x * 0.94 + (facets.x + facets.y) * 0.06;
    float shown = step(along, _RevealAmountFromTop) * step(1 - _RevealAmountFromBottom, along);
    vec4 color = Tint();
    color.rgb += step(facets.x, facets.y) * 0.08;
    color.a *= shown * step(abs(uv.y * 2 - 1) + facets.y * 0.25, 1);
    return color;
}
