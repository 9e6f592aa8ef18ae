// A ray on effects/meshes/beam: a faint thread, and a bright stretch that runs along it.
#pragma blend alpha
#pragma twoSided

#pragma vertex
uniform vec3 _ArcVector;  // how far its middle stands out
uniform float _Width = 0.6;

void Shape(inout Vertex vertex) {
    vertex.position.xy *= _Width;
    vertex.position += _ArcVector * 4 * vertex.uv.x * (1 - vertex.uv.x);
}

#pragma pixel
uniform float _MaskProgress = 0.5;  // 0: the stretch lies before its source; 1: beyond its target
uniform float _MaskScale = 0.75;    // half its length
uniform float _IntensityScale = 1;

vec4 Paint() {
    float middle = mix(-_MaskScale, 1 + _MaskScale, _MaskProgress);
    float bright = clamp(1 - abs(uv.x - middle) / max(_MaskScale, 0.001), 0, 1);
    float thread = 0.3 * sqrt(max(4 * _MaskProgress * (1 - _MaskProgress), 0));
    float inside = max(bright, thread) - abs(uv.y * 2 - 1);
    vec4 color = Tint();
    color.rgb = mix(color.rgb, vec3(1), smoothstep(0.55, 0.9, inside));
    color.a *= smoothstep(0, 0.15, inside) * clamp(_IntensityScale, 0, 1);
    return color;
}
