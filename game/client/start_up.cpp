#include "game/client/start_up.h"

#include "engine/content/content.h"
#include "engine/objects/scene.h"
#include "game/client/game_types.h"
#include "game/core/services/module_log.h"
#include "game/core/services/provider.h"

void StartClientProcess() {
    RegisterGameTypes();
    engine::Content::Open();
    QM::ModuleLogConfigApplier::Init();
    engine::Scenes::BeforeFirstScene(&QM::Provider<>::OnGameLoaded);
}
