#include "game/player/model/model_types.h"

#include "game/player/catalogue/catalogue_types.h"
#include "game/player/model/cards/inventory_provider.h"
#include "game/player/model/cards/unit_definitions_provider.h"
#include "game/player/model/player_manager.h"

void RegisterPlayerModelTypes() {
    RegisterCatalogueTypes();
    using engine::TypeRegistry;
    TypeRegistry::Add<PlayerManager>();
    TypeRegistry::Add<PlayerInventoryProvider>();
    TypeRegistry::Add<UnitDefinitionsProvider>();
}
