#pragma once

#include "engine/base/math.h"

namespace QM {

// The touch that counts, or the mouse while no finger is down.
class Input_QM {
public:
    static bool IsTouching();
    // In pixels, z 0. The finger that was the first stays the one that counts while it is down.
    static engine::Vec3 PrimaryTouchPosition();
    static bool IsPrimaryTouchReleased();  // in this frame, also when another finger stays down
    static bool IsBackButtonPressed();
};

}  // namespace QM
