/*
 * Registers the downloads' types, then the front-end loader, and hands MatchUnits a factory that
 * builds a new UnitLoader each time it is called.
 */
#include "game/appflow/units/unit_loading_types.h"

#include "engine/content/content_checks.h"
#include "game/appflow/downloads/download_types.h"
#include "game/appflow/units/bundles_check.h"
#include "game/appflow/units/front_end_unit_loader.h"
#include "game/appflow/units/unit_loader.h"

void RegisterUnitLoadingTypes() {
    RegisterDownloadTypes();
    engine::TypeRegistry::Add<FrontEndUnitLoader>();
    MatchUnits::SetFactory([]() -> std::unique_ptr<MatchUnits> { return std::make_unique<UnitLoader>(); });
    engine::ContentChecks::Add(CheckRequiredBundles);
}
