// Faint lines, and now and then a brighter band, that run down a button. It goes by the coordinates of a DetailImage,
// so that the lines keep their distance however far the sprite is stretched. See ScanlineController.
#pragma blend alpha

uniform vec2 _ScanlineControl = vec2(1, 0);  // how many times the pattern fits into the sprite's height; how far it has run
uniform vec2 _PulseControl = vec2(1, 0);
uniform float _Lines = 5;  // in the pattern

vec4 Paint() {
    float line = abs(fract((uv2.y * _ScanlineControl.x + _ScanlineControl.y) * _Lines) * 2 - 1);
    float pulse = smoothstep(0.8, 1, abs(fract(uv2.y * _PulseControl.x + _PulseControl.y) * 2 - 1));
    vec4 color = BaseColor();
    color.rgb = color.rgb * mix(0.95, 1.02, line) + pulse * 0.1;
    return color;
}
