#pragma once

#include <cstdint>

namespace engine {

class VoiceMixer;

// The machine's loudspeakers, fed by a mixer on a thread of theirs for as long as this lives.
class SoundDevice {
public:
    static constexpr int c_bufferFrames = 1024;

    explicit SoundDevice(VoiceMixer& mixer);  // raises an error when there are none
    ~SoundDevice();
    SoundDevice(const SoundDevice&) = delete;

    bool IsLost() const;

    // Tries one. May take longer than a frame, so ask on a thread that ends after it.
    static bool IsThere();

private:
    std::uint32_t m_device = 0;
};

}  // namespace engine
