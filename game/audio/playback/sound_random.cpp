#include "game/audio/playback/sound_random.h"

#include <optional>

#include "engine/base/process_state.h"
#include "engine/time/clock.h"

QM::Random& SoundRandom() {
    struct Generator {
        std::optional<QM::Random> random;  // seeded at its first use, not at the reset before
    };
    auto& random = engine::ProcessState<Generator>().random;
    if (!random) {
        const auto date = engine::Clock::UtcNow().time_since_epoch();
        random.emplace(static_cast<std::uint32_t>(date / std::chrono::milliseconds(1)));
    }
    return *random;
}
