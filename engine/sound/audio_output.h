#pragma once

#include <filesystem>

namespace engine {

// Where the mix goes: 48 kHz, stereo. Without an output sounds begin and end all the same, but nothing is rendered.
class AudioOutput {
public:
    // Mixed on the device's own thread. Without a device: one line in the log, and false; until Close one is looked for
    // again and again, also when it is lost.
    static bool OpenDevice();
    // A WAV file that grows as the frames run, and is complete once it is closed. Every load takes one frame, as
    // without an output. Raises an error when it can't be written.
    static void OpenFile(const std::filesystem::path& file);
    static void Close();
    static bool IsOpen();

    static double LimitedShare();  // of the time so far, in which the limiter was at work
};

}  // namespace engine
