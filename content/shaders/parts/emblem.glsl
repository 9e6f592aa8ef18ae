// What the parts of a guild's emblem share. See GuildEmblemDisplay.
uniform float _TrimHue = 0;

// All hues alike in lightness and strength, so that any two of them go together.
vec3 HueColor(float hue, float lightness, float chroma) {
    float angle = 6.2831853 * hue + 0.5;
    float a = chroma * cos(angle), b = chroma * sin(angle);
    float l = lightness + 0.3963378 * a + 0.2158038 * b;
    float m = lightness - 0.1055613 * a - 0.0638542 * b;
    float s = lightness - 0.0894842 * a - 1.2914855 * b;
    l = l * l * l, m = m * m * m, s = s * s * s;
    vec3 light = vec3(4.0767417 * l - 3.3077116 * m + 0.2309699 * s, -1.2684380 * l + 2.6097574 * m - 0.3413194 * s,
                      -0.0041961 * l - 0.7034186 * m + 1.7076147 * s);
    return pow(clamp(light, 0, 1), vec3(0.4545));
}

vec3 TrimColor() {
    return HueColor(_TrimHue, 0.84, 0.13);
}

uniform vec4 _SheenOfsScale = vec4(0, 0, 0, 0);  // the shield's left and bottom in the world, and 1 / its size
uniform float _SheenTimer = 0;                   // the band crosses as it falls from 1 to 0

float Sheen() {
    vec2 place = (worldPosition.xy - _SheenOfsScale.xy) * _SheenOfsScale.zw;
    return 0.5 * (1 - smoothstep(0, 0.14, abs((place.x + 1 - place.y) / 2 - mix(1.2, -0.2, _SheenTimer))));
}
