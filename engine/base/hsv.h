#pragma once

#include "engine/base/math.h"

namespace engine {

// A colour by hue, saturation and value, each from 0 to 1. Grey has the hue 0.
struct Hsv {
    float h = 0, s = 0, v = 0;
};

Hsv ToHsv(Color color);
Color FromHsv(Hsv hsv, float alpha = 1);

}  // namespace engine
