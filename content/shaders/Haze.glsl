// Shimmering air: shows the solid things behind it, bent. Its camera needs a GrabScreenCameraEffect.
#pragma blend alpha

uniform sampler2D _ScreenGrabTex;
uniform float _Bend = 0.006;

vec4 Paint() {
    vec2 bent = ScreenUv() + _Bend * sin(worldPosition.yx * 6 + time * 7);
    return vec4(texture(_ScreenGrabTex, bent).rgb, 1) * BaseColor();
}
