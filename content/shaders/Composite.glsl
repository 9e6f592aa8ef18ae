// Puts a camera's picture and its post effects together. See PostFXManager.
#pragma passes 1
#pragma keywords ENABLE_BLOOM ENABLE_BLUR ENABLE_VIGNETTE ENABLE_LUT POSTFX_DEBUG

uniform sampler2D _BloomTex, _BlurTex, _VignetteTex;
uniform sampler3D _LUTTex;
uniform vec4 _BloomTint, _BlurTint;
uniform float _BlurStrength, _VignetteStrength, _LUTStrength;

vec4 Paint() {
    vec3 plain = texture(_MainTex, uv).rgb;
    vec3 color = plain;
#ifdef ENABLE_BLUR
    color = mix(color, texture(_BlurTex, uv).rgb * _BlurTint.rgb, _BlurStrength);
#endif
#ifdef ENABLE_BLOOM
    color += texture(_BloomTex, uv).rgb * _BloomTint.rgb;
#endif
#ifdef ENABLE_LUT
    float steps = float(textureSize(_LUTTex, 0).x);
    color = mix(color, texture(_LUTTex, (min(color, 1) * (steps - 1) + 0.5) / steps).rgb, _LUTStrength);
#endif
#ifdef ENABLE_VIGNETTE
    color *= mix(vec3(1), texture(_VignetteTex, uv).rgb, _VignetteStrength);
#endif
#ifdef POSTFX_DEBUG
    if (uv.x < 0.5) color = plain;  // to compare
#endif
    return vec4(color, 1);
}
