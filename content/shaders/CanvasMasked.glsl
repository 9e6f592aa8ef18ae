// A picture of the interface, seen only where its mask is. See ImageMaskUsingUV1.
#pragma blend alpha
#include "parts/saturation"

uniform sampler2D _MaskTex;

vec4 Paint() {
    vec4 color = BaseColor();
    color.a *= texture(_MaskTex, uv2).a;
    return Saturated(color);
}
