// A bolt on effects/meshes/beam. Its ends stay, and it jumps about between them.
#pragma blend alpha
#pragma twoSided

#pragma vertex
uniform float _EffectSpeed = 1;
uniform float _DistortionStrengthX = 1;
uniform float _DistortionStrengthY = 1;
uniform float _ArcAmplitude = 0.3;  // of its bow
uniform float _FrequencyMod = 1;
uniform float _ArcThicknessMod = 1;

void Shape(inout Vertex vertex) {
    float loose = 4 * vertex.uv.x * (1 - vertex.uv.x);
    float bend = floor(vertex.uv.x * 8 * _FrequencyMod + 0.5) + mod(floor(time * 16 * _EffectSpeed), 64);
    vec2 jag = fract(sin(vec2(12.9, 78.2) * bend) * 437.5) - 0.5;
    vertex.position.xy *= 0.16 * _ArcThicknessMod;
    vertex.position.xy += (jag * 0.35 * vec2(_DistortionStrengthX, _DistortionStrengthY) + vec2(0, _ArcAmplitude)) * loose;
}

#pragma pixel
uniform float _Fade = 1;

vec4 Paint() {
    float inside = 1 - abs(uv.y * 2 - 1);
    vec4 color = Tint();
    color.rgb = mix(color.rgb, vec3(1), smoothstep(0.4, 0.7, inside));
    color.a *= smoothstep(0, 0.3, inside) * clamp(_Fade, 0, 1);
    return color;
}
