// A general's sign in a ring. The ring fills as the ability charges, once more as its cost comes, and is gold when ready.
#pragma blend alpha

uniform float _CooldownFill = 1;
uniform float _ResourceChargeUpFill = 1;
uniform vec4 _GroundColor;
uniform vec4 _ChargeColor;
uniform vec4 _ResourceColor;
uniform vec4 _ReadyColor;

vec4 Paint() {
    vec2 place = uv * 2 - 1;
    float radius = length(place);
    float edge = fwidth(radius);
    float turn = fract(atan(place.x, place.y) / 6.2832);  // clockwise from the top
    bool charging = _CooldownFill < 1;
    bool ready = !charging && _ResourceChargeUpFill >= 1;
    float filled = ready ? 1 : step(turn, charging ? _CooldownFill : _ResourceChargeUpFill);

    vec3 face = texture(_MainTex, place / 1.44 + 0.5).rgb;
    vec3 grey = vec3(dot(face, vec3(0.3, 0.59, 0.11)));
    if (!ready) face = mix(grey * 0.5, mix(grey, face, 0.6), charging ? filled : 1);
    vec3 light = (ready ? _ReadyColor : charging ? _ChargeColor : _ResourceColor).rgb * (1 + 0.18 * place.y);
    vec3 ring = mix(_GroundColor.rgb * 2.4, light, filled);

    vec3 color = mix(face, _GroundColor.rgb, smoothstep(-edge, edge, radius - 0.7));
    color = mix(color, ring, 1 - smoothstep(-edge, edge, abs(radius - 0.835) - 0.08));
    return vec4(color, 1 - smoothstep(-edge, edge, radius - 0.98)) * Tint();
}
