#pragma once

#include <filesystem>
#include <fstream>

#include "engine/content/file_source.h"
#include "engine/sound/samples.h"

namespace engine {

// WAV files of 16 bits, mono or stereo. Each raises an error for any other, a damaged one, or one that is too long.
double WavLength(const FileSource& file);  // reads no samples
Samples ReadWav(const FileSource& file, double longest = c_longestClip);

// Writes a stereo file piece by piece; it is complete when the writer ends.
class WavWriter {
public:
    explicit WavWriter(const std::filesystem::path& file, int rate = c_mixRate);  // raises an error when it can't
    ~WavWriter();

    void Write(std::span<const std::int16_t> values);

private:
    void WriteHeader();

    std::ofstream m_file;
    int m_rate;
    std::uint32_t m_bytes = 0;
};

}  // namespace engine
