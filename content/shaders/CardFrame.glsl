// A card's frame. A light runs round a hero's, and its ability lies within as a medal.
#pragma blend alpha
#pragma keywords ENABLE_RING ENABLE_ABILITY

uniform float _Saturation = 1;
uniform sampler2D _AbilityTex;
uniform vec4 _AbilityTint = vec4(1);
uniform vec4 _AbilityOfsScale = vec4(1, 1, 0.5, 0.5);  // the size and the middle of its part of the texture
uniform vec4 _RimColor = vec4(1);

vec4 Paint() {
    vec4 color = BaseColor();
    vec2 fromMiddle = (uv - 0.5) * vec2(1, 1.25);
#ifdef ENABLE_RING
    color.rgb *= 1 + 0.6 * smoothstep(0.75, 1, sin(atan(fromMiddle.y, fromMiddle.x) * 2 + time * 2));
#endif
#ifdef ENABLE_ABILITY
    float radius = length(fromMiddle);
    vec3 medal = texture(_AbilityTex, _AbilityOfsScale.zw + fromMiddle * vec2(1.15, 0.92) * _AbilityOfsScale.xy).rgb;
    medal = mix(medal, _RimColor.rgb, smoothstep(0.37, 0.38, radius)) * _AbilityTint.rgb;
    float cover = (1 - smoothstep(0.41, 0.42, radius)) * _AbilityTint.a;
    color = vec4(mix(color.rgb, medal, step(0.001, cover)), max(color.a, cover * vertexColor.a));
#endif
    color.rgb = mix(vec3(dot(color.rgb, vec3(0.3, 0.59, 0.11))), color.rgb, _Saturation);
    return color;
}
