#include "engine/sound/wav_file.h"

#include <bit>
#include <string>

#include "engine/base/error.h"

namespace engine {
namespace {

static_assert(std::endian::native == std::endian::little, "samples are read and written as they lie in memory");

struct WavFormat {
    std::uint16_t encoding = 0;
    std::uint16_t channels = 0;
    std::uint32_t rate = 0;
    std::uint32_t bytesASecond = 0;
    std::uint16_t bytesAFrame = 0;
    std::uint16_t bits = 0;
};

// Stands at the first sample once it is made.
class WavReader {
public:
    WavReader(const FileSource& source, double longest) : m_stream(source.Open()), m_file(*m_stream) {
        if (!m_file.seekg(0, std::ios::end)) throw Error("can't be read");
        const std::streamoff size = m_file.tellg();
        m_file.seekg(0);
        const bool isRiff = Tag() == "RIFF";
        Next<std::uint32_t>();
        if (!isRiff || Tag() != "WAVE") throw Error("is no WAV file");

        const std::uint32_t bytes = SkipToSamples();
        const bool known = format.encoding == 1 && format.bits == 16 && (format.channels == 1 || format.channels == 2);
        if (!known || format.rate < 8000 || format.rate > 192000) throw Error("is not 16 bits, mono or stereo");
        if (bytes > size - m_file.tellg()) throw Error("is cut off");
        frames = bytes / (2 * format.channels);
        if (frames == 0 || frames > longest * format.rate) throw Error("is empty or too long");
    }

    void Read(void* to, std::size_t bytes) {
        if (!m_file.read(static_cast<char*>(to), static_cast<std::streamsize>(bytes))) throw Error("is cut off");
    }

    WavFormat format;
    std::size_t frames = 0;

private:
    template <class T>
    T Next() {
        T value;
        Read(&value, sizeof value);
        return value;
    }
    std::string Tag() {
        std::string tag(4, ' ');
        Read(tag.data(), tag.size());
        return tag;
    }
    std::uint32_t SkipToSamples() {
        for (;;) {
            const std::string tag = Tag();
            const std::uint32_t bytes = Next<std::uint32_t>();
            if (tag == "data") return bytes;
            const std::streamoff end = m_file.tellg() + std::streamoff{bytes} + std::streamoff{bytes % 2};
            if (tag == "fmt " && bytes >= sizeof format) format = Next<WavFormat>();
            m_file.seekg(end);
        }
    }

    std::unique_ptr<std::istream> m_stream;
    std::istream& m_file;
};

}  // namespace

double WavLength(const FileSource& file) {
    const WavReader reader(file, c_longestClip);
    return static_cast<double>(reader.frames) / reader.format.rate;
}

Samples ReadWav(const FileSource& file, double longest) {
    WavReader reader(file, longest);
    Samples samples{std::vector<std::int16_t>(2 * reader.frames), static_cast<int>(reader.format.rate)};
    reader.Read(samples.values.data(), 2 * reader.format.channels * reader.frames);
    if (reader.format.channels == 1) {
        for (std::size_t i = samples.values.size(); i-- > 0;) samples.values[i] = samples.values[i / 2];
    }
    return samples;
}

WavWriter::WavWriter(const std::filesystem::path& file, int rate) : m_file(file, std::ios::binary), m_rate(rate) {
    if (!m_file) throw Error("can't write " + file.string());
    WriteHeader();
}

WavWriter::~WavWriter() {
    m_file.seekp(0);
    WriteHeader();
}

void WavWriter::Write(std::span<const std::int16_t> values) {
    m_file.write(reinterpret_cast<const char*>(values.data()), static_cast<std::streamsize>(values.size_bytes()));
    m_bytes += static_cast<std::uint32_t>(values.size_bytes());
}

void WavWriter::WriteHeader() {
    const auto put = [this](const auto& value) { m_file.write(reinterpret_cast<const char*>(&value), sizeof value); };
    const auto rate = static_cast<std::uint32_t>(m_rate);
    m_file << "RIFF";
    put(m_bytes + 36);
    m_file << "WAVEfmt ";
    put(std::uint32_t{sizeof(WavFormat)});
    put(WavFormat{1, 2, rate, rate * 4, 4, 16});
    m_file << "data";
    put(m_bytes);
}

}  // namespace engine
