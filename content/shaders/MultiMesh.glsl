// Up to twelve moving things in one mesh. A vertex names its thing in the x of its second coordinates.
#pragma light sun
#pragma fog

#pragma vertex
uniform mat4 _MultiMeshTransform[12];

void Shape(inout Vertex vertex) {
    mat4 placed = _MultiMeshTransform[clamp(int(vertex.uv2.x + 0.5), 0, 11)];
    vertex.position = (placed * vec4(vertex.position, 1)).xyz;
    vertex.normal = mat3(placed) * vertex.normal;
}

#pragma pixel
vec4 Paint() { return Lit(BaseColor()); }
