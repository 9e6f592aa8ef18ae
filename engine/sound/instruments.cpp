#include "engine/sound/instruments.h"

#include <utility>

namespace engine {
namespace {

// clang-format off
constexpr std::string_view c_programs[] = {
    "Piano", "BrightPiano", "ElectricGrand", "HonkyTonk", "ElectricPiano", "ElectricPiano2", "Harpsichord", "Clavi",
    "Celesta", "Glockenspiel", "MusicBox", "Vibraphone", "Marimba", "Xylophone", "TubularBells", "Dulcimer",
    "DrawbarOrgan", "PercussiveOrgan", "RockOrgan", "ChurchOrgan", "ReedOrgan", "Accordion", "Harmonica", "Bandoneon",
    "NylonGuitar", "SteelGuitar", "JazzGuitar", "CleanGuitar", "MutedGuitar", "OverdrivenGuitar", "DistortionGuitar",
    "GuitarHarmonics",
    "AcousticBass", "FingerBass", "PickBass", "FretlessBass", "SlapBass", "SlapBass2", "SynthBass", "SynthBass2",
    "Violin", "Viola", "Cello", "Contrabass", "TremoloStrings", "Pizzicato", "Harp", "Timpani",
    "Strings", "SlowStrings", "SynthStrings", "SynthStrings2", "Choir", "VoiceOohs", "SynthVoice", "OrchestraHit",
    "Trumpet", "Trombone", "Tuba", "MutedTrumpet", "Horn", "Brass", "SynthBrass", "SynthBrass2",
    "SopranoSax", "AltoSax", "TenorSax", "BaritoneSax", "Oboe", "EnglishHorn", "Bassoon", "Clarinet",
    "Piccolo", "Flute", "Recorder", "PanFlute", "Bottle", "Shakuhachi", "Whistle", "Ocarina",
    "Square", "Sawtooth", "Calliope", "Chiff", "Charang", "VoiceLead", "Fifths", "BassLead",
    "NewAgePad", "WarmPad", "PolysynthPad", "ChoirPad", "BowedPad", "MetallicPad", "HaloPad", "SweepPad",
    "Rain", "Soundtrack", "Crystal", "Atmosphere", "Brightness", "Goblins", "Echoes", "SciFi",
    "Sitar", "Banjo", "Shamisen", "Koto", "Kalimba", "Bagpipe", "Fiddle", "Shanai",
    "TinkleBell", "Agogo", "SteelDrums", "Woodblock", "Taiko", "MelodicTom", "SynthDrum", "ReverseCymbal",
    "FretNoise", "Breath", "Seashore", "Bird", "Telephone", "Helicopter", "Applause", "Gunshot"};

constexpr std::pair<std::string_view, int> c_drumKits[] = {{"Drums", 0}, {"PowerDrums", 16}, {"OrchestraDrums", 48}};

constexpr std::pair<std::string_view, int> c_drumKeys[] = {
    {"kick", 36}, {"stick", 37}, {"snare", 38}, {"clap", 39}, {"floortom", 41}, {"hat", 42}, {"lowtom", 45},
    {"openhat", 46}, {"midtom", 47}, {"crash", 49}, {"hightom", 50}, {"ride", 51}, {"china", 52}, {"bell", 53},
    {"tambourine", 54}, {"splash", 55}, {"cowbell", 56}, {"rattle", 58}, {"bongo", 60}, {"lowbongo", 61},
    {"conga", 63}, {"lowconga", 64}, {"cabasa", 69}, {"maracas", 70}, {"guiro", 74}, {"claves", 75}, {"block", 76},
    {"lowblock", 77}, {"triangle", 81}};
// clang-format on

static_assert(std::size(c_programs) == 128);

}  // namespace

std::optional<Instrument> InstrumentByName(std::string_view name) {
    constexpr int c_drumBank = 128;
    for (int program = 0; program < 128; ++program) {
        if (c_programs[program] == name) return Instrument{0, program};
    }
    for (const auto& [kit, program] : c_drumKits) {
        if (kit == name) return Instrument{c_drumBank, program};
    }
    return std::nullopt;
}

std::optional<int> DrumKeyByName(std::string_view name) {
    for (const auto& [drum, key] : c_drumKeys) {
        if (drum == name) return key;
    }
    return std::nullopt;
}

}  // namespace engine
