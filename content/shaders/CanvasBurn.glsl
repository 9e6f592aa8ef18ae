// A cover that burns away from the bottom, with a glowing edge. See BurnReveal.
#pragma blend alpha

uniform float _Reveal = 0;
uniform vec4 _EdgeColor = vec4(1, 0.7, 0.2, 1);

vec4 Paint() {
    const float edge = 0.12, ragged = 0.08;
    float flames = (sin(uv.x * 19 + uv.y * 7) + sin(uv.x * 41 - uv.y * 13)) * 0.5 * ragged;
    float left = uv.y + flames - mix(-edge - ragged, 1 + ragged, _Reveal);
    vec4 color = mix(_EdgeColor, BaseColor(), clamp(left / edge, 0, 1));
    color.a *= clamp(left * 60, 0, 1);
    return color;
}
