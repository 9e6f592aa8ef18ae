// A guild's shield in its own hue, with its pattern, and around it the trim.
#pragma blend alpha
#pragma keywords MOSSY
#include "parts/emblem"

uniform sampler2D _TrimTex;
uniform sampler2D _MaskTex;                       // the pattern: where it is seen
uniform float _ShieldHue = 0;
uniform vec4 _MaskOfsScale = vec4(0, 0, 1, 1);  // how the pattern lies on the shield

vec4 Paint() {
    vec4 shield = texture(_MainTex, uv);
    vec4 trim = texture(_TrimTex, uv);
    float pattern = texture(_MaskTex, (uv - 0.5 - _MaskOfsScale.xy) * _MaskOfsScale.zw + 0.5).a;
    vec3 ground = HueColor(_ShieldHue, mix(0.65, 0.5, pattern), 0.14);
#ifdef MOSSY
    float tuft = sin(uv.x * 47 + sin(uv.y * 31 + time * 0.7) * 2) * sin(uv.y * 53 + sin(uv.x * 37) * 2);
    ground = mix(ground, HueColor(0.29, 0.55 + 0.09 * tuft, 0.13), pattern);
#endif
    vec3 color = mix(ground * shield.rgb, TrimColor() * trim.rgb, trim.a) + Sheen();
    return vec4(color, max(shield.a, trim.a)) * Tint();
}
