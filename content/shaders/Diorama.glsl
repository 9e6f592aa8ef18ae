// The country around a battle that stands on a table: as much of it as fits there, with round corners.
#pragma light sun

vec4 Paint() {
    const vec2 middle = vec2(6, 0), straight = vec2(14, 33);
    const float corner = 8;
    if (length(max(abs(worldPosition.xz - middle) - straight, 0)) > corner) discard;
    return Lit(BaseColor());
}
