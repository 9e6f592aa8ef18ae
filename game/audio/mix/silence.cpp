/*
 * Asks the director, the mixers, the pool of sounds and the music controller what state they are
 * in, and words each finding as a reason. Singletons that don't exist at the moment are passed
 * over. The helpers collect IDs in sets, which makes the lists sorted and free of duplicates.
 */
#include "game/audio/mix/silence.h"

#include <set>

#include "game/audio/mix/audio_director_qm.h"
#include "game/audio/mix/audio_mixer_manager.h"
#include "game/audio/music/music_controller.h"
#include "game/audio/playback/audio_controller.h"
#include "game/audio/playback/audio_object.h"
#include "game/audio/playback/audio_object_pool.h"

namespace {

std::string Listed(const std::set<std::string>& ids) {
    std::string list;
    // "Click" and "Hit" become "Click, Hit". An empty set gives an empty string, which SilencedBy
    // takes as nothing to report.
    for (const std::string& id : ids) list += (list.empty() ? "" : ", ") + id;
    return list;
}

std::set<std::string> PausedSounds() {
    std::set<std::string> paused;
    for (const auto& sound : AudioObjectPool::InUse()) {
        if (sound->IsPaused()) paused.insert(sound->AudioID());
    }
    return paused;
}

std::set<std::string> SoundsWithoutController() {
    std::set<std::string> missing;
    for (const std::string& id : AudioController::UndefinedIDs()) {
        // An ID that was undefined when it was asked for may have become valid since, and is then
        // left out.
        if (!AudioController::IsValidAudioID(id)) missing.insert(id);
    }
    return missing;
}

}  // namespace

std::vector<std::string> SilencedBy() {
    std::vector<std::string> reasons;
    // The reason is put together before the call even when it doesn't hold, so the text has to be
    // valid either way.
    const auto add = [&](bool holds, const std::string& reason) {
        if (holds) reasons.push_back(reason);
    };
    if (AudioDirector_QM::IsInstanceValid()) {
        const AudioDirector_QM& director = *AudioDirector_QM::Instance();
        add(!director.MusicEnabled(), "the player has switched music off");
        add(!director.SFXEnabled(), "the player has switched sounds off");
        add(director.IsOtherAudioPlaying(), "another program plays sound, so there is no music");
        add(director.IsMasterVolumeLowered(), "the master volume is lowered: no focus, or a sign-in");
    }
    if (AudioMixerManager::IsInstanceValid()) {
        const std::string& snapshot = AudioMixerManager::Instance()->CurrentSnapshot();
        // Any snapshot but the default is reported, whether it lowers anything or not.
        add(snapshot != AudioMixerManager::DefaultSnapshot(), "the mixers are at the snapshot " + snapshot);
    }
    add(!AudioController::IsSoundOn(), "SetSoundOn(false)");
    const std::string paused = Listed(PausedSounds());
    add(!paused.empty(), "paused: " + paused);
    const std::string sounds = Listed(SoundsWithoutController());
    add(!sounds.empty(), "asked for, but in no loaded controller: " + sounds);
    const std::string music = MusicController::IsInstanceValid() ? Listed(MusicController::Instance()->Missing()) : "";
    add(!music.empty(), "staged, but in no loaded music store: " + music);
    return reasons;
}
