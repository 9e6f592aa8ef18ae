// How much the ground here takes of what is laid on it.
uniform sampler2D _ArenaMaskTex;
uniform vec4 _ArenaMaskOfsScale;  // x and z of the mask's corner, and one over its size

float ArenaMask() {
    vec2 place = (worldPosition.xz - _ArenaMaskOfsScale.xy) * _ArenaMaskOfsScale.zw;
    return textureLod(_ArenaMaskTex, clamp(place, 0.01, 0.99), 0).r;
}
