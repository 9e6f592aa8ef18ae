// A picture as on an old screen: fine lines, and a bright band that wanders over it. See ScanlineController.
#pragma blend alpha

uniform vec2 _ScanlineControl = vec2(1, 0);  // how many times the pattern fits from bottom to top; how far it has run
uniform vec2 _PulseControl = vec2(1, 0);
uniform float _Lines = 24;  // in the pattern

vec4 Paint() {
    float line = abs(fract((uv.y * _ScanlineControl.x + _ScanlineControl.y) * _Lines) * 2 - 1);
    float pulse = smoothstep(0.7, 1, abs(fract(uv.y * _PulseControl.x + _PulseControl.y) * 2 - 1));
    vec4 color = BaseColor();
    color.rgb = color.rgb * mix(0.75, 1, line) + pulse * 0.2;
    return color;
}
