// The tail of a comet that falls from the upper right. Its rock lies in the lower left of the picture.
#pragma blend alpha

uniform float _Speed = 1;

const vec2 c_rock = vec2(0.36, 0.34);
const vec2 c_back = vec2(0.64, 0.768);  // where it comes from

vec4 Paint() {
    vec2 fromRock = uv - c_rock;
    float along = dot(fromRock, c_back);
    float across = dot(fromRock, vec2(c_back.y, -c_back.x));
    float t = clamp(along / 0.78, 0, 1);
    float run = time * _Speed;
    across += t * 0.05 * (sin(t * 9 - run * 6) + 0.6 * sin(t * 21 - run * 10));
    // Before the rock it is a round glow.
    float side = length(vec2(min(along, 0), across));
    float width = 0.4 * pow(1 - t, 0.75) * (0.92 + 0.08 * sin(across * 45 + run * 4));
    float inside = clamp(1 - side / max(width, 0.001), 0, 1);
    float flame = smoothstep(0, 0.7, inside) * (1 - t * 0.8);
    vec4 color = Tint();
    color.rgb = mix(color.rgb, vec3(1), 0.55 * smoothstep(0.6, 1, inside) * (1 - t));
    color.a *= max(flame, 0.45 * (1 - smoothstep(0.24, 0.42, length(fromRock))));  // the rock's own glow
    return color;
}
