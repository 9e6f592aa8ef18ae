#include "game/client/game_types.h"

#include "game/ai/ai_types.h"

void RegisterGameTypes() {
    RegisterAITypes();
}
