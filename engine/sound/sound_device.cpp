#include "engine/sound/sound_device.h"

#define SDL_MAIN_HANDLED
#include <SDL.h>
#include <dlfcn.h>

#include "engine/base/error.h"
#include "engine/sound/voice_mixer.h"

namespace engine {
namespace {

// ALSA, where SDL brings it, writes a line to the terminal for every card that it doesn't find and every late buffer.
void HushAlsa() {
    using Handler = void (*)(const char* file, int line, const char* function, int error, const char* format, ...);
    struct Silence {
        static void Hear(const char*, int, const char*, int, const char*, ...) {}
    };
    const auto setHandler = reinterpret_cast<int (*)(Handler)>(::dlsym(RTLD_DEFAULT, "snd_lib_error_set_handler"));
    if (setHandler) setHandler(Silence::Hear);
}

}  // namespace

SoundDevice::SoundDevice(VoiceMixer& mixer) {
    HushAlsa();
    SDL_SetMainReady();
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) throw Error(SDL_GetError());

    SDL_AudioSpec wish{};
    wish.freq = c_mixRate;
    wish.format = AUDIO_F32SYS;
    wish.channels = 2;
    wish.samples = c_bufferFrames;
    wish.userdata = &mixer;
    wish.callback = [](void* from, Uint8* to, int bytes) {
        static_cast<VoiceMixer*>(from)->Mix({reinterpret_cast<float*>(to), bytes / sizeof(float)});
    };
    m_device = SDL_OpenAudioDevice(nullptr, 0, &wish, nullptr, 0);
    if (m_device == 0) {
        const Error error(SDL_GetError());
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        throw error;
    }
    SDL_PauseAudioDevice(m_device, 0);
}

SoundDevice::~SoundDevice() {
    SDL_CloseAudioDevice(m_device);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

bool SoundDevice::IsLost() const {
    return SDL_GetAudioDeviceStatus(m_device) == SDL_AUDIO_STOPPED;
}

bool SoundDevice::IsThere() {
    VoiceMixer silence;
    bool found = true;
    try {
        const SoundDevice device(silence);
    } catch (const Error&) {
        found = false;
    }
    SDL_TLSCleanup();  // SDL keeps its last error for each thread, and learns only of its own threads' ends
    return found;
}

}  // namespace engine
