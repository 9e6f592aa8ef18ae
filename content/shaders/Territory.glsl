#pragma blend alpha
vec4 Paint() { return BaseColor(); }
