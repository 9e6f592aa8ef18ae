/*
 * Describes the manager by name and base, without fields to load.
 */
#include "game/ar/model/ar_local_multiplayer_manager.h"

void ARLocalMultiplayerManager::Describe(engine::TypeBuilder<ARLocalMultiplayerManager>& type) {
    type.Class<QM::SceneSingleton<ARLocalMultiplayerManager>>("ARLocalMultiplayerManager");
}
