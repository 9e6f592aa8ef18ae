#include "game/client/game_types.h"

#include "game/ai/ai_types.h"
#include "game/audio/audio_types.h"

void RegisterGameTypes() {
    RegisterAITypes();
    RegisterAudioTypes();
}
