#pragma once

// How the device is held, as its camera in augmented reality tells it.
class AROrientation {
public:
    struct Holding {
        bool isHorizontal = true;
        bool clockwise = false;
        bool operator==(const Holding&) const = default;
    };

    // While the camera looks steeply up or down, the last answer holds. Always horizontal while AR is off.
    static Holding GetArDeviceOrientation();
};
