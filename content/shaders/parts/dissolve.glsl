// Holes that grow with `amount` until nothing is left at 1. They lie by the model's own shape, so it needs no texture
// coordinates. Answers how far the pixel is from the nearest hole, from 0 to 1.
uniform sampler2D _DissolveMap;

float Dissolve(float amount, vec2 scale) {
    vec2 place = (localPosition.xy + localPosition.z * vec2(0.7, 0.45)) * scale;
    float left = textureLod(_DissolveMap, place, 0).r * 0.98 + 0.01 - amount;
    if (left <= 0) discard;
    return left;
}
