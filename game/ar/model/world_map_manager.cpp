/*
 * Registers WorldMapManager as a component type, without describing any fields.
 */
#include "game/ar/model/world_map_manager.h"

void WorldMapManager::Describe(engine::TypeBuilder<WorldMapManager>& type) {
    type.Class<engine::Component>("WorldMapManager");
}
