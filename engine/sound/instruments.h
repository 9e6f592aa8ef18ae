#pragma once

#include <optional>
#include <string_view>

namespace engine {

// A General MIDI instrument or drum kit.
struct Instrument {
    int bank = 0;
    int program = 0;
};

std::optional<Instrument> InstrumentByName(std::string_view name);  // "Trumpet", "Drums"
std::optional<int> DrumKeyByName(std::string_view name);            // "kick"

}  // namespace engine
