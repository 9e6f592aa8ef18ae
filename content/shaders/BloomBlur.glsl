// Blurs by going down through smaller pictures and up again. 0 keeps what is bright, 1 goes down, 2 up, 3 up in rays.
#pragma passes 4

uniform vec4 _HalfPixel;
uniform float _DownscaleMultiplier = 0.125;
uniform float _SampleSpreadMultipler = 1;

vec3 At(vec2 offset) { return textureLod(_MainTex, uv + offset * _SampleSpreadMultipler, 0).rgb; }

vec4 Paint() {
#if PASS == 0
    vec3 color = At(vec2(0));
    color *= smoothstep(0.8, 1.0, dot(color, vec3(0.35, 0.45, 0.2)));
#elif PASS == 1
    vec4 far = _HalfPixel * 2;
    vec3 color = (At(vec2(0)) * 4 + At(far.xy) + At(-far.xy) + At(far.zw) + At(-far.zw)) * _DownscaleMultiplier;
#elif PASS == 2
    vec3 color = (At(_HalfPixel.xy) + At(-_HalfPixel.xy) + At(_HalfPixel.zw) + At(-_HalfPixel.zw)) / 4;
#else
    vec2 ray = (uv - 0.5) * _HalfPixel.y * 6;
    vec3 color = (At(ray * -1.5) + At(ray * -0.5) + At(ray * 0.5) + At(ray * 1.5)) / 4;
#endif
    return vec4(color, 1);
}
