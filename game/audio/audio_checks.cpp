/*
 * Walks all content once to gather the ids that music, layers, sequences and sound items define,
 * testing each music against its clips' scores on the way. The recorded uses are looked up after
 * that walk, because a use may name something from a file that comes later in it. Faults come back
 * as text, those of music before the unknown ids.
 */
#include "game/audio/audio_checks.h"

#include <set>

#include "engine/sound/score.h"
#include "game/audio/music/music_layer.h"
#include "game/audio/playback/audio_controller.h"

namespace {

using DefinedIDs = std::set<std::pair<UsedID::Kind, std::string>>;

void NoteDefinitions(const engine::Object* file, DefinedIDs& defined) {
    using enum UsedID::Kind;
    if (const auto* music = dynamic_cast<const MusicData*>(file)) defined.emplace(Music, music->MusicID());
    if (const auto* layer = dynamic_cast<const MusicLayerData*>(file)) defined.emplace(MusicLayer, layer->MusicLayerID);
    if (const auto* sequence = dynamic_cast<const ::MusicSequence*>(file)) {
        defined.emplace(MusicSequence, sequence->SequenceID());
    }
    // Sounds have no files of their own: they are items in the categories of controllers within a
    // scene object, inactive controllers included.
    const auto* const object = dynamic_cast<const engine::SceneObject*>(file);
    if (!object) return;
    for (const auto* controller : object->GetComponentsBelow<AudioController>(engine::Inactive::Include)) {
        for (const AudioCategory& category : controller->Categories()) {
            for (const AudioItem& item : category.items) {
                // An item without clips does not count as a definition, so a use of its id is
                // reported as unknown.
                if (!item.clips.empty()) defined.emplace(Sound, item.id);
            }
        }
    }
}

// Gives the first fault found, or null for none; a music with several shows the next one once the
// first is mended.
const char* FaultOf(const MusicData& music) {
    if (!music.CanBeStaged()) return "needs a clip, a tempo and a bar";
    for (const auto& clip : music.Clips()) {
        const engine::Score* const score = clip ? clip->GetScore() : nullptr;
        // A clip without a score has nothing to compare with and passes.
        if (!score) continue;
        if (static_cast<float>(score->tempo) != music.BPM()) return "its tempo differs from its score's";
        if (score->beatsInBar != music.BeatsPerBar()) return "its bar differs from its score's";
        if (score->loops != (music.ClipType() == MusicData::MusicType::Loop)) return "only it or its score loops";
    }
    return nullptr;
}

}  // namespace

std::vector<std::string> CheckAudioContent() {
    std::vector<std::string> faults;
    DefinedIDs defined;
    for (const std::string& path : engine::Content::Paths("")) {
        const engine::Object* const file = engine::Content::Load(path);
        NoteDefinitions(file, defined);
        const auto* const music = dynamic_cast<const MusicData*>(file);
        if (const char* fault = music ? FaultOf(*music) : nullptr)
            faults.push_back("content/" + path + ".json: " + fault);
    }

    // Indexed by the value of UsedID::Kind, so the names must stay in the order of that enum.
    constexpr const char* c_kinds[] = {"sound", "music", "music layer", "music sequence"};
    std::set<std::string> unknown;  // once, however many templates extend the file
    for (const UsedID& used : UsedID::All()) {
        if (defined.contains({used.kind, used.id})) continue;
        unknown.insert(used.place + ": no " + c_kinds[static_cast<int>(used.kind)] + " \"" + used.id + "\"");
    }
    faults.insert(faults.end(), unknown.begin(), unknown.end());
    return faults;
}
