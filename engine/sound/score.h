#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/sound/instruments.h"

namespace engine {

// Music or an effect, written as text: docs/sound.md has the language.
struct Score {
    struct Note {
        double beat;
        double length;  // beats
        int key;        // 60 is c4
        int velocity;
        double bend;  // semitones, reached at its end
    };
    struct Part {
        std::string name;
        Instrument instrument;
        int volume = 100;  // to 127
        int pan = 0;       // -100 to 100
        std::vector<Note> notes;
    };

    // The text of the score at that path; null when there is none.
    using FindText = std::function<const std::string*(std::string_view path)>;
    // Raises an error that says what is wrong where. One that has only patterns, for others to extend, has no parts.
    static Score Parse(std::string_view text, const FindText& findText = {});

    double SecondsOf(double beatCount) const { return beatCount * 60 / tempo; }
    double Length() const { return SecondsOf(beats) + (loops ? 0 : tail); }

    double tempo = 120;
    int beatsInBar = 4;
    double beats = 0;
    bool loops = false;
    double tail = 0.3;  // seconds after the last beat: a one-shot fades in them, a loop has them added onto its start
    int reverb = 20;    // to 127
    bool preload = false;
    std::vector<Part> parts;
};

}  // namespace engine
