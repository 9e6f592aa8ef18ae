// Where a card's unit will go: chevrons that run along a band. u goes from its tip (0) to its root (1), v across it.
#pragma blend alpha

uniform vec2 _UVControl = vec2(1, 0);  // its length in widths, and how far the chevrons have run

vec4 Paint() {
    float across = abs(uv.y - 0.5) * 2;
    float fromTip = uv.x * _UVControl.x * 3 - across * 0.5;
    float along = fract(fromTip + _UVControl.y);
    float chevron = smoothstep(0.0, 0.06, along) * (1 - smoothstep(0.5, 0.56, along));
    vec4 color = Tint();
    color.a *= mix(0.3, 0.95, chevron) * smoothstep(0.0, 0.04, fromTip) * (1 - smoothstep(0.9, 1, across));
    return color;
}
