#include "engine/sound/sound_types.h"

#include "engine/sound/audio_source.h"

namespace engine {

void RegisterSoundTypes() {
    TypeRegistry::Add<AudioClip>();
    TypeRegistry::Add<AudioMixer>();
    TypeRegistry::Add<AudioSource>();
    TypeRegistry::Add<AudioListener>();
}

}  // namespace engine
