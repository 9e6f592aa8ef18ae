#pragma once

#include <atomic>

#include "engine/sound/samples.h"
#include "engine/sound/score.h"

namespace engine {

// As RenderScore, but long scores are played into memory once in a run. After that they come from a nameless file: the
// music of menus and battles goes and comes back with each battle, and the player would wait for it.
Samples RenderScoreOnce(const Score& score, const std::atomic<bool>* cancelled = nullptr);

}  // namespace engine
