// A band of light along a mesh, which is as thick as it is told. See FrontEndArcScaler.
#pragma blend add
#pragma twoSided

uniform float _ArcThicknessMod = 1;

vec4 Paint() {
    vec4 color = BaseColor();
    color.a *= clamp(1 - abs(uv.y * 2 - 1) / max(_ArcThicknessMod, 0.0001), 0, 1);
    return color;
}
