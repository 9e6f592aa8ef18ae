#include <algorithm>
#include <cstdio>
#include <exception>
#include <string>
#include <vector>

#include "apps/corvane/arena_builder.h"
#include "apps/corvane/arena_plan.h"
#include "apps/corvane/screen.h"
#include "apps/corvane/showcase.h"
#include "engine/content/content.h"
#include "engine/device/data_folder.h"
#include "engine/device/stored_settings.h"
#include "engine/engine.h"
#include "engine/objects/scene.h"
#include "game/abilities/abilities_types.h"
#include "game/core/core_types.h"
#include "game/core/module_log.h"
#include "game/core/provider.h"
#include "game/match/match_types.h"
#include "game/player/catalogue/catalogue_types.h"
#include "game/sim/sim_types.h"
#include "game/units/units_types.h"

namespace {

// Lowest folder first, as each may name classes of those before it.
void RegisterTypes() {
    engine::RegisterEngineTypes();
    QM::RegisterCoreTypes();
    RegisterCatalogueTypes();
    RegisterSimTypes();
    RegisterUnitsTypes();
    RegisterAbilitiesTypes();
    RegisterMatchTypes();
    engine::TypeRegistry::Add<ArenaPlan>();
    RegisterShowcaseTypes();
}

int CheckContent() {
    std::vector<std::string> faults = engine::Content::Check();
    std::ranges::move(OutdatedArenaFiles(), std::back_inserter(faults));
    for (const std::string& fault : faults) std::printf("%s\n", fault.c_str());
    std::printf("content: %zu faults\n", faults.size());
    return faults.empty() ? 0 : 1;
}

int Run(std::vector<std::string> arguments) {
    const ScreenOptions screen = ScreenOptions::Take(arguments);
    const std::string command = arguments.empty() ? "" : arguments.front();
    RegisterTypes();
    engine::Content::Open();
    if (command == "check-content") return CheckContent();
    if (command == "build-arenas") {
        BuildArenas();
        return 0;
    }
    if (!command.empty()) {
        std::fprintf(stderr, "usage: corvane [--screenshot FILE [--at SECONDS]] [check-content | build-arenas]\n");
        return 2;
    }
    engine::DataFolder::Open();
    QM::ModuleLogConfigApplier::Init();
    engine::Scenes::BeforeFirstScene(&QM::Provider<>::OnGameLoaded);
    OpenScreen(screen);
    RunShowcase();
    engine::StoredSettings::SaveChanges();
    return 0;
}

}  // namespace

int main(int argc, char** argv) {
    try {
        return Run({argv + 1, argv + argc});
    } catch (const std::exception& error) {
        std::fprintf(stderr, "corvane: %s\n", error.what());
        return 1;
    }
}
