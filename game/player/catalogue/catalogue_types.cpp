/*
 * Registers the catalogue's asset types under the game assembly's module name, after the core
 * types, and adds the card check to the content checks.
 */
#include "game/player/catalogue/catalogue_types.h"

#include "engine/content/content_checks.h"
#include "game/core/core_types.h"
#include "game/core/utilities/reflection_helper.h"
#include "game/player/catalogue/cards_check.h"
#include "game/player/catalogue/stat_list.h"
#include "game/player/catalogue/unit_container_front_end.h"
#include "game/player/catalogue/unit_meta_data_index.h"

void RegisterCatalogueTypes() {
    QM::RegisterCoreTypes();
    using engine::TypeRegistry;
    // Has to come before the Add calls, which name no module themselves.
    TypeRegistry::BeginModule(QM::ReflectionHelper::GetAssemblyName(QM::ScriptAssemblyType::Assembly_Game));
    TypeRegistry::Add<StatRamp>();
    TypeRegistry::Add<StatsContainer>();
    TypeRegistry::Add<StatList>();
    TypeRegistry::Add<UnitContainerFrontEnd>();
    TypeRegistry::Add<UnitMetaDataIndex>();
    // The function is handed over and not called, so the check doesn't run at this point.
    engine::ContentChecks::Add(CheckCards);
}
