// Shows nothing but the shadows that fall on it: the ground under what stands in somebody's room.
#pragma blend alpha
#pragma light sun
#pragma onGround

vec4 Paint() {
    return vec4(0, 0, 0, 1 - InSun());
}
