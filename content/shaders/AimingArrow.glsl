// The tutorial's hint: chevrons that run along a band. u goes from its tip (0) to its root (1), v across it.
#pragma blend alpha

uniform vec2 _UVControl = vec2(1, 0);  // how many lie along it, and how far they have run

vec4 Paint() {
    float across = abs(uv.y - 0.5) * 2;
    float along = fract(uv.x * _UVControl.x * 3 + _UVControl.y - across * 0.4);
    float chevron = smoothstep(0.0, 0.06, along) * (1 - smoothstep(0.5, 0.56, along));
    float tip = smoothstep(0.0, 0.02, uv.x * _UVControl.x * 3 - across * 0.4);
    vec4 color = Tint();
    color.a *= mix(0.25, 1, chevron) * tip * (1 - smoothstep(0.9, 1, across));
    return color;
}
