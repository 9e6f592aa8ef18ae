#pragma once

namespace engine {

// The time by which sounds are scheduled: seconds, the same throughout a frame, never scaled. With a device it follows
// the samples that the device takes, a little ahead of them; without one it is the frames' real time.
class AudioClock {
public:
    static double Now();
};

}  // namespace engine
