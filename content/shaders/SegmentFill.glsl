// As much of a picture as ImageMaskUsingUV1 leaves: all at an offset of 0, nothing at 1.
#pragma blend alpha

vec4 Paint() {
    return BaseColor() * vec4(1, 1, 1, 1 - smoothstep(0.99, 1.01, uv2.x));
}
