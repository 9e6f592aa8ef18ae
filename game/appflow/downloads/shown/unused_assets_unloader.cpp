#include "game/appflow/downloads/shown/unused_assets_unloader.h"

#include "engine/base/free_memory.h"
#include "engine/base/process_state.h"
#include "engine/canvas/sprite.h"
#include "game/core/services/global_routine_host.h"

namespace {

struct UnloadingPass {
    engine::RoutineHandle routine;
};

engine::Routine UnloadAtEndOfFrame() {
    co_await engine::EndOfFrame{};
    for (const engine::Sprite* sprite : engine::Resources::AllLoaded<engine::Sprite>()) {
        if (sprite->GetTexture()) sprite->GetTexture()->UnloadPixels();
    }
    engine::GiveBackFreeMemory();
}

}  // namespace

void UnusedAssetsUnloader::RequestUnloadUnusedAssets() {
    const auto host = QM::GlobalRoutineHost::Instance();
    if (host && !IsUnloading())
        engine::ProcessState<UnloadingPass>().routine = host->StartRoutine(UnloadAtEndOfFrame());
}

bool UnusedAssetsUnloader::IsUnloading() {
    return !engine::ProcessState<UnloadingPass>().routine.IsDone();
}
