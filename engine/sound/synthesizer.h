#pragma once

#include <atomic>
#include <string>
#include <vector>

#include "engine/sound/samples.h"
#include "engine/sound/score.h"

namespace engine {

struct RenderedScore {
    Samples samples;                       // every score peaks at -3 dB: volumes are set where it is played
    std::vector<std::string> silentNotes;  // for which the instrument has no sound
};

// Plays a score into memory, the same samples every time. Any thread may call it. Raises an error without the sound
// font, and once `cancelled` is set.
RenderedScore RenderScore(const Score& score, const std::atomic<bool>* cancelled = nullptr);

}  // namespace engine
