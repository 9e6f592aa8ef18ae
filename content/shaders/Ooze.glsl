// A pool of slime that spreads from its middle, and bubbles.
#pragma light sun
#pragma fog

#pragma vertex
uniform float _IntroAlphaControl = 1;

void Shape(inout Vertex vertex) {
    vertex.position *= smoothstep(0, 0.85, _IntroAlphaControl);
    vertex.position.y *= 1 + 0.25 * sin(time * 5 + vertex.position.x * 2 + vertex.position.z);
}

#pragma pixel
vec4 Paint() { return Lit(BaseColor()); }
