// The sigil on a guild's shield, in the trim's hue.
#pragma blend alpha
#include "parts/emblem"

vec4 Paint() {
    vec4 color = BaseColor();
    return vec4(color.rgb * HueColor(_TrimHue, 0.93, 0.07) + Sheen(), color.a);
}
