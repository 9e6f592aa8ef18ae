// Units and towers: they glow, freeze, flash and dissolve as their MaterialFXManager says.
#pragma light character
#pragma fog
#pragma together ENABLE_HITFLASH ENABLE_FREEZE_FX
#pragma cuts ENABLE_DISSOLVE
#pragma vertex
uniform float _LineWidth = 0.0009;  // of the line around each body, by the distance from which it is seen

void Shape(inout Vertex vertex) {
    if (vertex.uv2.x < 0.5) return;
    vec4 point = vec4(vertex.position, 1);
    vec3 place = vec3(dot(placement[0], point), dot(placement[1], point), dot(placement[2], point));
    float scale = length(vec3(placement[0].y, placement[1].y, placement[2].y));
    vertex.position += vertex.normal * (_LineWidth * distance(place, eyePosition) / max(scale, 0.001));
}

#pragma pixel
#include "parts/dissolve"

uniform vec4 _EmissiveColour;
uniform float _EmissiveShare = 1;  // how much of that this material shows
uniform vec4 _FreezeColor;
uniform float _FreezeScrollRate, _FreezeLerp, _FXTimer;
uniform vec4 _HitFlashColour;
uniform float _HitFlashAmount;
uniform float _DissolveAmount;
uniform vec3 _DissolveScales = vec3(0.6, 0.6, 5);  // of the holes across and up; of the gradient along their edge
uniform sampler2D _DissolveGradient;

vec4 Paint() {
    vec4 color = Lit(BaseColor());
    color.rgb += _EmissiveColour.rgb * _EmissiveShare;
#ifdef ENABLE_FREEZE_FX
    // Bands that climb it. Their pattern repeats when the timer does.
    float band = abs(fract(worldPosition.y * 0.9 + localPosition.x * 0.5 - _FXTimer * _FreezeScrollRate * 0.125) * 2 - 1);
    float brightness = dot(color.rgb, vec3(0.3, 0.59, 0.11));
    vec3 frozen = _FreezeColor.rgb * _FreezeColor.rgb * (0.6 + brightness * 0.7) + smoothstep(0.6, 1, band) * 0.22;
    color.rgb = mix(color.rgb, frozen, _FreezeLerp * _FreezeColor.a * 0.85);
#endif
#ifdef ENABLE_HITFLASH
    color.rgb = mix(color.rgb, _HitFlashColour.rgb, clamp(_HitFlashAmount * _HitFlashColour.a, 0, 1));
#endif
#ifdef ENABLE_DISSOLVE
    float fromEdge = Dissolve(_DissolveAmount, _DissolveScales.xy) * _DissolveScales.z;
    vec3 edge = textureLod(_DissolveGradient, vec2(clamp(fromEdge, 0.02, 0.98), 0.5), 0).rgb;
    color.rgb += edge * clamp(_DissolveAmount * 10, 0, 1);
#endif
    return color;
}
