/*
 * Measures sounds, either single clips or the whole mix of a match. MeasureSound finds the clips
 * for a name, renders or reads each one and prints its levels. BeginMix and ReportMix belong
 * together around a match and take the same file: the first opens it as the audio output, the
 * second closes it and reads it back.
 */
#include "apps/corvane/sound_commands.h"

#include <cstdio>

#include "engine/content/content.h"
#include "engine/sound/audio_output.h"
#include "engine/sound/synthesizer.h"
#include "engine/sound/wav_file.h"
#include "engine/time/loop.h"
#include "game/appflow/offline/offline_match.h"
#include "game/audio/playback/audio_controller.h"
#include "game/client/offline_sound.h"

namespace {

void PrintLevels(const std::string& name, const engine::Samples& samples) {
    std::printf("%s: %.2f s, peak %.1f dB, loudness %.1f dB\n", name.c_str(), samples.Seconds(), samples.Peak(),
                samples.Loudness());
}

// A name that loads as a clip is taken as that clip alone. Otherwise it counts as a sound id, and
// the controllers of all objects below "audio" are searched, so one id can give several clips. No
// match gives an empty list.
std::vector<const engine::AudioClip*> ClipsNamed(const std::string& name) {
    if (const auto* clip = dynamic_cast<engine::AudioClip*>(engine::Content::Load(name))) return {clip};
    std::vector<const engine::AudioClip*> clips;
    for (const std::string& path : engine::Content::Paths("audio")) {
        // A path that holds something other than a scene object gives null here and is passed
        // over.
        const auto* const object = dynamic_cast<engine::SceneObject*>(engine::Content::Load(path));
        const auto* const controller = object ? object->GetComponent<AudioController>() : nullptr;
        if (!controller) continue;
        for (const AudioCategory& category : controller->Categories()) {
            for (const AudioItem& item : category.items) {
                for (const AudioSubItem& subItem : item.clips) {
                    if (item.id == name && subItem.clip) clips.push_back(subItem.clip.Get());
                }
            }
        }
    }
    return clips;
}

}  // namespace

int MeasureSound(const std::string& name, const std::string& outFile) {
    const std::vector<const engine::AudioClip*> clips = ClipsNamed(name);
    if (clips.empty()) throw engine::Error("there is no clip and no sound \"" + name + "\"");
    std::optional<engine::WavWriter> out;
    for (const engine::AudioClip* clip : clips) {
        if (!clip->Fault().empty()) throw engine::Error(name + ": " + clip->Fault());
        // A clip with a score is rendered from it. One without is read from its WAV file and has
        // no list of silent notes.
        const engine::RenderedScore rendered =
            clip->GetScore() ? engine::RenderScore(*clip->GetScore())
                             : engine::RenderedScore{engine::ReadWav(engine::Content::Folder() / (name + ".wav")), {}};
        PrintLevels(name, rendered.samples);
        for (const std::string& note : rendered.silentNotes) std::printf("  silent: %s\n", note.c_str());
        // Opened at the first clip, since the sample rate is not known earlier. Later clips are
        // appended to the same file.
        if (!outFile.empty() && !out) out.emplace(outFile, rendered.samples.rate);
        if (out) out->Write(rendered.samples.values);
    }
    return 0;
}

void BeginMix(OfflineMatch& match, const std::string& file) {
    match.ShowArena();  // to listen is to watch
    engine::AudioOutput::OpenFile(file);
    // Frames of 1/60 s keep running while the sound loads.
    LoadOfflineMatchSound([] { engine::Loop::RunFrame(1.0 / 60); });
}

void ReportMix(const std::string& file) {
    constexpr double c_longestMatch = 3600;
    const double limited = engine::AudioOutput::LimitedShare();
    // The file is measured only after it is closed, so that all of the mix is in it.
    engine::AudioOutput::Close();
    PrintLevels(file, engine::ReadWav(std::filesystem::path(file), c_longestMatch));
    // A share of 0.0125 prints as 1.25%.
    std::printf("The limiter was at work %.2f%% of the time\n", 100 * limited);
    for (const std::string& id : AudioController::UndefinedIDs()) std::printf("Not defined: %s\n", id.c_str());
}
