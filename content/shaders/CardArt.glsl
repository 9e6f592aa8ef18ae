// A card's picture: grey and dark as far as its cost is still missing, and with a sheen while it is new.
#pragma blend alpha
#pragma keywords ENABLE_COOLDOWN ENABLE_SHEEN

uniform float _CooldownPercent = 2;  // how much of the cost is there, from the bottom up; 2: no shade
uniform float _CardArtYOfs = 0;
uniform float _Saturation = 1;
uniform float _SheenTimer = 0;  // the band crosses as it falls from 1 to 0

vec4 Paint() {
    vec4 color = Tint() * texture(_MainTex, vec2(uv.x, clamp(uv.y - _CardArtYOfs, 0.002, 0.998)));
    vec3 grey = vec3(dot(color.rgb, vec3(0.3, 0.59, 0.11)));
    color.rgb = mix(grey, color.rgb, _Saturation);
#ifdef ENABLE_COOLDOWN
    if (_CooldownPercent < 1) {
        float above = uv.y - _CooldownPercent;
        color.rgb = mix(mix(grey, color.rgb, 0.4) * 0.9, grey * 0.42, smoothstep(-0.005, 0.005, above));
        color.rgb += vec3(0.55, 0.25, 0.75) * (1 - smoothstep(0, 0.025, abs(above)));
    }
#endif
#ifdef ENABLE_SHEEN
    float across = (uv.x + 1 - uv.y) / 2 - mix(1.2, -0.2, _SheenTimer);
    color.rgb += 0.55 * (1 - smoothstep(0, 0.12, abs(across)));
#endif
    return color;
}
