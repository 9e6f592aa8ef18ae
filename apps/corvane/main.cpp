#include <algorithm>
#include <cstdio>
#include <cstring>
#include <exception>

#include "apps/corvane/arena_builder.h"
#include "apps/corvane/arena_plan.h"
#include "apps/corvane/match_commands.h"
#include "engine/content/content.h"
#include "engine/device/data_folder.h"
#include "engine/device/stored_settings.h"
#include "engine/engine.h"
#include "engine/objects/scene.h"
#include "game/ai/ai_types.h"
#include "game/core/services/module_log.h"
#include "game/core/services/provider.h"

namespace {

int CheckContent() {
    std::vector<std::string> faults = engine::Content::Check();
    std::ranges::move(OutdatedArenaFiles(), std::back_inserter(faults));
    for (const std::string& fault : faults) std::printf("%s\n", fault.c_str());
    std::printf("content: %zu faults\n", faults.size());
    return faults.empty() ? 0 : 1;
}

int Run(int argc, char** argv) {
    const char* command = argc > 1 ? argv[1] : "";
    RegisterAITypes();
    engine::TypeRegistry::Add<ArenaPlan>();
    engine::Content::Open();
    if (std::strcmp(command, "check-content") == 0) return CheckContent();
    if (std::strcmp(command, "build-arenas") == 0) {
        BuildArenas();
        return 0;
    }
    QM::ModuleLogConfigApplier::Init();
    engine::Scenes::BeforeFirstScene(&QM::Provider<>::OnGameLoaded);
    const std::span<char*> arguments(argv + std::min(argc, 2), argv + argc);
    if (std::strcmp(command, "match") == 0) return PlayMatch(arguments);
    if (std::strcmp(command, "replay") == 0) return PlayReplay(arguments);
    if (*command != '\0') {
        std::fprintf(stderr, "usage: corvane [match | replay | check-content | build-arenas]\n");
        return 2;
    }
    engine::DataFolder::Open();
    const int result = WatchAnyMatch();
    engine::StoredSettings::SaveChanges();
    return result;
}

}  // namespace

int main(int argc, char** argv) {
    try {
        return Run(argc, argv);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "corvane: %s\n", error.what());
        return 1;
    }
}
