// 0 is grey of the same brightness.
uniform float _Saturation = 1;

vec4 Saturated(vec4 color) {
    return vec4(mix(vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114))), color.rgb, _Saturation), color.a);
}
