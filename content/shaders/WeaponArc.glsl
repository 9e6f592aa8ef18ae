// A swing's arc, bent from effects/meshes/band. See WeaponTrail.
#pragma blend alpha
#pragma twoSided

#pragma vertex
uniform vec4 _Dimensions = vec4(1, 0.25, 0, 1.5);  // radius, half the width, -, the sweep so far in radians

void Shape(inout Vertex vertex) {
    float angle = vertex.uv.x * _Dimensions.w;
    float radius = _Dimensions.x + _Dimensions.y * (1 - (1 - vertex.uv.y) * 2 * vertex.uv.x);  // a point at its start
    vertex.position = vec3(sin(angle), 0, cos(angle)) * radius;
}

#pragma pixel
uniform vec2 _UVControl = vec2(1, 0.1);  // how much of the whole arc there is; how much of it the soft leading edge takes

vec4 Paint() {
    float behindEdge = (1 - uv.x) * _UVControl.x;
    vec4 color = Tint();
    color.a *= clamp(behindEdge / max(_UVControl.y, 0.001), 0, 1) * mix(0.55, 1, uv.y);
    return color;
}
