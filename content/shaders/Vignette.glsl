// Darkens a camera's picture where it lies, when nothing else is to be done to it. See PostFXManager.
#pragma passes 1
#pragma blend multiply

uniform float _VignetteStrength;

vec4 Paint() {
    return vec4(texture(_MainTex, uv).rgb, _VignetteStrength);
}
