// Light that turns behind something worth touching.
#pragma blend alpha

uniform float _Count = 9;
uniform float _Turn = 0.7;  // radians a second, times the count

vec4 Paint() {
    vec2 fromMiddle = uv * 2 - 1;
    float ray = smoothstep(0.25, 0.8, 0.5 + 0.5 * sin(atan(fromMiddle.y, fromMiddle.x) * _Count + time * _Turn));
    vec4 color = Tint();
    float distance = length(fromMiddle);
    color.rgb = mix(vec3(1), color.rgb, smoothstep(0, 0.6, distance));
    color.a *= (1 - smoothstep(0.25, 1, distance)) * mix(0.45, 1, ray);
    return color;
}
