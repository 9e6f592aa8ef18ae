#include "engine/sound/kept_scores.h"

#include <cstdint>
#include <cstdio>
#include <iomanip>
#include <map>
#include <mutex>
#include <optional>
#include <sstream>
#include <string>
#include <utility>
#include <vector>

#include "engine/sound/synthesizer.h"

namespace engine {

namespace {

constexpr double c_worthKeeping = 3;  // seconds

// All that can be heard of it.
std::string Written(const Score& score) {
    std::ostringstream text;
    text << std::setprecision(17) << score.tempo << " " << score.beats << " " << score.loops << " " << score.tail << " "
         << score.reverb;
    for (const Score::Part& part : score.parts) {
        text << "|" << part.instrument.bank << " " << part.instrument.program << " " << part.volume << " " << part.pan;
        for (const Score::Note& note : part.notes)
            text << "," << note.beat << " " << note.length << " " << note.key << " " << note.velocity << " "
                 << note.bend;
    }
    return text.str();
}

// By what is written in them.
class KeptScores {
public:
    std::optional<Samples> Find(const std::string& score) {
        const std::scoped_lock lock(m_mutex);
        const auto found = m_places.find(score);
        if (found == m_places.end()) return std::nullopt;
        const Place& place = found->second;
        Samples samples{.values = std::vector<std::int16_t>(place.length), .rate = place.rate};
        const bool read = std::fseek(m_file, place.begin, SEEK_SET) == 0 &&
                          std::fread(samples.values.data(), sizeof(std::int16_t), place.length, m_file) == place.length;
        return read ? std::optional(std::move(samples)) : std::nullopt;
    }

    // Nothing, when there is no room.
    void Keep(const std::string& score, const Samples& samples) {
        const std::scoped_lock lock(m_mutex);
        if (!m_file || std::fseek(m_file, 0, SEEK_END) != 0) return;
        const Place place{.begin = std::ftell(m_file), .length = samples.values.size(), .rate = samples.rate};
        const std::size_t written = std::fwrite(samples.values.data(), sizeof(std::int16_t), place.length, m_file);
        if (written == place.length && std::fflush(m_file) == 0) m_places.emplace(score, place);
    }

private:
    struct Place {
        long begin;
        std::size_t length;
        int rate;
    };
    std::mutex m_mutex;
    std::FILE* const m_file = std::tmpfile();  // gone with the process
    std::map<std::string, Place> m_places;
};

// Never destroyed: a worker may still be busy when the process ends.
KeptScores& Kept() {
    static KeptScores& kept = *new KeptScores;
    return kept;
}

}  // namespace

Samples RenderScoreOnce(const Score& score, const std::atomic<bool>* cancelled) {
    if (score.Length() < c_worthKeeping) return RenderScore(score, cancelled).samples;
    const std::string written = Written(score);
    if (std::optional<Samples> kept = Kept().Find(written)) return *std::move(kept);
    Samples samples = RenderScore(score, cancelled).samples;
    Kept().Keep(written, samples);
    return samples;
}

}  // namespace engine
