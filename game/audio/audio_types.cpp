/*
 * Makes the audio classes known to the engine's type registry and hands the audio content check to
 * the engine. RegisterCoreTypes runs before BeginModule, so that a module begun in there cannot
 * take over the audio types added below.
 */
#include "game/audio/audio_types.h"

#include "engine/content/content_checks.h"
#include "game/audio/audio_checks.h"
#include "game/audio/emitters/anim_audio.h"
#include "game/audio/emitters/anim_audio_array_resolver.h"
#include "game/audio/emitters/animator_state_audio.h"
#include "game/audio/emitters/audio_play_on_enable.h"
#include "game/audio/emitters/control_audio.h"
#include "game/audio/emitters/footstep_audio.h"
#include "game/audio/emitters/particle_audio.h"
#include "game/audio/emitters/simultaneous_audio.h"
#include "game/audio/emitters/sound_tracks.h"
#include "game/audio/emitters/surroundings_audio.h"
#include "game/audio/mix/audio_controller_assistant.h"
#include "game/audio/mix/audio_director_qm.h"
#include "game/audio/mix/audio_listener_assistant.h"
#include "game/audio/mix/audio_mixer_manager.h"
#include "game/audio/music/music_controller.h"
#include "game/audio/music/music_mixer_volume_decayer.h"
#include "game/audio/playback/audio_object.h"
#include "game/audio/playback/audio_object_pool.h"
#include "game/audio/playback/ui_audio_type.h"
#include "game/core/core_types.h"

// A new component, asset or state behaviour of this module is added to one of these lists. Records
// such as AnimAudioArrayEntry are not listed: they occur as fields of classes that are.
void RegisterAudioTypes() {
    QM::RegisterCoreTypes();
    engine::TypeRegistry::BeginModule("audio");
    // AudioController is also the class in which the content check finds the ids of sounds.
    engine::TypeRegistry::Add<AudioController, AudioObject, AudioObjectPoolRestrict, UIButtonAudioType>();
    engine::TypeRegistry::Add<AudioControllerAssistant, AudioControllerGroup, AudioMixerManager>();
    engine::TypeRegistry::Add<AudioDirector_QM, AudioDirectorSceneData, AudioCategoryPauseConfig,
                              AudioListenerAssistant>();
    // MusicLayerData here, and MusicData and MusicSequence below, are the classes that the check
    // recognises as defining ids.
    engine::TypeRegistry::Add<MusicController, MusicLayer, MusicLayerData, MusicMixerVolumeDecayer>();
    engine::TypeRegistry::Add<MusicData, MusicSequence, MusicStore>();
    engine::TypeRegistry::Add<AnimAudio, AnimAudioArray, AnimAudioArrayData, AnimAudioArrayResolver,
                              AnimAudioArrayStateBehaviour>();
    engine::TypeRegistry::Add<AnimatorStateOnEnterAudio, AnimatorStateBlendAudio, AudioObjectVolumeOverTimeData>();
    engine::TypeRegistry::Add<AudioPlayOnEnable, AudioOnCircle, AudioColliderTrigger, FootstepAudio,
                              ChargeFootstepAudio>();
    engine::TypeRegistry::Add<ParticleSystemAudio, ParticleSystemLoopingAudio, SimultaneousAudioManager,
                              SimultaneousAudioObject>();
    engine::TypeRegistry::Add<UIAudioPlay, UIButtonAudioPlayer, UIToggleAudio, SoundObjectTrack, SoundTimelineTrack>();
    // Passes the function without calling it: it reads all content, which has to be loaded first.
    engine::ContentChecks::Add(CheckAudioContent);
}
